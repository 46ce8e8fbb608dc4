/*
 * Cuts the text of a FIELDS list into names and passes each field with its name to the visitor.
 */
#include "engine/fields.h"

namespace Engine {

void FieldVisitor::Each(const char* names, const Field* list, std::size_t count) {
  std::string_view rest = names;
  for (std::size_t i = 0; i < count; ++i) {
    auto end = rest.find(',');
    Field field = list[i];
    field.name = rest.substr(0, end);
    // The text looks like "a, b", so names after a comma start with a space.
    field.name.remove_prefix(std::min(field.name.find_first_not_of(" \n"), field.name.size()));
    Visit(field);
    rest = end == rest.npos ? "" : rest.substr(end + 1);
  }
}

std::vector<Field> FieldsOfRecord(const FieldType& type, void* record) {
  FieldCollector collector;
  type.visit(record, collector);
  return std::move(collector.found);
}

}  // namespace Engine
