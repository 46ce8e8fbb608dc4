#pragma once
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/selectable.h"
#include "engine/rect_transform.h"
#include "engine/subject.h"
#include "ui/ui.h"

namespace Tavi {

// Keeps the panel off the left and right edges of the phone's screen: by the whole margin of the safe area, or by the
// share of it that the padding settings ask for.
class PanelSafeArea : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnUpdate() override;
};

// Keeps a card at one side of the screen as far from the safe area's edge as it was designed to be from the screen's.
class PanelSafeAreaSide : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;
  void OnUpdate() override;

 private:
  float designed = 0;  // its horizontal anchor
};

// Gives a child of a safe-area panel the full width of the screen again.
class PanelSafeAreaInverse : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnUpdate() override;
};

// Scales the HUD by `GameSetting::UIMainScale`.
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

// With bars at the sides, the canvas scales by its height; with bars above and below, by its width.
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

// In each frame with touches, gives the position of the first one.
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
  // Subscribes to the stream each time the component is enabled, until it is disabled.
  template <class T>
  static Engine::Observable<T> RepeatWhileEnable(const Engine::Observable<T>& source, Engine::Component& component) {
    return WhileEnabled(component).SwitchMap(
        [source](bool enabled) { return enabled ? source : Engine::Observable<T>::Never(); });
  }

 private:
  static Engine::Observable<bool> WhileEnabled(Engine::Component& component);
};

// Clicks on any object. Null gives an empty stream.
Engine::Observable<Engine::Unit> OnPointerClickAsObservable(Engine::SceneObject* object);
// True for each press, false for each release.
Engine::Observable<bool> OnPointerDownUpAsObservable(Engine::SceneObject& object);

}  // namespace Tavi
