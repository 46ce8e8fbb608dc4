/*
 * Gives access to the current render settings and lists the lights that are present, in order of
 * arrival, so that `Main` is the one present longest, or null.
 */
#include "engine/render_settings.h"

#include "engine/class_wide.h"

namespace Engine {

RenderSettings& RenderSettings::Current() { return ClassWide<RenderSettings>(); }

static std::vector<Light*>& Lights() {
  struct Present {
    std::vector<Light*> lights;
  };
  return ClassWide<Present>().lights;
}

Light* Light::Main() { return Lights().empty() ? nullptr : Lights().front(); }

void Light::OnPresence(bool present) {
  if (present)
    Lights().push_back(this);
  else
    std::erase(Lights(), this);
}

}  // namespace Engine
