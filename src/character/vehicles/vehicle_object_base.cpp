/*
 * Creates vehicles from the template that their design names, and puts a vehicle's own animation
 * clips into an animator. Both go through asynchronous loads, so a result or an error reaches the
 * caller through the observable or subscription.
 */
#include "character/vehicles/vehicle_object_base.h"

#include <stdexcept>

#include "engine/animation/animator.h"
#include "engine/assets/assets.h"
#include "engine/scene_object.h"
#include "engine/template.h"

namespace Game {

Engine::Observable<VehicleObjectBase*> VehicleObjectBase::Create(DesignPtr<VehicleDesign> design) {
  return Engine::Assets::Load<Engine::Template>(design->GetPath()).Map([design](const auto& content) {
    auto& object = content->Instantiate();
    auto* vehicle = object.template Get<VehicleObjectBase>();
    // The instance already exists at this point, so it is destroyed before the throw; otherwise it
    // would stay behind without an owner.
    if (!vehicle) {
      object.Destroy();
      throw std::runtime_error(design->GetPath() + " is no vehicle");
    }
    vehicle->Design = design;
    return vehicle;
  });
}

Engine::Subscription VehicleObjectBase::UseClips(Engine::Animator& animator, const VehicleDesign& design) {
  std::vector<Engine::Observable<Engine::Unit>> loads;
  // The step names both the asset and the slot: "Ride" replaces the clip in "VehicleRide".
  for (std::string step : {"Enter", "Ride", "Exit"})
    loads.push_back(Engine::Assets::Load<Engine::AnimationClip>(design.GetAnimationPath(step))
                        .Map([step, moved = Engine::Ref(animator)](const auto& clip) {
                          // The animator may be gone by the time the clip arrives, which empties
                          // the reference.
                          if (moved) moved->Override("Vehicle" + step, clip);
                          return Engine::Unit();
                        }));
  return Engine::Merge(loads).Subscribe();
}

Engine::Quaternion VehicleObjectBase::CalculateRotation(const Engine::Vector3& forward, const Engine::Vector3&,
                                                        float) const {
  return Engine::Quaternion::LookRotation(forward);
}

}  // namespace Game
