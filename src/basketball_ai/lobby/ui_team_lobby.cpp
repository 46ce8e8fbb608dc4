/*
 * Prepares a player for a game and starts the search for others. Set makes the chosen contents the
 * current entry of the user's storage and fills title, modes and preview to match; hiding the
 * screen takes that entry off again. Play reads the selected mode at the click, not before, and
 * hands it to the waiting screen pushed on top.
 */
#include "basketball_ai/lobby/ui_team_lobby.h"

#include "basketball_ai/lobby/ui_matching_waiting.h"
#include "data/model/contents_models.h"
#include "data/model/model_manager.h"
#include "data/model/user_model.h"
#include "engine/scene_object.h"
#include "ui/screens/ui_manager_extension.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager, Tavi::UIUserType;

void UITeamLobby::OnStart() {
  UIUser::OnStart();
  UIManagerExtension::UseEmptyCamera(*this);
  buttonBack->Clicked().Subscribe([] { UIManager::Instance().Back(); }).AddTo(this);
  buttonPlay->Clicked().Subscribe([this] { Match(panelMatchingMode->SelectedMode); }).AddTo(this);
}

void UITeamLobby::Set(Packet::ContentsType contentsType) {
  auto& contents = *ModelManager::Instance().GetUserModel().ContentsStorageModel;
  contents.Back();  // never two that are remembered: the earliest would come back first
  // Has to precede the preview below: a character with the PreviewContents animator looks up its
  // pose by the storage's current entry.
  contents.Push({contentsType, TypeDesign::GetContentsPositionRange(contentsType).first});
  // For a storage of another class the cast gives null and the costumes are left alone.
  if (auto* mine = dynamic_cast<CharacterContentsStorageModelMine*>(&contents)) mine->UpdateUnsettedCostumes();
  textMatchName->SetText(TypeDesign::GetContentsName(contentsType));
  panelMatchingMode->Set(contentsType);
  panelCharacterPreview->CreatePlayerPreview(CharacterObjectBase::TemplateType::PreviewContents,
                                             CharacterObjectBase::AnimatorType::PreviewContents,
                                             CharacterObjectBase::Preview);
}

// Not on the way into the game: then another screen only covers it.
void UITeamLobby::OnUIHide() {
  auto& models = ModelManager::Instance();
  if (models.IsInitialized()) models.GetUserModel().ContentsStorageModel->Back();
}

void UITeamLobby::Match(TypeDesign::MatchingMode mode) {
  UIManager::Instance().Push(UIUserType::MatchingWaiting, true).Get<UIMatchingWaiting>()->Set(mode);
}

}  // namespace Game
