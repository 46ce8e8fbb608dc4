#pragma once
#include <map>
#include <memory>
#include <vector>

#include "core/changed_subject.h"
#include "engine/component.h"
#include "game/character/look/character_costume_object_container.h"

namespace Game {

class CharacterObjectDefault;
class UserModel;

// Dresses a character: in what its owner wears for the contents of the moment, in default clothes where that leaves a
// gap, and, on a figure for a screen, in what is being tried on.
class CharacterCostume : public Engine::Component, public ICharacterCostumeObjectParent {
 public:
  FIELDS(Engine::Component, ankles)

  void Init(CharacterObjectDefault& newParent, std::shared_ptr<UserModel> model, int newPreviewType);

  // How much higher the shoes make one stand.
  float ShoesHeightOffset() const { return heightOffset; }
  Tavi::ChangedSubject ChangedShoesOffset;

  // For what is worn now and later; the body's own is the appearance's to set.
  void SetMaterialProperty(Engine::NameId property, float value);
  void SetBodyMorph(int value);
  // The body and what is worn, but not what is tried on.
  void EnableRenderers(bool enable);

  void InscreaseBodyAlpha(BodyAlphaPropertyType type, float value) override;
  void DecreaseBodyAlpha(BodyAlphaPropertyType type, float value) override;
  void SetChestMorph(bool isChestMorph) override;
  void AddShoesOffset(float height, const Engine::Vector3& angle) override;

  void ForEach(const std::function<void(CharacterCostumeObject&)>& action) const;

 private:
  using Designs = CharacterCostumeObjectContainer::Designs;

  void InitCostumes();
  void ObserveEquipModel();
  // All of it each time: the change before may have been cut short while it still loaded.
  Engine::Observable<Engine::Unit> Dress();
  Engine::Observable<Engine::Unit> CreatePreviews();
  // On a figure that tries things on, all of them exist, to be shown at any moment.
  Engine::Observable<Engine::Unit> CreateDefaults();
  // Under a hat.
  void TuckHair();
  bool IsDefaultCostumeEnable(const CharacterCostumeDesign& design) const;
  Designs EquippedDesigns() const;
  int PieceLayer() const;

  Engine::Ref<CharacterObjectDefault> parent;
  std::shared_ptr<UserModel> user;
  std::shared_ptr<struct CharacterContentsModel> contents;
  class CharacterCostumeEquipPreviewModel* tried = nullptr;  // the user's
  int previewType = 0;
  CostumeWearer wearer;
  CharacterCostumeObjectContainer equip{wearer}, defaults{wearer}, preview{wearer};
  Engine::SerialSubscription dressing;

  std::vector<Engine::Ref<Engine::SceneObject>> ankles;
  Engine::SerialSubscription tiltingAnkles;
  Engine::Vector3 shoesAngleOffset;
  float heightOffset = 0;
  int chestMorphOffset = 0;
  std::map<BodyAlphaPropertyType, float> alphaCutValues;
};

}  // namespace Game
