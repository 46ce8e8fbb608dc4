#pragma once
#include "engine/observable.h"

namespace Engine {
class SceneObject;
}

namespace Tavi {

// What screens hear of themselves. Every handler in a screen's tree hears it, inactive or not.
class IUIShowHandler {
 public:
  virtual void OnUIShow() = 0;
};
class IUIHideHandler {
 public:
  virtual void OnUIHide() = 0;
};
// On top again, after the screen over it has gone.
class IUIFocusHandler {
 public:
  virtual void OnUIFocus() = 0;
};
// Another screen was stacked over it.
class IUIBlurHandler {
 public:
  virtual void OnUIBlur() = 0;
};
// The page of a tab bar was switched away from.
class IUITabBarDeselectedHandler {
 public:
  virtual void OnUITabBarDeselected() = 0;
};

// Inside the call, to the object and all below it, parents first.
struct ExecuteEventsCustom {
  static void Show(Engine::SceneObject& root);
  static void Hide(Engine::SceneObject& root);
  static void Focus(Engine::SceneObject& root);
  static void Blur(Engine::SceneObject& root);
  static void TabBarDeselected(Engine::SceneObject& root);
};

// The same as streams; they complete when the object is destroyed. None gives an empty stream.
Engine::Observable<Engine::Unit> OnUIShowAsObservable(Engine::SceneObject* object);
Engine::Observable<Engine::Unit> OnUIHideAsObservable(Engine::SceneObject* object);
Engine::Observable<Engine::Unit> OnUIFocusAsObservable(Engine::SceneObject* object);
Engine::Observable<Engine::Unit> OnUIBlurAsObservable(Engine::SceneObject* object);

// True on show and focus, false on hide and blur; with `showOnly` another screen over it changes nothing.
Engine::Observable<bool> OnUITopAsObservable(Engine::SceneObject& object, bool showOnly = false);

}  // namespace Tavi
