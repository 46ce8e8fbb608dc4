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

  // Fades a second colour, which is multiplied with the first. Controls show their state by it.
  void CrossFadeColor(const Color& to, float seconds, bool unscaledTime = true);
  void CrossFadeAlpha(float to, float seconds, bool unscaledTime = true);
  const Color& RenderedTint() const { return tint; }
  Color RenderedColor() const { return color * tint; }

  bool IsHitBy(Vector2 screenPoint);
  void PaintMasked(CanvasPainter& painter);

  void OnMadeForField() override;

  // Advances the fades of all graphics by a frame.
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

// An invisible area that takes pointers.
class TouchArea : public Graphic {
 public:
  FIELDS(Graphic)

 protected:
  void Paint(CanvasPainter&) override {}
};

// Clips everything below its object to its rect: what is drawn, and what pointers can hit.
class RectMask : public Component {
 public:
  FIELDS(Component, cornerRadius)
  float cornerRadius = 0;

  // The masks of the object's ancestors, outermost first.
  static std::vector<RectMask*> Above(const SceneObject& object);
};

}  // namespace Engine
