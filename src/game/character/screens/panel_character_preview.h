#pragma once
#include <memory>
#include <vector>

#include "game/character/character_object_default.h"
#include "ui/widgets/touch_panels.h"

namespace Engine {
class Camera;
}

namespace Game {

// A character on a screen. Fingers can turn and move it, and bring it closer.
class PanelCharacterPreview : public Engine::Component {
 public:
  FIELDS(Engine::Component, panelSwipe, panelPinch, characterPosition, attatchPoint, minScale, maxScale, rotateSpeed,
         minMoveLimitY, maxMoveLimitY, focuseDuration, allowRotate, allowDrag, allowFocus, focusPosition, mainCam)

  using TemplateType = CharacterObjectBase::TemplateType;
  using AnimatorType = CharacterObjectBase::AnimatorType;
  enum FocusPoint { Head, Full, Free };

  // Shows the player. With the flag `Preview`, they also wear what they are trying on.
  void CreatePlayerPreview(TemplateType templateType, AnimatorType animatorType, int previewType);
  // Replaces the character that was shown before. It is destroyed when the screen hides.
  void CreateCharacterPreview(std::shared_ptr<UserModel> model, TemplateType templateType, AnimatorType animatorType,
                              int previewType);
  void DestroyPreview();
  CharacterObjectDefault* PreviewCharacter() const { return previewCharacter; }
  CharacterAppearance* Apperance() const { return previewCharacter ? previewCharacter->Appearance() : nullptr; }

  // Moves the figure smoothly until this part of it fills the view, unless it already does.
  void Focus(FocusPoint point);
  FocusPoint CurrentFocusPoint() const { return currentFocusPoint; }
  void Rotate(float delta);
  void MoveVertical(float delta);
  void PinchZoom(const Tavi::OnPanelPinch::Change& value);

  void OnStart() override;
  void OnDestroy() override { disposableZoom.Dispose(); }

 private:
  struct Framing {
    Engine::Vector3 position;
    Engine::Quaternion rotation;
    Engine::Vector3 scale;
  };
  Framing GetFocusTarget(FocusPoint point) const;
  void SetPreivewTransform(const Framing& framing);
  void Zoom(const Framing& target, float duration);
  void FollowShoes();

  Engine::Ref<Tavi::OnPanelSwipe> panelSwipe;
  Engine::Ref<Tavi::OnPanelPinch> panelPinch;
  Engine::Ref<Engine::SceneObject> characterPosition, attatchPoint;
  float minScale = 100, maxScale = 1200;
  float rotateSpeed = 0.15f;                       // degrees per pixel
  float minMoveLimitY = -1500, maxMoveLimitY = 0;  // at `minScale`
  float focuseDuration = 0.25f;
  bool allowRotate = false, allowDrag = false, allowFocus = true;
  std::vector<Engine::Ref<Engine::SceneObject>> focusPosition;
  Engine::Ref<Engine::Camera> mainCam;  // shows the figure; the world's own camera if the layout names none

  FocusPoint currentFocusPoint = Full;
  Engine::Ref<CharacterObjectDefault> previewCharacter;
  Engine::SerialSubscription disposableZoom;
};

}  // namespace Game
