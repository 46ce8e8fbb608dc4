/*
 * Turns ranking lists from the server into rows and keeps one list for each type, next to the
 * player's own row. Both list setters go through Replace, which ignores a list whose key is
 * already held; only the preview setter then notifies listeners. The own row comes from a preview
 * list that names the player or from SetMyRanking, and the later of the two stays.
 */
#include "game/data/model/ranking_models.h"

#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "net/packet_lists.h"
#include "net/schema/social.h"

namespace Game {

static const std::string& OwnName() { return ModelManager::Instance().GetUserModel().UserName; }

// IsMine compares the member Name, since the parameter has been moved from by then. This needs
// Name to be declared before IsMine.
ContentsRankingUserInfoModel::ContentsRankingUserInfoModel(int ranking, std::string name, int score)
    : Ranking(ranking), Name(std::move(name)), Score(score), IsMine(Name == OwnName()) {}

bool ContentsRankingUserInfoStorageModel::Replace(ContentsRankingType type, long long key, const RankingPackets* list) {
  auto held = lists.find(type);
  if (held != lists.end() && held->second.key == key) return false;
  Rows rows;
  Tavi::ForEach(list, [&](const Packet::RankingUserData* user) {
    rows.emplace_back(user->Ranking(), Tavi::ToText(user->Name()), user->Score());
  });
  lists.insert_or_assign(type, List{key, std::move(rows)});
  return true;
}

void ContentsRankingUserInfoStorageModel::SetPreviewRanking(long long key, const RankingPackets* list) {
  if (!Replace(ContentsRankingType::PreviewRanking, key, list)) return;
  // The pointer can't be null here, because Replace has just stored this list.
  for (auto& row : *GetRanking(ContentsRankingType::PreviewRanking)) {
    if (!row.IsMine) continue;
    myRanking = row;
    ChangedMyRanking.OnNext();
  }
  ChangedPreviewRanking.OnNext();
}

void ContentsRankingUserInfoStorageModel::SetRanking(long long key, const RankingPackets* list) {
  Replace(ContentsRankingType::Ranking, key, list);
}

void ContentsRankingUserInfoStorageModel::SetMyRanking(int ranking, int score) {
  if (ranking == -1) return;
  myRanking.emplace(ranking, OwnName(), score);
  ChangedMyRanking.OnNext();
}

long long ContentsRankingUserInfoStorageModel::GetKey(ContentsRankingType type) const {
  auto held = lists.find(type);
  return held == lists.end() ? 0 : held->second.key;
}

const ContentsRankingUserInfoStorageModel::Rows* ContentsRankingUserInfoStorageModel::GetRanking(
    ContentsRankingType type) const {
  // The address stays the same while the map holds this type, but a list with another key replaces
  // the rows behind it.
  auto held = lists.find(type);
  return held == lists.end() ? nullptr : &held->second.rows;
}

std::optional<Packet::RankingContentsType> ContentsRankingInfoStorageModel::ContensTypeToRankingType(
    Packet::ContentsType type) {
  if (type != Packet::ContentsType::Basketball) return std::nullopt;
  return Packet::RankingContentsType::Baskeball;
}

}  // namespace Game
