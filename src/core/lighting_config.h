/*
 * Describes a lighting as a set of values that depend on the time of day. The base class applies
 * whatever the getters return, so a subclass only decides where the values come from: fixed
 * fields, or curves and gradients evaluated at that time. Turning a lighting on writes to settings
 * shared by the whole scene, so the one applied last wins.
 */
#pragma once
#include "engine/component.h"
#include "engine/curve.h"
#include "engine/render_settings.h"

namespace Tavi {

// How a scene is lit at a time of its day. `t` is 0 at noon and 1 at the next noon.
class LightingConfig : public Engine::Component {
 public:
  FIELDS(Engine::Component, light)

  Engine::Light* Light() const { return light; }
  // Only stores the light. Its values change with the next `TurnOn`.
  void SetLight(Engine::Light* value) { light = value; }
  void TurnOn(float t);
  void TurnOff();

  // Whether it changes with the time of day, and so must be applied in every frame.
  virtual bool IsUpdatable() const { return false; }
  virtual float GetSky(float t) const = 0;
  virtual Engine::Color GetLightColor(float t) const = 0;
  virtual float GetLightIntensity(float t) const = 0;
  virtual float GetShadowStrength(float t) const = 0;
  virtual Engine::Color GetAmbientLightColor(float t) const = 0;
  virtual bool IsEnableFog(float t) const = 0;
  virtual Engine::Color GetFogColor(float t) const = 0;

  // Keeps the light of each lighting dark until that lighting is turned on, so that several in one
  // scene don't add up.
  void OnCreate() override { TurnOff(); }

 private:
  // May be empty. The lighting then still sets the sky, the ambient light and the fog.
  Engine::Ref<Engine::Light> light;
};

// Ignores the time, so applying it once is enough and `IsUpdatable` stays false.
class LightingConfigSimple : public LightingConfig {
 public:
  FIELDS(LightingConfig, sky, lightColor, lightIntensity, shadowStrength, ambientLightColor, isEnableFog, fogColor)

  // Copies the scene's present lighting.
  void SetDefault();

  float GetSky(float) const override { return sky; }
  Engine::Color GetLightColor(float) const override { return lightColor; }
  float GetLightIntensity(float) const override { return lightIntensity; }
  float GetShadowStrength(float) const override { return shadowStrength; }
  Engine::Color GetAmbientLightColor(float) const override { return ambientLightColor; }
  bool IsEnableFog(float) const override { return isEnableFog; }
  Engine::Color GetFogColor(float) const override { return fogColor; }

 private:
  float sky = 0;
  Engine::Color lightColor = Engine::Color::White();
  float lightIntensity = 1, shadowStrength = 1;
  Engine::Color ambientLightColor{0.5f, 0.5f, 0.5f};
  bool isEnableFog = false;
  Engine::Color fogColor = Engine::Color::White();
};

// A screen's own lighting, which replaces the scene's while the screen is shown.
class LightingConfigSimpleUI : public LightingConfigSimple {
 public:
  FIELDS(LightingConfigSimple)
  void OnStart() override;
};

// Reads its values from curves and gradients, and falls back to a plain value where one has no
// keys. The time jumps from just below 1 back to 0 at noon, so a gradient whose two ends differ
// makes a visible jump there.
class LightingConfigTimeOfDay : public LightingConfig {
 public:
  FIELDS(LightingConfig, sky, lightColor, lightIntensity, shadowStrength, ambientLightColor, isEnableFog, fogColor)

  bool IsUpdatable() const override { return true; }
  float GetSky(float t) const override { return sky.keys.empty() ? 0 : sky.Evaluate(t); }
  Engine::Color GetLightColor(float t) const override { return At(lightColor, t, Engine::Color::White()); }
  float GetLightIntensity(float t) const override {
    return lightIntensity.keys.empty() ? 1 : lightIntensity.Evaluate(t);
  }
  float GetShadowStrength(float t) const override {
    return shadowStrength.keys.empty() ? 1 : shadowStrength.Evaluate(t);
  }
  Engine::Color GetAmbientLightColor(float t) const override { return At(ambientLightColor, t, {0.5f, 0.5f, 0.5f}); }
  bool IsEnableFog(float) const override { return isEnableFog; }
  Engine::Color GetFogColor(float t) const override { return At(fogColor, t, Engine::Color::White()); }

 private:
  // An empty gradient has nothing to evaluate, so the caller says which colour stands in.
  static Engine::Color At(const Engine::Gradient& gradient, float t, const Engine::Color& otherwise) {
    return gradient.keys.empty() ? otherwise : gradient.Evaluate(t);
  }
  Engine::Curve sky{{{0, 0, 1, 1}, {1, 1, 1, 1}}};
  Engine::Gradient lightColor;
  Engine::Curve lightIntensity, shadowStrength{{{0, 1, 0, 0}, {1, 1, 0, 0}}};
  Engine::Gradient ambientLightColor;
  // Unlike in the simple lighting, fog is on by default. It's white as long as its gradient has no
  // keys.
  bool isEnableFog = true;
  Engine::Gradient fogColor;
};

}  // namespace Tavi
