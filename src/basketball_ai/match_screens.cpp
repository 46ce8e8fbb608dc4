#include "basketball_ai/match_screens.h"

#include "core/localization_manager.h"
#include "data/model/contents_models.h"
#include "data/model/model_manager.h"
#include "data/model/user_model.h"
#include "engine/scene_object.h"
#include "flow/world/world_manager.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager;

static std::string Text(const char* key) { return Tavi::LocalizationManager::Instance().GetString(key); }

void MatchNotice::OnStart() {
  UI::OnStart();
  DisableAndroidBackButton();
  if (auto key = Key(); !key.empty()) textMessage->SetText(Text(key.c_str()));
}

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
