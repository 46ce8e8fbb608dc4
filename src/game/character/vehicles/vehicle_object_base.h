#pragma once
#include "engine/component.h"
#include "engine/maths.h"
#include "engine/observable.h"
#include "rules/design/shop_design.h"

namespace Game {

class CharacterObjectDefault;

// A vehicle that a character rides, or that the shop shows.
class VehicleObjectBase : public Engine::Component {
 public:
  // Loads and creates a vehicle, without attaching it to anything.
  static Engine::Observable<VehicleObjectBase*> Create(DesignPtr<VehicleDesign> design);

  DesignPtr<VehicleDesign> Design;

  // How much higher the rider's name is.
  virtual float NameHeightOffset() const { return 0; }
  virtual void Ride(CharacterObjectDefault&) {}
  // The rider's rotation in this frame, when they move in the direction `forward` over ground with this normal.
  virtual Engine::Quaternion CalculateRotation(const Engine::Vector3& forward, const Engine::Vector3& normal,
                                               float deltaTime) const;
  // Animate the vehicle itself while its rider gets on or off.
  virtual void AnimationEnter(float, float /*elapsedTimeSec*/) {}
  virtual void AnimationExit(float, float /*elapsedTimeSec*/) {}
};

}  // namespace Game
