/*
 * Decodes the binary message from front to back and then builds one JSON tree from it. ReadMessage
 * takes the records up to the end mark; every object goes into a table by its id, and its owner
 * only gets a reference, because an id may be used before its object has come. Resolve then starts
 * at the root's id and puts the objects in place of the references. Member lists are also kept by
 * id, for later objects of the same class. Damaged input ends in an exception, not in a partial
 * result.
 */
#include "core/nrbf_reader.h"

#include <cstdint>
#include <cstring>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <string>
#include <vector>

#include "core/nrbf_format.h"
#include "engine/utf8.h"

namespace Tavi {

using nlohmann::json;
using namespace Nrbf;

namespace {

struct Member {
  std::string name;
  MemberType type;
  PrimitiveType primitive = PrimitiveType::None;
};

class Reader {
 public:
  explicit Reader(std::string_view message) : rest(message) {}

  json ReadMessage();

 private:
  // Returns a reference to the object that it has read. The objects themselves are kept by their id, since others may
  // refer to them before and after.
  json ReadRecord(RecordType type);
  json ReadClass(int id, const std::vector<Member>& members);
  std::vector<Member> ReadMembers();
  void ReadTypeRest(Member& member);
  const std::vector<Member>& AddClass(int id, std::vector<Member> members);
  json ReadArray(int id, RecordType type);
  json ReadValue(const Member& member);
  json ReadPrimitive(PrimitiveType type);
  json Keep(int id, json object);
  // Returns the value with every reference replaced by its object.
  json Resolve(const json& value);

  std::string_view TakeBytes(std::size_t count);
  std::string TakeText();
  template <class T>
  T Take() {
    T number;
    std::memcpy(&number, TakeBytes(sizeof number).data(), sizeof number);
    return number;
  }

  // A view of what is still unread, so the message must outlive the reader.
  std::string_view rest;
  // A map keeps its entries in place, so the member list that ReadClass walks stays valid while
  // nested records add classes.
  std::map<int, std::vector<Member>> classes;
  std::map<int, json> objects;
  int depth = 0, resolved = 0;
};

// Limits how deep objects are nested, since that could be endless in a damaged file.
struct Deeper {
  // Serves both reading and resolving. The fiftieth level still passes and the next one throws.
  // Resolving takes two levels for each nested object, one for the reference and one for the
  // object itself. An object that contains itself also ends here.
  explicit Deeper(int& depth) : depth(depth) {
    if (++depth > 50) throw std::runtime_error("objects are nested too deep");
  }
  ~Deeper() { --depth; }
  int& depth;
};

// The reference is an empty binary value with the id as its subtype. Nothing in a message is read
// as binary, so Resolve can't mistake data for a reference.
json Refer(int id) { return json::binary({}, std::uint64_t(std::uint32_t(id))); }

json Reader::ReadMessage() {
  if (Take<RecordType>() != RecordType::Header) throw std::runtime_error("it doesn't begin with a header");
  int root = Take<int>();
  TakeBytes(3 * sizeof(int));  // header object and version
  // The results can be dropped, as the objects are already in the table.
  for (RecordType type; (type = Take<RecordType>()) != RecordType::End;) ReadRecord(type);
  return Resolve(Refer(root));
}

json Reader::ReadRecord(RecordType type) {
  Deeper deeper(depth);
  // Comes before the id is read, since a null record has none.
  if (type == RecordType::Null) return nullptr;
  int id = Take<int>();
  switch (type) {
    case RecordType::Library:  // may stand before any other record
      TakeText();
      // A library yields the record behind it, so it may also stand where a member's value is
      // expected.
      return ReadRecord(Take<RecordType>());
    case RecordType::Reference:
      return Refer(id);
    case RecordType::String:
      return Keep(id, TakeText());
    case RecordType::SystemClass:
    case RecordType::Class: {
      TakeText();
      auto members = ReadMembers();
      if (type == RecordType::Class) Take<int>();  // its library
      return ReadClass(id, AddClass(id, std::move(members)));
    }
    case RecordType::ClassWithId:
      return ReadClass(id, classes.at(Take<int>()));
    case RecordType::Array:
    case RecordType::PrimitiveArray:
    case RecordType::ObjectArray:
    case RecordType::StringArray:
      return ReadArray(id, type);
    default:
      throw std::runtime_error("it has a record of unknown type " + std::to_string(int(type)));
  }
}

std::vector<Member> Reader::ReadMembers() {
  std::vector<Member> members;
  // All names come first, then all types, then the details of the types, so each needs a loop of
  // its own.
  for (int count = Take<int>(); count > 0; --count) members.push_back({TakeText(), {}});
  for (auto& member : members) member.type = Take<MemberType>();
  for (auto& member : members) ReadTypeRest(member);
  return members;
}

// Reads what follows after some types: which kind of number, or which class of which library.
void Reader::ReadTypeRest(Member& member) {
  if (member.type == MemberType::Primitive || member.type == MemberType::PrimitiveArray)
    member.primitive = Take<PrimitiveType>();
  if (member.type == MemberType::SystemClass || member.type == MemberType::Class) TakeText();
  if (member.type == MemberType::Class) Take<int>();
}

const std::vector<Member>& Reader::AddClass(int id, std::vector<Member> members) {
  // A class must not be replaced, since its objects may still be being read.
  auto [added, isNew] = classes.try_emplace(id, std::move(members));
  if (!isNew) throw std::runtime_error("two objects have one number");
  return added->second;
}

json Reader::ReadClass(int id, const std::vector<Member>& members) {
  auto object = json::object();
  for (auto& member : members)
    if (auto value = ReadValue(member); !value.is_null()) object[member.name] = std::move(value);
  // An enumeration is a class with this one member, and is kept as the bare number: a value__ of 3
  // becomes 3.
  bool isEnumeration = members.size() == 1 && members[0].name == "value__";
  return Keep(id, isEnumeration ? std::move(object["value__"]) : std::move(object));
}

json Reader::ReadArray(int id, RecordType type) {
  if (type == RecordType::Array && (Take<std::uint8_t>() != 0 || Take<int>() != 1))
    throw std::runtime_error("it has a list of lists");
  int count = Take<int>();
  Member element{{}, MemberType::Object};
  if (type == RecordType::PrimitiveArray) element = {{}, MemberType::Primitive, Take<PrimitiveType>()};
  if (type == RecordType::Array) {
    element.type = Take<MemberType>();
    ReadTypeRest(element);
  }
  auto list = json::array();
  // Nulls stay in lists, so that the other elements keep their positions. No memory is reserved
  // for the count, so one that goes beyond the data ends in an exception when the bytes run out.
  for (; count > 0; --count) list.push_back(ReadValue(element));
  return Keep(id, std::move(list));
}

json Reader::ReadValue(const Member& member) {
  // Only primitive values lie bare in the stream; everything else, texts included, begins with its
  // record type.
  return member.type == MemberType::Primitive ? ReadPrimitive(member.primitive) : ReadRecord(Take<RecordType>());
}

json Reader::ReadPrimitive(PrimitiveType type) {
  switch (type) {
    case PrimitiveType::Boolean:
      return Take<std::uint8_t>() != 0;
    case PrimitiveType::Byte:
      return Take<std::uint8_t>();
    case PrimitiveType::Double:
      return Take<double>();
    case PrimitiveType::Int16:
      return Take<std::int16_t>();
    case PrimitiveType::Int32:
      return Take<std::int32_t>();
    case PrimitiveType::Int64:
      return Take<std::int64_t>();
    case PrimitiveType::SByte:
      return Take<std::int8_t>();
    case PrimitiveType::Single:
      return Take<float>();
    case PrimitiveType::UInt16:
      return Take<std::uint16_t>();
    case PrimitiveType::UInt32:
      return Take<std::uint32_t>();
    case PrimitiveType::UInt64:
      return Take<std::uint64_t>();
    default:
      throw std::runtime_error("it has a value of unknown type " + std::to_string(int(type)));
  }
}

json Reader::Keep(int id, json object) {
  objects[id] = std::move(object);
  return Refer(id);
}

json Reader::Resolve(const json& value) {
  Deeper deeper(depth);
  // An object is copied wherever it is referred to, so a few bytes could grow into a huge tree.
  // Counting the visits stops that.
  if (++resolved > 1'000'000) throw std::runtime_error("it holds too many values");
  if (value.is_binary()) return Resolve(objects.at(int(value.get_binary().subtype())));
  if (!value.is_structured()) return value;
  json result = value;
  for (auto& part : result) part = Resolve(part);
  return result;
}

std::string_view Reader::TakeBytes(std::size_t count) {
  if (count > rest.size()) throw std::runtime_error("it is cut short");
  auto bytes = rest.substr(0, count);
  rest.remove_prefix(count);
  return bytes;
}

std::string Reader::TakeText() {
  std::uint32_t length = 0, shift = 0;
  // Each byte gives seven bits, the lowest first, and its top bit says that another follows: 172
  // and 2 give 44 + (2 << 7) = 300. A sixth byte is refused, since its shift would be 35.
  for (std::uint8_t group = 128; group & 128; shift += 7) {
    if (shift > 28) throw std::runtime_error("a text's length has no end");
    group = Take<std::uint8_t>();
    length |= (group & 127u) << shift;
  }
  std::string text(TakeBytes(length));
  // nlohmann::json would accept the text here and throw only when it is dumped.
  if (!Engine::IsUtf8(text)) throw std::runtime_error("a text isn't UTF-8");
  return text;
}

}  // namespace

json ReadNrbf(std::string_view message) { return Reader(message).ReadMessage(); }

}  // namespace Tavi
