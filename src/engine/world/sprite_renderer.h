#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/render/material.h"

namespace Engine {

struct Frame;
struct Sprite;

// Shows a flat picture in the world. It is visible from both sides, and light doesn't change it.
class SpriteRenderer : public Component {
 public:
  FIELDS(Component, sprite, color, size)

  Color color = Color::White();
  Vector2 size{1, 1};
  const std::shared_ptr<const Sprite>& GetSprite() const { return shown; }
  void SetSprite(std::shared_ptr<const Sprite> value);

  static void ListAll(Frame& frame);

 protected:
  void OnCreate() override;
  void OnPresence(bool present) override;

 private:
  const Material& Surface();

  std::string sprite;  // an asset key
  std::shared_ptr<const Sprite> shown;
  Material material;
  SerialSubscription loading;
};

}  // namespace Engine
