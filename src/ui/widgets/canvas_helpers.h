#pragma once
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/selectable.h"
#include "engine/rect_transform.h"
#include "engine/subject.h"
#include "ui/ui.h"

namespace Tavi {

// Keeps to the phone's safe area, as far as the player's padding settings ask for it.
class PanelSafeArea : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnUpdate() override;
};

// A card at one side of the screen, as far from the safe area's edge as it is designed to be from the screen's.
class PanelSafeAreaSide : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;
  void OnUpdate() override;

 private:
  float designed = 0;  // its anchor
};

// Inside a safe-area panel: the full width again.
class PanelSafeAreaInverse : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnUpdate() override;
};

// The size of the HUD, by the player's setting.
class PanelUIMainScale : public Engine::Component {
 public:
  FIELDS(Engine::Component, referenceResolutionMax, onlyWhenDefaultUI)
  void OnStart() override;

 private:
  Engine::Vector2 referenceResolutionMax{1600, 900};
  bool onlyWhenDefaultUI = false;
};

class PanelUIMainBottomPadding : public Engine::Component {
 public:
  FIELDS(Engine::Component, rectTransformMain, onlyWhenDefaultUI)
  void OnStart() override;

 private:
  Engine::Ref<Engine::RectTransform> rectTransformMain;
  bool onlyWhenDefaultUI = false;
};

// Follows the side that a letter box leaves whole.
class CanvasScalerWithLetterBox : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;
};

class PanelSpinner : public Engine::Component {
 public:
  FIELDS(Engine::Component, image, RotationVelocity)
  void OnUpdate() override;

 private:
  Engine::Ref<Engine::Image> image;
  float RotationVelocity = -360;  // degrees per second
};

class UIFPS : public UISystem {
 public:
  FIELDS(UISystem, panelObject)
  void OnStart() override;

 private:
  Engine::Child<Engine::SceneObject> panelObject;
};

// The first touch of each frame in which there is one.
class ObservablePointerMoveTrigger : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  Engine::Observable<Engine::Vector3> AsObservable() const { return moved.AsObservable(); }
  void OnUpdate() override;
  void OnDestroy() override { moved.OnCompleted(); }

 private:
  Engine::Subject<Engine::Vector3> moved;
};

// Binds an object or control to the latest value of a stream. The caller owns the subscription.
struct UIComponentExtensions {
  static Engine::Subscription SubscribeToActive(const Engine::Observable<bool>& source, Engine::SceneObject& object);
  static Engine::Subscription SubscribeToActiveNot(const Engine::Observable<bool>& source, Engine::SceneObject& object);
  static Engine::Subscription SubscribeToInteractable(const Engine::Observable<bool>& source,
                                                      Engine::Selectable& control);
  // Follows the stream while the component is enabled, and begins anew each time it is.
  template <class T>
  static Engine::Observable<T> RepeatWhileEnable(const Engine::Observable<T>& source, Engine::Component& component) {
    return WhileEnabled(component).SwitchMap(
        [source](bool enabled) { return enabled ? source : Engine::Observable<T>::Never(); });
  }

 private:
  static Engine::Observable<bool> WhileEnabled(Engine::Component& component);
};

// Clicks on any object; none gives an empty stream. Presses come as true, releases as false.
Engine::Observable<Engine::Unit> OnPointerClickAsObservable(Engine::SceneObject* object);
Engine::Observable<bool> OnPointerDownUpAsObservable(Engine::SceneObject& object);

}  // namespace Tavi
