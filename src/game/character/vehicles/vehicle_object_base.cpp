/*
 * Creates a vehicle from the template of its design, and supplies the plain rotation that faces
 * the direction of movement and ignores the slope.
 */
#include "game/character/vehicles/vehicle_object_base.h"

#include <stdexcept>

#include "engine/assets/assets.h"
#include "engine/scene_object.h"
#include "engine/template.h"

namespace Game {

Engine::Observable<VehicleObjectBase*> VehicleObjectBase::Create(DesignPtr<VehicleDesign> design) {
  return Engine::Assets::Load<Engine::Template>(design->GetPath()).Map([design](const auto& content) {
    auto& object = content->Instantiate();
    auto* vehicle = object.template Get<VehicleObjectBase>();
    if (!vehicle) {
      // The object has already been instantiated here, so it must be destroyed before the error,
      // or it would stay behind without an owner.
      object.Destroy();
      throw std::runtime_error(design->GetPath() + " is no vehicle");
    }
    vehicle->Design = design;
    return vehicle;
  });
}

Engine::Quaternion VehicleObjectBase::CalculateRotation(const Engine::Vector3& forward, const Engine::Vector3&,
                                                        float) const {
  return Engine::Quaternion::LookRotation(forward);
}

}  // namespace Game
