// Tells the server what players do. Most of its answers come as pushes, which `action_answers` handles.
#pragma once
#include "engine/observable.h"
#include "game/basketball/player_records.h"

namespace Game::PacketHandlerWorld {

void BasketballPoseChangeClientNotify(int userIndex, Packet::BasketballPose pose);
void BasketballShootClientNotify(const StateShootInfo& info);
void BasketballShootFakeClientNotify(const StateShootFakeInfo& info);
void BasketballCatchLooseBallClientNotify(const StateCatchLooseBallInfo& info);
void BasketballCatchLooseBallDivingClientNotify(const StateCatchLooseBallDivingInfo& info);
void BasketballBlockingClientNotify(const StateBlockInfo& info);
void BasketballReboundClientNotify(const StateReboundInfo& info);
void BasketballPassClientNotify(const StatePassInfo& info);
void BasketballStealClientNotify(const StateStealInfo& info);
void BasketballKnockBackClientNotify(const StateKnockBackInfo& info);
void BasketballPenetrationClientNotify(const StatePenetrationInfo& info);
void BasketballPenetrationMoveClientNotify(const StatePenetrationMoveInfo& info);
void BasketballAnkleBreakClientNotify(const StateAnkleBreakInfo& info);
void BasketballScreenClientNotify(int userIndex, bool enable);
// The player `userIndex` ran into the screen of `screener` so early that it fails.
void BasketballScreenFailClientNotify(int userIndex, const BasketBallCharacterStateMachine& screener);
void BasketballScreenCollisionClientNotify(const StateScreenCollisionInfo& info);
void BasketballPivotRotationClientNotify(const StatePivotRotationInfo& info);
void BasketballPostupAttackClientNotify(const StatePostupAttackInfo& info);
void BasketballPostupDefendClientNotify(const StatePostupDefendInfo& info);
void BasketballPostupActionClientNotify(const StatePostupAttackInfo& info, const StatePostupActionInfo& actionInfo);
void BasketballBoxoutClientNotify(int userIndex, bool enable);
void BasketballPassRequestClientNotify(int userIndex);
void BasketballMarkClient(int userIndex, const BasketBallCharacterStateMachine* target);
void BasketballBallClearClientNotify(int userIndex);
// Whether the player reaches the ball. If so, a push tells everybody whether they catch it.
Engine::Observable<bool> BasketballInterceptClient(const StateInterceptInfo& info);

}  // namespace Game::PacketHandlerWorld
