#pragma once
#include <vector>

#include "engine/ref.h"

namespace Engine {

class RectTransform;

// The canvas objects whose place, size, siblings or content changed since the last layout.
class LayoutQueue {
 public:
  static LayoutQueue& Current();

  void Add(RectTransform& rect);
  std::vector<Ref<RectTransform>> Take() { return std::move(changed); }
  bool IsEmpty() const { return changed.empty(); }

 private:
  std::vector<Ref<RectTransform>> changed;
};

}  // namespace Engine
