#include "engine/layout_queue.h"

#include "engine/class_wide.h"
#include "engine/rect_transform.h"

namespace Engine {

LayoutQueue& LayoutQueue::Current() { return ClassWide<LayoutQueue>(); }

void LayoutQueue::Add(RectTransform& rect) { changed.push_back(rect); }

}  // namespace Engine
