/*
 * Applies a lighting's values to its light, the shaders and the render settings, or copies the
 * present ones into a fixed lighting. The variant for screens registers with the manager when its
 * object is shown and leaves when it's hidden.
 */
#include "core/lighting_config.h"

#include "core/lighting_manager.h"
#include "core/ui_events.h"
#include "engine/name_id.h"
#include "engine/render/material.h"

namespace Tavi {

using Engine::RenderSettings;

void LightingConfig::TurnOn(float t) {
  Engine::ShaderGlobals::Current().SetFloat(Engine::IdOf("_Day"), GetSky(t));
  if (light) {
    light->SetEnabled(true);
    light->color = GetLightColor(t);
    light->intensity = GetLightIntensity(t);
    light->shadowStrength = GetShadowStrength(t);
  }
  auto& settings = RenderSettings::Current();
  settings.ambientColor = GetAmbientLightColor(t);
  settings.fog = IsEnableFog(t);
  settings.fogColor = GetFogColor(t);
}

void LightingConfig::TurnOff() {
  // Ambient light and fog stay as they are, until the next lighting's `TurnOn` overwrites them.
  if (light) light->SetEnabled(false);
}

void LightingConfigSimple::SetDefault() {
  sky = 0;
  // Without a light, the three values keep their defaults.
  if (auto* lamp = Light()) {
    lightColor = lamp->color;
    lightIntensity = lamp->intensity;
    shadowStrength = lamp->shadowStrength;
  }
  auto& settings = RenderSettings::Current();
  ambientLightColor = settings.ambientColor;
  isEnableFog = settings.fog;
  fogColor = settings.fogColor;
}

void LightingConfigSimpleUI::OnStart() {
  OnUIShowAsObservable(&Object()).Subscribe([this] { LightingManager::Instance().Push(this); }).AddTo(this);
  OnUIHideAsObservable(&Object()).Subscribe([] { LightingManager::Instance().Back(); }).AddTo(this);
}

}  // namespace Tavi
