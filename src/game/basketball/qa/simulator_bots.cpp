/*
 * Drives bots that repeat one action, with packets made on the spot in place of a server's.
 * `OnUpdate` waits until the bot is idle and its pause is over, gives it the ball and calls `Act`.
 * There the player starts the action as usual, and the answer is built from the player's record
 * and handled like a real one.
 */
#include "game/basketball/qa/simulator_bots.h"

#include "engine/bodies/character_mover.h"
#include "game/basketball/action_answers.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/qa/qa_manager.h"
#include "net/packet_extension.h"
#include "net/schema/basketball_action.h"

namespace Game {

using Tavi::PacketBuilder;

void SimulatorBot::OnBind() { Movement().SetMovementType(CharacterMovementBase::Type::CapsuleController); }

void SimulatorBot::OnUpdate() {
  constexpr float pause = 3;
  auto& player = *Object().Get<BasketBallCharacterStateMachine>();
  // Both must hold, so an action of four seconds delays the next one beyond the pause of three.
  if (!player.Is(BasketBallCharacterStateType::Idle) || !timer.IsExpired()) return;
  player.WorldInfo->Ball->Own(player, true);
  Act(player);
  timer.SetRemainingTimeSec(pause);
}

void CharacterControllerPlayerAIBasketballOnlyPass::Act(BasketBallCharacterStateMachine& player) {
  player.Pass();
  // Without a receiver, the bot doesn't pass.
  if (!player.Is(BasketBallCharacterStateType::Pass)) return;
  // `Pass` has filled this record, so the packet can only be built after it.
  auto& info = player.PassInfo;
  auto push = SimulatePush([&](PacketBuilder& builder) {
    auto position = Tavi::PacketExtension::CreatePacketVector3(info.PasserPosition);
    return Packet::CreateBasketballPassServerNotify(builder, 0, 1, info.PassType, info.ReceiveType, &position,
                                                    info.PassSpeedPlane, info.InterceptableTime,
                                                    QAManager::Instance().BasketBallPassOverUnstableMiss.Value());
  });
  PassFromServer(*push, &player, receiver);
}

void CharacterControllerPlayerAIBasketballOnlyShoot::OnUpdate() {
  Movement().MovePhysicsByVelocity({}, false, 1);
  SimulatorBot::OnUpdate();
}

void CharacterControllerPlayerAIBasketballOnlyShoot::Act(BasketBallCharacterStateMachine& player) try {
  constexpr int design = 1, angle = 45, speed = 3;
  auto* capsule = Object().Get<Engine::CharacterMover>();
  // The mover is off while the object is placed, so that it doesn't interfere with the jump back
  // to the start.
  capsule->SetEnabled(false);
  Object().SetLocalPosition({});
  capsule->SetEnabled(true);
  // Both are looked up before `Shoot`, so if one is missing, the exception leaves the player
  // without a half-begun shot.
  auto shot = DesignManager::GetBasketBallShootDesign(design);
  auto goal = DesignManager::GetBasketBallGoalDesign(design);
  player.Shoot();
  player.ShootFake(false);
  auto push = SimulatePush([&](PacketBuilder& builder) {
    Packet::BasketballShootServerNotifyBuilder notify(builder);
    notify.add_ShootIndex(shot->Id);
    notify.add_GoalIndex(goal->Id);
    notify.add_FreeAngleX(angle);
    notify.add_FreeAngleY(angle);
    notify.add_FreeSpeed(speed);
    notify.add_GoalMsec(int(player.ShootInfo.TimeSecToRim * 1000));
    return notify.Finish();
  });
  ShootFromServer(player, *push);
} catch (const std::out_of_range&) {
  // If the tables don't have the shot, the bot does nothing.
}

}  // namespace Game
