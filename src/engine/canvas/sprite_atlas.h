#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/fields.h"
#include "engine/subscription.h"

namespace Engine {

struct Sprite;

// One texture with all sprites of a folder, so that a list of icons is drawn in one call.
struct SpriteAtlas : Record {
  FIELDS(Record, texture, sprites)

  struct Place : Record {
    FIELDS(Record, sprite, min, size)
    std::string sprite;  // an asset key
    Vector2 min, size;   // in pixels, from the lower left
  };
  std::string texture;  // an asset key
  std::vector<Place> sprites;
};

// Finds the atlas of a sprite by the sprite's folder: Assets/Remote/UI/ItemIcon has "ItemIcon_remote", if there is one.
class SpriteAtlases {
 public:
  using Answer = std::function<void(const std::shared_ptr<const SpriteAtlas>&)>;  // null if there is no such atlas

  // Calls `load` when a sprite needs an atlas that isn't there yet. Disposing of the subscription forgets all atlases.
  static Subscription AnswerRequests(std::function<void(const std::string& tag, const Answer& answer)> load);

  // Gives the sprite its part of the atlas. False if the sprite needs a texture of its own, at least until the atlas
  // has been loaded.
  static bool Place(const std::shared_ptr<Sprite>& sprite);
};

}  // namespace Engine
