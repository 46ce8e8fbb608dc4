#pragma once
#include "engine/observable.h"

namespace Engine {
class SceneObject;
}

namespace Tavi {

// The events of a screen. Every handler in the screen's tree gets them, also if it is inactive.
class IUIShowHandler {
 public:
  virtual void OnUIShow() = 0;
};
class IUIHideHandler {
 public:
  virtual void OnUIHide() = 0;
};
// The screen is on top again, after the one over it has closed.
class IUIFocusHandler {
 public:
  virtual void OnUIFocus() = 0;
};
// Another screen was opened over this one.
class IUIBlurHandler {
 public:
  virtual void OnUIBlur() = 0;
};
// The player has left this page of a tab bar.
class IUITabBarDeselectedHandler {
 public:
  virtual void OnUITabBarDeselected() = 0;
};

// These call the handlers at once, first those of the object, then those below it.
struct ExecuteEventsCustom {
  static void Show(Engine::SceneObject& root);
  static void Hide(Engine::SceneObject& root);
  static void Focus(Engine::SceneObject& root);
  static void Blur(Engine::SceneObject& root);
  static void TabBarDeselected(Engine::SceneObject& root);
};

// The same events as streams, which complete when the object is destroyed. For null, the stream is empty.
Engine::Observable<Engine::Unit> OnUIShowAsObservable(Engine::SceneObject* object);
Engine::Observable<Engine::Unit> OnUIHideAsObservable(Engine::SceneObject* object);
Engine::Observable<Engine::Unit> OnUIFocusAsObservable(Engine::SceneObject* object);
Engine::Observable<Engine::Unit> OnUIBlurAsObservable(Engine::SceneObject* object);

// True on show and focus, false on hide and blur. With `showOnly`, only show and hide count.
Engine::Observable<bool> OnUITopAsObservable(Engine::SceneObject& object, bool showOnly = false);

}  // namespace Tavi
