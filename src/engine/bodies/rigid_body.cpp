/*
 * Moves box bodies in fixed physics steps and shows them smoothly in between. `BeginStep` puts
 * each object back at its true pose and remembers that, `StepAll` simulates from there, and
 * `ShowAll` blends between the last two poses. `isGoing` and `areShowing` mark the body's own
 * changes of the pose; a change from elsewhere resets both poses, so the object jumps there
 * without blending.
 */
#include "engine/bodies/rigid_body.h"

#include <stdexcept>

#include "engine/bodies/collider_base.h"
#include "engine/class_wide.h"
#include "engine/clock.h"

namespace Engine {

namespace {

struct Bodies {
  std::vector<Ref<RigidBody>> all;
  bool areShowing = false;
};

template <class F>
void ForAll(F call) {
  // Walks a copy, so that a call may add or remove bodies. Those destroyed meanwhile are skipped.
  for (auto& body : std::vector(ClassWide<Bodies>().all))
    if (body) call(*body);
}

}  // namespace

bool RigidBody::IsShowing() { return ClassWide<Bodies>().areShowing; }

void RigidBody::OnPresence(bool present) {
  auto& all = ClassWide<Bodies>().all;
  // Removes this body too, so that it is never listed twice.
  std::erase_if(all, [this](auto& each) { return !each || each == this; });
  if (!present) return;
  all.emplace_back(this);
  // The listener stays while the body is absent, so it must be added only once.
  if (!std::exchange(isListening, true)) Object().AddPoseListener(*this);
  before = now = PoseNow();
}

void RigidBody::OnDestroy() {
  if (isListening) Object().RemovePoseListener(*this);
}

BoxBody& RigidBody::Body() {
  if (body && box) return *body;
  box = Object().Get<BoxCollider>();
  if (!box || !box->Record()) throw std::logic_error(Object().Name() + " needs a box collider for its rigid body");
  return body.emplace(Physics::World(), box->Record());
}

void RigidBody::OnPoseChanged() {
  auto pose = PoseNow();  // always read: otherwise, the next change wouldn't be reported
  if (!IsShowing() && !isGoing) before = now = pose;
}

void RigidBody::Go(const Pose& pose) {
  isGoing = true;
  Object().SetPose(pose.position, pose.rotation);
  isGoing = false;
  now = pose;
}

void RigidBody::MovePosition(const Vector3& position) { Go({position, now.rotation}); }

void RigidBody::Show(const Pose& pose) {
  auto& areShowing = ClassWide<Bodies>().areShowing;
  areShowing = true;
  Object().SetPose(pose.position, pose.rotation);
  areShowing = false;
}

void RigidBody::BeginStep() {
  ForAll([](RigidBody& one) {
    one.Show(one.now);
    one.before = one.now;
  });
}

void RigidBody::Step() {
  // A kinematic body isn't simulated, but `ShowAll` still blends the moves made by `MovePosition`.
  if (isKinematic) return;
  auto& moving = Body();
  Physics::World();  // moves the box collider to where the object is now
  moving.Step(float(Clock::PhysicsStep));
  auto& at = box->Record()->at;
  // Takes the box's scaled and turned center off again to get the object's origin. Without
  // rotation, at scale 2 and with a center 1 up, a record at height 5 puts the object at 3.
  Go({at.position - at.rotation * (Object().Scale() * box->Center()), at.rotation});
}

void RigidBody::StepAll() {
  ForAll([](RigidBody& one) { one.Step(); });
}

void RigidBody::ShowAll() {
  auto& clock = Clock::Current();
  // A quarter of a step past the last physics time gives 0.25, which is still close to `before`.
  float share = Clamp01(float((clock.Time() - clock.PhysicsTime()) / Clock::PhysicsStep));
  ForAll([share](RigidBody& one) {
    one.Show({Lerp(one.before.position, one.now.position, share), Slerp(one.before.rotation, one.now.rotation, share)});
  });
}

}  // namespace Engine
