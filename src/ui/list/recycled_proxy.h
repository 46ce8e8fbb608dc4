#pragma once
#include "ui/list/recycled_element.h"

namespace Engine {
class RectTransform;
}

namespace Tavi {

// Keeps the space of a loaded element in its list, and has a row view only while it is visible.
class RecycledScrollViewElementUIProxy : public Engine::Component {
 public:
  FIELDS(Engine::Component)

  static RecycledScrollViewElementUIProxy& Create(Engine::RectTransform& parent, RecycledScrollViewElementUI& pool,
                                                  const ElementPtr& data);
  const ElementPtr& Element() const { return element; }
  RecycledScrollViewElementUI* ElementUI() const { return elementUI; }

  void Reload(RecycledScrollView& view, const ElementPtr& data);
  // Both return whether a row view was taken from the pool or given back.
  bool CreateUI(RecycledScrollView& view, RecycledScrollViewElementUI& pool);
  bool DestoryUI();
  void DestroyWithUI();

 private:
  ElementPtr element;
  Engine::Ref<RecycledScrollViewElementUI> elementUI;
};

}  // namespace Tavi
