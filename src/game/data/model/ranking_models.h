// The rankings that the city shows. Each list has a key, and is only replaced by a list with another key.
#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/changed_subject.h"
#include "net/schema/types.h"

namespace Packet {
struct RankingUserData;
}

namespace Game {

using RankingPackets = flatbuffers::Vector<flatbuffers::Offset<Packet::RankingUserData>>;

enum class ContentsRankingType { PreviewRanking, Ranking, MyRanking };

struct ContentsRankingUserInfoModel {
  ContentsRankingUserInfoModel(int ranking, std::string name, int score);

  int Ranking;
  std::string Name;
  int Score;
  bool IsMine;
  bool operator==(const ContentsRankingUserInfoModel&) const = default;
};

// The rankings of one kind of contents.
class ContentsRankingUserInfoStorageModel {
 public:
  using Rows = std::vector<ContentsRankingUserInfoModel>;

  void SetPreviewRanking(long long key, const RankingPackets* list);
  void SetRanking(long long key, const RankingPackets* list);
  // A `ranking` of -1 means that the player isn't ranked, and changes nothing.
  void SetMyRanking(int ranking, int score);

  // 0 if there is no list.
  long long GetKey(ContentsRankingType type) const;
  // Null if the list hasn't arrived yet.
  const Rows* GetRanking(ContentsRankingType type) const;
  const std::optional<ContentsRankingUserInfoModel>& MyRanking() const { return myRanking; }

  Tavi::ChangedSubject ChangedPreviewRanking, ChangedMyRanking;

 private:
  struct List {
    long long key;
    Rows rows;
  };
  bool Replace(ContentsRankingType type, long long key, const RankingPackets* list);

  std::map<ContentsRankingType, List> lists;
  std::optional<ContentsRankingUserInfoModel> myRanking;
};

class ContentsRankingInfoStorageModel {
 public:
  ContentsRankingUserInfoStorageModel& Get(Packet::RankingContentsType type) { return rankings[type]; }
  // Empty for contents without a ranking.
  static std::optional<Packet::RankingContentsType> ContensTypeToRankingType(Packet::ContentsType type);

 private:
  std::map<Packet::RankingContentsType, ContentsRankingUserInfoStorageModel> rankings;
};

}  // namespace Game
