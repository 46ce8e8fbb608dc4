#pragma once
#include <algorithm>
#include <cstdint>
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

// In FlatBuffers 23.5, `CreateVectorOfStructs` puts an odd number of two-byte structs in the wrong place. So small
// structs are copied into a vector that is created without content.
template <class T>
auto CreateStructs(flatbuffers::FlatBufferBuilder& builder, const std::vector<T>& list) {
  if constexpr (sizeof(T) < 4) {
    std::uint8_t* bytes = nullptr;
    auto structs = builder.CreateUninitializedVectorOfStructs(list.size(), reinterpret_cast<T**>(&bytes));
    std::copy_n(reinterpret_cast<const std::uint8_t*>(list.data()), list.size() * sizeof(T), bytes);
    return structs;
  } else {
    return builder.CreateVectorOfStructs(list);
  }
}

// The game servers expect a client's lists of structs in reverse order.
template <class T>
auto CreateStructList(flatbuffers::FlatBufferBuilder& builder, std::vector<T> list) {
  std::ranges::reverse(list);
  return CreateStructs(builder, list);
}

inline std::string ToText(const flatbuffers::String* text) { return text ? text->str() : ""; }

}  // namespace Tavi
