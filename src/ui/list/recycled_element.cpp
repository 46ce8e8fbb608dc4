/*
 * Ties a reusable row view to its current element and list: `SetElement` fills it through `Set`,
 * `ReloadElement` updates it through `Reload`, and clicks go to the list.
 */
#include "ui/list/recycled_element.h"

#include "engine/canvas/button.h"
#include "engine/rect_transform.h"
#include "ui/list/recycled_scroll_view.h"

namespace Tavi {

void RecycledScrollViewElementUI::SetElement(RecycledScrollView& view, const ElementPtr& newElement, bool selected) {
  scrollView = view;
  element = newElement;
  Set(element);
  OnSelected(selected);
}

void RecycledScrollViewElementUI::ReloadElement(RecycledScrollView& view, const ElementPtr& newElement, bool selected) {
  auto before = std::exchange(element, newElement);
  scrollView = view;
  Reload(element, before);
  OnSelected(selected);
}

Engine::Vector2 RecycledScrollViewElementUI::GetSize(const RecycledScrollViewElement&) {
  return Object().Rect()->SizeDelta();
}

void RecycledScrollViewElementUI::ClickBy(Engine::Button& button) {
  // The element is read at the time of the click, so a reused row reports the one it shows then.
  button.Clicked()
      .Subscribe([this] {
        if (scrollView) scrollView->Click(element);
      })
      .AddTo(this);
}

}  // namespace Tavi
