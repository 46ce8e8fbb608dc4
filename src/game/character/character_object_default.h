#pragma once
#include "game/character/character_action.h"
#include "game/character/character_object_base.h"

namespace Engine {
class SkinnedMesh;
}

namespace Game {

class CharacterAppearance;
class CharacterCostume;
class CharacterFaceAnimator;

// A person: the player, another one, or a figure on a screen.
class CharacterObjectDefault : public CharacterObjectBase {
 public:
  FIELDS(CharacterObjectBase, groundPivot, bodyRenderer, bodyRootBone, bodyAttachedRoot)

  void Init(std::shared_ptr<UserModel> model, AnimatorType animatorType, int previewType) override;
  // Only who they are: test scenes have bodies of their own.
  void InitQA(std::shared_ptr<UserModel> newModel) { model = std::move(newModel); }

  // Cameras follow it, the name hangs from it.
  Engine::SceneObject* GroundPivot() const { return groundPivot; }
  Engine::SkinnedMesh* BodyRenderer() const { return bodyRenderer; }
  Engine::SceneObject* BodyRootBone() const { return bodyRootBone; }
  // What a character wears or rides is its child.
  Engine::SceneObject* BodyAttachedRoot() const { return bodyAttachedRoot; }
  Engine::Animator* Animator() const { return animator; }
  CharacterAction& Action() const { return *action; }
  CharacterAppearance* Appearance() const { return appearance; }
  CharacterCostume* Costume() const { return costume; }
  CharacterFaceAnimator* FaceAnimator() const { return faceAnimator; }

  // Counted: the body shows again when all who hid it have said so.
  void SetActiveBody(bool active);
  void IncreaseGroundPivotHeightOffset(float value);
  // All that can be seen of them, the name included.
  void SetupEnableRenderers(bool enable);

  // For all that is drawn of the body.
  void SetMaterialProperty(Engine::NameId property, float value);
  void Grayscale(bool enable);
  void BlinkOnce();

  void OnCreate() override;

 private:
  // How players of a contents mode stand, while they wait for it.
  void LoadContentsPose();
  void UpdateGroundPivotHeight();

  Engine::Ref<Engine::SceneObject> groundPivot, bodyRootBone, bodyAttachedRoot;
  Engine::Ref<Engine::SkinnedMesh> bodyRenderer;
  Engine::Ref<Engine::Animator> animator;
  Engine::Ref<CharacterAction> action;
  Engine::Ref<CharacterAppearance> appearance;
  Engine::Ref<CharacterCostume> costume;
  Engine::Ref<CharacterFaceAnimator> faceAnimator;
  Engine::SerialSubscription contentsPose;
  int bodyInactiveReferenceCount = 0;
  float groundPivotHeightOffset = 0;
};

// The one who plays here; none between two worlds.
CharacterObjectDefault* Player();

}  // namespace Game
