// Scenes in which a tester tries out a single action again and again: the court, a few players, and no server. The
// simulator makes up the server's answers.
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
  // The cameras follow this character.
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
  // Sets up the players, once the court is loaded.
  virtual void SetUp() = 0;

  // Brings a character into the match, with this index.
  static Player& Enter(CharacterObjectDefault& character, int userIdx, bool isHomeTeam);
  // Lets the tester control this player.
  void BindPlayer(Player& player) const;
  // Gives the ball and all players a new `WorldInfo`, since simulators may have changed the last one.
  std::shared_ptr<BasketBallBallWorldInfo> RenewWorldInfo() const;
  // Whether everything is loaded, and the tester has just pressed space.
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

// Space makes the player shoot. The fields decide how the shot flies and ends.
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

// Space makes the player block a bot, which shoots every three seconds.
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

// A bot passes to another every three seconds. The player intercepts the pass by standing between them.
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
