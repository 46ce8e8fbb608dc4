#pragma once
#include <string>

#include "flatbuffers/flatbuffers.h"

namespace Tavi {

// A list that a packet may leave out.
template <class T, class F>
void ForEach(const flatbuffers::Vector<T>* list, F action) {
  if (list)
    for (auto entry : *list) action(entry);
}

inline std::string ToText(const flatbuffers::String* text) { return text ? text->str() : ""; }

}  // namespace Tavi
