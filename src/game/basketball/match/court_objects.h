// What stands on the court and does as it is told.
#pragma once
#include <vector>

#include "engine/component.h"
#include "engine/subscription.h"
#include "game/basketball/player_records.h"
#include "game/character/user_name_object.h"

namespace Tavi {
class SpriteRendererProvider;
}

namespace Game {

// Why a basket is worth a second look.
enum class BasketBallGoalEffect { None, GameOver, Dunk, Lead, TurnAround, ThreePoint };

class BasketBallGoalPost : public Engine::Component {
 public:
  FIELDS(Engine::Component, effects)
  // They stay until the next one.
  void PlayGoalEffect(BasketBallGoalEffect goalEffect);
  void OnCreate() override;

 private:
  struct Effect : Engine::Record {
    FIELDS(Engine::Record, GoalEffect, Object)
    BasketBallGoalEffect GoalEffect = BasketBallGoalEffect::None;
    Engine::Ref<Engine::SceneObject> Object;
  };
  std::vector<Effect> effects;
};

// Where bots like to be.
class BasketBallPosition : public Engine::Component {
 public:
  FIELDS(Engine::Component, area)
  Area area = Area::NearTheBasket;
  // Somewhere on a circle around it.
  Engine::Vector3 GetPosition(float radius) const;
};

// Rings under a player, and what happens to them above their head.
class BasketBallMarker : public Engine::Component {
 public:
  FIELDS(Engine::Component, playerMarker, myTeamMarker, iconPivot, ballOwnerIcon, icons, timerRenderer)

  enum class IconType {
    Steal,
    Intercept,
    Block,
    PassRequest,
    Unactable,
    NoMark,
    MarkClose,
    NicePass,
    Penalty,
    MarkTight,
    AnkleBreak,
    PostupKnockdown
  };

  void Set(BasketBallCharacterStateMachine& character, BasketBallCharacterStateMachine& player);
  // For a second.
  void ShowIcon(IconType type);

  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  struct Icon : Engine::Record {
    FIELDS(Engine::Record, Type, Object)
    IconType Type = IconType::Steal;
    Engine::Ref<Engine::SceneObject> Object;
  };
  static constexpr int RingPictures = 6;
  void HideIcons();
  void StartTimerRing(IconType type);
  void ShowTimerRing();

  Engine::Ref<Engine::SceneObject> playerMarker, myTeamMarker, iconPivot, ballOwnerIcon;
  std::vector<Icon> icons;
  Engine::Ref<Tavi::SpriteRendererProvider> timerRenderer;
  BasketBallPlayer character;
  bool hideBallOwnerIcon = false;
  Engine::SerialSubscription disposablesIcon;
  Tavi::Timer timer{true};
  float timerStep = 0;  // seconds for each of the ring's pictures; 0 while it doesn't run
};

// The picture of the position that somebody plays.
class BasketBallUserPositionIcon : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnUpdate() override;
};

// The name follows hips and calves, and never lies on the floor.
class UserNameObjectBasketBall : public UserNameObjectBase {
 public:
  FIELDS(UserNameObjectBase, pivot, offset, minY)
  void OnStart() override;
  void OnLateUpdate() override;

 private:
  Engine::Ref<Engine::SceneObject> pivot;
  Engine::Vector3 offset;
  float minY = 0.5f;
  std::vector<Engine::Ref<Engine::SceneObject>> bones;
};

}  // namespace Game
