#pragma once
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "ui/list/recycled_element.h"

namespace Tavi {

// Provides the elements of a list.
class RecycledScrollViewAdapter : public Engine::Component {
 public:
  FIELDS(Engine::Component)

  Engine::Ref<RecycledScrollView> View;

  virtual void Refresh(std::function<void(bool success)> onDone) = 0;
  // The element after `lastSeq` or, with `prev`, before it. Null if there is none, or if it has to be requested first.
  virtual ElementPtr RequestNext(std::optional<int> lastSeq, bool prev) = 0;
  virtual ElementPtr Find(const ElementPtr& element) = 0;
  virtual ElementPtr Find(const ElementId& id) = 0;
  virtual int GetElementCount() = 0;
  virtual void Remove(int seq) = 0;
  virtual void Clear() = 0;
  virtual bool IsLast() = 0;
};

// Stores the elements, so that a list of the game only has to request them. Without a file that lays the list out, this
// also creates its view.
class ListAdapterBase : public RecycledScrollViewAdapter {
 public:
  FIELDS(RecycledScrollViewAdapter)

  void Refresh(std::function<void(bool success)> onDone) override;
  ElementPtr RequestNext(std::optional<int> lastSeq, bool prev) override;
  ElementPtr Find(const ElementPtr& element) override;
  ElementPtr Find(const ElementId& id) override;
  int GetElementCount() override { return int(list.size()); }
  void Remove(int seq) override;
  void Clear() override;
  bool IsLast() override { return isLast; }
  void OnMadeForField() override;

 protected:
  // The class of its rows, for lists that no file lays out.
  virtual const Engine::ComponentClass* RowClass() const { return nullptr; }
  using Elements = std::optional<std::vector<ElementPtr>>;
  virtual void RequestElements(bool refresh, std::function<void(Elements, bool isLast)> onDone) = 0;
  // Logs and drops an element whose identifier is in the list already.
  void StoreElement(const ElementPtr& data);

  std::vector<ElementPtr> list;

 private:
  void Ask(bool refresh, const std::function<void(Elements, bool isLast)>& onDone);

  std::map<ElementId, ElementPtr> byId;
  bool isRequesting = false, isLast = false;
};

template <class T>
class SimpleRecycledScrollViewAdapter : public ListAdapterBase {
 public:
  FIELDS(ListAdapterBase)

  void Store(const std::shared_ptr<T>& data) { StoreElement(data); }
  std::shared_ptr<T> GetLastData() const { return list.empty() ? nullptr : std::static_pointer_cast<T>(list.back()); }

 protected:
  using Done = std::function<void(std::optional<std::vector<std::shared_ptr<T>>>, bool isLast)>;
  // Requests the start of the list with `refresh`, otherwise the page after the stored elements. No result means that
  // the request has failed.
  virtual void Request(bool refresh, Done onDone) = 0;

 private:
  void RequestElements(bool refresh, std::function<void(Elements, bool)> onDone) override {
    Request(refresh, [onDone](std::optional<std::vector<std::shared_ptr<T>>> result, bool last) {
      onDone(result ? Elements(std::in_place, result->begin(), result->end()) : std::nullopt, last);
    });
  }
};

}  // namespace Tavi
