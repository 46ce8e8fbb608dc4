// Who may reach the ball, and where on the court somebody is.
#pragma once
#include <map>
#include <optional>
#include <string>

#include "game/basketball/player_records.h"

namespace Game::Util {

// The distance is that on the floor.
bool IsInReboundableArea(const BasketBallCharacterStateMachine& rebounder, const Engine::Vector3& ballPos,
                         float rebounderToBallDistance);
// From the front or the side of the one who holds the ball, and only at the right moment.
bool IsInStealableArea(const BasketBallCharacterStateMachine& owner, const Engine::Vector3& ballOwnerToStealerDirection,
                       float ballOwnerToStealerDistance);
// None off the court.
std::optional<Area> ColliderToArea(const Engine::Vector3& position);
// On the floor; zero for less than the tolerance.
Engine::Vector3 GetDirection(const Engine::Vector3& from, const Engine::Vector3& to, float tolerance);
bool IsActionCoolTimeExpired(const std::map<std::string, float>& updateTimes, const std::string& guid,
                             float expireTimeSec);

}  // namespace Game::Util
