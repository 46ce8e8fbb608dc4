#pragma once
#include <optional>

#include "engine/component.h"
#include "engine/physics/box_body.h"
#include "engine/scene_object.h"

namespace Engine {

class BoxCollider;

// Moves its object as the box collider beside it falls, slides and rests.
//
// Physics steps and frames don't last equally long. So outside the steps the object shows a place between its last two,
// one step late but even; in the steps, and for all colliders and rays, it is where it truly is.
class RigidBody : public Component, public SceneObject::PoseListener {
 public:
  FIELDS(Component, isKinematic)

  Vector3 Velocity() { return Body().Velocity(); }
  void SetVelocity(const Vector3& metresPerSecond) { Body().SetVelocity(metresPerSecond); }
  // Radians per second about the axes of the world.
  Vector3 AngularVelocity() { return Body().angularVelocity; }
  void SetAngularVelocity(const Vector3& value) { Body().angularVelocity = value; }
  void SetIsKinematic(bool value) { isKinematic = value; }
  // Goes there within the next step. Whoever sets the object's own pose makes it jump.
  void MovePosition(const Vector3& position);

  void OnPoseChanged() override;

  // The frame loop's part: before and after the physics steps' own callbacks, and after a frame's last step.
  static void BeginStep();
  static void StepAll();
  static void ShowAll();
  // While objects only show another place, colliders stay.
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
