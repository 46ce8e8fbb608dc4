/*
 * Turns what a player does into packets for the server and sends them over the world connection.
 * The functions take their fields from a state record or from their arguments and give them to
 * `Post` in schema order, which sends the packet without returning an answer. Pointers to players
 * go out as user indexes and vectors go through `Place`. Only the intercept works differently: it
 * sends a request and returns the outcome of the reply as an observable.
 */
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

// Packets are built from a pointer to each vector. This keeps the vector alive for the length of the call.
class Place {
 public:
  explicit Place(const Engine::Vector3& value) : place(Tavi::PacketExtension::CreatePacketVector3(value)) {}
  // Implicit, so that a `Place` can stand where `Create` takes a pointer. The pointer leads into
  // this object and must not outlive it: a `Place` written as an argument of `Post` dies at the
  // end of that statement.
  operator const Packet::Vector3*() const { return &place; }

 private:
  Packet::Vector3 place;
};

// Sends a packet of type `T`, with its fields in the order of the schema.
template <class T, class... A>
static void Post(const A&... fields) {
  // The lambda holds the fields by reference, so the packet has to be built before this call
  // returns. A `Place` turns into a pointer only when it reaches `Create`.
  Tavi::PacketHandler::Post(Tavi::ConnectionType::World,
                            [&](PacketBuilder& builder) { return T::Traits::Create(builder, fields...); });
}

// Gives -1 for nobody, so that records with an empty player pointer can still be sent, such as a
// steal without a ball owner.
static int IndexOf(const BasketBallCharacterStateMachine* player) { return player ? player->UserIndex() : -1; }

// A ball without speed never arrives. The smallest integer stands for its infinite time.
static int ToMilliseconds(float seconds) {
  // The limit keeps the product below 1e9, which fits a 32-bit integer. Converting NaN, infinity
  // or a float beyond the integer's range would be undefined behaviour. The fraction is cut off:
  // 1.25 seconds become 1250, and 0.0129 become 12.
  constexpr float largest = 1e6f;
  return std::isfinite(seconds) && std::abs(seconds) < largest ? int(seconds * 1000) : std::numeric_limits<int>::min();
}

void PacketHandlerWorld::BasketballPoseChangeClientNotify(int userIndex, Packet::BasketballPose pose) {
  Post<Packet::BasketballPoseChangeClientNotify>(userIndex, pose);
}

void PacketHandlerWorld::BasketballShootClientNotify(const StateShootInfo& info) {
  // `ShootDesign` must be set, as its id is read without a check. Only the time to the rim is
  // converted to milliseconds; the start and stop times go out as they are. The no-goal setting
  // isn't part of the record, but is read at the moment of sending.
  Post<Packet::BasketballShootClientNotify>(info.UserIndex, Place(info.Position), info.ShootDesign->Id,
                                            ToMilliseconds(info.TimeSecToRim), Place(info.MoveInfo.velocity),
                                            info.MoveInfo.startTime, info.MoveInfo.stopTime, info.ShooterAngle,
                                            QAManager::Instance().BasketBallShootNoGoal.Value(), info.AssistUserIdx);
}

void PacketHandlerWorld::BasketballShootFakeClientNotify(const StateShootFakeInfo& info) {
  Post<Packet::BasketballShootFakeClientNotify>(info.UserIndex, info.IsFake);
}

void PacketHandlerWorld::BasketballCatchLooseBallClientNotify(const StateCatchLooseBallInfo& info) {
  Post<Packet::BasketballCatchLooseBallClientNotify>(info.UserIndex, info.IsLow);
}

void PacketHandlerWorld::BasketballCatchLooseBallDivingClientNotify(const StateCatchLooseBallDivingInfo& info) {
  // Sends `IsCatchable`, not `IsCatched`: the latter is filled in by the server's answer, in
  // `CatchLooseBallDivingFromServer`.
  Post<Packet::BasketballCatchLooseBallDivingClientNotify>(info.UserIndex, info.IsCatchable);
}

void PacketHandlerWorld::BasketballBlockingClientNotify(const StateBlockInfo& info) {
  Post<Packet::BasketballBlockingClientNotify>(info.UserIndex, info.IsBlockable, info.IsStrong, info.IsLow,
                                               Place(info.BallPosition), Place(info.BallVelocity));
}

void PacketHandlerWorld::BasketballReboundClientNotify(const StateReboundInfo& info) {
  // The type travels as a plain number, so the values of its enumerators are part of the protocol,
  // and reordering them would change what is sent. Whether the player gets the ball comes in a
  // later push than the first answer.
  Post<Packet::BasketballReboundClientNotify>(info.UserIndex, info.InArea, info.Angle, int(info.Type));
}

void PacketHandlerWorld::BasketballPassClientNotify(const StatePassInfo& info) {
  // The interceptable time is sent as it stands in the record, unlike the time of a shot, which
  // goes through `ToMilliseconds`.
  Post<Packet::BasketballPassClientNotify>(info.UserIndex, IndexOf(info.ReceiverCharacter), info.PassType,
                                           info.ReceiveType, Place(info.PasserPosition), info.PassSpeedPlane,
                                           info.InterceptableTime, info.AlwaysMissQA);
}

void PacketHandlerWorld::BasketballStealClientNotify(const StateStealInfo& info) {
  // The optional angle takes two fields, a flag and a value. Without an angle they are false and
  // 0, so that a real angle of 0 can still be told apart.
  Post<Packet::BasketballStealClientNotify>(info.UserIndex, IndexOf(info.BallOwner), info.InArea, int(info.Timing),
                                            info.Angle.has_value(), info.Angle.value_or(0), Place(info.BallPosition),
                                            Place(info.BallVelocity));
}

void PacketHandlerWorld::BasketballKnockBackClientNotify(const StateKnockBackInfo& info) {
  Post<Packet::BasketballKnockBackClientNotify>(info.UserIndex, info.IsOwnedBall, info.Type);
}

void PacketHandlerWorld::BasketballPenetrationClientNotify(const StatePenetrationInfo& info) {
  Post<Packet::BasketballPenetrationClientNotify>(info.UserIndex, info.Angle);
}

void PacketHandlerWorld::BasketballPenetrationMoveClientNotify(const StatePenetrationMoveInfo& info) {
  // A cancelled move is sent as well, with its flag set. The answer then doesn't start the move on
  // the other clients.
  Post<Packet::BasketballPenetrationMoveClientNotify>(info.UserIndex, info.IsCancelled, info.IsLeft, info.IsPostup);
}

void PacketHandlerWorld::BasketballAnkleBreakClientNotify(const StateAnkleBreakInfo& info) {
  Post<Packet::BasketballAnkleBreakClientNotify>(info.UserIndex, IndexOf(info.PenetrationTarget), info.Angle,
                                                 info.IsStrong, info.IsLeft);
}

void PacketHandlerWorld::BasketballScreenClientNotify(int userIndex, bool enable) {
  // One packet serves for both the start and the end of a screen. When the answer says that there
  // is no screen, the other clients put the player back to idle.
  Post<Packet::BasketballScreenClientNotify>(userIndex, enable);
}

void PacketHandlerWorld::BasketballScreenFailClientNotify(int userIndex,
                                                          const BasketBallCharacterStateMachine& screener) {
  // The client that controls `userIndex` ignores the answer to this, so it must have dealt with
  // the failed screen on its own.
  Post<Packet::BasketballScreenFailClientNotify>(userIndex, screener.UserIndex());
}

void PacketHandlerWorld::BasketballScreenCollisionClientNotify(const StateScreenCollisionInfo& info) {
  Post<Packet::BasketballScreenCollisionClientNotify>(info.UserIndex, info.IsLeft);
}

void PacketHandlerWorld::BasketballPivotRotationClientNotify(const StatePivotRotationInfo& info) {
  Post<Packet::BasketballPivotRotationClientNotify>(info.UserIndex, info.Type);
}

void PacketHandlerWorld::BasketballPostupAttackClientNotify(const StatePostupAttackInfo& info) {
  // The target isn't sent here. `PostupAttackFromServer` clears it, and the push about the
  // defender sets it.
  Post<Packet::BasketballPostupAttackClientNotify>(info.UserIndex, info.IsEnabled, info.IsLeft);
}

void PacketHandlerWorld::BasketballPostupDefendClientNotify(const StatePostupDefendInfo& info) {
  // The target matters when defending ends, too: the answer uses its index to find the attacker
  // whose own target is cleared. If `Target` is already null, -1 is sent.
  Post<Packet::BasketballPostupDefendClientNotify>(info.UserIndex, IndexOf(info.Target), info.IsEnabled);
}

void PacketHandlerWorld::BasketballPostupActionClientNotify(const StatePostupAttackInfo& info,
                                                            const StatePostupActionInfo& actionInfo) {
  // The action record holds just the action and its direction, so both players are taken from the
  // attacker's record.
  Post<Packet::BasketballPostupActionClientNotify>(info.UserIndex, IndexOf(info.Target), actionInfo.Action,
                                                   Place(actionInfo.Direction));
}

void PacketHandlerWorld::BasketballBoxoutClientNotify(int userIndex, bool enable) {
  Post<Packet::BasketballBoxoutClientNotify>(userIndex, enable);
}

void PacketHandlerWorld::BasketballPassRequestClientNotify(int userIndex) {
  Post<Packet::BasketballPassRequestClientNotify>(userIndex);
}

void PacketHandlerWorld::BasketballMarkClient(int userIndex, const BasketBallCharacterStateMachine* target) {
  // A null target goes out as -1. The server may refuse the mark, and `MarkRefused` then applies
  // the player's present `MarkedCharacter` again.
  Post<Packet::BasketballMarkClient>(userIndex, IndexOf(target));
}

void PacketHandlerWorld::BasketballBallClearClientNotify(int userIndex) {
  Post<Packet::BasketballBallClearClientNotify>(userIndex);
}

Engine::Observable<bool> PacketHandlerWorld::BasketballInterceptClient(const StateInterceptInfo& info) {
  // Built by hand instead of with `Post`, because this packet expects a reply. The `Place`
  // temporaries last until the whole call to the builder is done.
  auto build = [&](PacketBuilder& builder) {
    return Packet::CreateBasketballInterceptClient(
        builder, info.UserIndex, IndexOf(info.PasserCharacter), IndexOf(info.ReceiverCharacter),
        Place(info.PasserPosition), info.InterceptType, Place(info.BallPosition), Place(info.BallVelocity));
  };
  // Callers get only the yes or no of the reply. The rest arrives as a push, which
  // `InterceptFromServer` applies.
  return Tavi::PacketHandler::SendNoBlocking<Packet::BasketballInterceptServer>(Tavi::ConnectionType::World, build)
      .Map([](const auto& reply) { return reply->Result(); })
      .TapError(Tavi::LogError);
}

}  // namespace Game
