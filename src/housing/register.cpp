#include "flow/register.h"

#include "housing/land_object.h"

namespace Game {

void RegisterHousing() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<LandObject>();
}

}  // namespace Game
