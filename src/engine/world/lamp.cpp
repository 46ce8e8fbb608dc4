/*
 * Keeps a list of the lamps that are present: OnPresence adds or removes a lamp, and AllPresent
 * gives read access.
 */
#include "engine/world/lamp.h"

#include "engine/class_wide.h"

namespace Engine {

static std::vector<Lamp*>& Present() {
  struct Lamps {
    std::vector<Lamp*> present;
  };
  return ClassWide<Lamps>().present;
}

const std::vector<Lamp*>& Lamp::AllPresent() { return Present(); }

void Lamp::OnPresence(bool present) {
  if (present)
    Present().push_back(this);
  else
    std::erase(Present(), this);
}

}  // namespace Engine
