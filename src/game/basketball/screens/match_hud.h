// The controls and displays of a running match.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/canvas/text.h"
#include "engine/subscription.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/screens/panel_basketball_navigation.h"
#include "ui/list/recycled_adapter.h"
#include "ui/ui.h"
#include "ui/widgets/buttons.h"

namespace Game {

// A button that acts as soon as it is touched, not when the finger is lifted.
class MatchButton : public Tavi::ButtonCustom {
 public:
  FIELDS(ButtonCustom)
  Engine::Observable<Engine::Unit> Pressed() const { return pressed.AsObservable(); }
  // Emits for how many seconds the button was held.
  Engine::Observable<float> Released() const { return released.AsObservable(); }
  bool IsHeld() const { return isHeld; }

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnDisable() override;

 private:
  Engine::Subject<Engine::Unit> pressed;
  Engine::Subject<float> released;
  bool isHeld = false;
};

// The controls of a match. A button only shows in the situations that it is for. The match decides what a touch does.
class UIBasketBallMain : public Tavi::UIUser {
 public:
  FIELDS(UIUser, inputAction, buttonShoot, buttonBlock, buttonRebound, buttonPass, buttonPassRequest, buttonSteal,
         buttonCatchLooseBallDiving, buttonPenetration, buttonPostup, buttonScreen, buttonBoxout,
         panelPassRequestCooltime, textPassRequestCooltime, panelPenetrationCooltime, textPenetrationCooltime,
         panelScreenCooltime, textScreenCooltime, panelEffectBallOut, panelControls, panelBasketBallNavigation)
  // Called once for each match.
  void Init(WorldObjectBasketBall& newWorld, BasketBallCharacterStateMachine& newPlayer);
  void OnStart() override;
  void OnUpdate() override;

 private:
  using World = WorldObjectBasketBall;
  using Machine = BasketBallCharacterStateMachine;
  using Button = Engine::Child<MatchButton> UIBasketBallMain::*;
  void OnPress(Button button, void (World::*act)(Machine&));
  // The action lasts as long as the button is held. If the testers' switch `isEasy` is on, one touch begins it, and the
  // next ends it.
  void OnHold(Button button, void (World::*act)(Machine&, bool), const Engine::ReactiveProperty<bool>& isEasy,
              std::function<bool()> isActing);
  void ShowButtons();
  static void ShowTimer(const Tavi::Timer& timer, const Engine::Ref<Engine::SceneObject>& panel, Engine::Text& text);

  std::string inputAction = "Assets/Local/Input/Walk.json";
  Engine::Child<MatchButton> buttonShoot, buttonBlock, buttonRebound, buttonPass, buttonPassRequest, buttonSteal,
      buttonCatchLooseBallDiving, buttonPenetration, buttonPostup, buttonScreen, buttonBoxout;
  Engine::Ref<Engine::SceneObject> panelPassRequestCooltime, panelPenetrationCooltime, panelScreenCooltime;
  Engine::Child<Engine::Text> textPassRequestCooltime, textPenetrationCooltime, textScreenCooltime;
  Engine::Ref<Engine::SceneObject> panelEffectBallOut, panelControls;
  Engine::Child<PanelBasketBallNavigation> panelBasketBallNavigation;
  Engine::Ref<World> world;
  BasketBallPlayer player;
};

// The clocks and the score. The attack clock shows on the side of the attackers.
class PanelBasketBallScoreBoard : public Engine::Component {
 public:
  FIELDS(Engine::Component, textGameTime, home, away, attackTimeController)
  void OnStart() override;
  void OnUpdate() override;

 private:
  struct Side : Engine::Record {
    FIELDS(Engine::Record, textScore, textTeam, textAttackTime, panelScoreEffect, panelAttack, panelDefense,
           animatorAttackTimeEffect)
    Engine::Ref<Engine::Text> textScore, textTeam, textAttackTime;
    Engine::Ref<Engine::SceneObject> panelScoreEffect, panelAttack, panelDefense;
    Engine::Ref<Engine::Animator> animatorAttackTimeEffect;  // replaces the text in the last seconds
  };
  void ShowScore(const Engine::ReactiveProperty<int>& score, const Side& side);
  void RefreshAttackTime(std::optional<bool> isHomeAttack);
  void ShowAttackTime();

  Engine::Child<Engine::Text> textGameTime;
  Side home, away;
  Engine::Ref<WorldObjectBasketBall> world;
  const Side* attacking = nullptr;
  float animActiveTime = 0;  // how many seconds are left when the animation starts
  std::string attackTimeController = "Assets/Local/Animation/AttackTime.json";
};

struct BasketBallPersonalRecordElement : Tavi::RecycledScrollViewElement {
  BasketBallPersonalRecordElement(BasketBallRecordType type, int count, bool isLatest)
      : Type(type), Count(count), IsLatest(isLatest) {}
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(Type); }
  BasketBallRecordType Type;
  int Count;
  bool IsLatest;
};

class BasketBallPersonalRecordElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, panelDefault, textTypeDefault, textCountDefault, panelLatest, textTypeLatest,
         textCountLatest)

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  void Reload(const Tavi::ElementPtr& newElement, const Tavi::ElementPtr&) override { Set(newElement); }

  Engine::Ref<Engine::SceneObject> panelDefault, panelLatest;
  Engine::Child<Engine::Text> textTypeDefault, textCountDefault, textTypeLatest, textCountLatest;
};

// Lists what the player has done in this match. It shows for a moment after each change.
class ScrollBasketBallScorePersonalRecord
    : public Tavi::SimpleRecycledScrollViewAdapter<BasketBallPersonalRecordElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<BasketBallPersonalRecordElement>)
  void OnStart() override;

 private:
  void Request(bool refresh, Done onDone) override;
  Engine::SerialSubscription disposableBlink;
};

}  // namespace Game
