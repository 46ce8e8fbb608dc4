#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "flatbuffers/flatbuffers.h"

namespace Tavi {

// A list that a packet may leave out.
template <class T, class F>
void ForEach(const flatbuffers::Vector<T>* list, F action) {
  if (list)
    for (auto entry : *list) action(entry);
}

// The game servers take a client's lists of structs from the back: its first stands last on the wire.
template <class T>
auto CreateStructList(flatbuffers::FlatBufferBuilder& builder, std::vector<T> list) {
  std::ranges::reverse(list);
  return builder.CreateVectorOfStructs(list);
}

inline std::string ToText(const flatbuffers::String* text) { return text ? text->str() : ""; }

}  // namespace Tavi
