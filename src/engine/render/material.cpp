#include "engine/render/material.h"

#include "engine/class_wide.h"

namespace Engine {

namespace {

template <class Map, class T>
const T& Find(const Map& map, std::uint32_t property, const T& otherwise) {
  auto found = map.find(property);
  return found == map.end() ? otherwise : found->second;
}

}  // namespace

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
  if (!own) own = std::make_shared<Material>(Read());
  return *own;
}

ShaderGlobals& ShaderGlobals::Current() { return ClassWide<ShaderGlobals>(); }

float ShaderGlobals::GetFloat(std::uint32_t property) const { return Find(floats, property, 0.f); }

void ShaderGlobals::SetKeyword(std::string_view keyword, bool on) {
  if (on)
    keywords.emplace(keyword);
  else if (auto found = keywords.find(keyword); found != keywords.end())
    keywords.erase(found);
}

}  // namespace Engine
