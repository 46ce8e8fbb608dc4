#pragma once
#include <deque>
#include <string>

#include "support/match.h"

// Plays a match by stick and buttons, and does what fits the moment before last: people need a third of a second.
class MatchPerson {
 public:
  enum class Manner { Sensible, FromAfar, Blind, Idle };
  MatchPerson(PlayedMatch& game, Manner manner) : game(game), manner(manner) {}
  // A moment of the match.
  void Play();

 private:
  using Vector3 = Engine::Vector3;
  using Machine = Game::BasketBallCharacterStateMachine;
  struct Wish {
    Vector3 way{};            // where the stick points
    std::string button = {};  // to press
    double hold = 0.1;
  };

  Wish Choose();
  Wish Attack();
  Wish Support();
  Wish Defend();
  Wish Chase() const;
  void Steer(const Vector3& way);
  void Press(const Wish& wish);

  Machine& Mine() const { return *game.Match()->GetMatchPlayer(); }
  Vector3 Rim() const;
  // Nobody of the other side but those who are here; none is very far.
  float WayToGuard(const Machine& player) const;
  float WayToOthers(const Vector3& place) const;

  PlayedMatch& game;
  Manner manner;
  std::deque<Wish> wishes;
  std::string keys;        // held
  Engine::Vector2 finger;  // on a button
  double held = 0, nextSteal = 0, now = 0;
};
