#include "engine/canvas/layout.h"

#include <algorithm>

#include "engine/layout_queue.h"
#include "engine/log.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"

namespace Engine {

namespace {

template <class Interface, class F>
void ForTree(SceneObject& object, F call) {
  if (!object.IsActive() || object.IsDoomed()) return;
  auto all = object.GetAll<Interface>();
  // Components that size the object itself come first, since the others fill it.
  if constexpr (std::is_same_v<Interface, LayoutPlacer>)
    std::stable_partition(all.begin(), all.end(), [](auto* placer) { return placer->PlacesItself(); });
  for (auto* each : all)
    if (dynamic_cast<Component*>(each)->IsPresent()) try {
        call(*each);
      } catch (const std::exception& error) {
        Log::Exception(error);
      }
  for (std::size_t i = 0; i < object.Children().size(); ++i) ForTree<Interface>(*object.Children()[i], call);
}

void LayoutDone(SceneObject& object) {
  if (object.Rect()) object.Rect()->LayoutDone();
  for (auto* child : object.Children()) LayoutDone(*child);
}

// Returns the object from which the layout has to be updated. When an object's content has changed, it may want another
// size. Then its parent has to place all its children again, and so on upwards.
SceneObject& TopOf(SceneObject& object) {
  auto* top = &object;
  for (auto* parent = object.Parent();
       parent && parent->Rect() && top->Get<LayoutSizes>() && parent->Get<LayoutPlacer>(); parent = parent->Parent())
    top = parent;
  return *top;
}

float Ask(const SceneObject& object, int axis, float (LayoutSizes::*size)(int)) {
  float best = -1;
  int priority = 0;
  for (auto* source : object.GetAll<LayoutSizes>()) {
    if (!dynamic_cast<Component*>(source)->IsPresent()) continue;
    float wanted = (source->*size)(axis);
    if (wanted < 0 || (best >= 0 && source->LayoutPriority() < priority)) continue;
    best = source->LayoutPriority() == priority ? std::max(best, wanted) : wanted;
    priority = source->LayoutPriority();
  }
  return best;
}

}  // namespace

void Layout::Rebuild(SceneObject& tree) {
  ForTree<LayoutListener>(tree, [](auto& listener) { listener.OnBeforeLayout(); });
  for (int axis : {0, 1}) ForTree<LayoutPlacer>(tree, [&](auto& placer) { placer.PlaceAlong(axis); });
  LayoutDone(tree);
  ForTree<LayoutListener>(tree, [](auto& listener) { listener.OnAfterLayout(); });
}

void Layout::Update() {
  // A layout may change others. Those that never settle continue in the next frame.
  for (int round = 0; round < 8 && !LayoutQueue::Current().IsEmpty(); ++round)
    for (RectTransform* rect : LayoutQueue::Current().Take())
      if (rect && rect->LayoutIsDirty()) Rebuild(TopOf(rect->Object()));
}

float Layout::MinSize(const SceneObject& object, int axis) { return Ask(object, axis, &LayoutSizes::MinSize); }

float Layout::PreferredSize(const SceneObject& object, int axis) {
  float preferred = Ask(object, axis, &LayoutSizes::PreferredSize);
  return preferred < 0 ? MinSize(object, axis) : std::max(preferred, MinSize(object, axis));
}

float Layout::FlexibleSize(const SceneObject& object, int axis) {
  return Ask(object, axis, &LayoutSizes::FlexibleSize);
}

void LayoutElement::SetMinHeight(float value) {
  if (minHeight == value) return;
  minHeight = value;
  if (auto* rect = Object().Rect()) rect->MarkLayoutDirty();
}

void FitToContent::PlaceAlong(int axis) {
  if (!(axis ? vertical : horizontal)) return;
  float wanted = Layout::PreferredSize(Object(), axis);
  auto* rect = Object().Rect();
  if (wanted < 0 || !rect || rect->Size()[axis] == wanted) return;
  Vector2 size = rect->Size();
  size[axis] = wanted;
  rect->SetSize(size);
}

}  // namespace Engine
