#pragma once
#include "engine/component.h"
#include "engine/maths.h"
#include "engine/observable.h"
#include "rules/design/shop_design.h"

namespace Game {

class CharacterObjectDefault;

// What a character rides, or sees in the shop.
class VehicleObjectBase : public Engine::Component {
 public:
  // A new one, of which nothing is attached anywhere yet.
  static Engine::Observable<VehicleObjectBase*> Create(DesignPtr<VehicleDesign> design);

  DesignPtr<VehicleDesign> Design;

  // How far its rider stands above the ground.
  virtual float NameHeightOffset() const { return 0; }
  virtual void Ride(CharacterObjectDefault&) {}
  // How the rider is turned in this frame, going forward over ground with this normal.
  virtual Engine::Quaternion CalculateRotation(const Engine::Vector3& forward, const Engine::Vector3& normal,
                                               float deltaTime) const;
  // For those that move by themselves while somebody gets on or off.
  virtual void AnimationEnter(float, float /*elapsedTimeSec*/) {}
  virtual void AnimationExit(float, float /*elapsedTimeSec*/) {}
};

}  // namespace Game
