#pragma once
#include "ui/list/recycled_element.h"

namespace Engine {
class RectTransform;
}

namespace Tavi {

// Holds the place of a loaded element, with a row view only while it is seen.
class RecycledScrollViewElementUIProxy : public Engine::Component {
 public:
  FIELDS(Engine::Component)

  static RecycledScrollViewElementUIProxy& Create(Engine::RectTransform& parent, RecycledScrollViewElementUI& pool,
                                                  const ElementPtr& data);
  const ElementPtr& Element() const { return element; }
  RecycledScrollViewElementUI* ElementUI() const { return elementUI; }

  void Reload(RecycledScrollView& view, const ElementPtr& data);
  // Both say whether a row was taken or returned.
  bool CreateUI(RecycledScrollView& view, RecycledScrollViewElementUI& pool);
  bool DestoryUI();
  void DestroyWithUI();

 private:
  ElementPtr element;
  Engine::Ref<RecycledScrollViewElementUI> elementUI;
};

}  // namespace Tavi
