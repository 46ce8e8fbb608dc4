#include "flow/register.h"

#include "character/character_controller_base.h"
#include "character/character_movement_default.h"
#include "character/character_object_default.h"
#include "character/figure.h"
#include "character/user_name_object.h"

namespace Game {

void RegisterCharacter() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<CharacterAction, CharacterMovementDefault, CharacterObjectDefault, Figure,
                             PlayerMarkerObject, UserNameObjectDefault>();
  ComponentClasses::RegisterBase<CharacterControllerBase, CharacterMovementBase, CharacterObjectBase>();
}

}  // namespace Game
