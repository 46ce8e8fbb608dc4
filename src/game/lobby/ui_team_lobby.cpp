/*
 * Sets up the lobby for one kind of contents and keeps the player's choice of position in the
 * contents storage model while it is open. Set picks the first position and hands it to PlayAs,
 * and a click on a row of the position list goes through PlayAs as well, so the model and the
 * preview change together. The play button takes whatever pair is current in the model, remembers
 * it for the next visit, and opens the waiting screen with the selected mode.
 */
#include "game/lobby/ui_team_lobby.h"

#include "engine/scene_object.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/lobby/save_data_contents_position.h"
#include "game/lobby/ui_matching_character_view.h"
#include "game/lobby/ui_matching_waiting.h"
#include "game/screens/ui_manager_extension.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager, Tavi::UIUserType;

// Dereferences the storage model without a check, so the user model must have one before this is
// called.
static auto& Mine() { return *ModelManager::Instance().GetUserModel().ContentsStorageModel; }

void UITeamLobby::OnStart() {
  UIUser::OnStart();
  UIManagerExtension::UseEmptyCamera(*this);
  InitButtons();
}

void UITeamLobby::InitButtons() {
  buttonBack->Clicked().Subscribe([] { UIManager::Instance().Back(); }).AddTo(this);
  buttonPlay->Clicked()
      .Subscribe([this] {
        auto [contents, position] = Mine().Current();
        SaveDataContentsPosition::Remember(contents, position);
        Match(panelMatchingMode->SelectedMode);
      })
      .AddTo(this);
  buttonCharacterView->Clicked()
      .Subscribe([] {
        UIManager::Instance().Push(UIUserType::MatchingCharacterView, true).Get<UIMatchingCharacterView>()->Set();
      })
      .AddTo(this);
}

void UITeamLobby::Set(Packet::ContentsType contentsType) {
  SaveDataContentsPosition::LoadIfNot();
  auto* saved = SaveDataContentsPosition::Content()->TryGet(contentsType);
  // Without a saved position for these contents, the first one of their range is used, so PlayAs
  // has a position to work with in either case.
  auto position = saved ? *saved : TypeDesign::GetContentsPositionRange(contentsType).first;
  textMatchName->SetText(TypeDesign::GetContentsName(contentsType));
  panelMatchingMode->Set(contentsType);
  panelTeamPosition->SetActive(TypeDesign::GetContentsPositionCount(contentsType) > 0);
  if (panelTeamPosition->IsActiveSelf()) ShowPositions({contentsType, position});
  PlayAs({contentsType, position});
}

void UITeamLobby::ShowPositions(ContentsPair chosen) {
  scrollViewTeamPosition->Set(chosen.first, chosen.second);
  choosing = scrollViewTeamPosition->View->OnClickAsObservable().Subscribe(
      [this](const Tavi::ElementPtr& row) { PlayAs(static_cast<TeamPositionElement&>(*row).Info); });
}

// `Back` returns to the earliest position that is remembered. That must be the one from before the lobby, so no other
// one may be remembered.
void UITeamLobby::PlayAs(ContentsPair pair) {
  // Each call takes out the pair of the call before. After clicks on three rows, one pushed pair
  // is left and not three.
  Mine().Back();
  Mine().Push(pair);
  // The cast gives null for a storage model of another type, and the step is skipped. It runs
  // after Push, when the new pair is current, and before the preview is created.
  if (auto* mine = dynamic_cast<CharacterContentsStorageModelMine*>(&Mine())) mine->UpdateUnsettedCostumes();
  panelCharacterPreview->CreatePlayerPreview(CharacterObjectBase::TemplateType::PreviewContents,
                                             CharacterObjectBase::AnimatorType::PreviewContents,
                                             CharacterObjectBase::Preview);
}

// Called when the player leaves the lobby, but not on the way to a game, when another screen only covers it.
void UITeamLobby::OnUIHide() {
  if (ModelManager::Instance().IsInitialized()) Mine().Back();
}

void UITeamLobby::Match(TypeDesign::MatchingMode mode) {
  UIManager::Instance().Push(UIUserType::MatchingWaiting, true).Get<UIMatchingWaiting>()->Set(mode);
}

}  // namespace Game
