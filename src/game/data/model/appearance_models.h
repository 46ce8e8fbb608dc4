// What a character's face and body look like: what is owned, what is worn, and what is being tried on.
#pragma once
#include <flatbuffers/vector.h>

#include <map>
#include <memory>
#include <vector>

#include "core/changed_subject.h"
#include "game/data/model/arrival_map.h"
#include "rules/design/shop_design.h"

namespace Packet {
struct AppearancePacketInfo;
struct UserInfoServer;
}  // namespace Packet

namespace Game {

using AppearancePackets = flatbuffers::Vector<const Packet::AppearancePacketInfo*>;

struct CharacterAppearanceModel {
  // `color` only counts if the design takes a colour.
  CharacterAppearanceModel(DesignPtr<CharacterAppearanceDesign> design, const Engine::Color& color)
      : Design(std::move(design)), Color(Design->HasColor() ? color : Engine::Color::Clear()) {}

  const DesignPtr<CharacterAppearanceDesign> Design;
  Engine::Color Color;
};
using AppearancePtr = std::shared_ptr<CharacterAppearanceModel>;

class CharacterAppearanceStorageModel {
 public:
  explicit CharacterAppearanceStorageModel(const Packet::UserInfoServer& packet);

  const std::vector<AppearancePtr>& Get() const { return models.All(); }
  AppearancePtr Get(int id) const { return models.Find(id); }
  void Add(const AppearancePtr& model);
  bool IsOwned(const CharacterAppearanceDesign& design) const { return Get(design.Id) != nullptr; }
  // If the player doesn't own the design yet, this adds it.
  void SetColor(const DesignPtr<CharacterAppearanceDesign>& design, const Engine::Color& color);

  Tavi::ChangedSubject changed;

 private:
  ArrivalMap<int, AppearancePtr> models;
};

// What a character wears, one of each type. The player's own models are those of the storage, so new colours show here.
class CharacterAppearanceEquipModel {
 public:
  using AppearanceType = TypeDesign::AppearanceType;

  CharacterAppearanceEquipModel() = default;
  CharacterAppearanceEquipModel(const Packet::UserInfoServer& packet, const CharacterAppearanceStorageModel& owned);
  explicit CharacterAppearanceEquipModel(const AppearancePackets* list);
  explicit CharacterAppearanceEquipModel(const std::vector<AppearancePtr>& list);

  std::vector<AppearancePtr> Get() const;
  // Null for a type that isn't worn.
  AppearancePtr Get(AppearanceType type) const;
  void Equip(const AppearancePtr& model);
  void Equip(const std::vector<AppearancePtr>& list);
  void Equip(const AppearancePackets* list);
  bool IsEquipped(const DesignPtr<CharacterAppearanceDesign>& design) const;
  bool HasSameColor(const BeautyShopGoodsColorDesign& design) const;

  Engine::Observable<AppearancePtr> EquipChanged() const { return equipChanged.AsObservable(); }
  Tavi::ChangedSubject Changed;

 private:
  std::map<AppearanceType, AppearancePtr> models;
  Engine::Subject<AppearancePtr> equipChanged;
};

struct CharacterAppearancePreviewModel {
  DesignPtr<CharacterAppearanceDesign> Design;
  Engine::Color Color;
};

// What the player is trying on. It is shown over what is worn, until it is bought or dropped.
class CharacterAppearanceEquipPreviewModel {
 public:
  using AppearanceType = TypeDesign::AppearanceType;
  using Preview = CharacterAppearancePreviewModel;

  void Equip(const DesignPtr<CharacterAppearanceDesign>& design, const Engine::Color& color);
  void Unequip(AppearanceType type);
  // If another design of this type is being tried on, only its colour changes.
  void ChangeColor(const DesignPtr<CharacterAppearanceDesign>& design, const Engine::Color& color);
  void Clear();
  // Like `Clear`, but fires `UnequipChanged` for each type instead of `ClearChanged`.
  void Restore();
  std::vector<Preview> Get() const;
  const Preview* Get(AppearanceType type) const;

  Engine::Observable<Preview> EquipChanged() const { return equipChanged.AsObservable(); }
  Engine::Observable<AppearanceType> UnequipChanged() const { return unequipChanged.AsObservable(); }
  Engine::Observable<Preview> ColorChanged() const { return colorChanged.AsObservable(); }
  Engine::Observable<Engine::Unit> ClearChanged() const { return clearChanged.AsObservable(); }
  Tavi::ChangedSubject Changed;

 private:
  std::map<AppearanceType, Preview> models;
  Engine::Subject<Preview> equipChanged, colorChanged;
  Engine::Subject<AppearanceType> unequipChanged;
  Engine::Subject<Engine::Unit> clearChanged;
};

}  // namespace Game
