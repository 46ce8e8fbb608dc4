/*
 * Declares the graphics and name settings that are kept on the device. The fields can be read
 * directly, but a change has to go through the setters, since writing a field alone would leave
 * GameSetting with the old value.
 */
#pragma once
#include "core/game_setting.h"
#include "core/save_data.h"

namespace Game {

// The player's settings for this device. Loading them also applies them.
class SaveDataConfig : public Tavi::SaveData<SaveDataConfig> {
 public:
  FIELDS(SaveData<SaveDataConfig>, GraphicResolution, GraphicLowFrameRate, GraphicAntiAliasing, GraphicBloom,
         GraphicSoftShadow, UserNameVisibility)

  enum class GraphicResolutionType { Low, Middle, High, VeryHigh };

  void SetGraphicResolution(GraphicResolutionType type);
  void SetGraphicLowFrameRate(bool enabled);
  void SetGraphicAntiAliasing(bool enabled);
  void SetGraphicBloom(bool enabled);
  void SetGraphicSoftShadow(bool enabled);
  void SetUserNameVisibility(Tavi::UserNameVisibilityType type);

  // Its number also picks the toggle on the graphics page, from 0 for Low to 3 for VeryHigh.
  GraphicResolutionType GraphicResolution = GraphicResolutionType::Low;
  bool GraphicLowFrameRate = true, GraphicAntiAliasing = false, GraphicBloom = false, GraphicSoftShadow = false;
  Tavi::UserNameVisibilityType UserNameVisibility = Tavi::UserNameVisibilityType::ShowAll;

 protected:
  std::string FileName() const override { return "095cf262392f8dcef4599c3e44c9c723"; }
  void Loading() override;
  void Loaded() override;
};

}  // namespace Game
