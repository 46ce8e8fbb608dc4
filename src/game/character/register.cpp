/*
 * Tells the engine about the component classes of characters, their looks and their screens, and
 * links types of action to the classes that carry them out. An action also gets its durations
 * here, either as fixed values or from a function that picks them by id.
 */
#include "game/register.h"

#include "game/character/character_action_seat.h"
#include "game/character/character_action_social_motion.h"
#include "game/character/character_action_vehicle.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/character/character_requests.h"
#include "game/character/figure.h"
#include "game/character/interactable_object_base.h"
#include "game/character/look/character_appearance.h"
#include "game/character/look/character_costume.h"
#include "game/character/look/character_face_animator.h"
#include "game/character/look/character_hair_object.h"
#include "game/character/look/face_from_animation.h"
#include "game/character/look/skirt.h"
#include "game/character/screens/create_panels.h"
#include "game/character/screens/ui_character_appearance.h"
#include "game/character/screens/ui_character_create.h"
#include "game/character/screens/ui_social_motion.h"
#include "game/character/screens/ui_user_name_input.h"
#include "game/character/user_name_object.h"
#include "game/character/vehicles/vehicle_objects.h"

namespace Game {

void RegisterCharacter() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<CharacterAction, CharacterActionObject, CharacterMovementDefault, CharacterObjectDefault,
                             Figure, PlayerMarkerObject, ScrollViewSocialMotion, SocialMotionElementUI, UISocialMotion,
                             UserNameObjectDefault, VehicleObjectHoverBoard, VehicleObjectJetPack>();
  // CharacterCostumeObject is listed beside its subclasses because it isn't abstract: its two
  // hooks are empty, which suits a piece that has no effect of its own on the body.
  ComponentClasses::Register<CharacterAppearance, CharacterCostume, CharacterCostumeObject, CharacterCostumeObjectGlove,
                             CharacterCostumeObjectOnepiece, CharacterCostumeObjectPants, CharacterCostumeObjectShirts,
                             CharacterCostumeObjectShoes, CharacterCostumeObjectSocks, CharacterFaceAnimator,
                             CharacterHairObject, FaceFromAnimation, Skirt>();
  ComponentClasses::Register<CharacterAppearanceElementUI, CharacterCostumeElementUI, PanelCharacterAppearance,
                             PanelCharacterCostume, PanelCharacterPreview, PanelIconCharacterAppearance,
                             ScrollViewCharacterAppearance, ScrollViewCharacterCostume, UICharacterAppearance>();
  // The body and skin panels share their code and differ only in the part whose choices they list.
  // Their elements differ in what they draw: an icon for a body, a tint for a skin.
  ComponentClasses::Register<CharacterCreateBodyElementUI, CharacterCreateSkinElementUI, PanelCharacterAppearanceSelect,
                             PanelCharacterAppearanceSelectBody, PanelCharacterAppearanceSelectSkin, UICharacterCreate,
                             UIUserNameInput>();
  // These are the classes that others build on. CharacterCreateElementUI, for one, has a pure
  // virtual Show, so no object can be made of it; its body and skin subclasses are registered
  // above instead.
  ComponentClasses::RegisterBase<CharacterControllerBase, CharacterCreateElementUI, CharacterMovementBase,
                                 CharacterObjectBase, VehicleObjectBase>();

  using Action = CharacterAction::Type;
  // Both types of seat share one class and one pair of durations, so a change here affects both.
  for (auto seat : {Action::Sit, Action::SitBeautyShop})
    CharacterAction::Register<CharacterActionSeat>(seat, {.Enter = 0.5f, .Exit = 1});
  CharacterAction::Register<CharacterActionSocialMotion>(Action::SocialAction, CharacterAction::Durations());
  CharacterAction::Register<CharacterActionVehicle>(Action::Vehicle, [](std::int64_t id) {
    // Ids 1 to 3 get the first pair and all others the second, even those below 1: id 3 uses 1.667
    // and 1.767, id 4 uses 2.833 and 1.733. A further wheeled vehicle needs a wider range here.
    bool isWheeled = id >= 1 && id <= 3;
    return isWheeled ? CharacterAction::Durations{1.667f, 1.767f} : CharacterAction::Durations{2.833f, 1.733f};
  });
  HandleLooks();
}

}  // namespace Game
