#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "engine/maths.h"
#include "engine/name_id.h"

namespace Engine {

class Texture;

// How a surface looks. Everything that is set can be read back; drawn are the main colour and texture, the emission
// and, where the colour's alpha is below 1, what lies behind.
class Material {
 public:
  static constexpr std::uint32_t MainColorId = IdOf("_Color");
  static constexpr std::uint32_t MainTextureId = IdOf("_DiffuseMap");
  static constexpr std::uint32_t EmissionId = IdOf("_EmissionColor");
  static constexpr std::uint32_t NightGlowId = IdOf("_NightGlowColor");

  Material() = default;
  explicit Material(const Color& color) { SetMainColor(color); }
  explicit Material(std::shared_ptr<Texture> texture) { SetMainTexture(std::move(texture)); }

  std::string name;
  Vector2 mainTextureScale{1, 1};
  Vector2 mainTextureOffset;
  bool lit = true;
  bool hasHoles = false;  // what lies behind shows where the texture is transparent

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
  void SetFloat(std::uint32_t property, float value) { floats[property] = value; }
  Color GetColor(std::uint32_t property, const Color& otherwise = Color::Clear()) const;
  void SetColor(std::uint32_t property, const Color& value) { colors[property] = value; }
  const std::shared_ptr<Texture>& GetTexture(std::uint32_t property) const;
  void SetTexture(std::uint32_t property, std::shared_ptr<Texture> value) { textures[property] = std::move(value); }

 private:
  std::map<std::uint32_t, float> floats;
  std::map<std::uint32_t, Color> colors;
  std::map<std::uint32_t, std::shared_ptr<Texture>> textures;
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
  bool HasKeyword(std::string_view keyword) const { return keywords.contains(keyword); }
  void SetKeyword(std::string_view keyword, bool on);

 private:
  std::map<std::uint32_t, float> floats;
  std::set<std::string, std::less<>> keywords;
};

}  // namespace Engine
