/*
 * Leads from the racing lobby into the search for a race. Play pushes the waiting screen and calls
 * its Set, which starts the change of world; Cancel asks the server first and goes back only if it
 * agrees.
 */
#include "character/racing/race_lobby.h"

#include "core/localization_manager.h"
#include "engine/scene_object.h"
#include "flow/world/matching_requests.h"
#include "flow/world/world_manager.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager, Tavi::UIUserType;

static std::string Text(const char* key) { return Tavi::LocalizationManager::Instance().GetString(key); }

void UITeamLobby::OnStart() {
  UI::OnStart();
  textMessage->SetText(Text("ui_racing_lobby"));
  buttonBack->Clicked().Subscribe([] { UIManager::Instance().Back(); }).AddTo(this);
  buttonPlay->Clicked()
      .Subscribe([] {
        auto& waiting = UIManager::Instance().Push(UIUserType::MatchingWaiting, true);
        waiting.Get<UIMatchingWaiting>()->Set(TypeDesign::MatchingMode::Solo_6);
      })
      .AddTo(this);
}

void UIMatchingWaiting::OnStart() {
  UI::OnStart();
  DisableAndroidBackButton();
  textMessage->SetText(Text("ui_racing_search"));
  buttonCancel->Clicked().Subscribe([this] { Cancel(); }).AddTo(this);
}

void UIMatchingWaiting::Set(TypeDesign::MatchingMode mode) {
  auto& worlds = WorldManager::Instance();
  // An earlier refusal may have hidden the button, so each search brings it back.
  buttonCancel->Object().SetActive(true);
  // An older change of world is called off before the new one is asked for.
  worlds.CancelChangeWorld();
  worlds.SetLastPlayerPoint();
  worlds.ChangeWorldForMatch(Packet::ContentsType::Racing, -1, int(mode));
}

// Too late once the race is being formed.
void UIMatchingWaiting::Cancel() {
  cancelling.Follow(PacketHandlerWorld::MatchingWaitingCancelClient().Tap([this](bool isCancelled) {
    if (isCancelled)
      UIManager::Instance().Back();
    else
      buttonCancel->Object().SetActive(false);
  }));
}

// Has neither a cancel button nor the back button, so other code must close it.
void UIMatchingWaitingOtherPlayer::OnStart() {
  UI::OnStart();
  DisableAndroidBackButton();
  textMessage->SetText(Text("ui_racing_wait"));
}

}  // namespace Game
