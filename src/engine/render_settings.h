#pragma once
#include "engine/component.h"

namespace Engine {

// Settings for drawing the world: ambient light, fog and quality.
struct RenderSettings {
  static RenderSettings& Current();

  Color ambientColor{0.5f, 0.5f, 0.5f};
  bool fog = false;
  Color fogColor{0.8f, 0.88f, 0.95f};
  float fogStart = 30, fogEnd = 250;

  int samples = 1;  // per pixel, for smooth edges
  bool verticalSync = true;
  bool bloom = false;
  bool postProcessing = true;
};

enum class ShadowKind { None, Hard, Soft };

// The sun of a scene. If several are present, the first one counts.
class Light : public Component {
 public:
  FIELDS(Component, color, intensity, shadowStrength, shadows)

  Color color = Color::White();
  float intensity = 1, shadowStrength = 1;
  ShadowKind shadows = ShadowKind::Hard;

  static Light* Main();

 private:
  void OnPresence(bool present) override;
};

}  // namespace Engine
