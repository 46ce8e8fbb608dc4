/*
 * Finds the toggles in its tree and the pages under the body, and pairs them by index. Each page
 * follows the value stream of its toggle, so selecting a tab means no more than switching its
 * toggle on.
 */
#include "ui/widgets/tab_bar.h"

#include <algorithm>

#include "core/ui_events.h"
#include "engine/scene_object.h"

namespace Tavi {

void TabBar::OnCreate() {
  for (auto* toggle : Object().GetAllInTree<ToggleCustom>(true)) toggles.emplace_back(toggle);
  if (body)
    for (auto* page : body->Children()) bodys.emplace_back(page);
}

void TabBar::OnStart() {
  // This comes before the subscriptions below, whose first value then sets each page to the right
  // state.
  if (selectFirstTabWhenStart) SelectFirstTab();
  if (selectFirstTabWhenHide) OnUIHideAsObservable(&Object()).Subscribe([this] { SelectFirstTab(); }).AddTo(this);
  for (std::size_t i = 0; i < std::min(toggles.size(), bodys.size()); ++i)
    toggles[i]
        ->OnValueChangedAsObservable()
        .Subscribe([page = bodys[i]](bool on) {
          if (!page) return;
          // Only a page that is still active is told. The false that a hidden page gets on
          // subscription sends no event.
          if (page->IsActiveSelf() && !on) ExecuteEventsCustom::TabBarDeselected(*page);
          page->SetActive(on);
        })
        .AddTo(this);
}

void TabBar::SelectFirstTab() {
  for (auto& toggle : toggles)
    if (toggle && toggle->Object().IsActiveSelf()) return toggle->SetIsOn(true);
}

Engine::Observable<Engine::Unit> TabBar::OnTabChangedAsObservable() const {
  std::vector<Engine::Observable<bool>> all;
  for (auto& toggle : toggles)
    if (toggle) all.push_back(toggle->OnValueChangedAsObservable());
  // A change of tabs gives a false and a true. Only the true counts.
  return Engine::Merge(all).Filter([](bool on) { return on; }).AsUnit();
}

void TabBar::LockTab(ToggleCustom* toggleLocked) {
  // Brings back tabs that an earlier lock has hidden, perhaps this very one.
  UnlockTab();
  if (std::find(toggles.begin(), toggles.end(), toggleLocked) == toggles.end()) return;
  toggleLocked->SetIsOn(true);
  for (auto& toggle : toggles)
    if (toggle && toggle != toggleLocked) toggle->Object().SetActive(false);
}

void TabBar::UnlockTab() {
  for (auto& toggle : toggles)
    if (toggle) toggle->Object().SetActive(true);
}

}  // namespace Tavi
