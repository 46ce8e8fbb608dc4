/*
 * Makes the framework's component classes known to the engine in one call. The classes are passed
 * as template arguments, so their headers have to be included here, and a misspelled name fails to
 * compile instead of going unnoticed until a file uses it. Four calls to Register take the classes
 * by topic, and a last call goes to RegisterBase. The game's own panels and screens are registered
 * in the same way by RegisterScreens.
 */
#include "ui/register.h"

#include "core/camera_components.h"
#include "core/camera_extensions.h"
#include "core/editor_only.h"
#include "core/lighting_manager.h"
#include "core/localized_labels.h"
#include "core/scene_startup.h"
#include "core/sound_triggers.h"
#include "core/tween_handler.h"
#include "core/ui_tween_handler.h"
#include "core/virtual_camera_manager.h"
#include "ui/list/pull_to_refresh.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/list/scroll_rect_custom.h"
#include "ui/ui_manager.h"
#include "ui/ui_popups.h"
#include "ui/ui_waiting.h"
#include "ui/widgets/buttons.h"
#include "ui/widgets/canvas_helpers.h"
#include "ui/widgets/image_dynamic.h"
#include "ui/widgets/on_screen_controls.h"
#include "ui/widgets/panel_popover.h"
#include "ui/widgets/panel_progress.h"
#include "ui/widgets/raw_image_height.h"
#include "ui/widgets/selectors.h"
#include "ui/widgets/small_animations.h"
#include "ui/widgets/tab_bar.h"
#include "ui/widgets/toggle_decorators.h"
#include "ui/widgets/touch_panels.h"
#include "ui/widgets/ui_number.h"

namespace Tavi {

// A new component of this namespace needs its header above and its name in one of these lists.
// Defining the class alone doesn't let files name it.
void RegisterFramework() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<EditorOnly, LightingConfigSimple, LightingConfigSimpleUI, LightingConfigTimeOfDay,
                             LightingManager, LocalizedInputFieldUI, LocalizedText3D, LocalizedTextUI,
                             LocalizedTextUIStatic, SceneStartupEditorOnly, SoundFromAnimation, SoundManager,
                             SoundOnDisable, SoundOnEnable, SoundOnPointerClick, SoundOnUIHide, SoundOnUIShow,
                             SoundTrigger>();
  ComponentClasses::Register<
      Billboard, BillboardForVirtualCamera, CamearLayerCull, FixedHorizontalFovCamera, FixedOrthogonalCameraSize,
      ScalerWithCameraOrthographicSize, SpriteRendererProvider, TransformSync, TweenGroup, TweenGroupTriggerEnter,
      TweenHandler, TweenHandlerLoopOnly, UITweenHandler, VirtualCameraColliderThirdPerson, VirtualCameraConfiner,
      VirtualCameraConfinerWithFollower, VirtualCameraFieldOfViewCameraAspect, VirtualCameraFollowZoomOrthographic,
      VirtualCameraManager, VirtualCameraNoiseControl, VirtualCameraOrbitsInput, VirtualCameraPanTilt,
      VirtualCameraPanTiltInput, VirtualCameraShake, VirtualCameraTargetSync, VirtualCameraTilt, VirtualCameraTurnInput,
      WayPoint>();
  // UIManagerExtension isn't listed beside UIManager, because it belongs to the Game namespace and
  // is registered with the screens.
  ComponentClasses::Register<UIManager, UIOption, UIPopupItemNotice, UIPopupNotice, UIPopupYesOrExtra, UIPopupYesOrNo,
                             UIWaiting>();
  // An entry covers just the class it names, so BasicPullToRefresh is listed here although
  // PullToRefresh has its own entry below.
  ComponentClasses::Register<
      AnimationOnEnable, AnimationPosition, AnimationRotation, BasicPullToRefresh, ButtonBack, ButtonCustom,
      ButtonCustomOption, ButtonSwap, CanvasScalerWithLetterBox, DelayStartAnimation, HideAfter, ImageDynamic,
      ImageProvider, ImageSwap, ObservablePointerMoveTrigger, ObserverSetActive, OnPanelClick, OnPanelPinch,
      OnPanelSwipe, OnScreenButton, OnScreenPinch, OnScreenStick, OnScreenStickFloating, OnScreenSwipe, PanelDropdown,
      PanelPopover, PanelProgress, PanelProgressBattery, PanelProgressDeprecated, PanelSafeArea, PanelSafeAreaInverse,
      PanelSafeAreaSide, PanelSpinner, PanelUIMainBottomPadding, PanelUIMainScale, RawImageControl, RawImageHeight,
      RecycledScrollView, SceneObjectSelector, ScrollRectCustom, TabBar, ToggleAnimator, ToggleCustom,
      ToggleGroupCustom, ToggleSwap, ToggleText, UIFPS, UINumber>();
  // These classes go through RegisterBase and not Register, so moving a name between this list and
  // the others also changes how the class is registered.
  ComponentClasses::RegisterBase<LightingConfig, PullToRefresh, RecycledScrollViewAdapter,
                                 RecycledScrollViewElementUI>();
}

}  // namespace Tavi
