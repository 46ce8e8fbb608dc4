// How each type of asset is made from the bytes of its file.
#include <nlohmann/json.hpp>
#include <span>
#include <stdexcept>

#include "engine/animation/animation_clip.h"
#include "engine/animation/animator_controller.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/canvas/image.h"
#include "engine/canvas/sprite_atlas.h"
#include "engine/files.h"
#include "engine/input/input_action.h"
#include "engine/json_fields.h"
#include "engine/render/texture.h"
#include "engine/template.h"

namespace Engine {

// The header only declares the template, so loading a type that has no specialization fails when
// the program is linked.
template <>
std::shared_ptr<const std::string> DecodeAsset(const std::string& bytes, const std::string&) {
  return std::make_shared<const std::string>(WithoutByteOrderMark(bytes));
}

template <>
std::shared_ptr<const Template> DecodeAsset(const std::string& bytes, const std::string& key) {
  return Template::Parse(bytes, key);
}

template <>
std::shared_ptr<const AnimationClip> DecodeAsset(const std::string& bytes, const std::string& key) {
  return AnimationClip::Parse(bytes, key);
}

template <>
std::shared_ptr<const AnimatorController> DecodeAsset(const std::string& bytes, const std::string& key) {
  return AnimatorController::Parse(bytes, key);
}

template <>
std::shared_ptr<const AudioClip> DecodeAsset(const std::string& bytes, const std::string& key) {
  return AudioClip::Decode(bytes, key);
}

// Has to stand above the specialization for `Sprite`, which calls it: C++ wants a specialization
// declared before its first use.
template <>
std::shared_ptr<const Texture> DecodeAsset(const std::string& bytes, const std::string& key) {
  auto texture = std::make_shared<Texture>(1, 1);
  texture->name = key;
  // The bytes are viewed in place, not copied. The exception ends up in `Assets::Start`, which
  // turns it into a failed handle.
  if (!texture->Load(std::span(reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size())))
    throw std::runtime_error(key + " is no picture that can be read");
  return texture;
}

template <>
std::shared_ptr<const Sprite> DecodeAsset(const std::string& bytes, const std::string& key) {
  auto sprite = std::make_shared<Sprite>();
  sprite->name = key;
  // `Place` gets nothing but the sprite, so the name must be set before. If it returns true, the
  // sprite's own bytes are never decoded.
  if (SpriteAtlases::Place(sprite)) return sprite;
  // This texture bypasses the sharing in `Assets`: loading the same key as a `Texture` makes a
  // second one.
  sprite->texture = DecodeAsset<Texture>(bytes, key);
  sprite->size = sprite->texture->Size();
  return sprite;
}

template <>
std::shared_ptr<const SpriteAtlas> DecodeAsset(const std::string& bytes, const std::string&) {
  auto atlas = std::make_shared<SpriteAtlas>();
  // `parse` throws on malformed JSON, so the atlas is then dropped before anyone gets it.
  ReadJson(nlohmann::json::parse(bytes), FieldsOf(*atlas));
  return atlas;
}

template <>
std::shared_ptr<const InputActionSet> DecodeAsset(const std::string& bytes, const std::string& key) {
  return InputActionSet::Parse(bytes, key);
}

}  // namespace Engine
