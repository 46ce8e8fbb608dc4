#pragma once
#include <memory>

#include "engine/component.h"
#include "game/character/look/character_appearance_face.h"

namespace Game {

class CharacterObjectDefault;
class UserModel;

// Makes a character blink, and shows the expressions that belong to a gesture.
class CharacterFaceAnimator : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_blinkCloseMin, m_blinkCloseMax, m_blinkOpenMin, m_blinkOpenMax, m_blinkWaitingMin,
         m_blinkWaitingMax, m_2ndBlinkPercent)

  void Init(CharacterObjectDefault& parent);
  // Called right before the gesture's clip starts.
  void Play(const SocialMotionDesign& design);
  void Stop();

  void OnDestroy() override { Stop(); }

 private:
  using Parts = std::vector<SocialMotionFaceAnimationPart>;
  void Load(TypeDesign::AppearanceType type, const Parts& parts);
  Engine::Observable<Engine::Unit> BlinkCycle();
  Engine::Observable<Engine::Unit> Blink(float nextCloseTime, float nextOpenTime);

  std::shared_ptr<UserModel> user;
  CharacterAppearanceFace* equippedFace = nullptr;  // belongs to `CharacterAppearance` on the same object
  CharacterAppearanceFace animationFace;
  Engine::SubscriptionSet running;
  Engine::SerialSubscription blinking;

  // In seconds: how long until the eyes close, how long until they open again, and the pause before each blink.
  float m_blinkCloseMin = 0.5f, m_blinkCloseMax = 1.5f;
  float m_blinkOpenMin = 0.1f, m_blinkOpenMax = 0.2f;
  float m_blinkWaitingMin = 2, m_blinkWaitingMax = 3;
  float m_2ndBlinkPercent = 0;
};

}  // namespace Game
