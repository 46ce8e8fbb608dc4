/*
 * Answers questions about reach and place on the court without keeping any state. The reach tests
 * combine distances and directions that the caller has measured with limits from the design data
 * and with the court and ball found through the character's WorldInfo. The other functions turn a
 * point into a zone, two points into a flat direction, and a stored time into a yes or no.
 */
#include "game/basketball/court_reach.h"

#include <algorithm>

#include "core/value_ex.h"
#include "engine/clock.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/basketball_character_state_machine.h"
#include "game/basketball/match/world_object_basketball.h"

namespace Game {

using Engine::Vector3;
using Tavi::ValueEx::SetZeroY;

bool Util::IsInReboundableArea(const BasketBallCharacterStateMachine& rebounder, const Vector3& ballPos,
                               float rebounderToBallDistance) {
  constexpr float reach = 1.6f, ring = 0.344f;
  auto& court = *rebounder.WorldInfo;
  // A ball at rim height or above and 0.3 from the rim's centre, measured flat, can't be
  // rebounded, however near the player is.
  bool isOverRing = ballPos.y >= court.RimCenter->Position().y &&
                    Engine::Distance(SetZeroY(ballPos), court.RimCenterPosPlane) <= ring;
  return rebounderToBallDistance <= reach && !isOverRing &&
         DesignManager::GetBasketBallDesign()->IsReboundableHeight(ballPos);
}

bool Util::IsInStealableArea(const BasketBallCharacterStateMachine& owner, const Vector3& ballOwnerToStealerDirection,
                             float ballOwnerToStealerDistance) {
  constexpr float front = 120;
  auto& ball = *owner.WorldInfo->Ball;
  auto* holder = ball.IsOwned(true) && !ball.IsOwnedMyTeam(owner) ? ball.LastOwnedCharacter.Get() : nullptr;
  // The angle may reach 120 degrees to either side of the holder's forward, so only the 120
  // degrees behind the back are closed.
  return holder && holder->GetStealTiming() != TypeDesign::BasketBallStealTiming::None &&
         Engine::Angle(holder->Object().Forward(), ballOwnerToStealerDirection) <= front &&
         ballOwnerToStealerDistance <= DesignManager::GetBasketBallDesign()->StealDistance;
}

std::optional<Area> Util::ColliderToArea(const Vector3& position) {
  auto zones = WorldObjectBasketBall::GetZoneDesignsByPosition(position);
  // Where zones overlap, the lowest Priority wins.
  auto first = std::ranges::min_element(zones, {}, [](auto& zone) { return zone->Priority; });
  return first == zones.end() ? std::nullopt : std::optional((*first)->AreaType);
}

Vector3 Util::GetDirection(const Vector3& from, const Vector3& to, float tolerance) {
  Vector3 way = SetZeroY(to - from);
  return way.Length() >= tolerance ? way.Normalized() : Vector3();
}

bool Util::IsActionCoolTimeExpired(const std::map<std::string, float>& updateTimes, const std::string& guid,
                                   float expireTimeSec) {
  auto last = updateTimes.find(guid);
  // A guid without an entry counts as expired, so a first action needn't wait.
  return last == updateTimes.end() || float(Engine::Clock::Current().Time()) - last->second >= expireTimeSec;
}

}  // namespace Game
