// Objects on the court: the goal post, places for bots to run to, and the markers, icons and names of players.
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

// What is special about a basket, which decides how it is celebrated.
enum class BasketBallGoalEffect { None, GameOver, Dunk, Lead, TurnAround, ThreePoint };

class BasketBallGoalPost : public Engine::Component {
 public:
  FIELDS(Engine::Component, effects)
  // Shows the effects of a basket until the next one.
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

// A place on the court that bots run to.
class BasketBallPosition : public Engine::Component {
 public:
  FIELDS(Engine::Component, area)
  Area area = Area::NearTheBasket;
  // A random point at this distance from the place.
  Engine::Vector3 GetPosition(float radius) const;
};

// The rings under a player, and the icons above their head.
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
  // Shows the icon for a second. If it stands for a lasting effect, a ring counts down how long that still lasts.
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
  float timerStep = 0;  // seconds for each of the ring's sprites; 0 while it is hidden
};

// Shows the icon of the position that a player has in the team, such as centre.
class BasketBallUserPositionIcon : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnUpdate() override;
};

// A player's name. Its height follows the hips and calves, but never falls below `minY`.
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
