// Screens that the match shows at its turning points, and closes itself. The back key doesn't close them.
#pragma once
#include <string>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/canvas/text.h"
#include "game/basketball/match/court_objects.h"
#include "ui/ui.h"
#include "ui/widgets/image_dynamic.h"

namespace Game {

class CharacterObjectBase;

class MatchEffect : public Tavi::UIUser {
 public:
  FIELDS(UIUser)
  void OnStart() override;
};

// ---------- before the first play ----------

class BasketBallEntryTeamElement : public Engine::Component {
 public:
  FIELDS(Engine::Component, imageIcon, textUserName)
  void Set(const CharacterObjectBase& player);
  void OnDisable() override { imageIcon->Clear(); }

 private:
  Engine::Child<Tavi::ImageDynamic> imageIcon;
  Engine::Child<Engine::Text> textUserName;
};

class PanelBasketBallEntryTeam : public Engine::Component {
 public:
  FIELDS(Engine::Component, element)
  // Creates all rows as copies of the first.
  void Init();
  void Set(const std::vector<const CharacterObjectBase*>& players);

 private:
  Engine::Child<BasketBallEntryTeamElement> element;
  std::vector<Engine::Ref<BasketBallEntryTeamElement>> elements;
};

class UIBasketBallEntry : public MatchEffect {
 public:
  FIELDS(MatchEffect, panelHome, panelAway)
  // Shows the teams of the current match.
  void Set();
  void OnCreate() override;

 private:
  Engine::Child<PanelBasketBallEntryTeam> panelHome, panelAway;
};

// Counts down to the first play.
class UIBasketBallEffectGameStart : public MatchEffect, public Tavi::IUIShowHandler {
 public:
  FIELDS(MatchEffect, panelCount, textCount)
  void OnUIShow() override;

 private:
  void Count(int left);

  Engine::Child<Engine::SceneObject> panelCount;
  Engine::Child<Engine::Text> textCount;
  Engine::SerialSubscription counting;
};

// ---------- between two plays ----------

class UIBasketBallEffectAttackDefenseChange : public MatchEffect {
 public:
  FIELDS(MatchEffect, panelAttack, panelDefense)
  // Runs in each frame, since the match only learns who attacks after it has shown this screen.
  void OnUpdate() override;

 private:
  Engine::Child<Engine::SceneObject> panelAttack, panelDefense;
};

class UIBasketBallEffectGoalIn : public MatchEffect {
 public:
  FIELDS(MatchEffect, effects)
  void Set(BasketBallGoalEffect goalEffect);

 private:
  struct Effect : Engine::Record {
    FIELDS(Engine::Record, GoalEffect, EffectObject)
    BasketBallGoalEffect GoalEffect = BasketBallGoalEffect::None;
    Engine::Ref<Engine::SceneObject> EffectObject;
  };
  std::vector<Effect> effects;
};

class UIBasketBallEffectAttackTimeOver : public MatchEffect {
 public:
  FIELDS(MatchEffect)
};

class UIBasketBallEffectTimeOver : public MatchEffect {
 public:
  FIELDS(MatchEffect)
};

// ---------- the end ----------

// Animated by a clip, which also says when to play the sound.
class UIBasketBallEffectGameOver : public MatchEffect, public Engine::ClipEventHandler {
 public:
  FIELDS(MatchEffect, panelVictory, panelLose, motion)
  void Set(bool victory);
  void SFXVictoryFromAnimation();
  void OnStart() override;
  bool OnClipEvent(const std::string& call, const std::string& with) override;

 private:
  // Each panel has its own sound.
  Engine::Child<Engine::SceneObject> panelVictory, panelLose;
  std::string motion;
  bool isVictory = false;
};

class UIBasketBallEffectGameOverBuzzerBeater : public UIBasketBallEffectGameOver {
 public:
  FIELDS(UIBasketBallEffectGameOver, textName)
  void Set(bool victory, const std::string& shooterName);

 private:
  Engine::Child<Engine::Text> textName;
};

}  // namespace Game
