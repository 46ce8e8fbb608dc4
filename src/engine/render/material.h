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

// What is drawn of a material.
struct Surface {
  Color color, emission, nightGlow;
  Color shade = Color::Clear();      // added where no light falls
  std::shared_ptr<Texture> texture;  // none is plain white
  std::shared_ptr<Texture> mask;     // where it is white, the texture takes the colour; elsewhere it stays as it is
  float grey = 0;                    // 1 has no colour left
  // In seconds of the game's time; never by default.
  float flashesAt = -1e9f, blinksFrom = 1e9f;
  bool isTransparent = false;  // what lies behind shows through
  bool isHidden = false;

  // The colours of this moment, so much of it being night.
  Color GlowAt(double time, float night) const;
  Color ColorAt(double time) const;
};

// How a surface looks. Everything that is set by name can be read back. Drawn are, beside the main colour, texture and
// emission: "_MaskMap", the lit and shadow colours of skin and hair, "_ColorOnOff" (0 is grey), "_Alpha_Bright"
// (multiplies colour and emission), "_OneBlinkTime" (the moment of one short flash), and "_RebountTimeOn" and
// "_3LineTimeOn" (1 blinks, the second from "_3LineTime" on).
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

  // What lies behind shows where the texture is transparent. Where the colour is, it does anyway.
  void SetTransparent(bool value);
  // One of several pictures of a face: "Eye" shows the texture "Eye", coloured by "EyeColor" where "EyeMask" is white,
  // and nothing until there is that texture.
  void SetPicture(std::string value);
  const Surface& Drawn() const;

  Color MainColor() const { return GetColor(MainColorId, Color::White()); }
  void SetMainColor(const Color& color) { SetColor(MainColorId, color); }
  const std::shared_ptr<Texture>& MainTexture() const { return GetTexture(MainTextureId); }
  void SetMainTexture(std::shared_ptr<Texture> texture) { SetTexture(MainTextureId, std::move(texture)); }
  Color Emission() const { return GetColor(EmissionId, Color::Black()); }
  void SetEmission(const Color& color) { SetColor(EmissionId, color); }
  // More emission, the darker it gets: lit windows and lamps.
  Color NightGlow() const { return GetColor(NightGlowId, Color::Black()); }
  void SetNightGlow(const Color& color) { SetColor(NightGlowId, color); }

  // What was never set, reads as the second argument.
  float GetFloat(std::uint32_t property, float otherwise = 0) const;
  void SetFloat(std::uint32_t property, float value);
  Color GetColor(std::uint32_t property, const Color& otherwise = Color::Clear()) const;
  void SetColor(std::uint32_t property, const Color& value);
  const std::shared_ptr<Texture>& GetTexture(std::uint32_t property) const;
  void SetTexture(std::uint32_t property, std::shared_ptr<Texture> value);
  // Takes over what has been set in another one by name: all of it, or only its numbers.
  void Take(const Material& other, bool onlyNumbers);

 private:
  Surface Draw() const;

  std::map<std::uint32_t, float> floats;
  std::map<std::uint32_t, Color> colors;
  std::map<std::uint32_t, std::shared_ptr<Texture>> textures;
  std::string picture;
  bool transparent = false;
  mutable std::optional<Surface> drawn;  // looking all of it up for each frame would take most of it
};

// One place of an object's surface: it shows a material that others may share, until it is first written to.
class MaterialSlot {
 public:
  MaterialSlot() = default;
  explicit MaterialSlot(std::shared_ptr<const Material> shared) : shared(std::move(shared)) {}

  // Plain white when none is set.
  const Material& Read() const;
  // The slot's own copy, made by the first call.
  Material& Write();
  bool IsOwn() const { return own != nullptr; }

 private:
  std::shared_ptr<const Material> shared;
  std::shared_ptr<Material> own;
};

// Floats and keywords that hold for all materials.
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
