#pragma once
#include "game/basketball/basketball_character_state_machine.h"
#include "game/character/character_controller_network.h"
#include "net/packet.h"

namespace Game {

// Builds a packet and reads it back, as if the server had sent it.
template <class F>
auto SimulatePush(const F& build) {
  return Tavi::Body<Tavi::BodyBuiltBy<F>>(
      {std::make_shared<const std::vector<std::uint8_t>>(Tavi::BuildPacket(build)), 0});
}

// A bot that gets the ball every three seconds, and always does the same with it.
class SimulatorBot : public CharacterControllerPlayerAI {
 public:
  void OnBind();
  void OnUpdate() override;

 protected:
  virtual void Act(BasketBallCharacterStateMachine& player) = 0;

 private:
  Tavi::Timer timer{false};
};

class CharacterControllerPlayerAIBasketballOnlyPass : public SimulatorBot {
 public:
  BasketBallPlayer receiver;

 private:
  void Act(BasketBallCharacterStateMachine& player) override;
};

// Always shoots from where it has started.
class CharacterControllerPlayerAIBasketballOnlyShoot : public SimulatorBot {
 public:
  void OnUpdate() override;

 private:
  void Act(BasketBallCharacterStateMachine& player) override;
};

}  // namespace Game
