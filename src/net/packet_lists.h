#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "flatbuffers/flatbuffers.h"

namespace Tavi {

// The list is null if the packet leaves it out.
template <class T, class F>
void ForEach(const flatbuffers::Vector<T>* list, F action) {
  if (list)
    for (auto entry : *list) action(entry);
}

// The game servers expect a client's lists of structs in reverse order.
template <class T>
auto CreateStructList(flatbuffers::FlatBufferBuilder& builder, std::vector<T> list) {
  std::ranges::reverse(list);
  return builder.CreateVectorOfStructs(list);
}

inline std::string ToText(const flatbuffers::String* text) { return text ? text->str() : ""; }

}  // namespace Tavi
