/*
 * Creates a character from a template and gives it its user model. `CreateObject` picks the
 * template, finds the character component on the new object and calls its virtual `Init`, so a
 * subclass can set up more.
 */
#include "game/character/character_object_base.h"

#include <stdexcept>

#include "game/character/character_movement_base.h"
#include "game/data/model/user_model.h"

namespace Game {

void CharacterObjectBase::OnCreate() { movement = Object().Get<CharacterMovementBase>(); }

// Keeps only the model; the animator and preview types are there for overrides.
void CharacterObjectBase::Init(std::shared_ptr<UserModel> newModel, AnimatorType, int) { model = std::move(newModel); }

CharacterObjectBase* CharacterObjectBase::CreateObject(std::shared_ptr<UserModel> model, TemplateType templateType,
                                                       AnimatorType animatorType, int previewType,
                                                       Engine::SceneObject* parent) {
  // `model` must not be null. This is read before `Init` takes the pointer over below.
  auto contents = model->ContentsStorageModel->Current().first;
  // Only this preview depends on the user's current contents; otherwise the template type decides.
  auto& object = templateType == TemplateType::PreviewContents
                     ? DesignManager::InstantiateCharacterPreviewContents(contents, parent)
                     : DesignManager::InstantiateCharacter(templateType, parent);
  auto* character = object.Get<CharacterObjectBase>();
  // A template without the component can't be initialized, so this throws instead of returning
  // null.
  if (!character) throw std::runtime_error("the template of characters has no character");
  character->Init(std::move(model), animatorType, previewType);
  return character;
}

}  // namespace Game
