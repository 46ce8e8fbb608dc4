/*
 * Turns the state of a running match into controls and displays, and touches into calls on the
 * match. `UIBasketBallMain` works in two ways: `Init` subscribes to presses and releases, while
 * `OnUpdate` asks the match in each frame which buttons may show, and repeats shots and passes
 * that are held. Until `Init` has supplied the world and the player, `OnUpdate` does nothing. The
 * score board and the list of records look up the current match when they start, and then follow
 * its notifications; the clocks are read in each frame.
 */
#include "game/basketball/screens/match_hud.h"

#include <algorithm>
#include <cmath>

#include "core/localization_manager.h"
#include "core/localized_labels.h"
#include "core/value_ex.h"
#include "core/virtual_camera_manager.h"
#include "engine/animation/animator.h"
#include "engine/animation/animator_controller.h"
#include "engine/assets/assets.h"
#include "engine/clock.h"
#include "engine/text_format.h"
#include "engine/timers.h"
#include "game/basketball/qa/qa_manager.h"
#include "game/world/world_manager.h"
#include "rules/design/design_table.h"
#include "ui/list/recycled_scroll_view.h"

namespace Game {

using Engine::Format;

// Shows 17.2 as 18, and 18.005 as 18 too. At 0 the result is still 0, since -0.01 rounds up to
// zero.
static std::string RoundUp(float seconds) {
  constexpr float rounding = 0.01f;  // a clock that was just set to 18 must not show 19
  return std::to_string(int(std::ceil(seconds - rounding)));
}
static void SetActive(const Engine::Ref<Engine::SceneObject>& object, bool active) {
  if (object) object->SetActive(active);
}
// An effect plays when it is switched on.
static void Replay(const Engine::Ref<Engine::SceneObject>& effect) {
  SetActive(effect, false);
  SetActive(effect, true);
}

// ---------- buttons ----------

void MatchButton::OnPointerDown(Engine::PointerEvent& event) {
  ButtonCustom::OnPointerDown(event);
  isHeld = true;
  pressed.OnNext({});
}

void MatchButton::OnPointerUp(Engine::PointerEvent& event) {
  ButtonCustom::OnPointerUp(event);
  isHeld = false;
  released.OnNext(float(Engine::Clock::Current().RealTime() - event.pressTime));
}

void MatchButton::OnDisable() {
  ButtonCustom::OnDisable();
  // A button can vanish under the finger. Without this it would count as held when it comes back,
  // and `OnUpdate` would shoot or pass by itself. No release is emitted here, so `ShowButtons` has
  // to end held actions.
  isHeld = false;
}

void UIBasketBallMain::OnStart() {
  UI::OnStart();
  // Also sets the texts of buttons that are hidden now, so that none appears without its name.
  for (auto* label : Object().GetAllInTree<Tavi::LocalizedTextUIStatic>()) label->SetupText();
  SetActive(panelEffectBallOut, false);
  UseInputAction(inputAction);
}

void UIBasketBallMain::OnPress(Button button, void (World::*act)(Machine&)) {
  (this->*button)->Pressed().Subscribe([=, this] { (world->*act)(*player); }).AddTo(this);
}

// Normally a press passes true and the release passes false. With the switch on, the first press
// finds `isActing` false and passes true, the release does nothing, and the next press finds it
// true and passes false. `isEasy` is kept by reference and read at each touch, so the switch works
// during a match, but the property must outlive these subscriptions.
void UIBasketBallMain::OnHold(Button button, void (World::*act)(Machine&, bool),
                              const Engine::ReactiveProperty<bool>& isEasy, std::function<bool()> isActing) {
  (this->*button)
      ->Pressed()
      .Subscribe([=, this, &isEasy] { (world->*act)(*player, !isEasy.Value() || !isActing()); })
      .AddTo(this);
  (this->*button)
      ->Released()
      .Subscribe([=, this, &isEasy](float) {
        if (!isEasy.Value()) (world->*act)(*player, false);
      })
      .AddTo(this);
}

void UIBasketBallMain::Init(World& newWorld, Machine& newPlayer) {
  constexpr float warning = 1.5f, tap = 0.2f;
  using UI = UIBasketBallMain;
  using enum BasketBallCharacterStateType;
  world = newWorld;
  player = newPlayer;
  panelBasketBallNavigation->Init(newWorld, newPlayer);
  // Only the first signal in 1.5 seconds restarts the effect, so a stream of signals doesn't keep
  // cutting it off.
  world->BallOutEffect().ThrottleFirst(warning).Subscribe([this] { Replay(panelEffectBallOut); }).AddTo(this);
  // A shot that was only tapped becomes a fake.
  buttonShoot->Released()
      .Subscribe([this](float held) {
        // The press has already asked for a shot. Letting go after 0.15 seconds turns it into a
        // fake; after 0.3 seconds the shot is left alone.
        if (held <= tap) world->ShootFake(*player, true);
      })
      .AddTo(this);
  // `OnUpdate` also shoots while the button is held, but would miss a very short touch.
  buttonShoot->Pressed().Subscribe([this] { world->Shoot(*player); }).AddTo(this);
  OnPress(&UI::buttonPass, &World::Pass);
  OnPress(&UI::buttonBlock, &World::Block);
  OnPress(&UI::buttonRebound, &World::Rebound);
  OnPress(&UI::buttonSteal, &World::Steal);
  OnPress(&UI::buttonPenetration, &World::Penetration);
  OnPress(&UI::buttonPassRequest, &World::PassRequest);
  OnPress(&UI::buttonCatchLooseBallDiving, &World::CatchLooseBallDiving);
  auto& switches = QAManager::Instance();
  OnHold(&UI::buttonScreen, &World::Screen, switches.BasketBallScreenButtonEasy, [this] { return player->Is(Screen); });
  OnHold(&UI::buttonPostup, &World::Postup, switches.BasketBallPostupButtonEasy,
         [this] { return player->InPostupAttack(); });
  OnHold(&UI::buttonBoxout, &World::Boxout, switches.BasketBallBoxoutButtonEasy, [this] { return player->Is(Boxout); });
}

// False during dunks and celebrations. These have cameras of their own, and hide the controls.
static bool IsPlayersView() {
  auto* view = Tavi::VirtualCameraManager::Instance().Current();
  return !view || view->Type == Tavi::VirtualCameraType::Default;
}

void UIBasketBallMain::OnUpdate() {
  if (!world || !player) return;
  SetActive(panelControls, IsPlayersView());
  ShowButtons();
  if (buttonShoot->IsHeld()) world->Shoot(*player);
  if (buttonPass->IsHeld()) world->Pass(*player);
  ShowTimer(player->TimerPassRequest, panelPassRequestCooltime, *textPassRequestCooltime);
  ShowTimer(player->TimerPenetration, panelPenetrationCooltime, *textPenetrationCooltime);
  ShowTimer(player->TimerSceen, panelScreenCooltime, *textScreenCooltime);
}

void UIBasketBallMain::ShowButtons() {
  using UI = UIBasketBallMain;
  struct Gate {
    Button button;
    bool (World::*isOpen)(const Machine&, bool) const;
    void (World::*hold)(Machine&, bool) = nullptr;  // ends when its button disappears
  };
  // A new button needs a row here, or the match won't switch it on and off. The last three rows
  // also name the action that `OnHold` began.
  static constexpr Gate gates[] = {{&UI::buttonShoot, &World::IsEnableShoot},
                                   {&UI::buttonBlock, &World::IsEnableBlock},
                                   {&UI::buttonRebound, &World::IsEnableRebound},
                                   {&UI::buttonSteal, &World::IsEnableSteal},
                                   {&UI::buttonPenetration, &World::IsEnablePenetration},
                                   {&UI::buttonPass, &World::IsEnablePass},
                                   {&UI::buttonPassRequest, &World::IsEnablePassRequest},
                                   {&UI::buttonCatchLooseBallDiving, &World::IsEnableCatchLooseBallDiving},
                                   {&UI::buttonScreen, &World::IsEnableScreen, &World::Screen},
                                   {&UI::buttonPostup, &World::IsEnablePostup, &World::Postup},
                                   {&UI::buttonBoxout, &World::IsEnableBoxout, &World::Boxout}};
  for (auto& gate : gates) {
    bool isOpen = (*world.*gate.isOpen)(*player, true);
    (this->*gate.button)->Object().SetActive(isOpen);
    // Hiding a button emits no release, so the action is ended here. This repeats in each frame
    // while the button is away, so these actions must accept false when nothing is going on.
    if (!isOpen && gate.hold) (*world.*gate.hold)(*player, false);
  }
}

void UIBasketBallMain::ShowTimer(const Tavi::Timer& timer, const Engine::Ref<Engine::SceneObject>& panel,
                                 Engine::Text& text) {
  SetActive(panel, !timer.IsExpired());
  text.SetText(RoundUp(timer.RemainingSecClamp()));
}

// ---------- clocks and points ----------

void PanelBasketBallScoreBoard::OnStart() {
  world = WorldObjectBasketBall::Current();
  if (!world) return;
  Engine::Assets::Load<Engine::AnimatorController>(attackTimeController)
      .Subscribe([this](const auto& controller) {
        for (auto* side : {&home, &away})
          if (side->animatorAttackTimeEffect) side->animatorAttackTimeEffect->SetController(controller);
      })
      .AddTo(this);
  ShowScore(world->ScoreHome(), home);
  ShowScore(world->ScoreAway(), away);
  RefreshAttackTime(world->IsHomeTeamAttack);
  world->RefreshTimerAttack().Subscribe([this] { RefreshAttackTime(world->IsHomeTeamAttack); }).AddTo(this);
}

void PanelBasketBallScoreBoard::ShowScore(const Engine::ReactiveProperty<int>& score, const Side& side) {
  SetActive(side.panelScoreEffect, false);
  // The subscription delivers the current score at once, so the effect is left out at 0, when
  // nobody has scored yet. `side` is captured by reference, and therefore has to live as long as
  // this object, as `home` and `away` do.
  score
      .Subscribe([&side](int points) {
        side.textScore->SetText(std::to_string(points));
        if (points > 0) Replay(side.panelScoreEffect);
      })
      .AddTo(this);
}

void PanelBasketBallScoreBoard::RefreshAttackTime(std::optional<bool> isHomeAttack) {
  constexpr float last = 5;
  bool isHome = world->GetMatchPlayer() && world->GetMatchPlayer()->IsHomeTeam;
  home.textTeam->SetText(GetString(isHome ? "ui_match_us" : "ui_match_them"));
  away.textTeam->SetText(GetString(isHome ? "ui_match_them" : "ui_match_us"));
  attacking = !isHomeAttack ? nullptr : *isHomeAttack ? &home : &away;
  // Rounds down to a whole second: with 3.7 seconds left, the text stays until 3, and then the
  // animation takes over. With 18 left, the limit is 5.
  animActiveTime = std::min(std::floor(world->RemainingTimeAttackForUI()), last);
  for (auto* side : {&home, &away}) {
    side->textAttackTime->Object().SetActive(side == attacking);
    // `ShowAttackTime` leaves an active effect alone, so it has to be off for the next attack to
    // start it anew.
    if (side->animatorAttackTimeEffect) side->animatorAttackTimeEffect->Object().SetActive(false);
    SetActive(side->panelAttack, side == attacking);
    SetActive(side->panelDefense, side != attacking);
  }
  ShowAttackTime();
}

// An animation shows the last seconds. If the clock is set to less than five seconds, it begins in the middle.
void PanelBasketBallScoreBoard::ShowAttackTime() {
  constexpr float begin = 5, length = 6;
  if (!attacking) return;
  float seconds = world->RemainingTimeAttackForUI();
  attacking->textAttackTime->SetText(RoundUp(seconds));
  auto* effect = attacking->animatorAttackTimeEffect.Get();
  if (!effect || seconds > animActiveTime || world->IsPausedTimerAttack()) return;
  attacking->textAttackTime->Object().SetActive(false);
  // This runs in each frame, and would otherwise restart the animation over and over.
  if (effect->Object().IsActive()) return;
  effect->Object().SetActive(true);
  // At 5 seconds the clip begins at 0, and at 2 seconds at (5 - 2) / 6 = 0.5. The length is a
  // second more than the countdown, so at zero a sixth of the clip is still to come.
  effect->Play("play", 0, std::clamp((begin - seconds) / length, 0.f, 1.f));
}

void PanelBasketBallScoreBoard::OnUpdate() {
  if (!world) return;
  textGameTime->SetText(Tavi::ValueEx::ToStringFormatTimeMS(world->RemainingTimeGameForUI()));
  ShowAttackTime();
}

// ---------- what the player has done ----------

void BasketBallPersonalRecordElementUI::Set(const Tavi::ElementPtr& newElement) {
  auto& record = static_cast<BasketBallPersonalRecordElement&>(*newElement);
  SetActive(panelDefault, !record.IsLatest);
  SetActive(panelLatest, record.IsLatest);
  // Fills both panels, though one is hidden. The number of the type is part of the text's key:
  // type 2 asks for `ui_basketball_record_2`, so renumbering the enum changes the texts.
  for (auto* type : {&textTypeDefault, &textTypeLatest})
    (*type)->SetText(GetString(Format("ui_basketball_record_{0}", int(record.Type))));
  for (auto* count : {&textCountDefault, &textCountLatest}) (*count)->SetText(std::to_string(record.Count));
}

void ScrollBasketBallScorePersonalRecord::OnStart() {
  constexpr double shown = 3;
  SimpleRecycledScrollViewAdapter::OnStart();
  Object().SetActive(false);
  auto* match = WorldObjectBasketBall::Current();
  if (!match) return;
  // The property sends its present value on subscribing. Skipping it keeps the list hidden until
  // something really changes.
  match->ChangedPersonalRecord.Observe()
      .Skip(1)
      .Subscribe([this] {
        Object().SetActive(true);
        View->Refresh(false);
        // A second change after 2 seconds replaces the running wait, so the list goes off 5
        // seconds after the first change, not 3.
        disposableBlink = Engine::After(shown).Subscribe([this] { Object().SetActive(false); });
      })
      .AddTo(this);
}

void ScrollBasketBallScorePersonalRecord::Request(bool refresh, Done onDone) {
  std::vector<std::shared_ptr<BasketBallPersonalRecordElement>> rows;
  // All rows come with a refresh. A request without one gets an empty list, as does one without a
  // match. `onDone` is called either way, so the requester isn't left waiting.
  auto* match = refresh ? WorldObjectBasketBall::Current() : nullptr;
  if (match)
    for (auto& [type, count] : match->GetPersonalRecord())
      rows.push_back(
          std::make_shared<BasketBallPersonalRecordElement>(type, count, type == match->GetPersonalRecordLatest()));
  onDone(std::move(rows), true);
}

}  // namespace Game
