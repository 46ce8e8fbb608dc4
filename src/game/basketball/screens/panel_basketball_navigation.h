// Shows at the edge of the screen where other players and the loose ball are, while the camera doesn't show them.
#pragma once
#include <optional>
#include <vector>

#include "game/basketball/match/world_object_basketball.h"
#include "ui/widgets/image_dynamic.h"

namespace Game {

// Points at one player for a whole match, and shows whether they have the ball.
class PanelBasketBallNavigationElement : public Engine::Component {
 public:
  FIELDS(Engine::Component, spriteInfo, image)
  enum class SpriteInfoType { Normal, OwnedBall };

  void Init(WorldObjectBasketBall& newWorld, BasketBallCharacterStateMachine& newCharacter);
  void SetSprite(SpriteInfoType type);
  void OnLateUpdate() override;

 private:
  struct SpriteInfo : Engine::Record {
    FIELDS(Engine::Record, Type, Sprite)
    SpriteInfoType Type = SpriteInfoType::Normal;
    std::string Sprite;  // an asset address
  };
  std::vector<SpriteInfo> spriteInfo;
  Engine::Child<Tavi::ImageDynamic> image;
  Engine::Ref<WorldObjectBasketBall> world;
  BasketBallPlayer character;
};

class PanelBasketBallNavigation : public Engine::Component {
 public:
  FIELDS(Engine::Component, panelMyTeam, panelOtherTeam, panelLooseBall)

  void Init(WorldObjectBasketBall& newWorld, BasketBallCharacterStateMachine& newPlayer);
  void OnLateUpdate() override;

  // Where a ray from the middle of a panel of this size meets its edge. Empty if the direction is zero.
  static std::optional<Engine::Vector2> GetIntersectionPoint(Engine::Vector2 size, Engine::Vector2 direction);

 private:
  struct Indicator {
    Engine::Ref<Engine::SceneObject> panel;
    Engine::Ref<Engine::SceneObject> target;
  };
  void FollowTarget(const Engine::SceneObject& target, Engine::SceneObject& panel, bool isRotatable) const;

  Engine::Ref<PanelBasketBallNavigationElement> panelMyTeam, panelOtherTeam;
  Engine::Ref<Engine::SceneObject> panelLooseBall;
  std::vector<Indicator> indicators;
  Engine::Ref<WorldObjectBasketBall> world;
  BasketBallPlayer player;
};

}  // namespace Game
