/*
 * Works out how a material looks from properties that are stored by numeric id. Setters store a
 * value and drop the cached `Surface`, and `Drawn` has `Draw` build it again when it is next asked
 * for. What changes with time isn't cached: `ColorAt` and `GlowAt` compute blinking, flashes and
 * night glow from the surface on each call. `MaterialSlot` lets renderers share a material until
 * one writes to it.
 */
#include "engine/render/material.h"

#include <cmath>

#include "engine/class_wide.h"

namespace Engine {

namespace {

// May return `otherwise` itself, which must then live as long as the result is used.
template <class Map, class T>
const T& Find(const Map& map, std::uint32_t property, const T& otherwise) {
  auto found = map.find(property);
  return found == map.end() ? otherwise : found->second;
}

Color Times(const Color& color, float by) { return {color.r * by, color.g * by, color.b * by, color.a}; }

// Swings between darker and lighter, so that blinking is seen on white surfaces and on dark ones.
float BlinkAt(double since) { return since < 0 ? 1 : 1 + 0.5f * float(std::sin(since * 2.5 * 2 * double(Pi))); }

// Fades from 0.7 to 0: halfway, at 0.175 seconds, it gives 0.35.
float FlashAt(double since) {
  constexpr double Length = 0.35;
  return since < 0 || since > Length ? 0 : 0.7f * float(1 - since / Length);
}

// `share` is how much of the shadow's colour shows in the shade. It is low, since the colour is strong: a deep pink for
// skin, and black for most hair.
struct Shaded {
  std::uint32_t lit, shadow;
  float share;
};
constexpr Shaded Skin{IdOf("BodyColorMax"), IdOf("BodyColorMin"), 0.12f};
constexpr Shaded Hair{IdOf("HairColorMax"), IdOf("HairColorMin"), 0.35f};

// The result is a difference to add to the lit colour: from 0.8 to 0.3 with a share of 0.12, it is
// -0.06.
Color ShadeOf(const Color& lit, const Color& shadow, float share) {
  return {(shadow.r - lit.r) * share, (shadow.g - lit.g) * share, (shadow.b - lit.b) * share, 0};
}

}  // namespace

// Blinks 2.5 times a second: 0.1 seconds after the start, the colour is multiplied by 1.5, and
// after 0.3 seconds by 0.5.
Color Surface::ColorAt(double time) const { return Times(color, BlinkAt(time - double(blinksFrom))); }

Color Surface::GlowAt(double time, float night) const {
  float blink = BlinkAt(time - double(blinksFrom)), flash = FlashAt(time - double(flashesAt));
  // The flash is added after blinking and equally to all channels, so it shows even on a surface
  // that doesn't glow.
  auto sum = [&](float always, float dark) { return (always + dark * night) * blink + flash; };
  return {sum(emission.r, nightGlow.r), sum(emission.g, nightGlow.g), sum(emission.b, nightGlow.b)};
}

// The reference is valid until a setter drops the cache.
const Surface& Material::Drawn() const {
  if (!drawn) drawn = Draw();
  return *drawn;
}

Surface Material::Draw() const {
  Surface surface;
  surface.color = MainColor();
  surface.texture = MainTexture();
  surface.mask = GetTexture(MaskId);
  if (!picture.empty()) {
    surface.color = GetColor(IdOf(picture + "Color"), surface.color);
    if (auto& own = GetTexture(IdOf(picture))) surface.texture = own;
    if (auto& own = GetTexture(IdOf(picture + "Mask"))) surface.mask = own;
    surface.isHidden = !surface.texture;
  } else {
    // A material with both colours takes that of hair, which comes last. The main colour still
    // gives the alpha, and a missing shadow colour makes no shade, as the difference is then zero.
    for (auto [lit, shadow, share] : {Skin, Hair})
      if (colors.contains(lit)) {
        surface.color = GetColor(lit).WithAlpha(surface.color.a);
        surface.shade = ShadeOf(surface.color, GetColor(shadow, surface.color), share);
      }
  }
  float bright = GetFloat(IdOf("_Alpha_Bright"), 1);
  surface.color = Times(surface.color, bright);
  surface.shade = Times(surface.shade, bright);
  surface.emission = Times(Emission(), bright);
  surface.nightGlow = Times(NightGlow(), bright);
  surface.grey = 1 - Clamp01(GetFloat(IdOf("_ColorOnOff"), 1));
  surface.flashesAt = GetFloat(IdOf("_OneBlinkTime"), surface.flashesAt);
  // Blinks from game time 0 on, but the start time below wins if both are on.
  if (GetFloat(IdOf("_RebountTimeOn")) > 0) surface.blinksFrom = 0;
  if (GetFloat(IdOf("_3LineTimeOn")) > 0) surface.blinksFrom = GetFloat(IdOf("_3LineTime"));
  surface.isTransparent = transparent || surface.color.a < 0.999f;
  return surface;
}

void Material::SetTransparent(bool value) {
  transparent = value;
  drawn.reset();
}

void Material::SetPicture(std::string value) {
  picture = std::move(value);
  drawn.reset();
}

void Material::SetFloat(std::uint32_t property, float value) {
  floats[property] = value;
  drawn.reset();
}

void Material::SetColor(std::uint32_t property, const Color& value) {
  colors[property] = value;
  drawn.reset();
}

void Material::SetTexture(std::uint32_t property, std::shared_ptr<Texture> value) {
  textures[property] = std::move(value);
  drawn.reset();
}

// Properties that only this material has are kept. Picture, transparency and the public fields
// aren't taken.
void Material::Take(const Material& other, bool onlyNumbers) {
  for (auto& [property, value] : other.floats) floats[property] = value;
  drawn.reset();
  if (onlyNumbers) return;
  for (auto& [property, value] : other.colors) colors[property] = value;
  for (auto& [property, value] : other.textures) textures[property] = value;
}

float Material::GetFloat(std::uint32_t property, float otherwise) const { return Find(floats, property, otherwise); }

Color Material::GetColor(std::uint32_t property, const Color& otherwise) const {
  return Find(colors, property, otherwise);
}

const std::shared_ptr<Texture>& Material::GetTexture(std::uint32_t property) const {
  static const std::shared_ptr<Texture> none;
  return Find(textures, property, none);
}

const Material& MaterialSlot::Read() const {
  static const Material plain;
  return own ? *own : shared ? *shared : plain;
}

Material& MaterialSlot::Write() {
  // Later changes to the shared material no longer reach this copy.
  if (!own) own = std::make_shared<Material>(Read());
  return *own;
}

ShaderGlobals& ShaderGlobals::Current() { return ClassWide<ShaderGlobals>(); }

float ShaderGlobals::GetFloat(std::uint32_t property) const { return Find(floats, property, 0.f); }

// Switching on twice, or off what isn't on, changes nothing.
void ShaderGlobals::SetKeyword(std::string_view keyword, bool on) {
  if (on)
    keywords.emplace(keyword);
  else if (auto found = keywords.find(keyword); found != keywords.end())
    keywords.erase(found);
}

}  // namespace Engine
