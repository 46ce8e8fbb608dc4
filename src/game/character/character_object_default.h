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

// A person: this phone's player, another player, or a preview on a screen.
class CharacterObjectDefault : public CharacterObjectBase {
 public:
  FIELDS(CharacterObjectBase, groundPivot, bodyRenderer, bodyRootBone, bodyAttachedRoot)

  void Init(std::shared_ptr<UserModel> model, AnimatorType animatorType, int previewType) override;
  // For test scenes, which have bodies of their own: only sets the model.
  void InitQA(std::shared_ptr<UserModel> newModel) { model = std::move(newModel); }

  // The camera follows this object, and the name is attached to it.
  Engine::SceneObject* GroundPivot() const { return groundPivot; }
  Engine::SkinnedMesh* BodyRenderer() const { return bodyRenderer; }
  Engine::SceneObject* BodyRootBone() const { return bodyRootBone; }
  // The parent of hair, vehicles, and most clothes.
  Engine::SceneObject* BodyAttachedRoot() const { return bodyAttachedRoot; }
  Engine::Animator* Animator() const { return animator; }
  CharacterAction& Action() const { return *action; }
  CharacterAppearance* Appearance() const { return appearance; }
  CharacterCostume* Costume() const { return costume; }
  CharacterFaceAnimator* FaceAnimator() const { return faceAnimator; }

  // Calls are counted: the body only shows again after as many calls with true as with false.
  void SetActiveBody(bool active);
  void IncreaseGroundPivotHeightOffset(float value);
  // Shows or hides everything that belongs to the character, including its name.
  void SetupEnableRenderers(bool enable);

  // Changes the materials of the body, the hair and all clothes.
  void SetMaterialProperty(Engine::NameId property, float value);
  void Grayscale(bool enable);
  void BlinkOnce();

  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  // Shows the pose for the character's position in the current contents, as on the screens before a match.
  void LoadContentsPose();
  void UpdateGroundPivotHeight();

  Engine::Ref<Engine::SceneObject> groundPivot, bodyRootBone, bodyAttachedRoot, head;
  Engine::Ref<Engine::SkinnedMesh> bodyRenderer;
  Engine::Ref<Engine::Animator> animator;
  Engine::Ref<CharacterAction> action;
  Engine::Ref<CharacterAppearance> appearance;
  Engine::Ref<CharacterCostume> costume;
  Engine::Ref<CharacterFaceAnimator> faceAnimator;
  Engine::SerialSubscription contentsPose;
  int bodyInactiveReferenceCount = 0;
  bool isTooNear = false;  // to the camera
  float groundPivotHeightOffset = 0;
};

// The character of this phone's player, or null between two worlds.
CharacterObjectDefault* Player();

}  // namespace Game
