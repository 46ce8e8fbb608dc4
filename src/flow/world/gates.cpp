/*
 * Turns a player's step into a trigger into a change of world, and ignores other colliders. An
 * entrance may first note where the player shall stand on coming back.
 */
#include "flow/world/gates.h"

#include "core/constant.h"
#include "core/value_ex.h"
#include "engine/scene_object.h"
#include "flow/world/world_manager.h"

namespace Game {

using Engine::Vector3;
using Packet::ServerTypeEnum;

bool IsPlayer(const Engine::ColliderBase* collider) {
  return collider && collider->Object().Tag() == Tavi::Constant::Tag::Player;
}

void GateEnterBaseObject::OnTriggerEnter(Engine::ColliderBase* other) {
  if (!IsPlayer(other)) return;
  if (collider && exit) {
    // The player will look away from the gate. Height is dropped so that a slope doesn't count: an
    // exit straight along Forward from the gate's centre gives 0.
    auto away = Tavi::ValueEx::SetZeroY(exit->Position() - collider->Bounds().Center());
    WorldManager::Instance().SetLastPlayerPoint(exit->Position(),
                                                Engine::SignedAngle(Vector3::Forward(), away, Vector3::Up()));
  }
  // Comes after the point is kept, because that is filed under the world being left.
  Enter();
}

void GateZundTowerObject::Enter() { WorldManager::Instance().ChangeWorld(ServerTypeEnum::ZundTowerServer, -1); }

void GateExitBaseObject::OnTriggerEnter(Engine::ColliderBase* other) {
  if (IsPlayer(other)) Exit();
}

void GateCityObject::Exit() { WorldManager::Instance().ChangeWorld(ServerTypeEnum::WorldServer, 0); }

}  // namespace Game
