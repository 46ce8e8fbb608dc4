/*
 * Fills the wardrobe's lists with owned looks and clothes, and keeps the mark on their rows up to
 * date. A list builds its elements from the models on a refresh. A row that gets an element shows
 * its icon and subscribes to the models that decide whether it is selected. Since rows are reused,
 * these subscriptions last only as long as the row shows that element.
 */
#include "game/character/screens/wardrobe_lists.h"

#include <algorithm>

#include "game/data/model/contents_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"

namespace Game {

// ---------- rows ----------

void WardrobeElementUI::OnCreate() { ClickBy(*button); }

void WardrobeElementUI::OnDeallocated() {
  disposables.Clear();
  ClearIcon();
}

void WardrobeElementUI::Follow(int id, const Engine::Observable<Engine::Unit>& changes,
                               std::function<bool()> isSelected) {
  Object().SetName(std::to_string(id));
  // A row can get another element without being deallocated, through `Reload`. Without this, the
  // old element's subscriptions would go on setting the mark. It also means that `AlsoFollow` must
  // come after `Follow`.
  disposables.Clear();
  AlsoFollow(changes, [this, isSelected] { panelSelected->SetActive(isSelected()); });
}

void WardrobeElementUI::AlsoFollow(const Engine::Observable<Engine::Unit>& changes, std::function<void()> show) {
  disposables.Own(changes.Subscribe([show] { show(); }));
}

void CharacterAppearanceElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto& model = *static_cast<CharacterAppearanceElement&>(*newElement).Model;
  panelIcon->Set(model);
  auto user = ModelManager::Instance().ShareUserModel();
  auto isSelected = [user, design = model.Design] {
    auto* tried = user->AppearanceEquipPreviewModel->Get(design->Type);
    // A look that is being tried on hides the equipped one of its type: with A equipped and B
    // tried on, only B is marked. Without one, the equipped look counts.
    return tried ? tried->Design == design : user->AppearanceEquipModel.IsEquipped(design);
  };
  Follow(model.Design->Id, user->AppearanceEquipPreviewModel->Changed.Observe(), isSelected);
}

void CharacterCostumeElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto& design = static_cast<CharacterCostumeElement&>(*newElement).model->Design;
  imageIcon->Set(design->GetIconPath(), true);
  auto user = ModelManager::Instance().ShareUserModel();
  auto& tried = *user->CostumeEquipPreviewModel;
  auto contents = user->ContentsStorageModel->Get();
  auto isSelected = [user, &tried, contents, design] {
    // Compares designs and not serial numbers, so two owned pieces of the same design are both
    // marked.
    if (tried.Get(design->Type) == design) return true;
    auto worn = contents->CostumeEquipModel.Get(design->Type);
    // What the player wears counts only while its type isn't hidden in the preview.
    return worn && worn->Design == design && !tried.GetHiddenTypes().contains(design->Type);
  };
  // Either model can change the result, so the row follows both.
  Follow(design->Id, tried.Changed.Observe().Merge(contents->CostumeEquipModel.Changed.Observe()), isSelected);
}

// ---------- lists ----------

void ScrollViewCharacterAppearance::Set() {
  // There may be no view yet, and then there is nothing to refresh.
  if (View) View->Refresh();
}

void ScrollViewCharacterAppearance::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<CharacterAppearanceElement>> elements;
  if (refresh)
    for (auto& model : ModelManager::Instance().Appearances().Get())
      if (model->Design->Type == Category) elements.push_back(std::make_shared<CharacterAppearanceElement>(model));
  onDone(std::move(elements), true);
}

void ScrollViewCharacterCostume::Set() {
  // `Set` can be called while the list is hidden. The flag lets `OnEnable` start following later,
  // and keeps it from doing so before the first `Set`.
  isSet = true;
  if (IsPresent()) Follow();
}

void ScrollViewCharacterCostume::Follow() {
  if (!isSet) return;
  auto& tried = *ModelManager::Instance().GetUserModel().CostumeEquipPreviewModel;
  // Each change of the tried clothes requests the elements again. `OnDisable` ends this, so a
  // hidden list does no work.
  disposable = tried.Changed.Observe().Subscribe([this] {
    if (View) View->Refresh();
  });
}

void ScrollViewCharacterCostume::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<CharacterCostumeElement>> elements;
  if (refresh)
    for (auto& [serial, model] : ModelManager::Instance().Costumes().Get())
      if (Category == CostumeCategory::All || model->Design->UICategory() == Category)
        elements.push_back(std::make_shared<CharacterCostumeElement>(model));
  std::ranges::reverse(elements);  // they are sorted by serial number, the oldest first
  onDone(std::move(elements), true);
}

}  // namespace Game
