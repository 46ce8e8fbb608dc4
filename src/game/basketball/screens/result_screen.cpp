/*
 * Fills the end screen of a match from the server's packet, or with random numbers where there is
 * no packet. UIBasketBallEnd::Set passes the data on in turn: the totals to ShowResult, the packet
 * to the lists, and the ranking to a timed effect. Each list keeps the packet and builds its rows
 * in Request, looking up the players in the current match, so that match must still exist by then.
 * The row widgets are reused and overwrite their whole content in Set.
 */
#include "game/basketball/screens/result_screen.h"

#include <algorithm>

#include "engine/random.h"
#include "engine/render/rich_text.h"
#include "engine/scene_object.h"
#include "engine/timers.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/character/character_object_default.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/user_model.h"
#include "game/festival/cbt_event_panels.h"
#include "game/world/world_manager.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/ui_manager.h"

namespace Game {

static constexpr int Most = 99;  // the largest number that testers see
// The upper bound of Range is exclusive, hence the 1 that is added.
static int Anything() { return Engine::Random::Current().Range(0, Most + 1); }

// ---------- the rows ----------

std::shared_ptr<BasketBallResultElement> BasketBallResultElement::CreateForTest(bool isMine, bool isMyTeam,
                                                                                bool isMvp) {
  auto element = std::make_shared<BasketBallResultElement>();
  element->IsMine = isMine;
  element->IsMyTeam = isMyTeam;
  element->Result = {0, Anything(), Anything(), Anything(), Anything(), Anything(), Anything(), 0, 0, isMvp};
  return element;
}

// The element must be a BasketBallResultElement, as the cast isn't checked. A row without a model
// gets a placeholder name and no position icon.
void BasketBallResultElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto& element = static_cast<BasketBallResultElement&>(*newElement);
  auto& result = element.Result;
  if (m_imageMine) m_imageMine->SetActive(element.IsMine);
  if (panelMVP) panelMVP->SetActive(result.Mvp());
  textUserName->SetText(element.Model ? Engine::WithoutTags(element.Model->UserNameEllipsis()) : "가나다라마바사아...");
  textScore->SetText(std::to_string(result.Score()));
  textRebound->SetText(std::to_string(result.Rebound()));
  textBlock->SetText(std::to_string(result.Blocking()));
  textSteal->SetText(std::to_string(result.Steal()));
  textAssist->SetText(std::to_string(result.Assist()));
  textLooseBall->SetText(std::to_string(result.Looseball()));
  // The widget may have shown another player before, so the old icon has to go.
  if (!element.Model) return m_imagePositionIcon->Clear();
  auto [contents, position] = element.Model->ContentsStorageModel->Current();
  m_imagePositionIcon->Set(TypeDesign::GetContentsPositionUIIconPath(contents, position));
}

void ScrollBasketBallResult::Set(const PacketPtr& packet, bool test) {
  // Both values are stored before the refresh, because Request reads them to build the rows.
  m_packet = packet;
  m_test = test;
  View->Refresh(true);
}

// All rows are delivered with a refresh. A request without one gets an empty list, and so does a
// real result without a packet or a current match.
void ScrollBasketBallResult::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<BasketBallResultElement>> rows;
  auto* match = WorldObjectBasketBall::Current();
  if (refresh && m_test)
    for (bool isFirst : {true, false, false})
      rows.push_back(BasketBallResultElement::CreateForTest(m_isHome && isFirst, m_isHome, m_isHome && isFirst));
  if (refresh && !m_test && m_packet && m_packet->StatList() && match)
    for (auto* result : *m_packet->StatList()) {
      auto* player = match->FindPlayer(result->UserIndex());
      // The packet lists both teams, so each list picks its own. Players who are no longer found
      // in the match get no row.
      if (!player || player->IsHomeTeam != m_isHome) continue;
      auto* mine = match->GetMatchPlayer();
      auto row = std::make_shared<BasketBallResultElement>();
      row->Model = player->Parent()->Model();
      row->IsMine = player == mine;
      row->IsMyTeam = mine && player->IsMyTeam(*mine);
      row->Result = *result;
      rows.push_back(std::move(row));
    }
  // Rows with the same user index keep the order in which they were added.
  std::ranges::stable_sort(rows, {}, [](auto& row) { return row->Result.UserIndex(); });
  onDone(std::move(rows), true);
}

// ---------- the screen ----------

void UIBasketBallEnd::OnStart() {
  UIUser::OnStart();
  SetCustomBackButtonHandler([this] { Exit(); });
  buttonExit->Clicked().Subscribe([this] { Exit(); }).AddTo(this);
}

void UIBasketBallEnd::Exit() {
  // A test has no match to leave, so it only closes the screen. After a real match, the way out is
  // a change of world.
  if (isTest) return void(Tavi::UIManager::Instance().Back());
  WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::WorldServer, 0);
}

// The two parameters work independently: a missing packet makes the totals random, while the flag
// makes the rows random and decides what Exit does.
void UIBasketBallEnd::Set(const std::shared_ptr<const Packet::BasketballEndServerNotify>& packet, bool test) {
  isTest = test;
  ShowResult(packet ? packet->HomeScore() : Anything(), packet ? packet->AwayScore() : Anything());
  for (auto& list : scrollBasketBallResults) list->Set(packet, test);
  RankingScoreEffect(packet ? packet->RankingScore() : Anything(), packet ? packet->RewardScore() : Anything());
  if (m_eventNotification) m_eventNotification->Show();
}

// In a draw, the away team counts as the winner.
void UIBasketBallEnd::ShowResult(int home, int away) {
  auto show = [](auto& object, bool shown) {
    if (object) object->SetActive(shown);
  };
  bool isHomeVictory = home > away;
  textScoreHome->SetText(std::to_string(home));
  textScoreAway->SetText(std::to_string(away));
  show(panelHomeVictory, isHomeVictory);
  show(panelHomeLose, !isHomeVictory);
  show(panelAwayVictory, !isHomeVictory);
  show(panelAwayLose, isHomeVictory);
  auto* match = WorldObjectBasketBall::Current();
  auto* mine = match ? match->GetMatchPlayer() : nullptr;
  // Equal flags mean victory for both teams: an away player has false, and so has isHomeVictory
  // when the away team wins. Without a match or an own player, the result shows as lost.
  bool isMyVictory = mine && mine->IsHomeTeam == isHomeVictory;
  show(m_imageVictory, isMyVictory);
  show(m_imageLose, !isMyVictory);
}

// The first number is the score before the reward. With 1200 and -15, 1200 shows at once, the
// reward 15 with the lower arrow after 0.5 seconds, and the count runs from 1.0 to 2.4 seconds,
// down to 1185.
void UIBasketBallEnd::RankingScoreEffect(int rankingScore, int rewardScore) {
  constexpr double pause = 0.5;
  auto color = rewardScore > 0 ? Engine::Color(0, 1, 0) : Engine::Color(1, 0, 0);
  textRankingScore->SetText(std::to_string(rankingScore));
  textRankingScore->SetColor(Engine::Color::White());
  textRewardScore->Object().SetActive(false);
  for (auto* arrow : {&ImageScoreUp, &ImageScoreDown})
    if (*arrow) (*arrow)->SetActive(false);
  // The numbers are captured by value, because this method has returned long before the timer
  // fires.
  auto showReward = [=, this] {
    if (ImageScoreUp) ImageScoreUp->SetActive(rewardScore > 0);
    if (ImageScoreDown) ImageScoreDown->SetActive(rewardScore < 0);
    textRewardScore->SetText(std::to_string(std::abs(rewardScore)));
    textRewardScore->SetColor(color);
    textRewardScore->Object().SetActive(true);
    counting = Engine::After(pause).Subscribe([=, this] {
      textRankingScore->SetColor(color);
      Count(rankingScore, rankingScore + rewardScore);
    });
  };
  counting = Engine::After(pause).Subscribe(showReward);
}

// Takes one step, then starts a timer for the next, so the duration grows with the reward: 60
// points take about 6 seconds. When the last value is reached, no new timer starts.
void UIBasketBallEnd::Count(int value, int last) {
  constexpr double beat = 0.1;
  if (value == last) return;
  value += value < last ? 1 : -1;
  textRankingScore->SetText(std::to_string(value));
  counting = Engine::After(beat).Subscribe([=, this] { Count(value, last); });
}

}  // namespace Game
