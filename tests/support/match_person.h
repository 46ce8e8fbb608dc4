#pragma once
#include <deque>
#include <string>

#include "game/basketball/match/world_object_basketball.h"
#include "support/game.h"

// Plays a match by stick and buttons. Like a person, it reacts a third of a second late.
class MatchPerson {
 public:
  enum class Manner { Sensible, FromAfar, Blind, Idle };
  static constexpr double Moment = 0.1;
  MatchPerson(PlayedGame& game, Manner manner) : game(game), manner(manner) {}
  // Call this every `Moment` seconds.
  void Act();

 private:
  using Vector3 = Engine::Vector3;
  using Machine = Game::BasketBallCharacterStateMachine;
  struct Wish {
    Vector3 way{};            // where the stick points
    std::string button = {};  // to press, or empty
    double hold = 0.1;
  };

  Wish Choose();
  Wish Attack() const;
  Wish Support() const;
  Wish Defend();
  static Wish Chase();
  void Steer(const Vector3& way);
  void Press(const Wish& wish);

  static Game::WorldObjectBasketBall& Match() { return *Game::WorldObjectBasketBall::Current(); }
  static Machine& Mine() { return *Match().GetMatchPlayer(); }
  static Vector3 Rim();
  // The distance from a player to the nearest opponent, and from a place to the nearest other player.
  static float WayToGuard(const Machine& player);
  static float WayToOthers(const Vector3& place);

  PlayedGame& game;
  Manner manner;
  std::deque<Wish> wishes;
  std::string keys;        // held down now
  Engine::Vector2 finger;  // where the finger presses a button
  double held = 0, nextSteal = 0, now = 0;
};
