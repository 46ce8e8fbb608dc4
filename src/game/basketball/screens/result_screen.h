// The result of a match: who has won, what each player has done, and how the city's ranking changes.
#pragma once
#include <memory>
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "net/schema/basketball.h"
#include "ui/list/recycled_adapter.h"
#include "ui/ui.h"
#include "ui/widgets/image_dynamic.h"

namespace Game {

class PanelEventNotification;
class UserModel;

// The data of one row. Request creates new elements on each refresh, and BasketBallResultElementUI
// displays them.
struct BasketBallResultElement : Tavi::RecycledScrollViewElement {
  // A row of random numbers, for testers.
  static std::shared_ptr<BasketBallResultElement> CreateForTest(bool isMine, bool isMyTeam, bool isMvp);
  // The address of the model identifies a player even after the rows have been rebuilt. Rows for
  // testers have no model and use their own address, so they stay distinct from each other.
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(Model ? Model.get() : (const void*)this); }

  // Null in rows for testers.
  std::shared_ptr<UserModel> Model;
  bool IsMine = false, IsMyTeam = false;
  Packet::BasketballResultStatPacketInfo Result;
};

class BasketBallResultElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, m_imagePositionIcon, m_imageMine, textUserName, textScore, textRebound, textBlock,
         textSteal, textAssist, textLooseBall, panelMVP)

 private:
  // Runs again when the widget is given another element, so every part has to be set, or hidden,
  // each time.
  void Set(const Tavi::ElementPtr& newElement) override;

  Engine::Child<Tavi::ImageDynamic> m_imagePositionIcon;
  // Both may be missing in a layout; Set checks them before use.
  Engine::Ref<Engine::SceneObject> m_imageMine, panelMVP;
  Engine::Child<Engine::Text> textUserName, textScore, textRebound, textBlock, textSteal, textAssist, textLooseBall;
};

// The players of one team.
class ScrollBasketBallResult : public Tavi::SimpleRecycledScrollViewAdapter<BasketBallResultElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<BasketBallResultElement>, m_isHome)
  using PacketPtr = std::shared_ptr<const Packet::BasketballEndServerNotify>;
  void Set(const PacketPtr& packet, bool test);

 private:
  void Request(bool refresh, Done onDone) override;

  // m_isHome comes from the field list, as no method here assigns it. It decides which team this
  // list shows.
  bool m_isHome = false, m_test = false;
  // Kept after Set, because the rows are only built when Request is called.
  PacketPtr m_packet;
};

class UIBasketBallEnd : public Tavi::UIUser {
 public:
  FIELDS(UIUser, textScoreHome, textScoreAway, panelHomeVictory, panelHomeLose, panelAwayVictory, panelAwayLose,
         buttonExit, m_imageVictory, m_imageLose, scrollBasketBallResults, textRankingScore, textRewardScore,
         ImageScoreUp, ImageScoreDown, m_eventNotification)
  // Testers can show the screen without a packet.
  void Set(const std::shared_ptr<const Packet::BasketballEndServerNotify>& packet, bool test);
  void OnStart() override;

 private:
  void ShowResult(int home, int away);
  // Counts the player's score in the city's ranking up or down.
  void RankingScoreEffect(int rankingScore, int rewardScore);
  void Count(int value, int last);
  void Exit();

  Engine::Child<Engine::Text> textScoreHome, textScoreAway, textRankingScore, textRewardScore;
  Engine::Ref<Engine::SceneObject> panelHomeVictory, panelHomeLose, panelAwayVictory, panelAwayLose;
  // These images are optional, unlike the texts above, which are used without a check.
  Engine::Ref<Engine::SceneObject> m_imageVictory, m_imageLose, ImageScoreUp, ImageScoreDown;
  Engine::Child<Engine::Button> buttonExit;
  std::vector<Engine::Ref<ScrollBasketBallResult>> scrollBasketBallResults;
  Engine::Ref<PanelEventNotification> m_eventNotification;
  // Holds the one pending timer of the ranking effect. Each stage replaces the previous one, and a
  // new Set replaces a count that is still running.
  Engine::SerialSubscription counting;
  // Set stores it for Exit, which runs much later.
  bool isTest = false;
};

}  // namespace Game
