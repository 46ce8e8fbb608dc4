/*
 * Encodes an object's fields as a message, breadth first. Write puts the header, the library and
 * the root's class record, and then empties a queue. WriteValue puts numbers and strings in place,
 * but for a list or record it writes a reference with a new id and queues the address; writing a
 * queued item may queue more. The queue holds pointers into the caller's data, which must stay
 * unchanged until the message is complete.
 */
#include "core/nrbf_writer.h"

#include <bit>
#include <cstdint>
#include <deque>
#include <stdexcept>

#include "core/nrbf_format.h"

namespace Tavi {

using Engine::Field, Engine::FieldType;
using namespace Nrbf;

namespace {

static_assert(std::endian::native == std::endian::little, "numbers are written as they lie in memory");

constexpr int rootId = 1, libraryId = 2;

// `None` for strings, lists and records.
PrimitiveType PrimitiveOf(const FieldType& type) {
  auto bySize = [&](PrimitiveType one, PrimitiveType two, PrimitiveType four, PrimitiveType eight) {
    return type.size == 1 ? one : type.size == 2 ? two : type.size == 4 ? four : eight;
  };
  using enum PrimitiveType;
  switch (type.kind) {
    case FieldType::Bool:
      return Boolean;
    case FieldType::Int:
      return bySize(SByte, Int16, Int32, Int64);
    case FieldType::Unsigned:
      return bySize(Byte, UInt16, UInt32, UInt64);
    case FieldType::Float:
      return type.size == 4 ? Single : Double;
    default:
      return None;
  }
}

class Writer {
 public:
  std::string Write(const std::string& className, const std::vector<Field>& fields);

 private:
  // A list or record, which is written after the object that refers to it.
  struct Pending {
    int id;
    std::string className;
    const FieldType* type;
    void* address;
  };

  void WriteClass(int id, const std::string& className, const std::vector<Field>& fields);
  void WriteList(const Pending& list);
  void WriteMemberType(const FieldType& type);
  void WriteValue(const FieldType& type, void* address, const std::string& className);

  // The argument's type decides the number of bytes: one for the format's enumerations, four for
  // an int. Sizes are therefore cast to int first.
  void Put(auto number) { out.append(reinterpret_cast<const char*>(&number), sizeof number); }
  void PutText(std::string_view text);

  std::string out;
  int lastId = libraryId;
  std::deque<Pending> pending;
};

std::string Writer::Write(const std::string& className, const std::vector<Field>& fields) {
  Put(RecordType::Header);
  for (int number : {rootId, -1, 1, 0}) Put(number);  // no header object; version 1.0
  Put(RecordType::Library);
  Put(libraryId);
  PutText("Tavi");
  WriteClass(rootId, className, fields);
  // A deque leaves references to its elements valid when more are added at the end, so `next` can
  // be used while its own contents are being queued. It is removed only afterwards.
  for (; !pending.empty(); pending.pop_front()) {
    auto& next = pending.front();
    if (next.type->kind == FieldType::List)
      WriteList(next);
    else
      WriteClass(next.id, next.className, Engine::FieldsOfRecord(*next.type, next.address));
  }
  Put(RecordType::End);
  return std::move(out);
}

void Writer::WriteClass(int id, const std::string& className, const std::vector<Field>& fields) {
  // Each record gets a full class record under its own id, even if an equal one came before.
  // Names, types, kinds of numbers and values must all keep the order of `fields`.
  Put(RecordType::Class);
  Put(id);
  PutText(className);
  Put(int(fields.size()));
  for (auto& field : fields) PutText(field.name);
  for (auto& field : fields) WriteMemberType(*field.type);
  // The kinds of numbers follow after all types.
  for (auto& field : fields) {
    // A list gives the kind of its elements: a list of 32-bit integers has the type
    // PrimitiveArray, and Int32 follows here. Strings and records add nothing.
    auto& type = field.type->kind == FieldType::List ? field.type->element() : *field.type;
    if (auto primitive = PrimitiveOf(type); primitive != PrimitiveType::None) Put(primitive);
  }
  Put(libraryId);
  // Class names grow along the path: records in a list Items of Save are called Save+Items, and a
  // record in their field Slot is Save+Items+Slot.
  for (auto& field : fields) {
    // Null is a record, so a field without an address must not be a number, whose value has no
    // record around it.
    if (field.address)
      WriteValue(*field.type, field.address, className + "+" + std::string(field.name));
    else
      Put(RecordType::Null);
  }
}

void Writer::WriteMemberType(const FieldType& type) {
  if (PrimitiveOf(type) != PrimitiveType::None) return Put(MemberType::Primitive);
  if (type.kind == FieldType::String) return Put(MemberType::String);
  // Object needs no further details, whereas Class would call for a class name and a library.
  if (type.kind == FieldType::Record) return Put(MemberType::Object);
  if (type.kind != FieldType::List) throw std::logic_error("a field's type has no place in save files");
  auto& element = type.element();
  Put(PrimitiveOf(element) != PrimitiveType::None ? MemberType::PrimitiveArray
      : element.kind == FieldType::String         ? MemberType::StringArray
                                                  : MemberType::ObjectArray);
}

void Writer::WriteValue(const FieldType& type, void* address, const std::string& className) {
  if (PrimitiveOf(type) != PrimitiveType::None) {
    out.append(static_cast<const char*>(address), type.size);
  } else if (type.kind == FieldType::String) {
    Put(RecordType::String);
    Put(++lastId);
    PutText(*static_cast<const std::string*>(address));
  } else {
    Put(RecordType::Reference);
    Put(++lastId);
    pending.push_back({lastId, className, &type, address});
  }
}

void Writer::WriteList(const Pending& list) {
  auto& element = list.type->element();
  auto primitive = PrimitiveOf(element);
  Put(primitive != PrimitiveType::None    ? RecordType::PrimitiveArray
      : element.kind == FieldType::String ? RecordType::StringArray
                                          : RecordType::ObjectArray);
  Put(list.id);
  auto count = list.type->count(list.address);
  Put(int(count));
  // Three 32-bit integers become the record type 15, the id, the count 3, the kind 8 and twelve
  // bytes of numbers.
  if (primitive != PrimitiveType::None) Put(primitive);
  for (std::size_t i = 0; i < count; ++i) WriteValue(element, list.type->at(list.address, i), list.className);
}

void Writer::PutText(std::string_view text) {
  // The text's length comes first, in groups of seven bits, the lowest first.
  auto length = std::uint32_t(text.size());
  // The cast keeps the low eight bits: 300 gives 172, and then 2 remains. An empty text is a
  // single 0.
  for (; length >= 128; length >>= 7) Put(std::uint8_t(length | 128));
  Put(std::uint8_t(length));
  out += text;
}

}  // namespace

std::string WriteNrbf(std::string_view className, const std::vector<Field>& fields) {
  return Writer().Write(std::string(className), fields);
}

}  // namespace Tavi
