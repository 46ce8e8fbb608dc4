/*
 * Lets the player try on clothes before a game. The clothes being tried on live in the user's
 * preview model, not in this screen, so resetting them means clearing that model, whose change
 * then updates the reset button. Going back and changing the tab both pass through `Keep`, which
 * closes the screen only in the first case.
 */
#include "game/lobby/ui_matching_character_view.h"

#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/screens/ui_manager_extension.h"
#include "net/connection_manager.h"
#include "ui/ui_manager.h"

namespace Game {

static auto& TriedOn() { return *ModelManager::Instance().GetUserModel().CostumeEquipPreviewModel; }

void UIMatchingCharacterView::OnStart() {
  UIUser::OnStart();
  UIManagerExtension::UseEmptyCamera(*this);
  SetCustomBackButtonHandler([this] { ClickButtonBack(); });
  buttonBack->Clicked().Subscribe([this] { ClickButtonBack(); }).AddTo(this);
  buttonResetStyle->Clicked().Subscribe([] { TriedOn().Clear(); }).AddTo(this);
  TriedOn()
      .Changed.Observe()
      .Subscribe([this] { buttonResetStyle->SetInteractable(PanelCharacterCostume::IsChanged()); })
      .AddTo(this);
  if (tabPanelSelection) tabPanelSelection->OnTabChangedAsObservable().Subscribe([this] { Keep([] {}); }).AddTo(this);
  panelCharacterCostume->Init();
}

void UIMatchingCharacterView::Set() {
  auto [contents, position] = ModelManager::Instance().GetUserModel().ContentsStorageModel->Current();
  // For game 2, only the child named `room 2` stays active; if no name matches, all of them are
  // hidden.
  for (auto* room : rooms->Children()) room->SetActive(room->Name() == Engine::Format("room {0}", int(contents)));
  textMatchName->SetText(TypeDesign::GetContentsName(contents));
  textPosition->SetText(TypeDesign::GetContentsPositionName(contents, position));
  panelCharacterPreview->CreatePlayerPreview(CharacterObjectBase::TemplateType::Preview,
                                             CharacterObjectBase::AnimatorType::PreviewIdle,
                                             CharacterObjectBase::Preview);
  panelCharacterCostume->Set();
}

void UIMatchingCharacterView::ClickButtonBack() {
  Keep([this] { Tavi::UIManager::Instance().Close(GetId()); });
}

void UIMatchingCharacterView::Keep(std::function<void()> onDone) {
  // With nothing to save, `onDone` runs at once and no request is sent.
  if (!PanelCharacterCostume::IsChanged()) return onDone();
  // Without a connection, the player can try again. A server that is there but doesn't accept the clothes must not keep
  // the player here.
  auto giveUp = [onDone](std::exception_ptr) {
    if (!Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World)) return;
    // Drops the refused clothes, so that they don't stay in the model after the screen closes.
    TriedOn().Clear();
    onDone();
  };
  // The answer can come after `Keep` has returned, so both handlers hold their own copy of
  // `onDone`.
  PanelCharacterCostume::CharacterStyleChangeClient().Subscribe(onDone, giveUp).AddTo(this);
}

}  // namespace Game
