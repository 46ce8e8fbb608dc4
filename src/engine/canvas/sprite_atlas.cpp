/*
 * Gives sprites their part of a texture that a whole folder shares. `Place` looks up the atlas by
 * a tag made from the sprite's key. Until the texture is there, sprites wait as weak pointers, and
 * the loader's answer goes through `Receive` to `Fill`, which serves them.
 */
#include "engine/canvas/sprite_atlas.h"

#include <filesystem>
#include <map>
#include <utility>

#include "engine/assets/assets.h"
#include "engine/canvas/image.h"
#include "engine/class_wide.h"
#include "engine/log.h"
#include "engine/render/texture.h"

namespace Engine {

namespace {

struct Atlas {
  std::shared_ptr<const Texture> texture;
  std::map<std::string, Rect> places;
  std::vector<std::weak_ptr<Sprite>> waiting;
  SerialSubscription loading;

  bool Place(Sprite& sprite) const {
    auto place = places.find(sprite.name);
    if (place == places.end()) return false;
    sprite.texture = texture;
    sprite.size = place->second.size;
    // From pixels to fractions of the texture: a place at 64 with size 32 in a texture 256 wide
    // gives 0.25 and 0.125.
    sprite.uv = {place->second.min / texture->Size(), sprite.size / texture->Size()};
    return true;
  }

  void Fill(const SpriteAtlas& file, const std::shared_ptr<const Texture>& loaded) {
    texture = loaded;
    for (auto& place : file.sprites) places[place.sprite] = {place.min, place.size};
    for (auto& each : std::exchange(waiting, {}))
      if (auto sprite = each.lock()) Place(*sprite);
  }

  void Receive(const std::shared_ptr<const SpriteAtlas>& file) {
    // With the list empty, the next sprite is again the first to wait, and so asks the loader
    // again.
    if (!file) return waiting.clear();
    loading = Assets::Load<Texture>(file->texture)
                  .Subscribe([this, file](const auto& loaded) { Fill(*file, loaded); },
                             [file](std::exception_ptr) { Log::Warning("no sprite atlas without " + file->texture); });
  }
};

struct Known {
  std::function<void(const std::string&, const SpriteAtlases::Answer&)> load;
  std::map<std::string, Atlas> atlases;
};

std::string TagOf(const std::string& key) {
  // "Assets/Local/UI/Icon/a" gives "Icon_local": only the innermost folder counts.
  return std::filesystem::path(key).parent_path().filename().string() +
         (key.starts_with("Assets/Local/") ? "_local" : "_remote");
}

}  // namespace

Subscription SpriteAtlases::AnswerRequests(std::function<void(const std::string&, const Answer&)> load) {
  ClassWide<Known>().load = std::move(load);
  return Subscription([] { ClassWide<Known>() = {}; });
}

bool SpriteAtlases::Place(const std::shared_ptr<Sprite>& sprite) {
  auto& known = ClassWide<Known>();
  if (!known.load) return false;
  auto tag = TagOf(sprite->name);
  // A map's elements stay where they are when other tags are added, which the callback below needs
  // for its reference.
  auto& atlas = known.atlases[tag];
  if (atlas.texture) return atlas.Place(*sprite);
  atlas.waiting.push_back(sprite);
  if (atlas.waiting.size() == 1) known.load(tag, [&atlas](const auto& file) { atlas.Receive(file); });
  return false;
}

}  // namespace Engine
