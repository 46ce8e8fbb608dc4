#pragma once
#include <functional>
#include <map>
#include <vector>

#include "game/character/look/character_costume_object.h"

namespace Game {

// A body that wears clothes.
struct CostumeWearer {
  ICharacterCostumeObjectParent* parent = nullptr;
  Engine::Ref<Engine::SceneObject> attachedRoot, rootBone;
  Engine::Ref<Engine::SkinnedMesh> body;
  // These are applied to each new piece.
  float build = 0;
  std::map<Engine::NameId, float> materialProperties;
};

// Clothes that are worn together: one piece of each type.
class CharacterCostumeObjectContainer {
 public:
  using CostumeType = TypeDesign::CostumeType;
  using Designs = std::vector<DesignPtr<CharacterCostumeDesign>>;
  using Condition = std::function<bool(const CharacterCostumeObject&)>;

  explicit CharacterCostumeObjectContainer(const CostumeWearer& wearer) : wearer(wearer) {}

  // Loads all missing pieces at the same time. Each replaces what shares its slot as soon as it is loaded. Pieces that
  // aren't in `designs` are taken off at the end.
  Engine::Observable<Engine::Unit> Create(const Designs& designs, int layer);

  void Activate(const Condition& isActive) const;
  bool Any(const Condition& condition) const;
  void ForEach(const std::function<void(CharacterCostumeObject&)>& action) const;
  bool HasSameSlotTypeCostume(const CharacterCostumeDesign& design) const;

 private:
  Engine::Observable<Engine::Unit> CreatePiece(const DesignPtr<CharacterCostumeDesign>& design, int layer);
  void PutOn(CharacterCostumeObject& piece, int layer);
  void TakeOff(const std::function<bool(const CharacterCostumeDesign&)>& condition);

  const CostumeWearer& wearer;
  std::map<CostumeType, Engine::Ref<CharacterCostumeObject>> costumes;
};

}  // namespace Game
