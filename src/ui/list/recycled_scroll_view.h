#pragma once
#include <functional>
#include <set>
#include <utility>
#include <vector>

#include "engine/reactive_property.h"
#include "engine/rect_transform.h"
#include "ui/list/recycled_adapter.h"
#include "ui/list/recycled_proxy.h"

namespace Tavi {

class ScrollRectCustom;

// Shows a list of any length with only as many row views as are visible. Elements are requested one by one, up to a
// screen ahead.
class RecycledScrollView : public Engine::Component {
 public:
  FIELDS(Engine::Component, adapter, elementUIPool, elementUIDefault, elementPivot, refreshOnStart, preloadingCount,
         poolReserveCount, lazyCheckVisibility, disableIncremental, edgeBegin, edgeEnd, EnableScrollToFirst,
         scrollToFirstTarget, isMultiSelectable)
  static constexpr int LateOrder = -20;
  static constexpr float ContentPreloadSizeX = 1920, ContentPreloadSizeY = 1080;

  using Proxy = RecycledScrollViewElementUIProxy;
  using Selection = std::pair<ElementPtr, bool>;

  // For lists that no file lays out. Must be called before the view is first active.
  void Setup(RecycledScrollViewAdapter& source, RecycledScrollViewElementUI& rowTemplate, int preload);
  void Refresh(bool clear = false);
  void Clear(bool withAdapter);
  void Remove(const ElementPtr& element);

  Engine::Observable<Selection> OnSelectAsObservable() const { return onSelect.AsObservable(); }
  Engine::Observable<ElementPtr> OnClickAsObservable() const { return onClick.AsObservable(); }
  void Click(const ElementPtr& element) { onClick.OnNext(element); }

  const Engine::ReactiveProperty<bool>& IsMultiSelectable() const { return multiSelectable; }
  void SetIsMultiSeletable(bool on);
  bool IsSelected(const ElementId& id) const { return selectedElementIds.contains(id); }
  void SelectByElement(const ElementPtr& element, bool selected);
  // Without multi-selection the id becomes the only one selected, whatever `selected` says.
  void SelectById(const ElementId& id, bool selected);
  void Deselect();

  Proxy* GetElementUIProxyByIdentifier(const ElementId& id) const;
  RecycledScrollViewElementUI* GetElementUIByIdentifier(const ElementId& id) const;
  RecycledScrollViewElementUI* GetElementUI(const ElementPtr& element) const;
  Engine::Observable<RecycledScrollViewElementUI*> GetElementUIByIdentifierWithScroll(const ElementId& id);
  // Loads more elements until this one is there, then scrolls it to the middle.
  void ScrollTo(const ElementId& id);
  void ScrollTo(Proxy& proxy);
  void ScrollToFirst();
  void ForEachElementAction(const std::function<void(const ElementPtr&)>& elementAction,
                            const std::function<void(RecycledScrollViewElementUI*)>& uiElementAction = nullptr);

  RecycledScrollViewAdapter* Adapter() const { return adapter; }
  ScrollRectCustom* ScrollRect() const { return scrollRect; }
  RecycledScrollViewElementUI* ElementUIPool() const { return elementUIPool; }
  void SetElementUIPool(RecycledScrollViewElementUI& pool) { elementUIPool = pool; }
  const std::vector<Engine::Ref<Proxy>>& Proxies() const { return elementUIProxy; }

  bool EnableScrollToFirst = true;
  bool IgnorePreloadSize = false;  // loads without limit while `ScrollTo` waits for its element

  void OnCreate() override;
  void OnStart() override;
  void OnLateUpdate() override;
  void OnDestroy() override { disposableScroll.Dispose(); }

 private:
  void FinishRefresh(bool clear);
  void ReloadKeepingIdentity();
  void AddProxy(const ElementPtr& element);
  bool LoadNext(bool forced);
  bool HasEnoughAhead() const;
  void CheckVisibility();
  std::pair<std::size_t, std::size_t> VisibleRange();
  Engine::Rect InViewport(const Engine::RectTransform& rect) const;
  Engine::RectTransform& Pivot() const;
  void UpdateEdges();

  Engine::Ref<RecycledScrollViewAdapter> adapter;
  Engine::Ref<RecycledScrollViewElementUI> elementUIPool;
  Engine::Ref<Engine::SceneObject> elementUIDefault, edgeBegin, edgeEnd, scrollToFirstTarget;
  Engine::Ref<Engine::RectTransform> elementPivot;
  bool refreshOnStart = false, lazyCheckVisibility = false, disableIncremental = false;
  int preloadingCount = 0, poolReserveCount = 0;
  bool isMultiSelectable = false;  // the initial value of `multiSelectable`
  Engine::ReactiveProperty<bool> multiSelectable;

  Engine::Ref<ScrollRectCustom> scrollRect;
  std::vector<Engine::Ref<Proxy>> elementUIProxy;
  std::vector<Engine::Ref<Proxy>> withRows;
  std::ptrdiff_t firstSeen = 0;
  std::set<ElementId> selectedElementIds;
  Engine::ReactiveProperty<Selection> onSelect{{nullptr, true}};
  Engine::Subject<ElementPtr> onClick;
  Engine::SerialSubscription disposableScroll;
};

}  // namespace Tavi
