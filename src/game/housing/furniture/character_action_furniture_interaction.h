#pragma once
#include <array>

#include "engine/animation/animation_clip.h"
#include "game/character/character_action_base.h"

namespace Game {

class CharacterActionObjectFurniture;
class FurnitureActionTween;
class FurnitureAttachObject;
struct FurnitureDesign;

// Uses a piece of furniture: the character gets onto it, stays there, and gets off again. Whatever happens to the piece
// meanwhile, the character ends up as they were before.
class CharacterActionFurnitureInteraction : public CharacterActionBase {
 public:
  using CharacterActionBase::CharacterActionBase;
  ~CharacterActionFurnitureInteraction() override;
  void Execute(float duration, float elapsedTimeSec, Engine::SceneObject* target) override;
  void Exit(float duration, float elapsedTimeSec) override;

 private:
  // The first five are the animator's steps, in their order. The last three are played now and then.
  enum AnimationClipType { Enter, Start, Playing, End, LeaveClip, IdleClamp1, IdleClamp2, IdleClamp3, Max };

  Engine::Observable<Engine::Unit> LoadCharacterAnimation(const CharacterActionObjectFurniture& point,
                                                          const FurnitureDesign& design);
  void Begin(const CharacterActionObjectFurniture& point, float elapsed,
             const Engine::Ref<Engine::SceneObject>& target);
  void AnimateAction(float elapsed, int from, int to);
  void ShowStep(float time, int from, int to);
  void PlaySpecialIdles(int count, float delay);
  // Ends the action of this phone's player, because the clip is over or the piece is gone. Does nothing for others.
  void AskToEnd();

  float LengthOf(int from, int to) const;
  // Moves the character there in `rest` seconds, or at once if the action is cut short.
  void MoveCharacter(const Engine::Vector3& position, float yaw, float rest);
  void AnimateHeightOffset(float height, float duration, float elapsed);
  void SetHeightOffset(float height);

  std::array<std::shared_ptr<const Engine::AnimationClip>, Max> clips;
  Engine::Ref<FurnitureActionTween> furnitureAnimation;
  std::vector<Engine::Ref<FurnitureAttachObject>> attachObjects;
  float heightOffset = 0;  // how far the character's name and the camera are raised now
  bool isHeld = false;     // moved by this action, and without controls
  bool isLoop = true;
};

}  // namespace Game
