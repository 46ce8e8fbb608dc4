#include "game/character/character_action_social_motion.h"

#include "engine/assets/assets.h"
#include "engine/clock.h"
#include "engine/ticks.h"
#include "game/character/character_controller_network.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/character/look/character_face_animator.h"
#include "rules/design/appearance_design.h"

namespace Game {

void CharacterActionSocialMotion::Execute(float, float, Engine::SceneObject*) {
  if (auto* face = Parent().FaceAnimator()) face->Stop();  // that of the motion before
  // Who has just stopped takes a last step yet on everybody else's phone.
  double lastStepSec = Movement().GetController<CharacterControllerNetwork>() ? 0.35 : 0;
  auto moves = [this, since = Engine::Clock::Current().Time() + lastStepSec] {
    return Movement().Velocity.Length() >= 1e-5f && Engine::Clock::Current().Time() > since;
  };
  disposables.Own(Engine::EveryFrame().Filter(moves).First().Subscribe([this] { EndByItself(); }));
  auto design = DesignManager::GetSocialMotionDesign(int(id));
  if (!design) return;
  disposables.Own(
      Engine::Assets::Load<Engine::AnimationClip>(design->GetAnimationPath()).Subscribe([=, this](auto& clip) {
        if (auto* face = Parent().FaceAnimator()) face->Play(*design);
        Play(clip);
      }));
}

void CharacterActionSocialMotion::Play(const std::shared_ptr<const Engine::AnimationClip>& clip) {
  Animator().Override("SocialMotion", clip);
  AnimateExecuteAction(0, 0, int(id));
  disposables.Own(Engine::After(clip->length).Subscribe([this] { EndByItself(); }));
}

void CharacterActionSocialMotion::EndByItself() { Parent().Action().Action(Type::None, 0, nullptr, 0); }

void CharacterActionSocialMotion::Exit(float, float elapsedTimeSec) {
  if (auto* face = Parent().FaceAnimator()) face->Stop();
  AnimateExitAction(0, elapsedTimeSec);
}

}  // namespace Game
