/*
 * Sits a character down and stands it up again, with the animation for each. Execute takes input
 * and layer from the player's own character, glides it to the seat if there is one, and lowers the
 * pivot at the end; Exit gives all this back, the input last. The pivot is moved by steps, so the
 * two must come in pairs.
 */
#include "character/character_action_seat.h"

#include "character/character_controller_base.h"
#include "character/character_movement_default.h"
#include "character/character_object_default.h"
#include "character/figure_pose.h"
#include "engine/scene_object.h"

namespace Game {

// Name and camera follow the head down onto the seat, or up again.
static void MovePivot(CharacterObjectDefault& character, float down) {
  // A `down` of 1 sits and -1 rises: the height changes by -0.49, then by +0.49.
  constexpr float height = 0.49f;
  character.IncreaseGroundPivotHeightOffset(-height * down);
  if (auto* pivot = character.GroundPivot())
    pivot->SetLocalPosition(pivot->LocalPosition() - Engine::Vector3{0, 0, FigurePose::SeatDistance * down});
}

void CharacterActionSeat::Execute(float duration, float elapsedTimeSec, Engine::SceneObject* seat) {
  if (IsOwn()) {
    Movement().Controller()->UseInput(UseInputType::NoUpdate);
    Movement().ChangeLayerGhost();
    if (seat) GlideTo(seat->Position(), seat->Rotation().Euler().y, duration);
  }
  AnimateExecuteAction(duration, elapsedTimeSec, int(id));
  disposables.Must(duration - elapsedTimeSec, [this] { MovePivot(Parent(), 1); });
}

void CharacterActionSeat::Exit(float duration, float elapsedTimeSec) {
  if (IsOwn()) {
    Movement().RecoverLayer();
    disposables.Must(duration, [this] { Movement().Controller()->UseInput(UseInputType::Yes); });
  }
  AnimateExitAction(duration, elapsedTimeSec);
  MovePivot(Parent(), -1);
}

}  // namespace Game
