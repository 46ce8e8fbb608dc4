#include "game/basketball/action_requests.h"

#include <cmath>
#include <limits>

#include "core/debugger.h"
#include "game/basketball/basketball_character_state_machine.h"
#include "game/basketball/qa/qa_manager.h"
#include "net/packet_extension.h"
#include "net/packet_handler.h"
#include "net/schema/basketball.h"
#include "net/schema/basketball_action.h"

namespace Game {

using Tavi::PacketBuilder;
using Tavi::PacketExtension::CreatePacketVector3;

template <class F>
static void Post(const F& build) {
  Tavi::PacketHandler::Post(Tavi::ConnectionType::World, build);
}

static int IndexOf(const BasketBallCharacterStateMachine* player) { return player ? player->UserIndex() : -1; }

// A ball that never arrives has no time.
static int ToMilliseconds(float seconds) {
  constexpr float largest = 1e6f;
  return std::isfinite(seconds) && std::abs(seconds) < largest ? int(seconds * 1000) : std::numeric_limits<int>::min();
}

void PacketHandlerWorld::BasketballPoseChangeClientNotify(int userIndex, Packet::BasketballPose pose) {
  Post(
      [=](PacketBuilder& builder) { return Packet::CreateBasketballPoseChangeClientNotify(builder, userIndex, pose); });
}

void PacketHandlerWorld::BasketballShootClientNotify(const StateShootInfo& info) {
  Post([&](PacketBuilder& builder) {
    auto position = CreatePacketVector3(info.Position), velocity = CreatePacketVector3(info.MoveInfo.velocity);
    return Packet::CreateBasketballShootClientNotify(
        builder, info.UserIndex, &position, info.ShootDesign->Id, ToMilliseconds(info.TimeSecToRim), &velocity,
        info.MoveInfo.startTime, info.MoveInfo.stopTime, info.ShooterAngle,
        QAManager::Instance().BasketBallShootNoGoal.Value(), info.AssistUserIdx);
  });
}

void PacketHandlerWorld::BasketballShootFakeClientNotify(const StateShootFakeInfo& info) {
  Post([&](PacketBuilder& builder) {
    return Packet::CreateBasketballShootFakeClientNotify(builder, info.UserIndex, info.IsFake);
  });
}

void PacketHandlerWorld::BasketballCatchLooseBallClientNotify(const StateCatchLooseBallInfo& info) {
  Post([&](PacketBuilder& builder) {
    return Packet::CreateBasketballCatchLooseBallClientNotify(builder, info.UserIndex, info.IsLow);
  });
}

void PacketHandlerWorld::BasketballCatchLooseBallDivingClientNotify(const StateCatchLooseBallDivingInfo& info) {
  Post([&](PacketBuilder& builder) {
    return Packet::CreateBasketballCatchLooseBallDivingClientNotify(builder, info.UserIndex, info.IsCatchable);
  });
}

void PacketHandlerWorld::BasketballBlockingClientNotify(const StateBlockInfo& info) {
  Post([&](PacketBuilder& builder) {
    auto position = CreatePacketVector3(info.BallPosition), velocity = CreatePacketVector3(info.BallVelocity);
    return Packet::CreateBasketballBlockingClientNotify(builder, info.UserIndex, info.IsBlockable, info.IsStrong,
                                                        info.IsLow, &position, &velocity);
  });
}

void PacketHandlerWorld::BasketballReboundClientNotify(const StateReboundInfo& info) {
  Post([&](PacketBuilder& builder) {
    return Packet::CreateBasketballReboundClientNotify(builder, info.UserIndex, info.InArea, info.Angle,
                                                       int(info.Type));
  });
}

void PacketHandlerWorld::BasketballPassClientNotify(const StatePassInfo& info) {
  Post([&](PacketBuilder& builder) {
    auto position = CreatePacketVector3(info.PasserPosition);
    return Packet::CreateBasketballPassClientNotify(builder, info.UserIndex, IndexOf(info.ReceiverCharacter),
                                                    info.PassType, info.ReceiveType, &position, info.PassSpeedPlane,
                                                    info.InterceptableTime, info.AlwaysMissQA);
  });
}

void PacketHandlerWorld::BasketballStealClientNotify(const StateStealInfo& info) {
  Post([&](PacketBuilder& builder) {
    auto position = CreatePacketVector3(info.BallPosition), velocity = CreatePacketVector3(info.BallVelocity);
    return Packet::CreateBasketballStealClientNotify(builder, info.UserIndex, IndexOf(info.BallOwner), info.InArea,
                                                     int(info.Timing), info.Angle.has_value(), info.Angle.value_or(0),
                                                     &position, &velocity);
  });
}

void PacketHandlerWorld::BasketballKnockBackClientNotify(const StateKnockBackInfo& info) {
  Post([&](PacketBuilder& builder) {
    return Packet::CreateBasketballKnockBackClientNotify(builder, info.UserIndex, info.IsOwnedBall, info.Type);
  });
}

void PacketHandlerWorld::BasketballPenetrationClientNotify(const StatePenetrationInfo& info) {
  Post([&](PacketBuilder& builder) {
    return Packet::CreateBasketballPenetrationClientNotify(builder, info.UserIndex, info.Angle);
  });
}

void PacketHandlerWorld::BasketballPenetrationMoveClientNotify(const StatePenetrationMoveInfo& info) {
  Post([&](PacketBuilder& builder) {
    return Packet::CreateBasketballPenetrationMoveClientNotify(builder, info.UserIndex, info.IsCancelled, info.IsLeft,
                                                               info.IsPostup);
  });
}

void PacketHandlerWorld::BasketballAnkleBreakClientNotify(const StateAnkleBreakInfo& info) {
  Post([&](PacketBuilder& builder) {
    return Packet::CreateBasketballAnkleBreakClientNotify(builder, info.UserIndex, IndexOf(info.PenetrationTarget),
                                                          info.Angle, info.IsStrong, info.IsLeft);
  });
}

void PacketHandlerWorld::BasketballScreenClientNotify(int userIndex, bool enable) {
  Post([=](PacketBuilder& builder) { return Packet::CreateBasketballScreenClientNotify(builder, userIndex, enable); });
}

void PacketHandlerWorld::BasketballScreenFailClientNotify(int userIndex,
                                                          const BasketBallCharacterStateMachine& screener) {
  Post([&](PacketBuilder& builder) {
    return Packet::CreateBasketballScreenFailClientNotify(builder, userIndex, screener.UserIndex());
  });
}

void PacketHandlerWorld::BasketballScreenCollisionClientNotify(const StateScreenCollisionInfo& info) {
  Post([&](PacketBuilder& builder) {
    return Packet::CreateBasketballScreenCollisionClientNotify(builder, info.UserIndex, info.IsLeft);
  });
}

void PacketHandlerWorld::BasketballPivotRotationClientNotify(const StatePivotRotationInfo& info) {
  Post([&](PacketBuilder& builder) {
    return Packet::CreateBasketballPivotRotationClientNotify(builder, info.UserIndex, info.Type);
  });
}

void PacketHandlerWorld::BasketballPostupAttackClientNotify(const StatePostupAttackInfo& info) {
  Post([&](PacketBuilder& builder) {
    return Packet::CreateBasketballPostupAttackClientNotify(builder, info.UserIndex, info.IsEnabled, info.IsLeft);
  });
}

void PacketHandlerWorld::BasketballPostupDefendClientNotify(const StatePostupDefendInfo& info) {
  Post([&](PacketBuilder& builder) {
    return Packet::CreateBasketballPostupDefendClientNotify(builder, info.UserIndex, IndexOf(info.Target),
                                                            info.IsEnabled);
  });
}

void PacketHandlerWorld::BasketballPostupActionClientNotify(const StatePostupAttackInfo& info,
                                                            const StatePostupActionInfo& actionInfo) {
  Post([&](PacketBuilder& builder) {
    auto direction = CreatePacketVector3(actionInfo.Direction);
    return Packet::CreateBasketballPostupActionClientNotify(builder, info.UserIndex, IndexOf(info.Target),
                                                            actionInfo.Action, &direction);
  });
}

void PacketHandlerWorld::BasketballBoxoutClientNotify(int userIndex, bool enable) {
  Post([=](PacketBuilder& builder) { return Packet::CreateBasketballBoxoutClientNotify(builder, userIndex, enable); });
}

void PacketHandlerWorld::BasketballPassRequestClientNotify(int userIndex) {
  Post([=](PacketBuilder& builder) { return Packet::CreateBasketballPassRequestClientNotify(builder, userIndex); });
}

void PacketHandlerWorld::BasketballMarkClient(int userIndex, const BasketBallCharacterStateMachine* target) {
  Post([=](PacketBuilder& builder) { return Packet::CreateBasketballMarkClient(builder, userIndex, IndexOf(target)); });
}

void PacketHandlerWorld::BasketballBallClearClientNotify(int userIndex) {
  Post([=](PacketBuilder& builder) { return Packet::CreateBasketballBallClearClientNotify(builder, userIndex); });
}

Engine::Observable<bool> PacketHandlerWorld::BasketballInterceptClient(const StateInterceptInfo& info) {
  auto build = [&](PacketBuilder& builder) {
    auto passer = CreatePacketVector3(info.PasserPosition);
    auto position = CreatePacketVector3(info.BallPosition), velocity = CreatePacketVector3(info.BallVelocity);
    return Packet::CreateBasketballInterceptClient(builder, info.UserIndex, IndexOf(info.PasserCharacter),
                                                   IndexOf(info.ReceiverCharacter), &passer, info.InterceptType,
                                                   &position, &velocity);
  };
  return Tavi::PacketHandler::SendNoBlocking<Packet::BasketballInterceptServer>(Tavi::ConnectionType::World, build)
      .Map([](const auto& reply) { return reply->Result(); })
      .TapError(Tavi::LogError);
}

}  // namespace Game
