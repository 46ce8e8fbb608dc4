/*
 * Sets the defaults of the player's settings and applies them to GameSetting. Each setter stores
 * the value in its field and hands it to the running game, but doesn't save it, which is left to
 * the caller. Loaded sends all six fields through their setters, so that loaded values take
 * effect.
 */
#include "game/startup/save_data_config.h"

namespace Game {

using Tavi::FrameRateType;
using Tavi::GameSetting;

static std::optional<Tavi::Resolution> SizeOf(SaveDataConfig::GraphicResolutionType type) {
  using enum SaveDataConfig::GraphicResolutionType;
  switch (type) {
    case Low:
      return Tavi::Resolution{1280, 720};
    case High:
      return Tavi::Resolution{1920, 1080};
    // Has no fixed size, so GameSetting receives an empty value.
    case VeryHigh:
      return std::nullopt;
    // Middle comes here, and so does a number outside the enum: a stored 7 gives 1600 by 900.
    default:
      return Tavi::Resolution{1600, 900};
  }
}

// Repeats the initialisers in the header, so a default has to be changed in both places.
void SaveDataConfig::Loading() {
  GraphicResolution = GraphicResolutionType::Low;
  GraphicLowFrameRate = true;
  GraphicAntiAliasing = GraphicBloom = GraphicSoftShadow = false;
  UserNameVisibility = Tavi::UserNameVisibilityType::ShowAll;
}

void SaveDataConfig::Loaded() {
  SetGraphicResolution(GraphicResolution);
  SetGraphicLowFrameRate(GraphicLowFrameRate);
  SetGraphicAntiAliasing(GraphicAntiAliasing);
  SetGraphicBloom(GraphicBloom);
  SetGraphicSoftShadow(GraphicSoftShadow);
  SetUserNameVisibility(UserNameVisibility);
}

void SaveDataConfig::SetGraphicResolution(GraphicResolutionType type) {
  GraphicResolution = type;
  GameSetting::Instance().SetReferenceResolution(SizeOf(type));
}

void SaveDataConfig::SetGraphicLowFrameRate(bool enabled) {
  GraphicLowFrameRate = enabled;
  GameSetting::Instance().SetFrameRate(enabled ? FrameRateType::Frame30 : FrameRateType::Frame60);
}

void SaveDataConfig::SetGraphicAntiAliasing(bool enabled) {
  GraphicAntiAliasing = enabled;
  GameSetting::Instance().SetAntiAliasing(enabled);
}

void SaveDataConfig::SetGraphicBloom(bool enabled) {
  GraphicBloom = enabled;
  GameSetting::Instance().SetBloom(enabled);
}

void SaveDataConfig::SetGraphicSoftShadow(bool enabled) {
  GraphicSoftShadow = enabled;
  GameSetting::Instance().SetSoftShadow(enabled);
}

void SaveDataConfig::SetUserNameVisibility(Tavi::UserNameVisibilityType type) {
  UserNameVisibility = type;
  GameSetting::Instance().UserNameVisibility.Set(type);
}

}  // namespace Game
