/*
 * Gives each loaded element a lightweight object that takes up its space in the list, whether or
 * not a row is shown in it. `CreateUI` borrows a row from the pool and fills it, and `DestoryUI`
 * gives it back. The element stays with the proxy meanwhile, so the same content can be shown
 * again later.
 */
#include "ui/list/recycled_proxy.h"

#include "engine/log.h"
#include "engine/rect_transform.h"
#include "ui/list/recycled_scroll_view.h"

namespace Tavi {

RecycledScrollViewElementUIProxy& RecycledScrollViewElementUIProxy::Create(Engine::RectTransform& parent,
                                                                           RecycledScrollViewElementUI& pool,
                                                                           const ElementPtr& data) {
  auto& object = Engine::SceneObject::Create("row", &parent.Object());
  auto& rect = object.Add<Engine::RectTransform>();
  auto& like = *pool.Object().Rect();
  // The size is asked from the template for this element, so the space is right before a row
  // exists.
  rect.Set(like.AnchorMin(), like.AnchorMax(), like.AnchoredPosition(), pool.GetSize(*data));
  auto& proxy = object.Add<RecycledScrollViewElementUIProxy>();
  proxy.element = data;
  return proxy;
}

void RecycledScrollViewElementUIProxy::Reload(RecycledScrollView& view, const ElementPtr& data) {
  element = data;
  if (elementUI) elementUI->ReloadElement(view, data, view.IsSelected(data->GetIdentifier()));
}

bool RecycledScrollViewElementUIProxy::CreateUI(RecycledScrollView& view, RecycledScrollViewElementUI& pool) {
  if (elementUI) return false;
  auto& row = pool.Allocate(&Object(), false, true);
  try {
    row.SetElement(view, element, view.IsSelected(element->GetIdentifier()));
  } catch (const std::exception& error) {
    Engine::Log::Exception(error);
    // The row goes back and `elementUI` stays empty, so a later call tries again.
    row.Deallocate();
    return true;
  }
  row.Object().SetLocalRotation({});
  row.Object().SetLocalScale({1, 1, 1});
  row.Object().Rect()->Stretch();
  row.Object().SetActive(true);
  elementUI = row;
  return true;
}

bool RecycledScrollViewElementUIProxy::DestoryUI() {
  if (!elementUI) return false;
  elementUI->Deallocate();
  elementUI = nullptr;
  return true;
}

void RecycledScrollViewElementUIProxy::DestroyWithUI() {
  // The row returns to the pool first, so that it isn't lost with the proxy's object.
  DestoryUI();
  Object().Destroy();
}

}  // namespace Tavi
