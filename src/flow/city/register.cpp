#include "flow/register.h"

#include "flow/city/ui_city_main.h"
#include "flow/city/world_object_city.h"

namespace Game {

void RegisterCity() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<UICityMain, WorldObjectCity>();
}

}  // namespace Game
