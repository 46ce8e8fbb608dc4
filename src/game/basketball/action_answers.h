#pragma once

namespace Packet {
struct BasketballBlockingServerNotify;
struct BasketballInterceptServerNotify;
struct BasketballPassServerNotify;
struct BasketballShootServerNotify;
}  // namespace Packet

namespace Game {

class BasketBallCharacterStateMachine;

// Handle the server's pushes about players' actions, and about the match. Called once, when the app starts.
void HandleBasketballActions();
void HandleBasketballMatch();

// Apply an answer of the server, or one that a simulator has made up. Players that are passed as pointers may be null.
void ShootFromServer(BasketBallCharacterStateMachine& player, const Packet::BasketballShootServerNotify& packet);
void BlockFromServer(BasketBallCharacterStateMachine& player, const Packet::BasketballBlockingServerNotify& packet);
void PassFromServer(const Packet::BasketballPassServerNotify& packet, BasketBallCharacterStateMachine* passer,
                    BasketBallCharacterStateMachine* receiver);
void InterceptFromServer(const Packet::BasketballInterceptServerNotify& packet, BasketBallCharacterStateMachine* player,
                         BasketBallCharacterStateMachine* passer, BasketBallCharacterStateMachine* receiver);

}  // namespace Game
