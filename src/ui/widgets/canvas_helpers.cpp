/*
 * Fits canvas panels to the safe area, the letterbox and the HUD settings, and turns enabling and
 * pointer events into streams. The safe-area panels work out their anchors in each update, while
 * the scale, padding and letterbox components subscribe in `OnStart` and react to new values. The
 * stream functions put a small trigger component on the object at first use and share it
 * afterwards.
 */
#include "ui/widgets/canvas_helpers.h"

#include "core/game_setting.h"
#include "core/scene_startup.h"
#include "engine/canvas/selectable.h"
#include "engine/clock.h"
#include "engine/input/input.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"
#include "engine/screen.h"
#include "ui/ui_manager.h"

namespace Tavi {

using Engine::Observable;
using Engine::Unit;
using Engine::Vector2;

// Callers run in each update, so the anchors are written only when they differ.
static void SetAnchors(Engine::SceneObject& object, Vector2 min, Vector2 max) {
  auto& rect = *object.Rect();
  if (rect.AnchorMin() != min || rect.AnchorMax() != max) rect.SetAnchors(min, max);
}

// The left and right edges of the padded area, as shares of the screen's width.
static std::pair<float, float> SafeWidth() {
  auto& setting = GameSetting::Instance();
  auto& screen = Engine::Screen::Current();
  float width = float(screen.Width()), left = Engine::Clamp01(setting.UICommonLeftPadding.Value()),
        right = Engine::Clamp01(setting.UICommonRightPadding.Value());
  auto area = screen.SafeArea();
  // A padding of 0 ignores the margin and 1 keeps all of it. With a width of 1000, a safe area
  // from 50 to 960 and both paddings at 0.5, the result is 0.025 and 0.98.
  return {area.min.x * left / width, (width + (area.Max().x - width) * right) / width};
}

void PanelSafeArea::OnUpdate() {
  auto [left, right] = SafeWidth();
  SetAnchors(Object(), {left, 0}, {right, 1});
}

// Has to be read before `OnUpdate` overwrites the anchor. Later updates map from this value, not
// from their own result, so the card doesn't creep.
void PanelSafeAreaSide::OnStart() { designed = Object().Rect()->AnchorMin().x; }

void PanelSafeAreaSide::OnUpdate() {
  auto [left, right] = SafeWidth();
  auto& rect = *Object().Rect();
  // With edges at 0.05 and 0.95, a card designed at 0.1 moves to 0.14. Both anchors get this x, so
  // the card keeps its width.
  float side = Engine::Lerp(left, right, designed);
  SetAnchors(Object(), {side, rect.AnchorMin().y}, {side, rect.AnchorMax().y});
}

void PanelSafeAreaInverse::OnUpdate() {
  auto area = Engine::Screen::Current().SafeArea();
  float width = float(Engine::Screen::Current().Width());
  // Anchors are shares of the parent, taken here to span the safe area, so they go beyond 0 and 1.
  // With a width of 1000 and an area from 100 to 900, they are -0.125 and 1.125.
  SetAnchors(Object(), {-area.min.x / area.size.x, 0}, {1 + (width - area.Max().x) / area.size.x, 1});
}

// The value of a HUD setting. With `onlyWhenDefaultUI`, it is 1 while screens are stacked.
static Observable<float> Effective(const Engine::ReactiveProperty<float>& setting, bool onlyWhenDefaultUI) {
  return Engine::CombineLatest(
      [onlyWhenDefaultUI](bool stacked, float value) {
        return onlyWhenDefaultUI && stacked ? 1 : Engine::Clamp01(value);
      },
      UIManager::Instance().IsStacked().AsObservable(), setting.AsObservable());
}

void PanelUIMainScale::OnStart() {
  auto* scaler = Object().Get<Engine::CanvasScaler>();
  if (!scaler) return;
  Vector2 origin = scaler->referenceResolution, max = referenceResolutionMax;
  // A share of 1 gives the designed resolution, 0 gives `referenceResolutionMax`: between widths
  // of 1280 and 1600, 0.5 gives 1440. Both ends are copied beforehand, so repeated changes don't
  // build on each other.
  Effective(GameSetting::Instance().UIMainScale, onlyWhenDefaultUI)
      .Subscribe([=](float share) { scaler->referenceResolution = max + (origin - max) * share; })
      .AddTo(this);
}

void PanelUIMainBottomPadding::OnStart() {
  if (!rectTransformMain) return;
  Effective(GameSetting::Instance().UIMainBottomPadding, onlyWhenDefaultUI)
      .Subscribe([this](float share) {
        auto& rect = *rectTransformMain;
        // At share 1 both values are zero. At 0 the position is -20 and the size delta 40, which
        // with a centred pivot lowers the bottom edge by 40 and leaves the top in place.
        rect.SetAnchoredPosition({rect.AnchoredPosition().x, 20 * share - 20});
        rect.SetSizeDelta({rect.SizeDelta().x, 40 - 40 * share});
      })
      .AddTo(this);
}

void CanvasScalerWithLetterBox::OnStart() {
  auto* scaler = Object().Get<Engine::CanvasScaler>();
  if (!scaler) return;
  float origin = scaler->matchWidthOrHeight;
  SceneStartup::Instance()
      .LetterBox()
      .Subscribe([=](const LetterBoxBars& bars) {
        // Bars at the sides win if both are present. Without bars the designed value returns,
        // which is why `origin` is read before the first change.
        scaler->matchWidthOrHeight = bars.x >= 1 ? 1 : bars.y >= 1 ? 0 : origin;
      })
      .AddTo(this);
}

void PanelSpinner::OnUpdate() {
  if (!image) return;
  auto& object = image->Object();
  float turn = Engine::Clock::Current().DeltaTime() * RotationVelocity;
  // Normalized each time, since rounding errors would otherwise build up over many
  // multiplications. At -360 degrees per second, a frame of 0.02 seconds turns it by -7.2 degrees.
  object.SetLocalRotation((object.LocalRotation() * Engine::Quaternion::FromEuler(0, 0, turn)).Normalized());
}

void UIFPS::OnStart() {
  UISystem::OnStart();
  panelObject->SetActive(false);
}

void ObservablePointerMoveTrigger::OnUpdate() {
  for (auto& touch : Engine::Input::Current().Touches())
    if (touch.isInProgress) return moved.OnNext(touch.position);
}

Engine::Subscription UIComponentExtensions::SubscribeToActive(const Observable<bool>& source,
                                                              Engine::SceneObject& object) {
  // The target is tested for each value, because the caller may keep the subscription longer than
  // the object exists.
  return source.Subscribe([target = Engine::Ref<Engine::SceneObject>(object)](bool value) {
    if (target) target->SetActive(value);
  });
}

Engine::Subscription UIComponentExtensions::SubscribeToActiveNot(const Observable<bool>& source,
                                                                 Engine::SceneObject& object) {
  return SubscribeToActive(source.Map([](bool value) { return !value; }), object);
}

Engine::Subscription UIComponentExtensions::SubscribeToInteractable(const Observable<bool>& source,
                                                                    Engine::Selectable& control) {
  return source.Subscribe([target = Engine::Ref<Engine::Selectable>(control)](bool value) {
    if (target) target->SetInteractable(value);
  });
}

namespace {

// Holds the enabled state as a property, which `RepeatWhileEnable` uses to switch its source on
// and off.
class EnableTrigger : public Engine::Component {
 public:
  void OnEnable() override { enabled.Set(true); }
  void OnDisable() override { enabled.Set(false); }
  Engine::ReactiveProperty<bool> enabled;
};

// `GetOrAdd` reuses the one already on the object, so its click and press streams serve all
// subscribers.
class PointerTrigger : public Engine::Component,
                       public Engine::PointerClickHandler,
                       public Engine::PointerDownHandler,
                       public Engine::PointerUpHandler {
 public:
  void OnPointerClick(Engine::PointerEvent&) override { clicked.OnNext({}); }
  void OnPointerDown(Engine::PointerEvent&) override { pressed.OnNext(true); }
  void OnPointerUp(Engine::PointerEvent&) override { pressed.OnNext(false); }
  Engine::Subject<Unit> clicked;
  Engine::Subject<bool> pressed;
};

}  // namespace

Observable<bool> UIComponentExtensions::WhileEnabled(Engine::Component& component) {
  return component.Object().GetOrAdd<EnableTrigger>().enabled.AsObservable();
}

Observable<Unit> OnPointerClickAsObservable(Engine::SceneObject* object) {
  return object ? object->GetOrAdd<PointerTrigger>().clicked.AsObservable() : Observable<Unit>::Empty();
}

Observable<bool> OnPointerDownUpAsObservable(Engine::SceneObject& object) {
  return object.GetOrAdd<PointerTrigger>().pressed.AsObservable();
}

}  // namespace Tavi
