/*
 * Shows an adapter's elements in a scroll rect, with one proxy per loaded element and a pooled row
 * only for those in or near use. `Refresh` rebuilds or reuses the proxies and preloads some rows.
 * After that, each late update may load one more element and then moves rows between the pool and
 * the proxies as they enter and leave the viewport. `elementUIProxy` follows the adapter's order,
 * and `withRows` remembers which proxies may hold a row. Selection is kept by identifier, so it
 * outlives both rows and reloads.
 */
#include "ui/list/recycled_scroll_view.h"

#include <algorithm>
#include <map>

#include "core/ui_events.h"
#include "engine/canvas/layout.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "engine/ticks.h"
#include "engine/timers.h"
#include "ui/list/scroll_rect_custom.h"

namespace Tavi {

using Engine::Rect;
using Engine::RectTransform;
using Engine::Vector2;

void RecycledScrollView::OnCreate() {
  if (isMultiSelectable) multiSelectable.Set(true);
  scrollRect = Object().Get<ScrollRectCustom>();
  if (!adapter || !elementUIPool || !scrollRect || !scrollRect->Content()) return SetEnabled(false);
  adapter->View = *this;
  elementUIPool->Object().SetParent(&scrollRect->Content()->Object(), false);
  elementUIPool->Object().SetActive(false);
  // The larger count wins: 20 to preload and a reserve of 5 make 20 rows.
  elementUIPool->Reserve(std::max(preloadingCount, poolReserveCount));
  if (elementUIDefault) elementUIDefault->SetActive(false);
}

void RecycledScrollView::OnStart() {
  auto* shown = scrollToFirstTarget ? scrollToFirstTarget.Get() : &Object();
  // `StartWith` makes the list jump to its first element right now too, not just when it is shown
  // again.
  OnUIShowAsObservable(shown)
      .StartWith({})
      .Subscribe([this] {
        if (EnableScrollToFirst) ScrollToFirst();
      })
      .AddTo(this);
  if (refreshOnStart) Refresh();
}

void RecycledScrollView::Setup(RecycledScrollViewAdapter& source, RecycledScrollViewElementUI& rowTemplate,
                               int preload) {
  adapter = source;
  elementUIPool = rowTemplate;
  preloadingCount = preload;
}

RectTransform& RecycledScrollView::Pivot() const { return elementPivot ? *elementPivot : *scrollRect->Content(); }

// ---------- loading ----------

void RecycledScrollView::Refresh(bool clear) {
  if (!scrollRect) {
    refreshOnStart = true;  // the list was never active, so it isn't set up yet
    return;
  }
  // The drag ends after a failure as well, otherwise the list would stay held by it.
  adapter->Refresh([this, clear](bool success) {
    if (success) FinishRefresh(clear);
    scrollRect->EndDrag();
  });
}

void RecycledScrollView::FinishRefresh(bool clear) {
  if (clear || adapter->GetElementCount() == 0)
    Clear(false);
  else
    ReloadKeepingIdentity();
  // With 20 to preload and 12 proxies, up to 8 more are loaded. A `ListAdapterBase` still counts
  // as requesting here, so the loop stops at the end of its stored elements instead of asking for
  // more.
  for (int missing = preloadingCount - int(elementUIProxy.size()); missing > 0 && LoadNext(true);) --missing;
  for (int i = 0; i < std::min(preloadingCount, int(elementUIProxy.size())); ++i)
    if (elementUIProxy[i]->CreateUI(*this, *elementUIPool)) withRows.push_back(elementUIProxy[i]);
  // Works on a copy because `SelectById` changes the set. Selecting again also hands the reloaded
  // elements to the subscribers.
  for (auto& id : std::set(selectedElementIds)) SelectById(id, true);
  if (elementUIDefault) elementUIDefault->SetActive(adapter->GetElementCount() == 0);
}

// Reuses the rows of elements that are still in the list, in their new order.
void RecycledScrollView::ReloadKeepingIdentity() {
  std::map<ElementId, Engine::Ref<Proxy>> known;
  for (auto& proxy : elementUIProxy) known.emplace(proxy->Element()->GetIdentifier(), proxy);
  elementUIProxy.clear();
  // No more proxies than before are made here: with 30 known and 50 elements, the other 20 are
  // left to `LoadNext`.
  int count = std::min(int(known.size()), adapter->GetElementCount());
  for (int index = 0; index < count; ++index) {
    // Index 0 passes -1, whose successor is position 0.
    auto element = adapter->RequestNext(index - 1, false);
    if (!element) break;
    auto found = known.find(element->GetIdentifier());
    Engine::Ref<Proxy> proxy = found == known.end() ? nullptr : found->second;
    // What remains in `known` after the loop has no place in the new list and is destroyed.
    if (found != known.end()) known.erase(found);
    try {
      if (proxy)
        proxy->Reload(*this, element);
      else
        proxy = Proxy::Create(Pivot(), *elementUIPool, element);
      proxy->Object().SetSiblingIndex(index);
      elementUIProxy.push_back(proxy);
    } catch (const std::exception& error) {
      Engine::Log::Exception(error);
      if (proxy) proxy->DestroyWithUI();
    }
  }
  for (auto& [id, proxy] : known) proxy->DestroyWithUI();
}

void RecycledScrollView::Clear(bool withAdapter) {
  if (withAdapter) adapter->Clear();
  for (auto& proxy : std::exchange(elementUIProxy, {}))
    if (proxy) proxy->DestroyWithUI();
  withRows.clear();
  scrollRect->Content()->SetAnchoredPosition({});
}

void RecycledScrollView::Remove(const ElementPtr& element) {
  // A `ListAdapterBase` lowers the `Seq` of all later elements. The proxies share these elements,
  // so `LoadNext` still continues from the right place.
  if (adapter) adapter->Remove(element->Seq);
  auto found = std::find_if(elementUIProxy.begin(), elementUIProxy.end(),
                            [&](auto& proxy) { return proxy->Element() == element; });
  if (found == elementUIProxy.end()) return;
  (*found)->DestroyWithUI();
  elementUIProxy.erase(found);
}

void RecycledScrollView::AddProxy(const ElementPtr& element) {
  elementUIProxy.emplace_back(Proxy::Create(Pivot(), *elementUIPool, element));
}

bool RecycledScrollView::HasEnoughAhead() const {
  // Measures how far the content reaches past the viewport's end. If the viewport's bottom is at
  // -600 and the content's at -1500, 900 are left, which is less than 1080, so another element is
  // loaded.
  Rect view = scrollRect->Viewport().Rect(), content = InViewport(*scrollRect->Content());
  if (scrollRect->vertical) return view.min.y - content.min.y >= ContentPreloadSizeY;
  return content.Max().x - view.Max().x >= ContentPreloadSizeX;
}

bool RecycledScrollView::LoadNext(bool forced) {
  if (!forced && !IgnorePreloadSize && HasEnoughAhead()) return false;
  auto last = elementUIProxy.empty() ? std::nullopt : std::optional(elementUIProxy.back()->Element()->Seq);
  auto element = adapter->RequestNext(last, false);
  if (!element) return false;
  AddProxy(element);
  if ((forced || disableIncremental) && elementUIProxy.back()->CreateUI(*this, *elementUIPool))
    withRows.push_back(elementUIProxy.back());
  return true;
}

// ---------- the frame ----------

void RecycledScrollView::OnLateUpdate() {
  // The layout is rebuilt at once because `CheckVisibility` measures the new proxy's place right
  // after.
  if (!disableIncremental && LoadNext(false)) Engine::Layout::Rebuild(scrollRect->Content()->Object());
  CheckVisibility();
  if (edgeBegin && edgeEnd) UpdateEdges();
}

Rect RecycledScrollView::InViewport(const RectTransform& rect) const {
  auto& space = scrollRect->Viewport().Object();
  // Corners 0 and 2 serve as the lowest and highest point. In the viewport's own space, rows and
  // content can be compared with its rectangle directly.
  auto corners = rect.WorldCorners();
  Vector2 min = space.ToLocal(corners[0]).XY(), max = space.ToLocal(corners[2]).XY();
  return {min, max - min};
}

// Rows lie in order along the list, so a binary search finds the first visible one.
std::pair<std::size_t, std::size_t> RecycledScrollView::VisibleRange() {
  Rect view = scrollRect->Viewport().Rect();
  bool down = scrollRect->vertical;
  auto boundsOf = [&](const Engine::Ref<Proxy>& proxy) { return InViewport(*proxy->Object().Rect()); };
  auto isBefore = [&](const Engine::Ref<Proxy>& proxy) {
    // A vertical list runs towards smaller y. In a viewport from -600 to 0, a row whose bottom is
    // at 0 or above comes before the view, and one whose top is at -600 or below comes after it.
    Rect row = boundsOf(proxy);
    return down ? row.min.y >= view.Max().y : row.Max().x <= view.min.x;
  };
  auto isAfter = [&](const Engine::Ref<Proxy>& proxy) {
    Rect row = boundsOf(proxy);
    return down ? row.Max().y <= view.min.y : row.min.x >= view.Max().x;
  };
  // Usually, the first visible row is the same as in the last frame.
  auto begin = elementUIProxy.begin(), last = elementUIProxy.end(), first = begin + std::min(firstSeen, last - begin);
  // The old index still holds if the row in front of it lies before the view and the row at it
  // doesn't. Otherwise, the whole list is searched. The index was limited to the list's size
  // above, as the list may have become shorter.
  if ((first != begin && !isBefore(first[-1])) || (first != last && isBefore(*first)))
    first = std::partition_point(begin, last, isBefore);
  firstSeen = first - begin;
  auto end = first;
  while (end != elementUIProxy.end() && !isAfter(*end)) ++end;
  return {std::size_t(first - elementUIProxy.begin()), std::size_t(end - elementUIProxy.begin())};
}

void RecycledScrollView::CheckVisibility() {
  Rect view = scrollRect->Viewport().Rect();
  auto isSeen = [&](Proxy& proxy) { return InViewport(*proxy.Object().Rect()).Overlaps(view); };
  // Drops proxies that were destroyed or have given their row back since the last check.
  std::erase_if(withRows, [](auto& proxy) { return !proxy || !proxy->ElementUI(); });
  for (std::size_t i = 0; i < withRows.size(); ++i)
    if (!isSeen(*withRows[i]) && withRows[i]->DestoryUI() && lazyCheckVisibility) return;
  // Rows were given back first, so the ones needed now can reuse them. With `lazyCheckVisibility`,
  // one call gives back or creates a single row at most.
  auto [first, end] = VisibleRange();
  for (std::size_t i = first; i < end; ++i) {
    auto proxy = elementUIProxy[i];
    if (!isSeen(*proxy) || !proxy->CreateUI(*this, *elementUIPool)) continue;
    withRows.push_back(proxy);
    if (lazyCheckVisibility) return;
  }
}

void RecycledScrollView::UpdateEdges() {
  Rect view = scrollRect->Viewport().Rect(), content = InViewport(*scrollRect->Content());
  // The margin of 0.1 keeps rounding from showing an edge: content that sticks out by 0.05 counts
  // as fitting.
  edgeBegin->SetActive(view.min.x > content.min.x + 0.1f || content.Max().y - 0.1f > view.Max().y);
  edgeEnd->SetActive(content.Max().x - 0.1f > view.Max().x || content.min.y + 0.1f < view.min.y);
}

// ---------- selection ----------

void RecycledScrollView::SetIsMultiSeletable(bool on) {
  multiSelectable.Set(on);
  Deselect();
}

void RecycledScrollView::SelectByElement(const ElementPtr& element, bool selected) {
  SelectById(element ? element->GetIdentifier() : ElementId(), selected);
}

void RecycledScrollView::SelectById(const ElementId& id, bool selected) {
  bool isNone = std::holds_alternative<std::monostate>(id);
  if (!multiSelectable.Value()) {
    if (isNone) return Deselect();
    // The id is kept even if the adapter doesn't know it yet. Its row then appears selected once
    // it is loaded, but `onSelect` fires only for a known element.
    selectedElementIds = {id};
    // Loops over a copy, as `OnSelected` runs the row's own code, which may change the list.
    for (auto& proxy : std::vector(elementUIProxy))
      if (proxy && proxy->ElementUI()) proxy->ElementUI()->OnSelected(proxy->Element()->GetIdentifier() == id);
    if (auto element = adapter->Find(id)) onSelect.Set({element, true});
    return;
  }
  auto element = isNone ? nullptr : adapter->Find(id);
  // Unlike single selection, multi-selection ignores an empty or unknown id.
  if (!element) return;
  if (selected)
    selectedElementIds.insert(id);
  else
    selectedElementIds.erase(id);
  if (auto* row = GetElementUI(element)) row->OnSelected(selected);
  onSelect.Set({element, selected});
}

void RecycledScrollView::Deselect() {
  selectedElementIds.clear();
  for (auto& proxy : std::vector(elementUIProxy))
    if (proxy && proxy->ElementUI()) proxy->ElementUI()->OnSelected(false);
  onSelect.Set({nullptr, false});
}

RecycledScrollView::Proxy* RecycledScrollView::GetElementUIProxyByIdentifier(const ElementId& id) const {
  for (auto& proxy : elementUIProxy)
    if (proxy->Element()->GetIdentifier() == id) return proxy;
  return nullptr;
}

RecycledScrollViewElementUI* RecycledScrollView::GetElementUIByIdentifier(const ElementId& id) const {
  auto* proxy = GetElementUIProxyByIdentifier(id);
  // Null means either that the element isn't loaded or that it has no row at the moment.
  return proxy ? proxy->ElementUI() : nullptr;
}

RecycledScrollViewElementUI* RecycledScrollView::GetElementUI(const ElementPtr& element) const {
  for (auto& proxy : elementUIProxy)
    if (proxy->Element() == element) return proxy->ElementUI();
  return nullptr;
}

void RecycledScrollView::ForEachElementAction(
    const std::function<void(const ElementPtr&)>& elementAction,
    const std::function<void(RecycledScrollViewElementUI*)>& uiElementAction) {
  // The copy lets an action remove elements during the loop. Proxies destroyed by then are
  // skipped, and `uiElementAction` gets null for an element without a row.
  for (auto& proxy : std::vector(elementUIProxy)) {
    if (!proxy) continue;
    elementAction(proxy->Element());
    if (uiElementAction) uiElementAction(proxy->ElementUI());
  }
}

// ---------- scrolling by code ----------

void RecycledScrollView::ScrollToFirst() { scrollRect->SetContentAnchoredPosition({}); }

void RecycledScrollView::ScrollTo(const ElementId& id) {
  // An earlier scroll must end before the flag is set, or its `Finally` could reset the flag while
  // this one still waits.
  disposableScroll.Dispose();
  IgnorePreloadSize = true;
  // While the flag is set, each late update can load another element regardless of the distance,
  // until the id has a proxy. The delay then gives the new proxy time to be laid out.
  disposableScroll = Engine::EveryFrame()
                         .StartWith({})
                         .Filter([this, id] { return GetElementUIProxyByIdentifier(id) != nullptr; })
                         .First()
                         .DelayFrames()
                         .Finally([this] { IgnorePreloadSize = false; })
                         .Subscribe([this, id] {
                           // Looks the proxy up again, since it may have gone during the delay.
                           if (auto* proxy = GetElementUIProxyByIdentifier(id)) ScrollTo(*proxy);
                         });
}

void RecycledScrollView::ScrollTo(Proxy& proxy) {
  auto* content = scrollRect->Content();
  Engine::Layout::Rebuild(content->Object());
  Vector2 view = scrollRect->Viewport().Size(), size = InViewport(*content).size;
  Rect row = InViewport(*proxy.Object().Rect());
  Vector2 from = content->AnchoredPosition();
  // Moves the content by the row's distance from the middle. In a viewport 600 high, a row 84 high
  // with its top at -1000 needs y = 0 - 258 + 1000 = 742 from a start of 0, which puts its top at
  // -258 and its middle at -300.
  Vector2 to{from.x + (view.x - row.size.x) / 2 - row.min.x, from.y - (view.y - row.size.y) / 2 - row.Max().y};
  // Keeps the content from leaving a gap at either end: 2000 of content in a viewport of 600 allow
  // y from 0 to 1400. Content that fits stays at 0.
  to.x = std::clamp(to.x, std::min(view.x - size.x, 0.f), 0.f);
  to.y = std::clamp(to.y, 0.f, std::max(size.y - view.y, 0.f));

  constexpr double length = 0.5;
  double start = Engine::Clock::Current().Time();
  disposableScroll = Engine::EveryFrame()
                         .Map([=, this] {
                           float t = Engine::Clamp01(float((Engine::Clock::Current().Time() - start) / length));
                           // Slows down towards the end: after half the time, three quarters of
                           // the way are done.
                           scrollRect->SetContentAnchoredPosition(Engine::Lerp(from, to, 1 - (1 - t) * (1 - t)));
                           return t >= 1;
                         })
                         .Filter([](bool done) { return done; })
                         .First()
                         .Subscribe();
}

Engine::Observable<RecycledScrollViewElementUI*> RecycledScrollView::GetElementUIByIdentifierWithScroll(
    const ElementId& id) {
  // A row exists only near the viewport, so the scroll has to bring the element there before the
  // search below can find it. It starts with this call, not with the subscription.
  ScrollTo(id);
  return Engine::EveryFrame()
      .StartWith({})
      .Map([this, id] { return GetElementUIByIdentifier(id); })
      .Filter([](RecycledScrollViewElementUI* row) { return row != nullptr; })
      .First();
}

}  // namespace Tavi
