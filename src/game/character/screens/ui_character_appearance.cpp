#include "game/character/screens/ui_character_appearance.h"

#include <algorithm>

#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/screens/ui_manager_extension.h"
#include "net/connection_manager.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Observable, Engine::Unit;

void UICharacterAppearance::OnStart() {
  UIUser::OnStart();
  UIManagerExtension::UseEmptyCamera(*this);
  Tavi::OnUIHideAsObservable(&Object()).Subscribe([this] { disposables.Dispose(); }).AddTo(this);
  InitButtons();
  panelCharacterAppearance->Init();
  panelCharacterCostume->Init();
}

void UICharacterAppearance::InitButtons() {
  SetCustomBackButtonHandler([this] { ClickButtonBack(); });
  buttonBack->Clicked().Subscribe([this] { ClickButtonBack(); }).AddTo(this);
  panelCharacterCostume->Shown.AsObservable()
      .Subscribe([this] { panelCharacterPreview->Focus(PanelCharacterPreview::Full); })
      .AddTo(this);
}

// Drops what the player has only tried on in a shop. Clothes are always reset, since the player's own ones stay hidden
// even after the shop's are taken off.
static void DropWhatShopsShowed() {
  auto& store = ModelManager::Instance();
  auto& looks = *store.GetUserModel().AppearanceEquipPreviewModel;
  if (!std::ranges::all_of(looks.Get(), [&](auto& item) { return store.Appearances().IsOwned(*item.Design); }))
    looks.Clear();
  store.GetUserModel().CostumeEquipPreviewModel->Clear();
}

// Saves the clothes or the looks that the player has changed. Each tab is saved when the player leaves it, so there is
// normally only one of them to save.
static Observable<Unit> Apply() {
  if (PanelCharacterCostume::IsChanged()) return PanelCharacterCostume::CharacterStyleChangeClient();
  if (PanelCharacterAppearance::IsChanged()) return PanelCharacterAppearance::CharacterAppearanceChangeClient();
  return Observable<Unit>::Return({});
}

void UICharacterAppearance::Set() {
  DropWhatShopsShowed();
  panelCharacterPreview->CreatePlayerPreview(CharacterObjectBase::TemplateType::Preview,
                                             CharacterObjectBase::AnimatorType::PreviewIdle,
                                             CharacterObjectBase::Preview);
  // The new figure only notices changes. Looks that couldn't be saved the last time are put on again, so that it shows
  // them.
  auto& looks = *ModelManager::Instance().GetUserModel().AppearanceEquipPreviewModel;
  for (auto& item : looks.Get()) looks.Equip(item.Design, item.Color);
  panelCharacterAppearance->Set(*panelCharacterPreview);
  // Skips the tab that is already open.
  disposables = tabPanelSelect->OnTabChangedAsObservable().Skip(1).Subscribe(
      [this] { Apply().Subscribe([] {}, [](std::exception_ptr) {}).AddTo(this); });
  panelCharacterCostume->Set();
}

void UICharacterAppearance::ClickButtonBack() {
  auto close = [this] { Tavi::UIManager::Instance().Close(GetId()); };
  // Without a connection, the player can try again. A server that is there but doesn't accept the changes must not keep
  // the player in the wardrobe.
  auto giveUp = [close](std::exception_ptr) {
    if (!Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World)) return;
    auto& user = ModelManager::Instance().GetUserModel();
    user.AppearanceEquipPreviewModel->Clear();
    user.CostumeEquipPreviewModel->Clear();
    close();
  };
  Apply().Subscribe(close, giveUp).AddTo(this);
}

}  // namespace Game
