/*
 * Shows one character figure on a screen and turns, shifts and scales it by gesture or by an
 * animated change of framing. Gestures and focus changes write to the transform of
 * `characterPosition`, not to the figure, so the view doesn't depend on which figure is shown.
 * `currentFocusPoint` records the framing that was last asked for, and a gesture resets it to
 * `Free`. A new figure replaces the old one, and hiding the screen stops the running zoom and
 * destroys the figure.
 */
#include "game/character/screens/panel_character_preview.h"

#include <algorithm>

#include "core/constant.h"
#include "core/transform_ex.h"
#include "core/ui_events.h"
#include "engine/camera.h"
#include "engine/scene_object.h"
#include "engine/tween.h"
#include "game/character/look/character_costume.h"
#include "game/data/model/model_manager.h"

namespace Game {

using Engine::Quaternion, Engine::Vector3;

void PanelCharacterPreview::OnStart() {
  // The screen's own camera only shows the figure, and not the world around it.
  if (mainCam)
    mainCam->cullingMask = 1u << Tavi::Constant::Layer::Preview();
  else
    mainCam = Engine::Camera::Main();
  // Both touch panels are optional. Without one, the screen just lacks that gesture.
  if (panelSwipe)
    panelSwipe->DragDelta()
        .Subscribe([this](Engine::Vector2 delta) {
          Rotate(delta.x);
          MoveVertical(delta.y);
          // `Focus` ignores the point that is already current. `Free` makes the next call work,
          // even for the framing that the figure had before the swipe.
          currentFocusPoint = Free;
        })
        .AddTo(this);
  if (panelPinch)
    panelPinch->Pinch()
        .Subscribe([this](const auto& pinch) {
          PinchZoom(pinch);
          currentFocusPoint = Free;
        })
        .AddTo(this);
  Tavi::OnUIHideAsObservable(&Object())
      .Subscribe([this] {
        disposableZoom.Dispose();
        DestroyPreview();
      })
      .AddTo(this);
}

// ---------- the figure ----------

void PanelCharacterPreview::CreatePlayerPreview(TemplateType templateType, AnimatorType animatorType, int previewType) {
  CreateCharacterPreview(ModelManager::Instance().ShareUserModel(), templateType, animatorType, previewType);
}

void PanelCharacterPreview::CreateCharacterPreview(std::shared_ptr<UserModel> model, TemplateType templateType,
                                                   AnimatorType animatorType, int previewType) {
  // A zoom that is still running would overwrite the new pose on its next step, so it is stopped
  // before the figure jumps to the full view.
  if (allowFocus) {
    disposableZoom.Dispose();
    currentFocusPoint = Full;
    SetPreivewTransform(GetFocusTarget(Full));
  }
  auto* parent = attatchPoint ? attatchPoint.Get() : characterPosition.Get();
  auto* created = CharacterObjectBase::Create<CharacterObjectDefault>(std::move(model), templateType, animatorType,
                                                                      previewType, parent);
  Tavi::TransformEx::SetIdentityLocal(created->Object());
  // `DestroyPreview` destroys whatever `previewCharacter` holds and then clears it. The new figure
  // is therefore stored only afterwards, and `FollowShoes` needs it to be stored.
  DestroyPreview();
  previewCharacter = created;
  if (!attatchPoint) FollowShoes();
}

// In the world, the ground lifts a character in high heels. The figure stands on nothing, so it is moved up here.
void PanelCharacterPreview::FollowShoes() {
  auto* costume = previewCharacter->Costume();
  auto* body = previewCharacter->Object().Find("body");
  if (!costume || !body) return;
  // The subscription is tied to the costume and not to this panel. The panel outlives the figures
  // it shows, and the lambda holds raw pointers into one of them.
  costume->ChangedShoesOffset.Observe()
      .Subscribe([costume, body, character = &previewCharacter->Object()] {
        // The offset is scaled like the body: an offset of 0.1 on a body scaled to 1.2 lifts the
        // figure by 0.12.
        Tavi::TransformEx::SetLocalPositionY(*character, costume->ShoesHeightOffset() * body->LocalScale().y);
      })
      .AddTo(costume);
}

void PanelCharacterPreview::DestroyPreview() {
  if (previewCharacter) previewCharacter->Object().Destroy();
  previewCharacter = nullptr;
}

// ---------- position, rotation and zoom ----------

PanelCharacterPreview::Framing PanelCharacterPreview::GetFocusTarget(FocusPoint point) const {
  // The enum value is the index, so the layout must list the targets in the order `Head` (0),
  // `Full` (1). `at` throws if the entry is missing.
  auto& target = *focusPosition.at(std::size_t(point));
  return {target.Position(), target.Rotation(), target.LocalScale()};
}

void PanelCharacterPreview::SetPreivewTransform(const Framing& framing) {
  characterPosition->SetPose(framing.position, framing.rotation);
  characterPosition->SetLocalScale(framing.scale);
}

void PanelCharacterPreview::Focus(FocusPoint point) {
  if (!previewCharacter || point == currentFocusPoint) return;
  // Set before the zoom ends, so that asking for the same point again meanwhile doesn't restart
  // it.
  currentFocusPoint = point;
  Zoom(GetFocusTarget(point), focuseDuration);
}

// Each step is computed from the two fixed ends and not from the current pose, so errors don't add
// up. From scale 100 to 300, the step at x = 0.5 sets 200.
void PanelCharacterPreview::Zoom(const Framing& target, float duration) {
  Framing start{characterPosition->Position(), characterPosition->Rotation(), characterPosition->LocalScale()};
  disposableZoom = Engine::Tween(duration).Subscribe([=, this](float x) {
    SetPreivewTransform({Lerp(start.position, target.position, x), Lerp(start.rotation, target.rotation, x),
                         Lerp(start.scale, target.scale, x)});
  });
}

void PanelCharacterPreview::Rotate(float delta) {
  if (!allowRotate) return;
  auto angles = characterPosition->LocalEuler();
  // With the default speed, a swipe of 100 pixels to the right turns the figure by -15 degrees.
  angles.y -= rotateSpeed * delta;
  characterPosition->SetLocalRotation(Quaternion::FromEuler(angles));
}

// The larger the figure is, the farther it can be moved.
void PanelCharacterPreview::MoveVertical(float delta) {
  if (!allowDrag) return;
  // The limits hold at `minScale`, which must not be zero, and grow with the figure. With the
  // defaults, y can go down to -1500 at scale 100, but to -4500 at scale 300.
  float size = characterPosition->LocalScale().y / minScale;
  float y = characterPosition->LocalPosition().y + delta;
  Tavi::TransformEx::SetLocalPositionY(*characterPosition, std::clamp(y, minMoveLimitY * size, maxMoveLimitY * size));
}

// Keeps the point between the fingers in its place.
void PanelCharacterPreview::PinchZoom(const Tavi::OnPanelPinch::Change& value) {
  auto [center, delta] = value;
  // Must be measured before the scale changes. `held` is in the figure holder's own units, so it
  // tells how far the point moves for each unit of scale.
  float held = characterPosition->ToLocal(mainCam->ScreenToWorld({center, 0})).y;
  float old = characterPosition->LocalScale().x;
  float scale = std::clamp(old + delta, minScale, maxScale);
  characterPosition->SetLocalScale(Vector3::One() * scale);
  // Uses the change that is left after clamping, not `delta`. With `held` at 1.5 and the scale
  // going from 100 to 120, the point would rise by 30, so the holder moves down by 30, as far as
  // the limits of `MoveVertical` and `allowDrag` let it.
  MoveVertical(-held * (scale - old));
}

}  // namespace Game
