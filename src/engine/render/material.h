#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/maths.h"
#include "engine/name_id.h"

namespace Engine {

class Texture;

// The values by which a material is drawn.
struct Surface {
  Color color, emission, nightGlow;
  Color shade = Color::Clear();      // added where little light falls
  std::shared_ptr<Texture> texture;  // null is plain white
  std::shared_ptr<Texture> mask;     // where it is white, `color` tints the texture; elsewhere, it doesn't
  float grey = 0;                    // 0 keeps the colours, 1 leaves only shades of grey
  // When it flashes once, and from when on it blinks, in seconds of game time. By default, it never does.
  float flashesAt = -1e9f, blinksFrom = 1e9f;
  bool isTransparent = false;
  bool isHidden = false;

  // The colours at a game time. `night` is 0 by day and 1 at night.
  Color GlowAt(double time, float night) const;
  Color ColorAt(double time) const;
};

// How a surface looks. Properties of any name can be set and read back, but only some have an effect: the colours and
// textures below, the lit and shadow colours of skin and hair, and these floats:
// - "_ColorOnOff": 0 is grey.
// - "_Alpha_Bright" multiplies colour and emission.
// - "_OneBlinkTime": when the surface flashes once.
// - "_RebountTimeOn": 1 makes it blink.
// - "_3LineTimeOn": 1 makes it blink from "_3LineTime" on.
class Material {
 public:
  static constexpr std::uint32_t MainColorId = IdOf("_Color");
  static constexpr std::uint32_t MainTextureId = IdOf("_DiffuseMap");
  static constexpr std::uint32_t MaskId = IdOf("_MaskMap");
  static constexpr std::uint32_t EmissionId = IdOf("_EmissionColor");
  static constexpr std::uint32_t NightGlowId = IdOf("_NightGlowColor");

  Material() = default;
  explicit Material(const Color& color) { SetMainColor(color); }
  explicit Material(std::shared_ptr<Texture> texture) { SetMainTexture(std::move(texture)); }

  std::string name;
  Vector2 mainTextureScale{1, 1};
  Vector2 mainTextureOffset;
  bool lit = true;

  // Whether transparent parts of the texture show what lies behind them. A transparent colour always does.
  void SetTransparent(bool value);
  // Shows one of the pictures that a face consists of. "Eye" shows the texture "Eye", tinted with "EyeColor" where
  // "EyeMask" is white. Without such a texture, the main texture is shown, or nothing if there is none.
  void SetPicture(std::string value);
  const Surface& Drawn() const;

  Color MainColor() const { return GetColor(MainColorId, Color::White()); }
  void SetMainColor(const Color& color) { SetColor(MainColorId, color); }
  const std::shared_ptr<Texture>& MainTexture() const { return GetTexture(MainTextureId); }
  void SetMainTexture(std::shared_ptr<Texture> texture) { SetTexture(MainTextureId, std::move(texture)); }
  Color Emission() const { return GetColor(EmissionId, Color::Black()); }
  void SetEmission(const Color& color) { SetColor(EmissionId, color); }
  // Additional emission that grows as it gets dark, for lit windows and lamps.
  Color NightGlow() const { return GetColor(NightGlowId, Color::Black()); }
  void SetNightGlow(const Color& color) { SetColor(NightGlowId, color); }

  // A property that was never set returns `otherwise`.
  float GetFloat(std::uint32_t property, float otherwise = 0) const;
  void SetFloat(std::uint32_t property, float value);
  Color GetColor(std::uint32_t property, const Color& otherwise = Color::Clear()) const;
  void SetColor(std::uint32_t property, const Color& value);
  const std::shared_ptr<Texture>& GetTexture(std::uint32_t property) const;
  void SetTexture(std::uint32_t property, std::shared_ptr<Texture> value);
  // Copies the properties of another material: all of them, or only the floats.
  void Take(const Material& other, bool onlyNumbers);

 private:
  Surface Draw() const;

  std::map<std::uint32_t, float> floats;
  std::map<std::uint32_t, Color> colors;
  std::map<std::uint32_t, std::shared_ptr<Texture>> textures;
  std::string picture;
  bool transparent = false;
  mutable std::optional<Surface> drawn;  // a cache: looking everything up would take most of a frame's time
};

// A renderer's material. It can be shared with others, until this renderer first changes it.
class MaterialSlot {
 public:
  MaterialSlot() = default;
  explicit MaterialSlot(std::shared_ptr<const Material> shared) : shared(std::move(shared)) {}

  // Plain white if there is no material.
  const Material& Read() const;
  // The renderer's own copy, made by the first call.
  Material& Write();

 private:
  std::shared_ptr<const Material> shared;
  std::shared_ptr<Material> own;
};

// Floats and keywords for the whole game. Only "_Day", the time of day, has an effect: it sets the look of the sky.
class ShaderGlobals {
 public:
  static ShaderGlobals& Current();

  float GetFloat(std::uint32_t property) const;
  void SetFloat(std::uint32_t property, float value) { floats[property] = value; }
  void SetKeyword(std::string_view keyword, bool on);

 private:
  std::map<std::uint32_t, float> floats;
  std::set<std::string, std::less<>> keywords;
};

}  // namespace Engine
