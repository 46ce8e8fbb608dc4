#pragma once
#include <map>
#include <memory>

#include "engine/component.h"
#include "engine/name_id.h"
#include "game/character/look/character_appearance_face.h"
#include "game/character/look/character_appearance_skin.h"
#include "game/data/model/appearance_models.h"

namespace Game {

class CharacterHairObject;
class CharacterObjectDefault;
class UserModel;

// Shows the build, nose, skin, face and hair of a character, and follows each change. A preview also shows what is
// being tried on.
class CharacterAppearance : public Engine::Component {
 public:
  void Init(CharacterObjectDefault& newParent, std::shared_ptr<UserModel> model, int previewType);

  void Equip(const CharacterAppearanceDesign& design, const Engine::Color& color);
  void ChangeColor(TypeDesign::AppearanceType type, const Engine::Color& color);
  // Changes the materials of the body and the hair, also of hair that is put on later.
  void SetMaterialProperty(Engine::NameId property, float value);
  // Shows or hides the hair. `CharacterCostume` does the same for the body.
  void EnableRenderers(bool enable);

  // The face that the player has chosen. While an animation makes an expression, that is shown in its place.
  CharacterAppearanceFace Face;
  CharacterHairObject* Hair() const { return hairObject; }

  void OnDestroy() override;

 private:
  void ObserveEquipModel();
  Engine::Observable<Engine::Unit> CreateHair(const CharacterAppearanceDesign& design, const Engine::Color& color);
  void EquipFaceParts(const CharacterAppearanceDesign& design, const Engine::Color& color);
  void ApplyMaterialProperty(Engine::SkinnedMesh* renderer);

  Engine::Ref<CharacterObjectDefault> parent;
  std::shared_ptr<UserModel> user;
  bool isPreview = false;
  CharacterAppearanceSkin skin;
  Engine::Ref<CharacterHairObject> hairObject;
  Engine::SerialSubscription loadingHair;
  std::map<TypeDesign::AppearanceType, Engine::SerialSubscription> loadingFace;
  std::map<Engine::NameId, float> cachedMaterialProperty;
};

}  // namespace Game
