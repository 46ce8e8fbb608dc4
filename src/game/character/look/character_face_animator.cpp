/*
 * Runs two timelines on a character's face. One is an endless loop of blinks that starts in Init;
 * the other is started by Play and is a chain of timed expressions for each worn part that the
 * gesture has pictures for. Both cover the player's own face for a while and put it back at their
 * end, and a blink then lets the current expression return. Stop ends the expressions but not the
 * blinks.
 */
#include "game/character/look/character_face_animator.h"

#include "engine/random.h"
#include "engine/scene_object.h"
#include "engine/timers.h"
#include "game/character/character_object_default.h"
#include "game/character/look/character_appearance.h"
#include "game/character/look/face_from_animation.h"
#include "game/data/model/user_model.h"

namespace Game {

using AppearanceType = TypeDesign::AppearanceType;
using Engine::After, Engine::Observable, Engine::Random, Engine::Unit;

void CharacterFaceAnimator::Init(CharacterObjectDefault& parent) {
  user = parent.Model();
  equippedFace = &parent.Appearance()->Face;
  animationFace = CharacterAppearanceFace(parent.BodyRenderer());
  // Defer calls BlinkCycle anew for each round, so that each gets new random times. Without it,
  // one set of times would repeat.
  blinking = Observable<Unit>::Defer([this] { return BlinkCycle(); }).Repeat().Subscribe();
}

Observable<Unit> CharacterFaceAnimator::BlinkCycle() {
  auto& random = Random::Current();
  float close = random.Range(m_blinkCloseMin, m_blinkCloseMax), open = random.Range(m_blinkOpenMin, m_blinkOpenMax);
  // With a pause of 2.5, a close of 1 and an open of 0.15, the eyes shut after 3.5 seconds and
  // open at 3.65. A second blink uses the short time twice: shut at 3.8, open at 3.95.
  return After(random.Range(m_blinkWaitingMin, m_blinkWaitingMax))
      .Then([=, this] { return Blink(close, open); })
      .Then([=, this] {
        // At the default of 0 percent there is no second blink, since the random number is never
        // below 0.
        bool again = Random::Current().Range(0.f, 100.f) < m_2ndBlinkPercent;
        return again ? Blink(open, open) : Observable<Unit>::Return({});
      });
}

Observable<Unit> CharacterFaceAnimator::Blink(float nextCloseTime, float nextOpenTime) {
  auto shut = [this](bool closed) {
    equippedFace->FlipTextures(AppearanceType::Eye, closed);
    if (closed) return;
    // Opening the eyes shows the player's own ones. If there is an expression at the moment, it has to replace them
    // again.
    animationFace.Restore(AppearanceType::Eye);
    if (auto* events = Object().GetInTree<FaceFromAnimation>()) events->ShowAgain(AppearanceType::Eye);
  };
  return After(nextCloseTime).Tap([=] { shut(true); }).Then([=] { return After(nextOpenTime); }).Tap([=] {
    shut(false);
  });
}

void CharacterFaceAnimator::Play(const SocialMotionDesign& design) {
  running.Clear();
  // The face is null until Init, which also sets `user`, so this check covers both.
  if (!equippedFace || !design.FaceGroupDesign) return;
  for (auto& item : user->AppearanceEquipModel.Get())
    if (auto* parts = design.FaceGroupDesign->Get(item->Design->Id)) Load(item->Design->Type, *parts);
}

void CharacterFaceAnimator::Load(AppearanceType type, const Parts& parts) {
  auto chain = Observable<Unit>::Return({});
  float previous = 0;
  for (auto& part : parts) {
    // End times count from the start of the gesture, so a part lasts for the difference: ends at
    // 1.5 and 4 give lengths of 1.5 and 2.5. It is worked out here because `previous` has moved on
    // by the time the chain runs.
    chain = chain.Then([=, this, length = part.EndTime - previous] {
      return animationFace.CreateTextures(type, {part.GetPath(), part.GetMaskPath()}).Delay(length);
    });
    previous = part.EndTime;
  }
  running.Own(chain
                  .Finally([=, this] {
                    equippedFace->Restore(type);
                    animationFace.Destroy(type);
                  })
                  .Subscribe());
}

void CharacterFaceAnimator::Stop() { running.Clear(); }

}  // namespace Game
