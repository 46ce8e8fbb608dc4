// What characters wear: what is owned, what is worn, and what is being tried on.
#pragma once
#include <flatbuffers/vector.h>

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "core/changed_subject.h"
#include "rules/design/appearance_design.h"

namespace Packet {
struct UserInfoServer;
}

namespace Game {

class CharacterContentsStorageModelBase;

struct CharacterCostumeModel {
  std::int64_t Serial;  // 0 if only the design is known
  DesignPtr<CharacterCostumeDesign> Design;
};
using CostumePtr = std::shared_ptr<const CharacterCostumeModel>;
using CostumeList = std::vector<CostumePtr>;

// Creates costumes from the ids of their designs. Those that the tables don't know are logged and left out.
CostumeList MakeCostumes(const std::vector<int>& ids);
CostumeList MakeCostumes(const flatbuffers::Vector<std::int32_t>* ids);

class CharacterCostumeStorageModel {
 public:
  explicit CharacterCostumeStorageModel(const Packet::UserInfoServer& packet);

  const std::map<std::int64_t, CostumePtr>& Get() const { return models; }
  CostumePtr Get(std::int64_t serial) const;
  // The first costume of this design.
  CostumePtr Get(const DesignPtr<CharacterCostumeDesign>& design) const;
  void Add(const CostumePtr& model) { models[model->Serial] = model; }
  void Add(const CostumeList& list);
  bool IsOwned(const DesignPtr<CharacterCostumeDesign>& design) const { return Get(design) != nullptr; }

 private:
  std::map<std::int64_t, CostumePtr> models;
};

// What a character wears, one of each type.
class CharacterCostumeEquipModel {
 public:
  using CostumeType = TypeDesign::CostumeType;

  CharacterCostumeEquipModel() = default;
  explicit CharacterCostumeEquipModel(const CostumeList& list) { Equip(list); }

  // Replaces everything that is worn.
  void Equip(const CostumeList& equipList);
  CostumeList Get() const;
  CostumePtr Get(CostumeType type) const;

  Engine::Observable<CostumeList> EquipChanged() const { return equipChanged.AsObservable(); }
  Tavi::ChangedSubject Changed;

 private:
  std::map<CostumeType, CostumePtr> models;
  Engine::Subject<CostumeList> equipChanged;
};

// What the player is trying on. It is shown over what is worn, and hides worn costumes that share a slot with it.
class CharacterCostumeEquipPreviewModel {
 public:
  using CostumeType = TypeDesign::CostumeType;
  using Designs = std::vector<DesignPtr<CharacterCostumeDesign>>;

  explicit CharacterCostumeEquipPreviewModel(std::shared_ptr<CharacterContentsStorageModelBase> contentsStorageModel)
      : contentsStorageModel(std::move(contentsStorageModel)) {}

  void Equip(const Designs& equips);
  void Unequip(const Designs& unequips);
  void Clear();
  Designs Get() const;
  DesignPtr<CharacterCostumeDesign> Get(CostumeType type) const;
  const std::set<CostumeType>& GetHiddenTypes() const { return hiddens; }

  // Fires after each `Equip` and `Unequip`.
  Engine::Observable<Engine::Unit> EquipChanged() const { return equipChanged.AsObservable(); }
  Engine::Observable<Engine::Unit> ClearChanged() const { return clearChanged.AsObservable(); }
  Tavi::ChangedSubject Changed;

 private:
  void TryOn(const DesignPtr<CharacterCostumeDesign>& design, const CharacterCostumeEquipModel& worn);
  void Notify();

  std::shared_ptr<CharacterContentsStorageModelBase> contentsStorageModel;
  std::map<CostumeType, DesignPtr<CharacterCostumeDesign>> designs;
  std::set<CostumeType> hiddens;
  Engine::Subject<Engine::Unit> equipChanged, clearChanged;
};

}  // namespace Game
