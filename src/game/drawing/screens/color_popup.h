// Mixes a colour: a ring chooses the hue, and the square inside it how pale and how dark the colour is.
#pragma once
#include "engine/canvas/image.h"
#include "engine/canvas/pointer_event.h"
#include "engine/canvas/text.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

// An area with a marker that follows the finger. Positions are in its own units, relative to its middle.
class MarkerArea : public Engine::Component,
                   public Engine::PointerDownHandler,
                   public Engine::PotentialDragHandler,
                   public Engine::DragHandler {
 public:
  FIELDS(Engine::Component, marker)

  Engine::Observable<Engine::Unit> Moved() const { return moved.AsObservable(); }
  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPotentialDrag(Engine::PointerEvent& event) override { event.useDragThreshold = false; }
  void OnDrag(Engine::PointerEvent& event) override { Follow(event.position); }

 protected:
  virtual bool MayBeginAt(Engine::Vector2) const { return true; }
  virtual Engine::Vector2 PlaceFor(Engine::Vector2 finger) const = 0;
  Engine::Vector2 MarkerPlace() const;
  float Width() const;

 private:
  void Follow(Engine::Vector2 screenPosition);

  Engine::Ref<Engine::SceneObject> marker;
  Engine::Subject<Engine::Unit> moved;
};

class CircleSelector : public MarkerArea {
 public:
  FIELDS(MarkerArea, innerShare)

  // The pure colour in this direction: red to the right, then counter-clockwise yellow, green and blue.
  static Engine::Color GetCircleColor(Engine::Vector2 direction);
  Engine::Color Hue() const { return GetCircleColor(MarkerPlace()); }
  void OnStart() override;
  void OnPointerDown(Engine::PointerEvent& event) override;

 protected:
  bool MayBeginAt(Engine::Vector2 finger) const override;
  Engine::Vector2 PlaceFor(Engine::Vector2 finger) const override;

 private:
  // 0 in the middle, 1 at the ring's outer edge.
  float ShareOf(Engine::Vector2 finger) const { return finger.Length() / (Width() / 2); }

  float innerShare = 0.78f;  // the radius of the hole, as a share of the ring's
};

class PlaneSelector : public MarkerArea {
 public:
  FIELDS(MarkerArea)

  // White is at the upper left, the pure tint at the upper right, and black along the bottom.
  static Engine::Color ColorAt(Engine::Vector2 uv, const Engine::Color& tint);
  Engine::Color Selected(const Engine::Color& tint) const;
  void Show(const Engine::Color& tint);

 protected:
  Engine::Vector2 PlaceFor(Engine::Vector2 finger) const override;
};

class ColorPopupPanel : public Engine::Component {
 public:
  FIELDS(Engine::Component, _circleSelector, _planeSelector, _hexColorText, m_changePaletteColorToggle)

  void ResetChangePaletteColor();
  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override { ResetChangePaletteColor(); }

 private:
  void Report();
  void ShowHex(const Engine::Color& color);

  Engine::Ref<CircleSelector> _circleSelector;
  Engine::Ref<PlaneSelector> _planeSelector;
  Engine::Child<Engine::Text> _hexColorText;
  Engine::Child<Tavi::ToggleCustom> m_changePaletteColorToggle;
};

}  // namespace Game
