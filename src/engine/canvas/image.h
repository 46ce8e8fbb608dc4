#pragma once
#include <memory>
#include <string>

#include "engine/canvas/graphic.h"
#include "engine/render/canvas_painter.h"

namespace Engine {

class Texture;

// A part of a texture, with borders that keep their size when it is stretched.
struct Sprite {
  std::string name;
  std::shared_ptr<const Texture> texture;
  Rect uv{{0, 0}, {1, 1}};
  float borders[4] = {0, 0, 0, 0};  // left, bottom, right, top, in pixels
  Vector2 size;                     // in pixels
};

enum class ImageKind { Simple, Sliced, Filled };

// Shows a sprite, or a rounded panel if it has none.
class Image : public Graphic {
 public:
  FIELDS(Graphic, sprite, kind, fillMethod, fillAmount, fillReversed, radius, outline, outlineColor, bottomColor,
         shadow, preserveAspect)

  ImageKind kind = ImageKind::Simple;
  FillMethod fillMethod = FillMethod::Horizontal;
  float fillAmount = 1;
  bool fillReversed = false;
  float radius = 0, outline = 0, shadow = 0;
  Color outlineColor = Color::Clear(), bottomColor = Color::Clear();
  bool preserveAspect = false;

  const std::shared_ptr<const Sprite>& GetSprite() const { return shown; }
  void SetSprite(std::shared_ptr<const Sprite> value);
  // Shows this sprite instead of the other one, until it is set to null.
  void SetOverrideSprite(std::shared_ptr<const Sprite> value) { overriding = std::move(value); }
  const std::shared_ptr<const Sprite>& OverrideSprite() const { return overriding; }

  void OnMadeForField() override;

 protected:
  void OnCreate() override;
  void Paint(CanvasPainter& painter) override;

 private:
  std::string sprite;  // an asset key
  std::shared_ptr<const Sprite> shown, overriding;
  SerialSubscription loading;
};

// Shows a whole texture or a part of it, such as a preview or a drawing.
class RawImage : public Graphic {
 public:
  FIELDS(Graphic, uv, radius)

  struct Part : Record {
    FIELDS(Record, min, size)
    Vector2 min, size{1, 1};
  } uv;
  float radius = 0;

  const std::shared_ptr<Texture>& GetTexture() const { return texture; }
  void SetTexture(std::shared_ptr<Texture> value) { texture = std::move(value); }

  void OnMadeForField() override;

 protected:
  void Paint(CanvasPainter& painter) override;

 private:
  std::shared_ptr<Texture> texture;
};

}  // namespace Engine
