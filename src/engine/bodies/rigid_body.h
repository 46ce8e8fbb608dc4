#pragma once
#include <optional>

#include "engine/component.h"
#include "engine/physics/box_body.h"
#include "engine/scene_object.h"

namespace Engine {

class BoxCollider;

// Lets its object fall, slide and rest on the ground with the box collider beside it.
//
// Physics steps and frames don't have the same length. So outside of the steps, the object is shown at an interpolated
// place between the last two: a step late, but moving evenly. During the steps, and for all colliders and raycasts, it
// is at its real place.
class RigidBody : public Component, public SceneObject::PoseListener {
 public:
  FIELDS(Component, isKinematic)

  Vector3 Velocity() { return Body().Velocity(); }
  void SetVelocity(const Vector3& metresPerSecond) { Body().SetVelocity(metresPerSecond); }
  // Radians per second about the axes of the world.
  Vector3 AngularVelocity() { return Body().angularVelocity; }
  void SetAngularVelocity(const Vector3& value) { Body().angularVelocity = value; }
  void SetIsKinematic(bool value) { isKinematic = value; }
  // Moves the body there smoothly. Setting the pose of the object itself makes it jump.
  void MovePosition(const Vector3& position);

  void OnPoseChanged() override;

  // Called by the frame loop: before and after the `OnPhysicsStep` callbacks of each step, and after a frame's last
  // step.
  static void BeginStep();
  static void StepAll();
  static void ShowAll();
  // True while objects are moved to their interpolated places, which colliders must not follow.
  static bool IsShowing();

 protected:
  void OnPresence(bool present) override;
  void OnDestroy() override;

 private:
  BoxBody& Body();
  void Step();
  void Show(const Pose& pose);
  void Go(const Pose& pose);
  Pose PoseNow() const { return {Object().Position(), Object().Rotation()}; }

  bool isKinematic = false, isGoing = false, isListening = false;
  Ref<BoxCollider> box;
  std::optional<BoxBody> body;
  Pose before, now;
};

}  // namespace Engine
