#pragma once
#include <memory>

#include "engine/component.h"
#include "engine/name_id.h"
#include "engine/observable.h"
#include "rules/design/appearance_design.h"

namespace Engine {
class SkinnedMesh;
class Template;
}  // namespace Engine

namespace Game {

// Somebody who wears clothes: a character or a mannequin.
class ICharacterCostumeObjectParent {
 public:
  // The parts of the skin that clothes hide.
  enum class BodyAlphaPropertyType { Waist, Foot, Shoulder, Elbow, Hand };

  virtual void InscreaseBodyAlpha(BodyAlphaPropertyType type, float value) = 0;
  virtual void DecreaseBodyAlpha(BodyAlphaPropertyType type, float value) = 0;
  virtual void SetChestMorph(bool isChestMorph) = 0;
  // `height` is how many metres the shoes raise their wearer, and `angle` is how they turn the ankles.
  virtual void AddShoesOffset(float height, const Engine::Vector3& angle) = 0;

 protected:
  ~ICharacterCostumeObjectParent() = default;
};

// A piece of clothing. While it is shown, it also changes the body, in a way that its subclass decides.
class CharacterCostumeObject : public Engine::Component {
 public:
  FIELDS(Engine::Component)

  // Loads and creates a piece on a body. Hats, glasses and bags are attached to a single bone, and all others to the
  // whole skeleton. Gives null if the model isn't a piece of clothing.
  static Engine::Observable<CharacterCostumeObject*> Create(DesignPtr<CharacterCostumeDesign> design,
                                                            Engine::SceneObject& parentTransform,
                                                            ICharacterCostumeObjectParent* parentObject,
                                                            Engine::SceneObject& rootBone,
                                                            Engine::SkinnedMesh& bodyRenderer);

  DesignPtr<CharacterCostumeDesign> Design;

  bool IsShown() const { return isShown; }
  // Also applies or ends the effect on the body. A repeated call does nothing.
  void Show(bool value);
  // Hides and destroys the piece.
  void TakeOff();

  void EnableRenderers(bool enable);
  void SetBlendShape(float value);
  void SetMaterialProperty(Engine::NameId property, float value);

 protected:
  virtual void ExecuteWhenEquip() {}
  virtual void ExecuteWhenUnequip() {}
  ICharacterCostumeObjectParent& Wearer() const { return *parentObject; }

 private:
  Engine::SkinnedMesh* Renderer() const;

  ICharacterCostumeObjectParent* parentObject = nullptr;
  std::shared_ptr<const Engine::Template> original;  // keeps the template loaded for others who wear it
  bool isShown = false;
};

class CharacterCostumeObjectPants : public CharacterCostumeObject {
 public:
  FIELDS(CharacterCostumeObject, cutValue)

 private:
  void ExecuteWhenEquip() override;
  void ExecuteWhenUnequip() override;
  float cutValue = 0.65f;
};

class CharacterCostumeObjectShirts : public CharacterCostumeObject {
 public:
  FIELDS(CharacterCostumeObject, IsChestMorph, shoulderCutValue, elbowCutValue)

 protected:
  void ExecuteWhenEquip() override;
  void ExecuteWhenUnequip() override;

 private:
  bool IsChestMorph = false;
  float shoulderCutValue = 0.25f, elbowCutValue = 0;
};

class CharacterCostumeObjectOnepiece : public CharacterCostumeObjectShirts {
 public:
  FIELDS(CharacterCostumeObjectShirts, waistCutValue)

 private:
  void ExecuteWhenEquip() override;
  void ExecuteWhenUnequip() override;
  float waistCutValue = 0.65f;
};

class CharacterCostumeObjectSocks : public CharacterCostumeObject {
 public:
  FIELDS(CharacterCostumeObject, cutValue)

 private:
  void ExecuteWhenEquip() override;
  void ExecuteWhenUnequip() override;
  float cutValue = 1;
};

class CharacterCostumeObjectGlove : public CharacterCostumeObject {
 public:
  FIELDS(CharacterCostumeObject, IsHandVisible)

 private:
  void ExecuteWhenEquip() override;
  void ExecuteWhenUnequip() override;
  bool IsHandVisible = false;
};

class CharacterCostumeObjectShoes : public CharacterCostumeObject {
 public:
  enum class HeelType { Flat, HighHeel };
  FIELDS(CharacterCostumeObject, heelType, height)

 private:
  void ExecuteWhenEquip() override;
  void ExecuteWhenUnequip() override;
  Engine::Vector3 AngleOffset() const;
  HeelType heelType = HeelType::Flat;
  float height = 0;
};

}  // namespace Game
