#pragma once
#include <array>

#include "engine/animation/animation_clip.h"
#include "game/character/character_action_base.h"

namespace Game {

class CharacterActionObjectFurniture;
class FurnitureActionTween;
class FurnitureAttachObject;
struct FurnitureDesign;

// Uses a piece of furniture: gets onto it, stays there by its clips, and gets off again. Whatever becomes of the piece
// meanwhile, the character ends up as they were before.
class CharacterActionFurnitureInteraction : public CharacterActionBase {
 public:
  using CharacterActionBase::CharacterActionBase;
  ~CharacterActionFurnitureInteraction() override;
  void Execute(float duration, float elapsedTimeSec, Engine::SceneObject* target) override;
  void Exit(float duration, float elapsedTimeSec) override;

 private:
  // In the order of the animator's steps; then what is played now and then.
  enum AnimationClipType { Enter, Start, Playing, End, LeaveClip, IdleClamp1, IdleClamp2, IdleClamp3, Max };

  Engine::Observable<Engine::Unit> LoadCharacterAnimation(const CharacterActionObjectFurniture& point,
                                                          const FurnitureDesign& design);
  void Begin(const CharacterActionObjectFurniture& point, float elapsed,
             const Engine::Ref<Engine::SceneObject>& target);
  void AnimateAction(float elapsed, int from, int to);
  void ShowStep(float time, int from, int to);
  void PlaySpecialIdles(int count, float delay);
  // Of the player's own: the clip is over, or the piece has been taken away.
  void AskToEnd();

  float LengthOf(int from, int to) const;
  // Within the rest of the time, and then for certain.
  void MoveCharacter(const Engine::Vector3& position, float yaw, float rest);
  void AnimateHeightOffset(float height, float duration, float elapsed);
  void SetHeightOffset(float height);

  std::array<std::shared_ptr<const Engine::AnimationClip>, Max> clips;
  Engine::Ref<FurnitureActionTween> furnitureAnimation;
  std::vector<Engine::Ref<FurnitureAttachObject>> attachObjects;
  float heightOffset = 0;  // as applied
  bool isHeld = false;     // moved, and without controls
  bool isLoop = true;
};

}  // namespace Game
