#include "ui/register.h"

#include "core/game_setting.h"
#include "core/lighting_manager.h"
#include "core/localized_labels.h"
#include "core/scene_startup.h"
#include "core/sound_triggers.h"
#include "ui/ui_manager.h"
#include "ui/ui_popups.h"
#include "ui/ui_waiting.h"

namespace Tavi {

void RegisterFramework() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<LightingConfigSimple, LightingConfigSimpleUI, LightingConfigTimeOfDay, LightingManager,
                             LocalizedInputFieldUI, LocalizedText3D, LocalizedTextUI, LocalizedTextUIStatic,
                             SceneStartupEditorOnly, SoundFromAnimation, SoundManager, SoundOnDisable, SoundOnEnable,
                             SoundOnPointerClick, SoundOnUIHide, SoundOnUIShow>();
  ComponentClasses::Register<UIManager, UIOption, UIPopupItemNotice, UIPopupNotice, UIPopupYesOrExtra, UIPopupYesOrNo,
                             UIWaiting>();
  ComponentClasses::RegisterBase<LightingConfig>();
}

}  // namespace Tavi
