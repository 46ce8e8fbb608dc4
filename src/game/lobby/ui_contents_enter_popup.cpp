/*
 * Shows the selected game's name, image and ranking, and opens its lobby when the player enters.
 * `OnUIShow` first calls `Set`, which subscribes to the ranking model, and only then asks the
 * server for the rank, so a change that the answer brings to the model is shown.
 */
#include "game/lobby/ui_contents_enter_popup.h"

#include "core/config.h"
#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "game/city/world_object_city.h"
#include "game/lobby/ui_basketball_team_lobby.h"
#include "game/lobby/ui_team_lobby.h"
#include "game/ranking/ranking_requests.h"
#include "game/screens/ui_manager_extension.h"
#include "net/connection_manager.h"
#include "rules/design/design_table.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Packet::ContentsType;
using Tavi::UIManager, Tavi::UIUserType;

// The screen on which players meet before the game.
static UIUserType LobbyOf(ContentsType type) {
  return type == ContentsType::Basketball ? UIUserType::BasketBallTeamLobby : UIUserType::TeamLobby;
}

static std::optional<ContentsType> Selected() { return UIManagerExtension::Instance().SelectedContentsType.Value(); }

void UIContentsEnterPopup::OnStart() {
  UIUser::OnStart();
  UIManagerExtension::UseInputAction(*this, m_inputAction, false);
  m_buttonEnter->Clicked().Subscribe([this] { Enter(); }).AddTo(this);
}

void UIContentsEnterPopup::Enter() {
  // Read again at the click, as the selection can be empty by then.
  auto type = Selected();
  if (!type) return;
  auto& lobby = UIManager::Instance().Push(LobbyOf(*type), true);
  // The two lobbies are set up differently, so each type is looked up and used only if the pushed
  // screen has it.
  if (auto* general = lobby.Get<UITeamLobby>()) general->Set(*type);
  if (auto* basketball = lobby.Get<UIBasketBallTeamLobby>()) basketball->Set();
}

void UIContentsEnterPopup::OnUIShow() {
  auto type = Selected();
  if (!type) return;
  Set(*type);
  auto ranked = ContentsRankingInfoStorageModel::ContensTypeToRankingType(*type);
  // Otherwise the popup keeps showing what the ranking model already holds.
  if (ranked && Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World))
    asking.Follow(PacketHandlerWorld::MyRankingClient(*ranked));
}

void UIContentsEnterPopup::Set(ContentsType contentsType) {
  int number = int(contentsType);
  // Must come before the early return below, or the ranking of the previous game could still write
  // into the texts.
  disposable.Dispose();
  // No button if `FindUI` knows no lobby for the game, since `Enter` would have nothing to open.
  m_buttonEnter->Object().SetActive(UIManager::Instance().FindUI(LobbyOf(contentsType)) != nullptr);
  m_textContentsEnter->SetText(GetString(Engine::Format("ui_contents_inn_name_{0}", number)));
  imageContents->Set(
      Engine::Format("{0}/UI/ContentsImage/contents_{1}.png", Tavi::Config::Catalog::RemotePath, number));
  auto ranked = ContentsRankingInfoStorageModel::ContensTypeToRankingType(contentsType);
  auto* ranking = ranked ? RankingOf(*ranked) : nullptr;
  panelRanking->SetActive(ranking);
  if (!ranking) return;
  disposable = ranking->ChangedMyRanking.Observe().Subscribe([=, this] {
    auto& mine = ranking->MyRanking();
    ShowRanking(mine ? &*mine : nullptr);
  });
}

void UIContentsEnterPopup::ShowRanking(const ContentsRankingUserInfoModel* mine) {
  auto none = GetString("ui_contents_ranking_no_info");
  // Null means that the player has no rank yet, and both texts then say so.
  m_textRanking->SetText(mine ? Engine::Format(" {0}", mine->Ranking) : none);
  m_textRankingScore->SetText(mine ? Engine::Format(" {0}", mine->Score) : none);
}

}  // namespace Game
