/*
 * Builds a scrolling list on an object that already has its adapter. The object gets a masked
 * viewport, inside it a content that grows with its rows along the scroll axis, and beside it an
 * inactive row template. `BuildList` joins the scroll rect, viewport, content, adapter and
 * template while the object is inactive, and gives the object its former state back at the end.
 */
#include "ui/list/list_builder.h"

#include "engine/canvas/graphic.h"
#include "engine/canvas/stack.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/list/scroll_rect_custom.h"

namespace Tavi {

using Engine::RectTransform;
using Engine::SceneObject;

// Anchors the content at the viewport's top left, as `RecycledScrollView::ScrollTo` expects it.
static RectTransform& MakeContent(SceneObject& viewport, const ListLook& look) {
  auto& object = SceneObject::Create("content", &viewport);
  auto& rect = object.Add<RectTransform>();
  rect.SetPivot({0, 1});
  rect.Set({0, 1}, look.horizontal ? Engine::Vector2{0, 1} : Engine::Vector2{1, 1}, {}, {});
  if (look.horizontal)
    object.Add<Engine::HorizontalLayout>().spacing = look.spacing;
  else
    object.Add<Engine::VerticalLayout>().spacing = look.spacing;
  auto& fit = object.Add<Engine::FitToContent>();
  fit.horizontal = look.horizontal;
  fit.vertical = !look.horizontal;
  return rect;
}

static RecycledScrollViewElementUI& MakeRow(SceneObject& parent, const Engine::ComponentClass& info,
                                            const ListLook& look) {
  auto& object = SceneObject::Create("rowTemplate", &parent);
  object.SetActive(false);
  object.Add<RectTransform>().Set({0, 1}, {0, 1}, {}, look.rowSize);
  // Throws `std::bad_cast` if the class isn't a row view.
  return dynamic_cast<RecycledScrollViewElementUI&>(object.Add(info));
}

RecycledScrollView& BuildList(SceneObject& object, const Engine::ComponentClass& row, const ListLook& look) {
  bool wasActive = object.IsActiveSelf();
  // The view must not become active before `Setup` below: its `OnCreate` disables it if the
  // adapter, the template, the scroll rect or the content is missing.
  object.SetActive(false);
  object.GetOrAdd<RectTransform>();
  auto& viewport = SceneObject::Create("viewport", &object);
  auto& viewRect = viewport.Add<RectTransform>();
  viewRect.SetPivot({0, 1});
  viewRect.Stretch();
  viewport.Add<Engine::RectMask>();
  viewport.Add<Engine::TouchArea>();
  auto& content = MakeContent(viewport, look);
  auto& scroll = object.Add<ScrollRectCustom>();
  scroll.SetContent(&content);
  scroll.SetViewport(&viewRect);
  scroll.horizontal = look.horizontal;
  scroll.vertical = !look.horizontal;
  auto& view = object.Add<RecycledScrollView>();
  view.Setup(*object.Get<RecycledScrollViewAdapter>(), MakeRow(object, row, look), look.preloadingCount);
  object.SetActive(wasActive);
  return view;
}

}  // namespace Tavi
