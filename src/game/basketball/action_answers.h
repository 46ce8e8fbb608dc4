#pragma once

namespace Packet {
struct BasketballBlockingServerNotify;
struct BasketballInterceptServerNotify;
struct BasketballPassServerNotify;
struct BasketballShootServerNotify;
}  // namespace Packet

namespace Game {

class BasketBallCharacterStateMachine;

// What the server says of the players' actions, and of the match. Once, at the app's start.
void HandleBasketballActions();
void HandleBasketballMatch();

// What comes of an answer, whoever gave it. Who comes as a pointer may be missing.
void ShootFromServer(BasketBallCharacterStateMachine& player, const Packet::BasketballShootServerNotify& packet);
void BlockFromServer(BasketBallCharacterStateMachine& player, const Packet::BasketballBlockingServerNotify& packet);
void PassFromServer(const Packet::BasketballPassServerNotify& packet, BasketBallCharacterStateMachine* passer,
                    BasketBallCharacterStateMachine* receiver);
void InterceptFromServer(const Packet::BasketballInterceptServerNotify& packet, BasketBallCharacterStateMachine* player,
                         BasketBallCharacterStateMachine* passer, BasketBallCharacterStateMachine* receiver);

}  // namespace Game
