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

// A kind of contents (the city, basketball or racing), and the player's position there.
using ContentsPair = std::pair<TypeDesign::ContentsType, TypeDesign::ContentsPosition>;
inline constexpr ContentsPair MainPair{TypeDesign::ContentsType::Main, TypeDesign::ContentsPosition::None};

class CharacterStatModel {
 public:
  using StatType = TypeDesign::CharacterStatType;
  using DetailType = TypeDesign::CharacterStatDetailType;

  // Has the stats with which everybody begins, or those from the server.
  explicit CharacterStatModel(ContentsPair pair);
  CharacterStatModel(ContentsPair pair, const Packet::UserStatInitInfo& info);

  const std::vector<std::pair<StatType, int>>& Get() const { return stats; }
  // 0 if there is no such stat.
  int GetStat(StatType type) const;
  float GetStatDetail(DetailType type) const;
  // Takes the stats with which everybody begins in this position. For tools that try out matches.
  void TestChange(ContentsPair pair);

 private:
  void RefreshStatDetail();

  DesignPtr<CharacterStatDesign> design;
  std::vector<std::pair<StatType, int>> stats;
  std::map<DetailType, float> details;
};

struct CharacterContentsModel {
  CharacterCostumeEquipModel CostumeEquipModel;
  // Null for other players, until the server sends their stats.
  std::unique_ptr<CharacterStatModel> StatModel;
};
using CharacterContents = std::shared_ptr<CharacterContentsModel>;

class CharacterContentsStorageModelBase {
 public:
  virtual ~CharacterContentsStorageModelBase() = default;

  ContentsPair Current() const { return current; }
  void Change(ContentsPair pair);
  // `Push` remembers the pair before it. `Back` returns to the earliest pair that is remembered.
  void Push(ContentsPair pair);
  void Back();

  CharacterContents Get() { return Get(current); }
  // Created at first use, with the costumes that are worn in the city.
  CharacterContents Get(ContentsPair pair);

 protected:
  virtual void OnMade(ContentsPair) {}
  void SetCurrent(ContentsPair pair) { current = pair; }

  std::map<ContentsPair, CharacterContents> models;

 private:
  ContentsPair current = MainPair;
  std::deque<ContentsPair> saved;
};

// For this phone's player.
class CharacterContentsStorageModelMine : public CharacterContentsStorageModelBase {
 public:
  CharacterContentsStorageModelMine(const Packet::UserInfoServer& packet, const CharacterCostumeStorageModel& costumes);

  // Notes that the server knows what is worn for the current pair.
  void EquipSended() { isSetEquipped[Current()] = true; }
  // All pairs for which the server knows no costumes take over those that are worn in the city.
  void UpdateUnsettedCostumes();

 private:
  void OnMade(ContentsPair pair) override { isSetEquipped[pair] = false; }

  std::map<ContentsPair, bool> isSetEquipped;
};

// For another player, or a character in a preview.
class CharacterContentsStorageModelOther : public CharacterContentsStorageModelBase {
 public:
  CharacterContentsStorageModelOther() = default;
  CharacterContentsStorageModelOther(ContentsPair pair, const CostumeList& costumes);

  void InitDelayed(TypeDesign::ContentsType contentsType, const Packet::UserStatInitInfo& info);
};

}  // namespace Game
