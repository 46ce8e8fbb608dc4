/*
 * Plays a gesture clip with a matching facial expression until the clip's time is up or the
 * character moves. `Execute` starts two things side by side: a check of the velocity in each
 * frame, and the loading of the clip. Both lead to `EndByItself`, which asks the character's
 * action component to change to no action.
 */
#include "game/character/character_action_social_motion.h"

#include "engine/assets/assets.h"
#include "engine/ticks.h"
#include "engine/timers.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/character/look/character_face_animator.h"
#include "rules/design/appearance_design.h"

namespace Game {

void CharacterActionSocialMotion::Execute(float, float, Engine::SceneObject*) {
  if (auto* face = Parent().FaceAnimator()) face->Stop();  // ends the last gesture's expression
  auto moves = [this] { return Movement().Velocity.Length() >= 1e-5f; };
  // Other players are shown with a delay, so they may still take their last step when they begin to wave.
  constexpr double lastStepSec = 0.35;
  // `First` lets one moving frame through, so this watch asks for the end once and not in each
  // further frame of walking.
  disposables.Own(Engine::After(IsOwn() ? 0 : lastStepSec)
                      .Then([] { return Engine::EveryFrame(); })
                      .Filter(moves)
                      .First()
                      .Subscribe([this] { EndByItself(); }));
  // The watch above already runs here, so a gesture without a design can still end by walking.
  auto design = DesignManager::GetSocialMotionDesign(int(id));
  if (!design) return;
  disposables.Own(
      Engine::Assets::Load<Engine::AnimationClip>(design->GetAnimationPath()).Subscribe([=, this](auto& clip) {
        // The face waits for the clip, so that expression and gesture begin together even after a
        // slow load.
        if (auto* face = Parent().FaceAnimator()) face->Play(*design);
        Play(clip);
      }));
}

void CharacterActionSocialMotion::Play(const std::shared_ptr<const Engine::AnimationClip>& clip) {
  Animator().Override("SocialMotion", clip);
  AnimateExecuteAction(0, 0, int(id));
  // Counted from the start of the clip and not from `Execute`, so loading time doesn't cut the
  // gesture short.
  disposables.Own(Engine::After(clip->length).Subscribe([this] { EndByItself(); }));
}

void CharacterActionSocialMotion::EndByItself() { Parent().Action().Action(Type::None, 0, nullptr, 0); }

void CharacterActionSocialMotion::Exit(float, float elapsedTimeSec) {
  if (auto* face = Parent().FaceAnimator()) face->Stop();
  AnimateExitAction(0, elapsedTimeSec);
}

}  // namespace Game
