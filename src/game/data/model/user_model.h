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

// Somebody, as the client knows them.
class UserModel {
 public:
  // The player.
  UserModel(const Packet::UserInfoServer& packet, int userIdx, const CharacterAppearanceStorageModel& appearances,
            const CharacterCostumeStorageModel& costumes);
  // Another one in the same world, or in the same team.
  explicit UserModel(const Packet::MoveInServerNotify& packet);
  explicit UserModel(const Packet::BasketballMatchingUserInfo& info);
  // The one who is being created.
  static std::unique_ptr<UserModel> CreateForNewUser(const std::vector<AppearancePtr>& appearanceList,
                                                     const std::vector<int>& costumeList);
  // Somebody without looks, for tools that try out matches.
  static std::unique_ptr<UserModel> CreateForTest(int userIdx, ContentsPair pair);

  const std::string& UserNameEllipsis() const { return UserName; }

  int UserIdx = 0;
  std::string UserName;
  CharacterAppearanceEquipModel AppearanceEquipModel;
  std::shared_ptr<CharacterContentsStorageModelBase> ContentsStorageModel;
  // The player alone tries things on.
  std::unique_ptr<CharacterAppearanceEquipPreviewModel> AppearanceEquipPreviewModel;
  std::unique_ptr<CharacterCostumeEquipPreviewModel> CostumeEquipPreviewModel;

 private:
  explicit UserModel(const std::vector<AppearancePtr>& appearances) : AppearanceEquipModel(appearances) {}
};

}  // namespace Game
