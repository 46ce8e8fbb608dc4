/*
 * Connects the testers' buttons and toggles to the game. The static functions of `PanelQA` do the
 * binding for the other panels: a toggle is tied to a switch of `QAManager`, and a button to a
 * server command or a local action, with the panel hidden first if wanted. The city panel moves
 * the player, and the basketball panel plays effects of a running match. Worlds and matches are
 * looked up at the click, since they can change while a panel exists.
 */
#include "game/basketball/qa/qa_panels.h"

#include "core/value_ex.h"
#include "engine/application.h"
#include "engine/canvas/image.h"
#include "engine/scene.h"
#include "engine/timers.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/screens/result_screen.h"
#include "game/character/character_movement_base.h"
#include "game/city/world_object_city.h"
#include "game/world/gates.h"
#include "game/world/presence.h"
#include "game/world/world_manager.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Button;
using Packet::GmCommandType;

// ---------- what all panels share ----------

void PanelQA::SetToggle(Tavi::ToggleCustom& toggle, QAManager::Switch& property) {
  // The toggle takes the switch's value before it is observed, so binding doesn't write to the
  // switch.
  toggle.SetIsOn(property.Value());
  toggle.OnValueChangedAsObservable().Subscribe([&property](bool on) { property.Set(on); }).AddTo(&toggle);
  // Without notifying, since otherwise a change of the switch would come back through the toggle's
  // own event.
  property.Subscribe([&toggle](bool on) { toggle.SetIsOnWithoutNotify(on); }).AddTo(&toggle);
}

// A button outside any `PanelQA` hides nothing, and its action still runs.
static void HidePanelAround(const Button& button) {
  if (auto* panel = button.Object().GetInParents<PanelQA>()) panel->Hide();
}

// The type and `hide` are copied into the handler, which outlives this call, while the button is
// only referred to and owns the subscription. If the command fails, the empty error handler drops
// the error and the tester sees no message.
void PanelQA::SetButtonGmCommand(Button& button, GmCommandType type, bool hide) {
  button.Clicked()
      .Subscribe([=, &button] {
        if (hide) HidePanelAround(button);
        PacketHandlerWorld::GMCommandClient(type).Subscribe([] {}, [](std::exception_ptr) {}).AddTo(&button);
      })
      .AddTo(&button);
}

// The panel goes first, so that it doesn't cover the effect which the action starts.
void PanelQA::SetButtonWithHide(Button& button, std::function<void()> action) {
  button.Clicked()
      .Subscribe([&button, action = std::move(action)] {
        HidePanelAround(button);
        action();
      })
      .AddTo(&button);
}

// Only switches off the inner panel. The object of this component stays active.
void PanelQA::Hide() { panelQA->SetActive(false); }
void PanelQA::HideBG(bool hide) { imageBG->SetEnabled(!hide); }

// Both the log's visibility and its content follow `QAManager`, so lines are also collected while
// the log is hidden. The copy button strips the colour tags, which would only clutter the pasted
// text.
void PanelQA::InitLog() {
  auto& qa = QAManager::Instance();
  qa.LogUI.Subscribe([this](bool shown) { panelLog->SetActive(shown); }).AddTo(this);
  qa.Log.AsObservable().Subscribe([this](const std::string& line) { Append(line); }).AddTo(this);
  buttonLogCopy->Clicked()
      .Subscribe(
          [this] { Engine::Application::Current().SetClipboard(Tavi::ValueEx::RemoveColoring(textLog->GetText())); })
      .AddTo(this);
}

// Adds no line break, so each message has to carry its own.
void PanelQA::Append(const std::string& line) {
  constexpr int vertical = 1;
  textLog->SetText(textLog->GetText() + line);
  // Scrolls a frame later, when the layout has taken in the new text. Right now the list still has
  // its old height.
  Engine::AfterFrames().Subscribe([this] { scrollViewLog->SetNormalizedPosition(0, vertical); }).AddTo(this);
}

// The panel stays open after each of these commands, so a tester can press a button several times
// in a row.
void PanelQAGMCommand::OnStart() {
  PanelQA::SetButtonGmCommand(*m_costumeButton, GmCommandType::Costume, false);
  PanelQA::SetButtonGmCommand(*m_increaseGoldButton, GmCommandType::IncreaseGold, false);
  PanelQA::SetButtonGmCommand(*m_increaseGemButton, GmCommandType::IncreaseGem, false);
  PanelQA::SetButtonGmCommand(*m_furnitureButton, GmCommandType::Furniture, false);
  PanelQA::SetButtonGmCommand(*m_increaseRawMeterialsButton, GmCommandType::IncreaseMaterial, false);
}

// ---------- through the city ----------

static void Place(CharacterObjectBase& player, const Engine::Vector3& position, const Engine::Quaternion& rotation) {
  player.GetMovement()->MoveSimpleByPosition(position);
  player.Object().SetRotation(rotation);
}

void PanelQAMove::OnStart() {
  // Collected once, at the start, so points that are loaded later can't be reached. If two points
  // share a key, the first one found stays.
  for (auto* point : Engine::Scenes::Current().FindAll<WarpPointGizmos>()) points.try_emplace(point->key, point);
  std::pair<Button*, const char*> warps[] = {{m_buttonCamp, "camp"},
                                             {m_buttonRacing, "racing"},
                                             {m_buttonCoast, "coast"},
                                             {m_buttonBasketBall, "basketball"},
                                             {m_buttonSportShop, "sportsshop"},
                                             {m_buttonConcert, "concert"}};
  for (auto [button, key] : warps) button->Clicked().Subscribe([this, key] { Warp(key); }).AddTo(this);
  for (auto& button : m_movePositionButtons) {
    auto* place = button ? button->Object().Get<MovePositionInfomation>() : nullptr;
    // Skips empty entries and buttons without a destination, so they simply do nothing.
    if (!place) continue;
    auto move = [place] {
      auto& worlds = WorldManager::Instance();
      auto* player = worlds.CurrentWorld() ? worlds.CurrentWorld()->GetPlayer() : nullptr;
      // Only in the world of the city server. Elsewhere, as in a match, the click is ignored.
      if (player && worlds.CurrentWorldType() == Packet::ServerTypeEnum::WorldServer)
        Place(*player, place->position(), Engine::Quaternion::FromEuler(place->rotation()));
    };
    button->Clicked().Subscribe(move).AddTo(this);
  }
}

// Does nothing without a city, a player or a point with that key. The reference is checked too,
// since the point may have been destroyed after the map was filled. The camera is turned last,
// when the player already stands in the new place.
void PanelQAMove::Warp(const std::string& key) const {
  auto* city = WorldObjectCity::Current();
  auto point = points.find(key);
  if (!city || !city->GetPlayer() || point == points.end() || !point->second) return;
  Place(*city->GetPlayer(), point->second->Object().Position(), point->second->Object().Rotation());
  city->SetCameraRotation("warp");
}

// ---------- basketball ----------

void BasketBallEffectTester::OnStart() {
  using enum BasketBallGoalEffect;
  using Packet::BasketballTimeStopTypeEnum;
  using Match = WorldObjectBasketBall;
  auto switches = QAManager::Instance().BasketBall();
  // Pairs by position and stops at the shorter list. With 30 toggles for the 32 switches, the last
  // two, `basketBallGrayScaleDisable` and `DebugDraw`, would stay unbound.
  for (std::size_t i = 0; i < std::min(panel->toggles.size(), switches.size()); ++i)
    PanelQA::SetToggle(*panel->toggles[i], *switches[i]);

  // Wraps an effect so that it only plays in a match that has its player. The panel is hidden in
  // either case, because that happens before the check.
  auto show = [](Button& button, std::function<void(Match&)> effect) {
    PanelQA::SetButtonWithHide(button, [effect = std::move(effect)] {
      auto* match = Match::Current();
      if (match && match->GetMatchPlayer()) effect(*match);
    });
  };
  show(*panel->buttonEntry, [](Match& match) { match.PlayResetEffectTest(true); });
  show(*panel->buttonAttackDefenseChange, [](Match& match) { match.PlayResetEffectTest(false); });
  std::pair<Button*, BasketBallGoalEffect> goals[] = {{panel->buttonGoal, None},
                                                      {panel->buttonGoalGameOver, GameOver},
                                                      {panel->buttonGoalDunk, Dunk},
                                                      {panel->buttonGoalLead, Lead},
                                                      {panel->buttonGoalTurnAround, TurnAround},
                                                      {panel->buttonGoalThreePoint, ThreePoint}};
  for (auto [button, goal] : goals) show(*button, [goal](Match& match) { match.PlayGoalEffectTest(goal, true); });
  show(*panel->buttonAttackTimeOver,
       [](Match& match) { match.PlayTimeOverEffectTest(BasketballTimeStopTypeEnum::AttackTimeOver); });
  show(*panel->buttonTimeOver,
       [](Match& match) { match.PlayTimeOverEffectTest(BasketballTimeStopTypeEnum::TimeOver); });
  // The second flag tells victory from defeat, and the first one asks for the buzzer beater, which
  // is shown as a victory.
  show(*panel->buttonVictory, [](Match& match) { match.PlayEndEffectTest(false, true); });
  show(*panel->buttonLose, [](Match& match) { match.PlayEndEffectTest(false, false); });
  show(*panel->buttonBuzzerBeater, [](Match& match) { match.PlayEndEffectTest(true, true); });
  // Doesn't use the match, but still goes through `show`, so the screen opens only during a match.
  // It gets no result data.
  show(*panel->buttonEnd, [](Match&) {
    Tavi::UIManager::Instance().Push(Tavi::UIUserType::BasketBallEnd, true).Get<UIBasketBallEnd>()->Set(nullptr, true);
  });
  // Unlike the buttons above, these three ask the server, so they act on the match itself and not
  // just on what is shown.
  PanelQA::SetButtonGmCommand(*panel->buttonGmTimeOver, GmCommandType::BasketballTimeOver, true);
  PanelQA::SetButtonGmCommand(*panel->buttonGmAttackTimeOver, GmCommandType::BasketballAttackTimeOver, true);
  PanelQA::SetButtonGmCommand(*panel->buttonGmAllTimeIncrease, GmCommandType::BasketballAllTimeIncrease, true);
}

}  // namespace Game
