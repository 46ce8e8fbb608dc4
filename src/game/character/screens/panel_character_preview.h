#pragma once
#include <memory>
#include <vector>

#include "game/character/character_object_default.h"
#include "ui/widgets/touch_panels.h"

namespace Engine {
class Camera;
}

namespace Game {

// A figure on a screen that fingers turn, move and bring closer.
class PanelCharacterPreview : public Engine::Component {
 public:
  FIELDS(Engine::Component, panelSwipe, panelPinch, characterPosition, attatchPoint, minScale, maxScale, rotateSpeed,
         minMoveLimitY, maxMoveLimitY, focuseDuration, allowRotate, allowDrag, allowFocus, focusPosition, mainCam)

  using TemplateType = CharacterObjectBase::TemplateType;
  using AnimatorType = CharacterObjectBase::AnimatorType;
  enum FocusPoint { Head, Full, Free };

  // The player, with all that they try on if the type says so.
  void CreatePlayerPreview(TemplateType templateType, AnimatorType animatorType, int previewType);
  // In the place of the one before. It is gone when the screen hides.
  void CreateCharacterPreview(std::shared_ptr<UserModel> model, TemplateType templateType, AnimatorType animatorType,
                              int previewType);
  void DestroyPreview();
  CharacterObjectDefault* PreviewCharacter() const { return previewCharacter; }
  CharacterAppearance* Apperance() const { return previewCharacter ? previewCharacter->Appearance() : nullptr; }

  // Glides there, unless it is there already.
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
  float rotateSpeed = 0.15f;                       // degrees for each pixel
  float minMoveLimitY = -1500, maxMoveLimitY = 0;  // at the smallest scale
  float focuseDuration = 0.25f;
  bool allowRotate = false, allowDrag = false, allowFocus = true;
  std::vector<Engine::Ref<Engine::SceneObject>> focusPosition;
  Engine::Ref<Engine::Camera> mainCam;  // that sees the figure; the world's where the layout names none

  FocusPoint currentFocusPoint = Full;
  Engine::Ref<CharacterObjectDefault> previewCharacter;
  Engine::SerialSubscription disposableZoom;
};

}  // namespace Game
