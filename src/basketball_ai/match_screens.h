// What the match world shows between two plays.
#pragma once
#include <memory>
#include <string>

#include "basketball/match/court_objects.h"
#include "core/singleton_manager.h"
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "ui/loading.h"
#include "ui/ui.h"

namespace Packet {
// A declaration is enough for the shared pointer in UIBasketBallEnd::Set; code that reads the
// packet's fields needs the full definition.
struct BasketballEndServerNotify;
}

namespace Game {

class WorldObjectBasketBall;

// One line. The match takes it away again: the back key doesn't.
class MatchNotice : public Tavi::UIUser {
 public:
  FIELDS(UIUser, textMessage)
  void OnStart() override;

 protected:
  // The text's key; none for a text that comes with `Set`.
  virtual std::string Key() const { return ""; }
  // Protected, so that a derived notice can write a text of its own from its Set.
  Engine::Child<Engine::Text> textMessage;
};

// Needs no Set: MatchNotice::OnStart looks up the text under the key, as for each notice here that
// overrides Key.
class UIMatchingWaitingReenter : public MatchNotice {
 public:
  FIELDS(MatchNotice)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::MatchingWaitingReenter; }
  std::string Key() const override { return "ui_match_reenter"; }
};

// Overrides no Key, so the text doesn't come from OnStart: whoever shows this notice has to call
// Set as well.
class UIBasketBallEntry : public MatchNotice {
 public:
  FIELDS(MatchNotice)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::BasketBallEntry; }
  // The teams of the current match.
  void Set();
};

class UIBasketBallEffectGameStart : public MatchNotice {
 public:
  FIELDS(MatchNotice)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::BasketBallEffectGameStart; }
  std::string Key() const override { return "ui_match_start"; }
};

class UIBasketBallEffectAttackDefenseChange : public MatchNotice {
 public:
  FIELDS(MatchNotice)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::BasketBallEffectAttackDefenseChange; }
  std::string Key() const override { return "ui_match_change"; }
};

class UIBasketBallEffectGoalIn : public MatchNotice {
 public:
  FIELDS(MatchNotice)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::BasketBallEffectGoalIn; }
  std::string Key() const override { return "ui_match_goal"; }
  // The kind of goal makes no difference to the text, which comes from the key.
  void Set(BasketBallGoalEffect) {}
};

// Concerns the time of one attack; the notice after this one has a separate key for the time of
// the match.
class UIBasketBallEffectAttackTimeOver : public MatchNotice {
 public:
  FIELDS(MatchNotice)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::BasketBallEffectAttackTimeOver; }
  std::string Key() const override { return "ui_match_attack_over"; }
};

class UIBasketBallEffectTimeOver : public MatchNotice {
 public:
  FIELDS(MatchNotice)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::BasketBallEffectTimeOver; }
  std::string Key() const override { return "ui_match_time_over"; }
};

// The outcome is known only to the caller, so there is no key here, and MatchNotice::OnStart
// doesn't write over what Set has put there.
class UIBasketBallEffectGameOver : public MatchNotice {
 public:
  FIELDS(MatchNotice)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::BasketBallEffectGameOver; }
  void Set(bool victory);
};

class UIBasketBallEffectGameOverBuzzerBeater : public MatchNotice {
 public:
  FIELDS(MatchNotice)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::BasketBallEffectGameOverBuzzerBeater; }
  // Needs the shooter's name besides the outcome. The string is only borrowed for the call, so it
  // must be copied if it is to be used later.
  void Set(bool victory, const std::string& shooterName);
};

// The one notice here with a button, which is why it has an OnStart of its own beside the
// inherited one.
class UIBasketBallEnd : public MatchNotice {
 public:
  FIELDS(MatchNotice, buttonExit)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::BasketBallEnd; }
  // The packet is shared and const: the screen can hold on to it without a copy, and can't change
  // it for others who hold it too.
  void Set(const std::shared_ptr<const Packet::BasketballEndServerNotify>& packet, bool test);
  void OnStart() override;

 private:
  // Static, so it touches no field of the screen, and a click handler can call it without
  // capturing the screen.
  static void Exit();
  Engine::Child<Engine::Button> buttonExit;
};

// Where a player picks a game. So far it leads straight into one.
class UIBasketBallTeamLobby : public Tavi::UIUser {
 public:
  FIELDS(UIUser, textMessage, buttonPlay, buttonBack)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::BasketBallTeamLobby; }
  void Set() {}
  void OnStart() override;

 private:
  void Play();

  // Its own field, not the one of MatchNotice: this lobby derives from UIUser directly, so neither
  // the lookup by key nor the disabled back button of the notices reaches it.
  Engine::Child<Engine::Text> textMessage;
  Engine::Child<Engine::Button> buttonPlay, buttonBack;
};

// Stays until everybody is on the court.
class UILoadingBasketBall : public Tavi::UIUser,
                            public Tavi::IInitableUI,
                            public Tavi::IUILoading,
                            public Tavi::ISingleton {
 public:
  FIELDS(UIUser)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::LoadingBasketBall; }
  void Init() override { DisableAndroidBackButton(); }
  void AddRate(float value) override { currentValue += value; }
  void SetRate(float value) override { currentValue = value; }
  void OnDestroySingleton() override {}

 private:
  float currentValue = 0;
};

}  // namespace Game
