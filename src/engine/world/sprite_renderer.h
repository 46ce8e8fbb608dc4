#pragma once
#include <memory>
#include <string>

#include "engine/component.h"

namespace Engine {

struct Sprite;

// A flat picture in the world.
class SpriteRenderer : public Component {
 public:
  FIELDS(Component, sprite, color, size)

  Color color = Color::White();
  Vector2 size{1, 1};
  const std::shared_ptr<const Sprite>& GetSprite() const { return shown; }
  void SetSprite(std::shared_ptr<const Sprite> value);

 protected:
  void OnCreate() override;

 private:
  std::string sprite;  // an asset key
  std::shared_ptr<const Sprite> shown;
  SerialSubscription loading;
};

}  // namespace Engine
