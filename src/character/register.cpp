/*
 * Makes the character components known to the engine's component registry, then ties one action
 * class to both seated action types.
 */
#include "flow/register.h"

#include "character/character_action_seat.h"
#include "character/character_controller_base.h"
#include "character/character_movement_default.h"
#include "character/character_object_default.h"
#include "character/figure.h"
#include "character/interactable_object_base.h"
#include "character/user_name_object.h"

namespace Game {

void RegisterCharacter() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<CharacterAction, CharacterActionObject, CharacterMovementDefault, CharacterObjectDefault,
                             Figure, PlayerMarkerObject, UserNameObjectDefault>();
  ComponentClasses::RegisterBase<CharacterControllerBase, CharacterMovementBase, CharacterObjectBase>();

  using Action = CharacterAction::Type;
  // Both ways of sitting share one class and the same enter and exit values, so a change here
  // affects the two alike.
  for (auto seat : {Action::Sit, Action::SitBeautyShop})
    CharacterAction::Register<CharacterActionSeat>(seat, {.Enter = 0.5f, .Exit = 1});
}

}  // namespace Game
