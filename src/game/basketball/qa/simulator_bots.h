#pragma once
#include "game/basketball/basketball_character_state_machine.h"
#include "game/character/character_controller_network.h"
#include "net/packet.h"

namespace Game {

// What a server would send, read back from its bytes.
template <class F>
auto SimulatePush(const F& build) {
  return Tavi::Body<Tavi::BodyBuiltBy<F>>(
      {std::make_shared<const std::vector<std::uint8_t>>(Tavi::BuildPacket(build)), 0});
}

// Does the same every three seconds.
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

// From where they began.
class CharacterControllerPlayerAIBasketballOnlyShoot : public SimulatorBot {
 public:
  void OnUpdate() override;

 private:
  void Act(BasketBallCharacterStateMachine& player) override;
};

}  // namespace Game
