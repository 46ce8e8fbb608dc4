/*
 * Lets the player mix a colour and hands it to the drawing screen. A touch moves the marker of the
 * ring or the square and fires `moved`; the popup then computes the colour from both markers,
 * gives it to `UIDrawing` and writes it as hex. The mix is kept nowhere but in the places of the
 * markers. A move in the ring also repaints the square in the new hue.
 */
#include "game/drawing/screens/color_popup.h"

#include <cstdio>

#include "engine/rect_transform.h"
#include "engine/render/texture.h"
#include "engine/scene_object.h"
#include "game/drawing/screens/ui_drawing.h"

namespace Game {

using Engine::Color;
using Engine::Vector2;

void MarkerArea::OnPointerDown(Engine::PointerEvent& event) {
  bool isMine = MayBeginAt(Object().ToLocal(event.position).XY());
  // Without a drag target, a touch that began outside the allowed area can't move the marker
  // later, even if the finger slides into it.
  event.dragTarget = isMine ? &Object() : nullptr;
  if (isMine) Follow(event.position);
}

void MarkerArea::Follow(Vector2 screenPosition) {
  if (marker) marker->SetLocalPosition(PlaceFor(Object().ToLocal(screenPosition).XY()));
  moved.OnNext({});
}

// Without a marker, the place is to the right of the middle, which the ring reads as red.
Vector2 MarkerArea::MarkerPlace() const { return marker ? marker->LocalPosition().XY() : Vector2(1, 0); }
float MarkerArea::Width() const { return Object().Rect()->Size().x; }

// ---------- the ring ----------

Color CircleSelector::GetCircleColor(Vector2 direction) {
  float turn = std::atan2(direction.y, direction.x) / (2 * Engine::Pi);
  // The circle is divided into six parts. Straight up is a quarter turn, so hue 1.5: red is 2 -
  // 1.5 = 0.5, green 2 - 0.5 is cut to 1, and blue 2 - 2.5 is cut to 0. `6 - away` takes the
  // shorter way round, so red is also full at 5.5.
  float hue = 6 * (turn < 0 ? turn + 1 : turn);
  auto part = [hue](float middle) {
    float away = std::abs(hue - middle);
    return Engine::Clamp01(2 - std::min(away, 6 - away));
  };
  return {part(0), part(2), part(4)};
}

// A touch anywhere in the ring's hole goes to the square, so that a thumb also reaches the square's edges.
void CircleSelector::OnPointerDown(Engine::PointerEvent& event) {
  bool isInHole = ShareOf(Object().ToLocal(event.position).XY()) < innerShare;
  auto* square = isInHole ? Object().GetInTree<PlaneSelector>() : nullptr;
  // The square makes itself the drag target, so the rest of the gesture goes there too, and its
  // `PlaceFor` holds the marker at the edge.
  square ? square->OnPointerDown(event) : MarkerArea::OnPointerDown(event);
}

bool CircleSelector::MayBeginAt(Vector2 finger) const { return ShareOf(finger) >= innerShare && ShareOf(finger) <= 1; }

Vector2 CircleSelector::PlaceFor(Vector2 finger) const {
  // Keeps the marker in the middle of the band: with a width of 200 and a hole of 0.78, it is 100
  // * 1.78 / 2 = 89 from the centre.
  return finger.Normalized() * (Width() / 2 * (1 + innerShare) / 2);
}

// Paints the ring with the colours that it selects.
void CircleSelector::OnStart() {
  constexpr int Size = 256;
  auto ring = std::make_shared<Engine::Texture>(Size, Size);
  for (int y = 0; y < Size; ++y)
    for (int x = 0; x < Size; ++x) {
      Vector2 from{float(x) + 0.5f - Size / 2, float(y) + 0.5f - Size / 2};
      // Both are distances to an edge in pixels, negative within the ring. The alpha rises from 0
      // to 1 over the first pixel inside, which smooths the edges.
      float outside = from.Length() - Size / 2, inside = Size / 2 * innerShare - from.Length();
      ring->SetPixel(x, y, GetCircleColor(from).WithAlpha(Engine::Clamp01(-std::max(outside, inside))));
    }
  if (auto* image = Object().Get<Engine::RawImage>()) image->SetTexture(ring);
}

// ---------- the square ----------

Color PlaneSelector::ColorAt(Vector2 uv, const Color& tint) {
  float u = Engine::Clamp01(uv.x), v = Engine::Clamp01(uv.y);
  // `u` goes from white to the tint and `v` darkens the result: for a red tint, (1, 0.5) gives
  // (0.5, 0, 0).
  return {v * Engine::Lerp(1, tint.r, u), v * Engine::Lerp(1, tint.g, u), v * Engine::Lerp(1, tint.b, u)};
}

Vector2 PlaneSelector::PlaceFor(Vector2 finger) const {
  float half = Width() / 2;
  return {std::clamp(finger.x, -half, half), std::clamp(finger.y, -half, half)};
}

Color PlaneSelector::Selected(const Color& tint) const {
  // Moves the origin from the middle to the lower left corner: with a width of 200, a marker at
  // (100, -100) becomes (1, 0), which is black.
  return ColorAt(MarkerPlace() / Width() + Vector2(0.5f, 0.5f), tint);
}

void PlaneSelector::Show(const Color& tint) {
  constexpr int Size = 64;
  auto* image = Object().Get<Engine::RawImage>();
  if (!image) return;
  // The texture is made once and then repainted, since this runs on every move in the ring.
  if (!image->GetTexture()) image->SetTexture(std::make_shared<Engine::Texture>(Size, Size, Engine::PixelFormat::RGB));
  auto& square = *image->GetTexture();
  for (int y = 0; y < Size; ++y)
    for (int x = 0; x < Size; ++x) square.SetPixel(x, y, ColorAt(Vector2(float(x), float(y)) / (Size - 1), tint));
  square.Upload();
}

// ---------- the popup ----------

void ColorPopupPanel::OnStart() {
  if (!_circleSelector || !_planeSelector) return;
  _planeSelector->Show(_circleSelector->Hue());
  _circleSelector->Moved()
      .Subscribe([this] {
        _planeSelector->Show(_circleSelector->Hue());
        Report();
      })
      .AddTo(this);
  _planeSelector->Moved().Subscribe([this] { Report(); }).AddTo(this);
  m_changePaletteColorToggle->OnValueChangedAsObservable()
      .Subscribe([this](bool on) { Object().GetInParents<UIDrawing>()->SetChangePaletteColorMode(on); })
      .AddTo(this);
}

void ColorPopupPanel::Report() {
  auto color = _planeSelector->Selected(_circleSelector->Hue());
  Object().GetInParents<UIDrawing>()->SetSelectedColor(color);
  ShowHex(color);
}

void ColorPopupPanel::OnEnable() { ShowHex(Object().GetInParents<UIDrawing>()->selectedColor()); }

void ColorPopupPanel::ShowHex(const Color& color) {
  // Room for the hash, six digits and the final zero. Channels must be within 0 and 1 to fit two
  // digits; fractions are cut off, so 0.5 becomes 127, or 7F.
  char text[8];
  std::snprintf(text, sizeof text, "#%02X%02X%02X", int(color.r * 255), int(color.g * 255), int(color.b * 255));
  _hexColorText->SetText(text);
}

void ColorPopupPanel::ResetChangePaletteColor() { m_changePaletteColorToggle->SetIsOn(false); }

}  // namespace Game
