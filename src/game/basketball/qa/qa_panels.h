// Panels that testers lay over the game: `./run --screen QA`.
#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "game/basketball/qa/qa_manager.h"
#include "net/schema/types.h"
#include "ui/list/scroll_rect_custom.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

class WarpPointGizmos;

// A frame for the other panels, with a log. It is never shown, since it destroys itself as soon as it starts, but its
// static functions bind the controls of the other panels.
class PanelQA : public Engine::Component {
 public:
  FIELDS(Engine::Component, buttonQA, panelQA, imageBG, panelLog, textLog, buttonLogCopy, scrollViewLog)

  // Binds a toggle to a switch, so that each follows the other.
  static void SetToggle(Tavi::ToggleCustom& toggle, QAManager::Switch& property);
  static void SetButtonGmCommand(Engine::Button& button, Packet::GmCommandType type, bool hide);
  static void SetButtonWithHide(Engine::Button& button, std::function<void()> action);

  void Hide();
  void HideBG(bool hide);
  void InitLog();
  void OnStart() override { Object().Destroy(); }

 private:
  void Append(const std::string& line);

  Engine::Ref<Engine::Button> buttonQA, buttonLogCopy;
  Engine::Ref<Engine::SceneObject> panelQA, panelLog;
  Engine::Ref<Engine::Graphic> imageBG;
  Engine::Ref<Engine::Text> textLog;
  Engine::Ref<Tavi::ScrollRectCustom> scrollViewLog;
};

// Buttons that ask the server for money, clothes, furniture and materials.
class PanelQAGMCommand : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_costumeButton, m_increaseGoldButton, m_increaseGemButton, m_furnitureButton,
         m_increaseRawMeterialsButton)
  void OnStart() override;

 private:
  Engine::Child<Engine::Button> m_costumeButton, m_increaseGoldButton, m_increaseGemButton, m_furnitureButton,
      m_increaseRawMeterialsButton;
};

// Where a button of `PanelQAMove` takes the player.
class MovePositionInfomation : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_position, m_rotation)
  const Engine::Vector3& position() const { return m_position; }
  const Engine::Vector3& rotation() const { return m_rotation; }

 private:
  Engine::Vector3 m_position, m_rotation;  // degrees
};

// Buttons that take the player to places in the city.
class PanelQAMove : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_buttonCamp, m_buttonRacing, m_buttonCoast, m_buttonBasketBall, m_buttonSportShop,
         m_buttonConcert, m_movePositionButtons)
  void OnStart() override;

 private:
  void Warp(const std::string& key) const;

  Engine::Child<Engine::Button> m_buttonCamp, m_buttonRacing, m_buttonCoast, m_buttonBasketBall, m_buttonSportShop,
      m_buttonConcert;
  std::vector<Engine::Ref<Engine::Button>> m_movePositionButtons;
  std::map<std::string, Engine::Ref<WarpPointGizmos>> points;
};

class PanelQADefault : public Engine::Component {
 public:
  FIELDS(Engine::Component, toggleSpeed)
  Engine::Child<Tavi::ToggleCustom> toggleSpeed;
};

class PanelQABasketBall : public Engine::Component {
 public:
  FIELDS(Engine::Component, toggles, buttonEntry, buttonAttackDefenseChange, buttonGoal, buttonGoalGameOver,
         buttonGoalDunk, buttonGoalLead, buttonGoalTurnAround, buttonGoalThreePoint, buttonAttackTimeOver,
         buttonTimeOver, buttonVictory, buttonLose, buttonBuzzerBeater, buttonEnd, buttonGmTimeOver,
         buttonGmAttackTimeOver, buttonGmAllTimeIncrease)

  std::vector<Engine::Ref<Tavi::ToggleCustom>> toggles;  // one for each switch of `QAManager::BasketBall`
  Engine::Child<Engine::Button> buttonEntry, buttonAttackDefenseChange;
  Engine::Child<Engine::Button> buttonGoal, buttonGoalGameOver, buttonGoalDunk, buttonGoalLead, buttonGoalTurnAround,
      buttonGoalThreePoint;
  Engine::Child<Engine::Button> buttonAttackTimeOver, buttonTimeOver;
  Engine::Child<Engine::Button> buttonVictory, buttonLose, buttonBuzzerBeater, buttonEnd;
  Engine::Child<Engine::Button> buttonGmTimeOver, buttonGmAttackTimeOver, buttonGmAllTimeIncrease;
};

// Binds the controls of `PanelQABasketBall`, whose buttons show any effect of a match right away.
class BasketBallEffectTester : public Engine::Component {
 public:
  FIELDS(Engine::Component, panel)
  void OnStart() override;

 private:
  Engine::Ref<PanelQABasketBall> panel;
};

}  // namespace Game
