/*
 * Ties a game to its class-wide state and runs its frames. The constructor, destructor and `Frame`
 * each make their app current first, because the `Current()` calls after that must find the state
 * of this app and not of another one in the process.
 */
#include "engine/app.h"

#include "engine/animation/animator.h"
#include "engine/bodies/physics.h"
#include "engine/bodies/rigid_body.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"
#include "engine/clock.h"
#include "engine/input_events.h"
#include "engine/lifecycle.h"
#include "engine/main_queue.h"
#include "engine/rig/virtual_camera.h"
#include "engine/routine.h"
#include "engine/scene.h"
#include "engine/ticks.h"

namespace Engine {

namespace {
struct Running {
  App* app = nullptr;
};
}  // namespace

// An app must be current, since the pointer is null until a constructor has set it.
App& App::Current() { return *ClassWide<Running>().app; }

App::App() {
  MakeCurrent();
  ClassWide<Running>().app = this;
  Clock::Current();
}

// Scenes and subscriptions end while the slots still exist, because their clean-up may use
// class-wide state. Afterwards no app is current, so another one needs `MakeCurrent` before its
// state is used.
App::~App() {
  MakeCurrent();
  Scenes::Current().DestroyAll();
  subscriptions.Clear();
  Detail::EndAllSubscriptions();
  slots.Clear();
  Slots::current = nullptr;
}

void App::Frame() {
  MakeCurrent();
  auto& clock = Clock::Current();
  auto& life = Lifecycle::Current();
  auto& ticks = Ticks::Current();
  clock.BeginFrame();

  InputEvents::Current().Dispatch();  // first, so that taps hit what the player has seen
  Scenes::Current().ApplyLoads();
  life.FreeDestroyed();  // ends the timers that components of an old scene hold
  MainQueue::Current()->Run();
  life.Start();
  // Runs as often as the clock grants a step, which may be several times in a frame or not at all.
  while (clock.TakePhysicsStep()) {
    RigidBody::BeginStep();
    life.PhysicsStep();
    ticks.Run(Tick::PhysicsStep);
    RigidBody::StepAll();
    Physics::Step();
  }
  RigidBody::ShowAll();
  life.Update();
  Timers::Current().Run();
  ticks.Run(Tick::Update);
  Routines::Current().Run();
  Animator::UpdateAll();
  ticks.Run(Tick::LateUpdate);
  life.LateUpdate();
  // The camera comes after LateUpdate, so that it follows what has moved in this frame.
  CameraRig::Current().Update();
  life.DestroyDoomed();
  Graphic::UpdateFades();
  Canvas::UpdateAll();
  ticks.Run(Tick::EndOfFrame);
}

}  // namespace Engine
