// Says who can reach the ball, and where on the court somebody is.
#pragma once
#include <map>
#include <optional>
#include <string>

#include "game/basketball/player_records.h"

namespace Game::Util {

// `rebounderToBallDistance` ignores heights.
bool IsInReboundableArea(const BasketBallCharacterStateMachine& rebounder, const Engine::Vector3& ballPos,
                         float rebounderToBallDistance);
// Whether `owner` can steal the ball from an opponent: from near, not from behind, and only while the opponent's action
// allows it.
bool IsInStealableArea(const BasketBallCharacterStateMachine& owner, const Engine::Vector3& ballOwnerToStealerDirection,
                       float ballOwnerToStealerDistance);
// Empty off the court.
std::optional<Area> ColliderToArea(const Engine::Vector3& position);
// The direction without heights, or zero if the distance is less than `tolerance`.
Engine::Vector3 GetDirection(const Engine::Vector3& from, const Engine::Vector3& to, float tolerance);
bool IsActionCoolTimeExpired(const std::map<std::string, float>& updateTimes, const std::string& guid,
                             float expireTimeSec);

}  // namespace Game::Util
