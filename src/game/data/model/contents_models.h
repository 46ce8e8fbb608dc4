// What a character wears and can do, for each kind of contents and each position there.
#pragma once
#include <deque>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "game/data/model/costume_models.h"

namespace Packet {
struct UserStatInitInfo;
}

namespace Game {

// Which contents, and the position there.
using ContentsPair = std::pair<TypeDesign::ContentsType, TypeDesign::ContentsPosition>;
inline constexpr ContentsPair MainPair{TypeDesign::ContentsType::Main, TypeDesign::ContentsPosition::None};

class CharacterStatModel {
 public:
  using StatType = TypeDesign::CharacterStatType;
  using DetailType = TypeDesign::CharacterStatDetailType;

  // As everybody begins, or as the server says.
  explicit CharacterStatModel(ContentsPair pair);
  CharacterStatModel(ContentsPair pair, const Packet::UserStatInitInfo& info);

  const std::vector<std::pair<StatType, int>>& Get() const { return stats; }
  // 0 for what isn't there.
  int GetStat(StatType type) const;
  float GetStatDetail(DetailType type) const;
  // For tools that try out positions.
  void TestChange(ContentsPair pair);

 private:
  void RefreshStatDetail();

  DesignPtr<CharacterStatDesign> design;
  std::vector<std::pair<StatType, int>> stats;
  std::map<DetailType, float> details;
};

struct CharacterContentsModel {
  CharacterCostumeEquipModel CostumeEquipModel;
  // None for others, until the server tells.
  std::unique_ptr<CharacterStatModel> StatModel;
};
using CharacterContents = std::shared_ptr<CharacterContentsModel>;

class CharacterContentsStorageModelBase {
 public:
  virtual ~CharacterContentsStorageModelBase() = default;

  ContentsPair Current() const { return current; }
  void Change(ContentsPair pair);
  // The pair before is remembered. `Back` returns to the earliest that is.
  void Push(ContentsPair pair);
  void Back();

  CharacterContents Get() { return Get(current); }
  // Made at first use, dressed as in the city.
  CharacterContents Get(ContentsPair pair);

 protected:
  virtual void OnMade(ContentsPair) {}
  void SetCurrent(ContentsPair pair) { current = pair; }

  std::map<ContentsPair, CharacterContents> models;

 private:
  ContentsPair current = MainPair;
  std::deque<ContentsPair> saved;
};

// The player's own.
class CharacterContentsStorageModelMine : public CharacterContentsStorageModelBase {
 public:
  CharacterContentsStorageModelMine(const Packet::UserInfoServer& packet, const CharacterCostumeStorageModel& costumes);

  // The server knows what is worn for the current pair.
  void EquipSended() { isSetEquipped[Current()] = true; }
  // All others follow what is worn in the city.
  void UpdateUnsettedCostumes();

 private:
  void OnMade(ContentsPair pair) override { isSetEquipped[pair] = false; }

  std::map<ContentsPair, bool> isSetEquipped;
};

// Somebody else's, or a preview's.
class CharacterContentsStorageModelOther : public CharacterContentsStorageModelBase {
 public:
  CharacterContentsStorageModelOther() = default;
  CharacterContentsStorageModelOther(ContentsPair pair, const CostumeList& costumes);

  void InitDelayed(TypeDesign::ContentsType contentsType, const Packet::UserStatInitInfo& info);
};

}  // namespace Game
