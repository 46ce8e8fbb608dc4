/*
 * Leads a new guest from the city through the gate and the lobby into a basketball match, and
 * returns once the player's character exists there.
 */
#include "support/match.h"

#include "engine/random.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"

using Game::WorldObjectBasketBall;

PlayedMatch::PlayedMatch(unsigned seed, std::shared_ptr<Device> device) : PlayedGame(std::move(device)) {
  EnterCity();
  See("Player").Get<Game::CharacterObjectDefault>()->GetMovement()->MoveSimpleByPosition(
      See("Gate_Basketball").Position());
  WaitUntil([&] { return Sees("m_buttonEnter"); });
  Frames(2);
  Tap("m_buttonEnter");
  WaitUntil([&] { return Sees("buttonPlay"); });
  // Game and server are both seeded right before play is requested, so random numbers drawn on the
  // way here don't change the match.
  Engine::Random::Current().SetSeed(seed);
  server.Do([=] { Engine::Random::Current().SetSeed(seed); });
  Tap("buttonPlay");
  WaitUntil([&] { return CanTap("buttonReady"); });
  Tap("buttonReady");
  WaitUntil([&] { return Match() && Match()->GetMatchPlayer(); }, 60);
}

WorldObjectBasketBall* PlayedMatch::Match() { return WorldObjectBasketBall::Current(); }

void PlayedMatch::WaitForPlay() {
  WaitUntil([] { return Match()->isAiPlayerEnabled; }, 30);
}
