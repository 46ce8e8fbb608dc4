// Compares the schema with `wire_format.txt`, which describes the packets of the game servers.
#include <flatbuffers/reflection_generated.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

#include "engine/files.h"
#include "net/packet_tool.h"

namespace {

using reflection::BaseType;

// Puts a colon before the first part and commas between the others, as in "enum Name: A 0, B 1".
// Without parts, the text stays as it is, with no colon.
std::string Join(std::string text, const std::vector<std::string>& parts) {
  for (std::size_t i = 0; i < parts.size(); ++i) text += (i ? ", " : ": ") + parts[i];
  return text;
}

// Describes everything that the schema declares, in lines like those of the file.
class SchemaText {
 public:
  explicit SchemaText(const reflection::Schema& schema) : schema(schema) {
    for (auto* type : *schema.enums())
      if (!type->is_union()) lines.push_back(Join("enum " + Name(type), Values(*type)));
    for (auto* object : *schema.objects()) AddObject(*object);
    std::ranges::sort(lines);
  }

  std::vector<std::string> lines;

 private:
  template <class T>
  static std::string Name(const T* declared) {
    auto full = declared->name()->str();
    // Cuts off the namespace. For a name without a dot, rfind gives npos, and npos + 1 is 0, so
    // the whole name stays.
    return full.substr(full.rfind('.') + 1);
  }

  static std::vector<std::string> Values(const reflection::Enum& type) {
    std::vector<std::string> values;
    for (auto* value : *type.values()) values.push_back(value->name()->str() + " " + std::to_string(value->value()));
    return values;
  }

  // An index points into the objects or the enums depending on the base type, so Obj has to be
  // tested first. Vectors call this again with their element type, and plain numbers, which have
  // the index -1, get the name of their base type.
  std::string TypeName(const reflection::Type& type, BaseType base) const {
    if (base == BaseType::Vector) return "[" + TypeName(type, type.element()) + "]";
    if (base == BaseType::Obj) return Name(schema.objects()->Get(unsigned(type.index())));
    if (type.index() >= 0) return Name(schema.enums()->Get(unsigned(type.index())));
    return reflection::EnumNameBaseType(base);
  }

  std::vector<std::string> Fields(const reflection::Object& object) const {
    std::vector<const reflection::Field*> fields(object.fields()->begin(), object.fields()->end());
    // Reflection lists fields by name, but their ids decide where they are found in a packet.
    std::ranges::sort(fields, {}, &reflection::Field::id);
    std::vector<std::string> texts;
    for (auto* field : fields) {
      auto text = field->name()->str() + " " + TypeName(*field->type(), field->type()->base_type());
      // A deprecated field still takes up its id, so it leaves a "-" that keeps the later fields
      // in place. Struct fields carry their offset instead, which is why unused ones can be
      // skipped.
      if (!object.is_struct())
        texts.push_back(field->deprecated() ? "-" : text);
      else if (!text.starts_with("unused"))
        texts.push_back(std::to_string(field->offset()) + " " + text);
    }
    return texts;
  }

  std::string Heading(const reflection::Object& object) const {
    auto name = Name(&object);
    if (object.is_struct())
      return "struct " + name + " " + std::to_string(object.bytesize()) + " " + std::to_string(object.minalign());
    // A table is a packet if a union has a member of the same name, whose value is then the
    // packet's code.
    for (auto* type : *schema.enums())
      for (auto* value : *type->values())
        if (type->is_union() && value->name()->str() == name)
          return "packet " + std::to_string(value->value()) + " " + name;
    return "table " + name;
  }

  void AddObject(const reflection::Object& object) { lines.push_back(Join(Heading(object), Fields(object))); }

  const reflection::Schema& schema;
};

}  // namespace

TEST(Schema, MatchesTheServersPackets) {
  std::vector<std::string> spoken;
  std::istringstream file(Engine::ReadFile("tests/net/wire_format.txt").value());
  for (std::string line; std::getline(file, line);)
    if (!line.starts_with('#')) spoken.push_back(line);
  // set_difference needs both lists in the same order; SchemaText sorts its own. A line that
  // differs turns up in both results, once in each wording.
  std::ranges::sort(spoken);

  auto compiled = PacketTool().CompiledSchema();
  auto declared = SchemaText(*reflection::GetSchema(compiled.data())).lines;

  std::vector<std::string> missing, surplus;
  std::ranges::set_difference(spoken, declared, std::back_inserter(missing));
  std::ranges::set_difference(declared, spoken, std::back_inserter(surplus));
  EXPECT_EQ(missing, std::vector<std::string>());
  EXPECT_EQ(surplus, std::vector<std::string>());
}
