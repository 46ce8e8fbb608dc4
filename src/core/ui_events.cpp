/*
 * Delivers the events of a screen to its handlers and offers the same events as streams. Each
 * stream comes from a small component that is itself a handler, so `Tell` on a root above it
 * reaches it like any other handler. `StreamOf` puts that component on the object at the first
 * request and finds it again later, so all subscribers to one event of one object share a subject.
 */
#include "core/ui_events.h"

#include "engine/scene_object.h"
#include "engine/subject.h"

namespace Tavi {

using Engine::Observable;
using Engine::SceneObject;
using Engine::Unit;

namespace {

// Turns one kind of event into a stream.
template <class Handler>
class Trigger : public Engine::Component, public Handler {
 public:
  Observable<Unit> Raised() const { return raised.AsObservable(); }
  void OnDestroy() override { raised.OnCompleted(); }

 protected:
  Engine::Subject<Unit> raised;
};

struct ShowTrigger : Trigger<IUIShowHandler> {
  void OnUIShow() override { raised.OnNext({}); }
};
struct HideTrigger : Trigger<IUIHideHandler> {
  void OnUIHide() override { raised.OnNext({}); }
};
struct FocusTrigger : Trigger<IUIFocusHandler> {
  void OnUIFocus() override { raised.OnNext({}); }
};
struct BlurTrigger : Trigger<IUIBlurHandler> {
  void OnUIBlur() override { raised.OnNext({}); }
};

template <class T>
Observable<Unit> StreamOf(SceneObject* object) {
  return object ? object->GetOrAdd<T>().Raised() : Observable<Unit>::Empty();
}

// `Handler` is deduced from the member pointer, so the event passed in also decides which
// components are looked up.
template <class Handler>
void Tell(SceneObject& root, void (Handler::*event)()) {
  for (auto* handler : root.GetAllInTree<Handler>()) (handler->*event)();
}

}  // namespace

void ExecuteEventsCustom::Show(SceneObject& root) { Tell(root, &IUIShowHandler::OnUIShow); }
void ExecuteEventsCustom::Hide(SceneObject& root) { Tell(root, &IUIHideHandler::OnUIHide); }
void ExecuteEventsCustom::Focus(SceneObject& root) { Tell(root, &IUIFocusHandler::OnUIFocus); }
void ExecuteEventsCustom::Blur(SceneObject& root) { Tell(root, &IUIBlurHandler::OnUIBlur); }
void ExecuteEventsCustom::TabBarDeselected(SceneObject& root) {
  Tell(root, &IUITabBarDeselectedHandler::OnUITabBarDeselected);
}

Observable<Unit> OnUIShowAsObservable(SceneObject* object) { return StreamOf<ShowTrigger>(object); }
Observable<Unit> OnUIHideAsObservable(SceneObject* object) { return StreamOf<HideTrigger>(object); }
Observable<Unit> OnUIFocusAsObservable(SceneObject* object) { return StreamOf<FocusTrigger>(object); }
Observable<Unit> OnUIBlurAsObservable(SceneObject* object) { return StreamOf<BlurTrigger>(object); }

// Gathers the events into `up` and `down` before mapping them to true and false. Nothing is sent
// on subscribing, only when an event comes. Repeated values aren't filtered: a show followed by a
// focus gives true twice.
Engine::Observable<bool> OnUITopAsObservable(Engine::SceneObject& object, bool showOnly) {
  auto up = OnUIShowAsObservable(&object), down = OnUIHideAsObservable(&object);
  if (!showOnly) {
    up = up.Merge(OnUIFocusAsObservable(&object));
    down = down.Merge(OnUIBlurAsObservable(&object));
  }
  return up.Map([](Engine::Unit) { return true; }).Merge(down.Map([](Engine::Unit) { return false; }));
}

}  // namespace Tavi
