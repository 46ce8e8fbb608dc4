#pragma once
#include <string>
#include <vector>

#include "game/character/interactable_object_base.h"
#include "game/character/look/character_costume_object.h"

namespace Game {

// The clothes that a mannequin wears.
class MannequinCostumeObjectContainer : public Engine::Component, public ICharacterCostumeObjectParent {
 public:
  struct CostumeObjectElement : Engine::Record {
    FIELDS(Engine::Record, Type, Id)
    static std::string GetPath(TypeDesign::CostumeType type, int id);
    std::string GetAssetPath() const { return GetPath(Type, Id); }

    TypeDesign::CostumeType Type{};
    int Id = 0;
    Engine::Ref<CharacterCostumeObject> CostumeObject;
  };

  FIELDS(Engine::Component, elements, rootBone)

  // Leaves out clothes that the tables don't have.
  std::vector<DesignPtr<CharacterCostumeDesign>> Get() const;

  // A mannequin needs no skin hidden below its clothes. Its shoes bend its feet, but don't raise it.
  void InscreaseBodyAlpha(BodyAlphaPropertyType, float) override {}
  void DecreaseBodyAlpha(BodyAlphaPropertyType, float) override {}
  void SetChestMorph(bool isChestMorph) override;
  void AddShoesOffset(float heightOffset, const Engine::Vector3& angleOffset) override;

  void OnStart() override;

 private:
  void Dress(std::size_t index);
  Engine::SkinnedMesh* Body() const;

  std::vector<CostumeObjectElement> elements;
  Engine::Ref<Engine::SceneObject> rootBone;
  int chestMolphOffset = 0;
};

// Lets the player try on everything that the mannequin wears. What is sold in this area also goes into the basket.
class MannequinObject : public InteractableObjectBase {
 public:
  FIELDS(InteractableObjectBase)
  Type GetInteractionType() const override { return Type::Mannequin; }
  void DoInteraction() override;
};

}  // namespace Game
