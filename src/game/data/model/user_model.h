#pragma once
#include <memory>
#include <string>

#include "game/data/model/appearance_models.h"
#include "game/data/model/contents_models.h"

namespace Packet {
struct BasketballMatchingUserInfo;
struct MoveInServerNotify;
}  // namespace Packet

namespace Game {

// What the client knows about a player.
class UserModel {
 public:
  // This phone's player.
  UserModel(const Packet::UserInfoServer& packet, int userIdx, const CharacterAppearanceStorageModel& appearances,
            const CharacterCostumeStorageModel& costumes);
  // Another player in the same world, or in the same team.
  explicit UserModel(const Packet::MoveInServerNotify& packet);
  explicit UserModel(const Packet::BasketballMatchingUserInfo& info);
  // A character that is just being created.
  static std::unique_ptr<UserModel> CreateForNewUser(const std::vector<AppearancePtr>& appearanceList,
                                                     const std::vector<int>& costumeList);
  // A player without any looks, for tools that try out matches.
  static std::unique_ptr<UserModel> CreateForTest(int userIdx, ContentsPair pair);

  const std::string& UserNameEllipsis() const { return UserName; }

  int UserIdx = 0;
  std::string UserName;
  CharacterAppearanceEquipModel AppearanceEquipModel;
  std::shared_ptr<CharacterContentsStorageModelBase> ContentsStorageModel;
  // Null for other players, since only this phone's player tries things on.
  std::unique_ptr<CharacterAppearanceEquipPreviewModel> AppearanceEquipPreviewModel;
  std::unique_ptr<CharacterCostumeEquipPreviewModel> CostumeEquipPreviewModel;

 private:
  explicit UserModel(const std::vector<AppearancePtr>& appearances) : AppearanceEquipModel(appearances) {}
};

}  // namespace Game
