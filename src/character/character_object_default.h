#pragma once
#include "character/character_action.h"
#include "character/character_object_base.h"

namespace Game {

class Figure;

// A person: the player, another one, or a figure on a screen.
class CharacterObjectDefault : public CharacterObjectBase {
 public:
  FIELDS(CharacterObjectBase, groundPivot, body)

  void Init(std::shared_ptr<UserModel> model, AnimatorType animatorType, int previewType) override;

  // Cameras follow it, the name hangs from it.
  Engine::SceneObject* GroundPivot() const { return groundPivot; }
  CharacterAction& Action() const { return *action; }

  // Counted: the body shows again when all who hid it have said so.
  void SetActiveBody(bool active);
  void IncreaseGroundPivotHeightOffset(float value);
  // All that can be seen of them, the name included.
  void SetupEnableRenderers(bool enable);

  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  Engine::Ref<Engine::SceneObject> groundPivot, body;
  Engine::Ref<CharacterAction> action;
  Engine::Ref<Figure> figure;
  int bodyInactiveReferenceCount = 0;
  float groundPivotHeightOffset = 0;
};

// The one who plays here; none between two worlds.
CharacterObjectDefault* Player();

}  // namespace Game
