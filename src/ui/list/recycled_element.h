#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <variant>

#include "ui/list/scene_object_pool.h"

namespace Engine {
class Button;
}

namespace Tavi {

class RecycledScrollView;

// Identifies an element within its list. The empty state stands for no element.
using ElementId = std::variant<std::monostate, std::int64_t, std::string>;

// The model behind a row.
class RecycledScrollViewElement {
 public:
  virtual ~RecycledScrollViewElement() = default;
  virtual ElementId GetIdentifier() const = 0;

  int Seq = 0;  // its place in the adapter's list
};
using ElementPtr = std::shared_ptr<RecycledScrollViewElement>;

// The view of a row, which is reused for one element after another.
class RecycledScrollViewElementUI : public SceneObjectPool<RecycledScrollViewElementUI> {
 public:
  FIELDS(SceneObjectPool<RecycledScrollViewElementUI>)

  const ElementPtr& Element() const { return element; }
  RecycledScrollView* ScrollView() const { return scrollView; }
  void SetElement(RecycledScrollView& view, const ElementPtr& newElement, bool selected);
  void ReloadElement(RecycledScrollView& view, const ElementPtr& newElement, bool selected);

  // The size of the element's row. Unless overridden, all rows have the template's size.
  virtual Engine::Vector2 GetSize(const RecycledScrollViewElement& element);

 protected:
  friend class RecycledScrollView;
  // Makes the button count as a click on the row.
  void ClickBy(Engine::Button& button);
  virtual void Set(const ElementPtr& newElement) = 0;
  virtual void Reload(const ElementPtr&, const ElementPtr&) {}
  virtual void OnSelected(bool) {}

 private:
  ElementPtr element;
  Engine::Ref<RecycledScrollView> scrollView;
};

}  // namespace Tavi
