/*
 * Leads the player to a waypoint or a plot of land by drawing a line to a target object. Show and
 * ShowLand set the target and the distance at which it counts as reached; OnUpdate then redraws
 * the line, or hides it on arrival. If the current world doesn't have the waypoint, a gate becomes
 * the target, while destination stays as it is, so that Refresh can search again in the next
 * world.
 */
#include "game/quest/navigation_manager.h"

#include <algorithm>

#include "core/value_ex.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "game/character/character_object_base.h"
#include "game/data/design/design_manager.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"

namespace Game {

using Engine::Vector3;
using Packet::ServerTypeEnum;
using GateType = NavigationWaypointDesign::GateType;
using GroupType = NavigationWaypointDesign::GroupType;

static GateType OutGate(ServerTypeEnum world) {
  switch (world) {
    case ServerTypeEnum::BuildingServer:
      return GateType::BuildingOut;
    case ServerTypeEnum::ZundTowerServer:
      return GateType::ZundTowerOut;
    case ServerTypeEnum::HouseServer:
      return GateType::HouseOut;
    default:
      return GateType::None;
  }
}

static DesignPtr<NavigationWaypointDesign> GateTowards(GroupType group) {
  auto world = WorldManager::Instance().CurrentWorldType();
  // The tower's entrance is the target only from WorldServer. From a building, a way to the tower
  // first leads to BuildingOut, and to ZundTowerIn after a Refresh in WorldServer.
  bool entersTower = group == GroupType::ZundTower && world == ServerTypeEnum::WorldServer;
  auto gate = entersTower ? GateType::ZundTowerIn : OutGate(world);
  if (gate == GateType::None) return nullptr;
  for (auto& design : DesignManager::GetNavigationWaypointDesigns())
    if (design->Gate == gate) return design;
  return nullptr;
}

void NavigationManager::Show(DesignPtr<NavigationWaypointDesign> design) {
  destination = std::move(design);
  if (!FindWaypoint()) return Hide();
  isShowing.Set(true);
}

void NavigationManager::ShowLand(Engine::SceneObject* land) {
  if (!land) return Hide();
  // With no destination, Refresh finds no waypoint and hides the line, so the way to a plot
  // doesn't outlast a change of world.
  destination = nullptr;
  target = land;
  arrivalDistance = 20;
  isShowing.Set(true);
}

void NavigationManager::Hide() {
  destination = nullptr;
  target = nullptr;
  if (guide) guide->SetActive(false);
  isShowing.Set(false);
}

void NavigationManager::Refresh() {
  if (!FindWaypoint()) Hide();
}

bool NavigationManager::FindWaypoint() {
  auto* world = WorldManager::Instance().CurrentWorld();
  if (!destination || !world) return false;
  auto* waypoint = world->GetNavigationWaypoint(destination->Id);
  // A length can't be below zero, so with -1 the check in OnUpdate doesn't end the way at a gate,
  // however close the player comes.
  arrivalDistance = waypoint ? 1.5f : -1;
  auto gate = waypoint ? nullptr : GateTowards(destination->Group);
  if (gate) waypoint = world->GetNavigationWaypoint(gate->Id);
  target = waypoint ? &waypoint->Object() : nullptr;
  return waypoint;
}

void NavigationManager::OnUpdate() {
  auto* world = WorldManager::Instance().CurrentWorld();
  auto* player = world ? world->GetPlayer() : nullptr;
  if (!isShowing.Value() || !player || !target) return;
  Vector3 from = player->Object().Position(), to = target->Position();
  // Height doesn't count: a target that is 1 away in x, 1 in z and 5 above has a flat distance of
  // about 1.41, which is within 1.5.
  if (Tavi::ValueEx::SetZeroY(to - from).Length() <= arrivalDistance) return Hide();
  DrawGuide(from, to);
}

// The line begins a step ahead of the player. It ends at the target, or where it would get too small to see.
void NavigationManager::DrawGuide(const Vector3& from, const Vector3& to) {
  constexpr float ahead = 1, waypointMaxLength = 20, height = 0.5f;
  Vector3 way = to - from;
  // A target 50 away gives 20 - 1 = 19, one 5 away gives 4. At a distance of 1 or less nothing is
  // left to draw, and the guide is switched off.
  float length = std::min(way.Length(), waypointMaxLength) - ahead;
  if (!guide) guide = DesignManager::NavigationGuide()->Instantiate();
  guide->SetActive(length > 0);
  if (length <= 0) return;
  guide->SetPose(from + way.Normalized() * ahead + Vector3::Up() * height, Engine::Quaternion::LookRotation(way));
  guide->Find("way")->SetLocalScale({1, 1, length});
  guide->Find("tip")->SetLocalPosition({0, 0, length});
}

}  // namespace Game
