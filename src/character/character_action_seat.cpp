#include "character/character_action_seat.h"

#include "character/character_controller_base.h"
#include "character/character_movement_default.h"
#include "character/character_object_default.h"

namespace Game {

// Name and camera come down with the head.
static constexpr float NameHeightOffset = -0.49f;

void CharacterActionSeat::Execute(float duration, float elapsedTimeSec, Engine::SceneObject* seat) {
  if (IsOwn()) {
    Movement().Controller()->UseInput(UseInputType::NoUpdate);
    Movement().ChangeLayerGhost();
    if (seat) GlideTo(seat->Position(), seat->Rotation().Euler().y, duration);
  }
  AnimateExecuteAction(duration, elapsedTimeSec, int(id));
  disposables.Must(duration - elapsedTimeSec, [this] { Parent().IncreaseGroundPivotHeightOffset(NameHeightOffset); });
}

void CharacterActionSeat::Exit(float duration, float elapsedTimeSec) {
  if (IsOwn()) {
    Movement().RecoverLayer();
    disposables.Must(duration, [this] { Movement().Controller()->UseInput(UseInputType::Yes); });
  }
  AnimateExitAction(duration, elapsedTimeSec);
  Parent().IncreaseGroundPivotHeightOffset(-NameHeightOffset);
}

}  // namespace Game
