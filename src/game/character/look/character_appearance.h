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

// Shows what its owner looks like, and follows each change: build, nose, skin, face and hair. A figure on a screen also
// shows what is being tried on.
class CharacterAppearance : public Engine::Component {
 public:
  void Init(CharacterObjectDefault& newParent, std::shared_ptr<UserModel> model, int previewType);

  void Equip(const CharacterAppearanceDesign& design, const Engine::Color& color);
  void ChangeColor(TypeDesign::AppearanceType type, const Engine::Color& color);
  // For all that is shown now and later.
  void SetMaterialProperty(Engine::NameId property, float value);
  // The body's own is the costume's to switch.
  void EnableRenderers(bool enable);

  // What the player has chosen, without the faces that a motion makes.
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
