/*
 * Sends clicks from pointers, the submit key and code through the one check in `Click`, and builds
 * the look of a new button: a coloured image as its face and a text child as its caption.
 */
#include "engine/canvas/button.h"

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/canvas/theme.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"

namespace Engine {

void Button::Click() {
  if (IsPresent() && IsInteractable()) clicked.OnNext({});
}

void Button::OnPointerClick(PointerEvent& event) {
  if (event.button == PointerButton::Left) Click();
}

void Button::OnMadeForField() {
  Selectable::OnMadeForField();
  Object().Rect()->SetSize(Theme::ControlSize);
  auto& face = Object().GetOrAdd<Image>();
  face.radius = Theme::Radius;
  face.SetColor(Theme::Accent);
  SetTargetGraphic(&face);
  // A child named "text" is kept as it is, so a second call doesn't add another caption.
  if (Object().Find("text") != nullptr) return;
  auto& caption = SceneObject::Create("text", &Object()).Add<Text>();
  caption.OnMadeForField();
  caption.SetText(Theme::CaptionOf(Object().Name()));
  caption.SetAlignment(TextAlign::Middle);
  caption.SetColor(Color::White());
  caption.SetBold(true);
  caption.Object().Rect()->Stretch({Theme::Gap, 0}, {Theme::Gap, 0});
}

}  // namespace Engine
