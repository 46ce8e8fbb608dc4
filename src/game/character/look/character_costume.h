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

// Dresses a character in what its owner wears for the current contents. Default clothes fill the gaps. A preview also
// shows what is being tried on.
class CharacterCostume : public Engine::Component, public ICharacterCostumeObjectParent {
 public:
  FIELDS(Engine::Component, ankles)

  void Init(CharacterObjectDefault& newParent, std::shared_ptr<UserModel> model, int newPreviewType);

  // How many metres the shoes raise the character.
  float ShoesHeightOffset() const { return heightOffset; }
  Tavi::ChangedSubject ChangedShoesOffset;

  // Changes the materials of all clothes, also of those put on later. `CharacterAppearance` does the same for the body.
  void SetMaterialProperty(Engine::NameId property, float value);
  // How wide the body is, from 0 to 100.
  void SetBodyMorph(int value);
  int BodyValue() const { return int(wearer.build); }
  // Shows or hides the body and what is worn, but not what is being tried on.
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
  // Loads everything that is missing, since an earlier change may have been cut short while it still loaded.
  Engine::Observable<Engine::Unit> Dress();
  Engine::Observable<Engine::Unit> CreatePreviews();
  // A preview creates all default clothes at once, so that each can be shown at any moment.
  Engine::Observable<Engine::Unit> CreateDefaults();
  // Hides the hair that a hat covers, and long hair that would cover a bag.
  void TuckHair();
  bool IsDefaultCostumeEnable(const CharacterCostumeDesign& design) const;
  Designs EquippedDesigns() const;
  int PieceLayer() const;

  Engine::Ref<CharacterObjectDefault> parent;
  std::shared_ptr<UserModel> user;
  std::shared_ptr<struct CharacterContentsModel> contents;
  class CharacterCostumeEquipPreviewModel* tried = nullptr;  // belongs to `user`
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
