// Scenes on which a tester tries out one action again and again: the court, a few players, and no server. What it would
// answer, the scene answers itself.
#pragma once
#include <memory>
#include <string>

#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/qa/simulator_bots.h"

namespace Game {

class CharacterObjectDefault;

class WorldObjectBasketBallSimulator : public WorldObjectBasketBall {
 public:
  FIELDS(WorldObjectBasketBall)
  using WorldObjectBasketBall::OpenCourt, WorldObjectBasketBall::SetMotions;

  void AddCharacter(CharacterObjectBase& character);
  void AddCharacter(int index, CharacterObjectBase& character) { characters[index] = character; }
  // Cameras go with them.
  void SetPlayer(CharacterObjectBase& character);
};

class BasketBallSimulator : public Engine::Component {
 public:
  FIELDS(Engine::Component, inputAction, inputMove, worldObject, ball)
  using Player = BasketBallCharacterStateMachine;

  void OnStart() override;

 protected:
  virtual std::vector<CharacterObjectDefault*> Characters() const = 0;
  virtual Engine::Observable<Engine::Unit> LoadDesigns() const;
  // Who is who, once the court stands.
  virtual void SetUp() = 0;

  // Somebody with that number, whom the scene then steers.
  static Player& Enter(CharacterObjectDefault& character, int userIdx, bool isHomeTeam);
  // The one for whom the tester plays.
  void BindPlayer(Player& player) const;
  // New each time: tests may change it.
  std::shared_ptr<BasketBallBallWorldInfo> RenewWorldInfo() const;
  // Space was pressed, and there is something to play with.
  bool IsAsked() const;
  void InNextFrame(std::function<void()> action);

  std::string inputAction = "Assets/Local/Input/Walk.json", inputMove = "Move";
  Engine::Ref<WorldObjectBasketBallSimulator> worldObject;
  Engine::Ref<BasketBallBallStateMachine> ball;

 private:
  void Begin();

  std::shared_ptr<const Engine::InputActionSet> actions;
  bool isReady = false;
};

// Space shoots, with whatever outcome the scene's values choose.
class BasketBallShootSimulator : public BasketBallSimulator {
 public:
  FIELDS(BasketBallSimulator, shooter, useDesign, randomGoal, goalId, rimPositionId, shootSpeed, timeToRimMinMax,
         gravity, groundBreakRatioY, groundBreakRatioPlane, isBack, freeAngleYaw, freeSpeed, freeAnglePitch)
  void OnUpdate() override;

 private:
  std::vector<CharacterObjectDefault*> Characters() const override { return {shooter}; }
  void SetUp() override;
  void Prepare() const;
  void Shoot();
  void Block();
  int FreeAngle(const Player& player) const;
  DesignPtr<BasketBallGoalDesign> ChooseGoal(int zoneId) const;

  Engine::Ref<CharacterObjectDefault> shooter;
  bool useDesign = false, randomGoal = false;
  int goalId = 1, rimPositionId = 0;
  int shootSpeed = 7;
  Engine::Vector2 timeToRimMinMax{0.8f, 2};
  float gravity = -9.8f, groundBreakRatioY = 0.7f, groundBreakRatioPlane = 0.7f;
  bool isBack = false;
  int freeAngleYaw = 90, freeAnglePitch = 1;
  float freeSpeed = 1;
};

// Space jumps against somebody who shoots every three seconds.
class BasketBallBlockSimulator : public BasketBallSimulator {
 public:
  FIELDS(BasketBallSimulator, shooter, blocker, blockerPosition)
  void OnUpdate() override;

 private:
  std::vector<CharacterObjectDefault*> Characters() const override { return {shooter, blocker}; }
  Engine::Observable<Engine::Unit> LoadDesigns() const override;
  void SetUp() override;
  void Block() const;

  Engine::Ref<CharacterObjectDefault> shooter, blocker;
  TypeDesign::ContentsPosition blockerPosition = TypeDesign::ContentsPosition::BasketBall_PointGuard;
};

// Whoever stands between two who pass to each other gets hold of the ball.
class BasketBallInterceptSimulator : public BasketBallSimulator {
 public:
  FIELDS(BasketBallSimulator, interceptor, passer, receiver, catched)
  void OnUpdate() override;

 private:
  std::vector<CharacterObjectDefault*> Characters() const override { return {interceptor, passer, receiver}; }
  void SetUp() override;
  void Answer() const;

  Engine::Ref<CharacterObjectDefault> interceptor, passer, receiver;
  bool catched = true;
  BasketBallCharacterStateType prevInterceptorState = BasketBallCharacterStateType::Idle;
};

}  // namespace Game
