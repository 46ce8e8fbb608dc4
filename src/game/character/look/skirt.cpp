/*
 * Turns and squashes a skirt's joint by the mean rise of both thighs, read anew in each late
 * update.
 */
#include "game/character/look/skirt.h"

#include <algorithm>
#include <cmath>

#include "engine/scene_object.h"

namespace Game {

using Engine::Quaternion, Engine::SceneObject, Engine::Vector3;

void Skirt::OnCreate() {
  auto& hips = *Object().Parent();
  leftThigh = hips.Find("Bip001 L Thigh");
  rightThigh = hips.Find("Bip001 R Thigh");
}

// How far a thigh is raised, in degrees. At 90 it points straight ahead.
static float RiseOf(const SceneObject& thigh) {
  // A hanging thigh leaves this at (0, -1, 0), which gives 0 degrees; (0, 0, 1) gives 90.
  auto down = thigh.LocalRotation() * Vector3(0, -1, 0);
  return std::atan2(down.z, -down.y) * Engine::RadToDeg;
}

void Skirt::OnLateUpdate() {
  if (!leftThigh || !rightThigh) return;
  // Thighs at 90 and 0 give 45, and so a scale of (0.89, 0.9, 0.68). A mean below 0 counts as 0.
  float rise = std::clamp((RiseOf(*leftThigh) + RiseOf(*rightThigh)) / 2, 0.f, 90.f);
  Object().SetLocalRotation(Quaternion::FromEuler(-rise, 0, 0));
  Object().SetLocalScale(Lerp(Vector3::One(), {0.78f, 0.8f, 0.36f}, rise / 90));
}

}  // namespace Game
