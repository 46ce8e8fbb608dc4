#pragma once
#include "engine/component.h"
#include "engine/maths.h"

namespace Engine {

class CanvasPainter;
class RectMask;

// Something that is drawn on a canvas, and that pointers can hit.
class Graphic : public Component {
 public:
  FIELDS(Component, color, raycastTarget)

  const Color& GetColor() const { return color; }
  void SetColor(const Color& value) { color = value; }
  void SetAlpha(float alpha) { color.a = alpha; }
  void SetTakesPointers(bool value) { raycastTarget = value; }

  // A second colour, multiplied with the first, that controls fade as their state changes.
  void CrossFadeColor(const Color& to, float seconds, bool unscaledTime = true);
  void CrossFadeAlpha(float to, float seconds, bool unscaledTime = true);
  const Color& RenderedTint() const { return tint; }
  Color RenderedColor() const { return color * tint; }

  bool IsHitBy(Vector2 screenPoint);
  void PaintMasked(CanvasPainter& painter);

  void OnMadeForField() override;

  // Moves the fades of all graphics on by a frame.
  static void UpdateFades();

 protected:
  virtual void Paint(CanvasPainter& painter) = 0;
  void OnPresence(bool present) override;

 private:
  Color color = Color::White();
  bool raycastTarget = true;
  Color tint = Color::White(), fadeFrom, fadeTo;
  float fadeElapsed = 0, fadeSeconds = 0;
  bool fadeUnscaled = true, fading = false;
};

// Takes pointers without being seen.
class TouchArea : public Graphic {
 public:
  FIELDS(Graphic)

 protected:
  void Paint(CanvasPainter&) override {}
};

// Cuts what is drawn and hit below it to its own rect.
class RectMask : public Component {
 public:
  FIELDS(Component, cornerRadius)
  float cornerRadius = 0;

  // The masks from the object's ancestors, outermost first.
  static std::vector<RectMask*> Above(const SceneObject& object);
};

}  // namespace Engine
