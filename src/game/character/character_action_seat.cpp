/*
 * Seats a character and lets them stand up again. The player's own character also glides to the
 * seat, with its input and layer changed meanwhile; for others, only the clips and the pivot are
 * handled here. `Exit` gives back the input, the layer and the pivot's height.
 */
#include "game/character/character_action_seat.h"

#include "engine/scene_object.h"
#include "engine/ticks.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"

namespace Game {

static constexpr float NameHeightOffset = -0.49f;

// Moves the name and the camera's target above the head, since the position of a seated character stays in front of the
// seat.
static void PlacePivot(CharacterObjectDefault& character, float z) {
  if (auto* pivot = character.GroundPivot())
    pivot->SetLocalPosition({pivot->LocalPosition().x, pivot->LocalPosition().y, z});
}

void CharacterActionSeat::FollowHips() {
  auto follow = [this] { PlacePivot(Parent(), Parent().BodyRootBone()->LocalPosition().z); };
  if (Parent().BodyRootBone()) disposables.Own(Engine::EveryTick(Engine::Tick::LateUpdate).Subscribe(follow));
}

void CharacterActionSeat::Execute(float duration, float elapsedTimeSec, Engine::SceneObject* seat) {
  if (IsOwn()) {
    Movement().Controller()->UseInput(UseInputType::NoUpdate);
    Movement().ChangeLayerGhost();
    if (seat) GlideTo(seat->Position(), seat->Rotation().Euler().y, duration);
  }
  AnimateExecuteAction(duration, elapsedTimeSec, int(id));
  FollowHips();
  // `Exit` takes the offset back without asking whether it was added, so this step has to have run
  // by then. The -0.49 and +0.49 then cancel out.
  disposables.Must(duration - elapsedTimeSec, [this] { Parent().IncreaseGroundPivotHeightOffset(NameHeightOffset); });
}

void CharacterActionSeat::Exit(float duration, float elapsedTimeSec) {
  if (IsOwn()) {
    Movement().RecoverLayer();
    // Input returns only once the time for standing up has passed.
    disposables.Must(duration, [this] { Movement().Controller()->UseInput(UseInputType::Yes); });
  }
  AnimateExitAction(duration, elapsedTimeSec);
  FollowHips();
  // `FollowHips` leaves the pivot off centre, so it is put back when standing up is over.
  disposables.Must(duration, [this] { PlacePivot(Parent(), 0); });
  Parent().IncreaseGroundPivotHeightOffset(-NameHeightOffset);
}

}  // namespace Game
