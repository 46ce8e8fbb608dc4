#pragma once
#include <memory>

#include "engine/component.h"
#include "game/data/design/design_manager.h"

namespace Game {

class CharacterMovementBase;
class UserModel;

// The main component of a character, by which the rest of the game refers to it.
class CharacterObjectBase : public Engine::Component {
 public:
  FIELDS(Engine::Component)

  using TemplateType = CharacterTemplateType;
  using AnimatorType = CharacterAnimatorType;
  // Flags. A preview also shows what the player is trying on. With `RestoreAfterUnequip`, taking that off brings back
  // what was worn before. With `BareHead`, the character wears no hat, glasses or beard.
  enum PreviewType { None = 0, Preview = 1, RestoreAfterUnequip = 2, BareHead = 4 };

  virtual void Init(std::shared_ptr<UserModel> model, AnimatorType animatorType, int previewType);
  // Creates a character for a screen.
  template <class T>
  static T* Create(std::shared_ptr<UserModel> model, TemplateType templateType, AnimatorType animatorType,
                   int previewType, Engine::SceneObject* parent = nullptr) {
    return dynamic_cast<T*>(CreateObject(std::move(model), templateType, animatorType, previewType, parent));
  }

  CharacterMovementBase* GetMovement() const { return movement; }
  template <class T>
  T* GetMovement() const {
    return movement ? &dynamic_cast<T&>(*movement) : nullptr;
  }
  const std::shared_ptr<UserModel>& Model() const { return model; }

  void OnCreate() override;

 protected:
  std::shared_ptr<UserModel> model;

 private:
  static CharacterObjectBase* CreateObject(std::shared_ptr<UserModel> model, TemplateType templateType,
                                           AnimatorType animatorType, int previewType, Engine::SceneObject* parent);

  Engine::Ref<CharacterMovementBase> movement;
};

}  // namespace Game
