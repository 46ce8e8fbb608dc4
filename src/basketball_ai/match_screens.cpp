#include "basketball_ai/match_screens.h"

#include "basketball/match/world_object_basketball.h"
#include "character/character_object_default.h"
#include "core/localization_manager.h"
#include "data/model/contents_models.h"
#include "data/model/model_manager.h"
#include "data/model/user_model.h"
#include "engine/render/rich_text.h"
#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "flow/city/cbt_event_panels.h"
#include "flow/world/world_manager.h"
#include "net/schema/basketball.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager;

static std::string Text(const char* key) { return Tavi::LocalizationManager::Instance().GetString(key); }

void MatchNotice::OnStart() {
  UI::OnStart();
  DisableAndroidBackButton();
  if (auto key = Key(); !key.empty()) textMessage->SetText(Text(key.c_str()));
}

void UIBasketBallEntry::Set() {
  std::string ours, theirs;
  auto* match = dynamic_cast<WorldObjectBasketBall*>(WorldManager::Instance().CurrentWorld());
  if (match)
    for (auto* player : match->GetPlayers()) {
      auto& names = player->IsMyTeam(*match->GetMatchPlayer()) ? ours : theirs;
      names += (names.empty() ? "" : ", ") + Engine::WithoutTags(player->Parent()->Model()->UserName);
    }
  textMessage->SetText(ours + "\n" + Engine::Format(Text("ui_match_entry"), theirs));
}

void UIBasketBallEffectGameOver::Set(bool victory) {
  textMessage->SetText(Text(victory ? "ui_match_victory" : "ui_match_defeat"));
}

void UIBasketBallEffectGameOverBuzzerBeater::Set(bool, const std::string& shooterName) {
  textMessage->SetText(Engine::Format(Text("ui_match_buzzer_beater"), Engine::WithoutTags(shooterName)));
}

// ---------- the end ----------

void UIBasketBallEnd::OnStart() {
  UI::OnStart();
  SetCustomBackButtonHandler(Exit);
  buttonExit->Clicked().Subscribe(Exit).AddTo(this);
}

void UIBasketBallEnd::Set(const std::shared_ptr<const Packet::BasketballEndServerNotify>& packet, bool) {
  textMessage->SetText(packet ? Engine::Format("{0} : {1}", packet->HomeScore(), packet->AwayScore()) : "");
  for (auto* event : Object().GetAllInTree<PanelEventNotification>()) event->Show();
}

void UIBasketBallEnd::Exit() { WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::WorldServer, 0); }

// ---------- the way in ----------

void UIBasketBallTeamLobby::OnStart() {
  UI::OnStart();
  textMessage->SetText(Text("ui_match_lobby"));
  buttonPlay->Clicked().Subscribe([this] { Play(); }).AddTo(this);
  buttonBack->Clicked().Subscribe([] { UIManager::Instance().Back(); }).AddTo(this);
}

void UIBasketBallTeamLobby::Play() {
  using enum TypeDesign::ContentsPosition;
  constexpr auto contents = Packet::ContentsType::Basketball;
  // What a player is in the match, they are from here on.
  ModelManager::Instance().GetUserModel().ContentsStorageModel->Push({contents, BasketBall_PointGuard});
  auto& worlds = WorldManager::Instance();
  worlds.CancelChangeWorld();
  worlds.SetLastPlayerPoint();
  worlds.ChangeWorldForMatch(contents, int(BasketBall_PointGuard), int(TypeDesign::MatchingMode::Team_3on3));
}

}  // namespace Game
