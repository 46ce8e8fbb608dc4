/*
 * Builds the model of a player from whichever source describes them: the login packet, a notice
 * about another player, a match, or the lists of a character being created. The constructor for
 * this phone's player takes the owned looks and costumes and adds the two previews. The other ways
 * use the storage for other players and leave the previews null.
 */
#include "game/data/model/user_model.h"

#include "net/packet_lists.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "net/schema/social.h"

namespace Game {

using ContentsPosition = TypeDesign::ContentsPosition;

// The costume preview shares the contents storage with this model, so ContentsStorageModel has to
// be declared, and thereby built, before it.
UserModel::UserModel(const Packet::UserInfoServer& packet, int userIdx,
                     const CharacterAppearanceStorageModel& appearances, const CharacterCostumeStorageModel& costumes)
    : UserIdx(userIdx),
      UserName(Tavi::ToText(packet.Name())),
      AppearanceEquipModel(packet, appearances),
      ContentsStorageModel(std::make_shared<CharacterContentsStorageModelMine>(packet, costumes)),
      AppearanceEquipPreviewModel(std::make_unique<CharacterAppearanceEquipPreviewModel>()),
      CostumeEquipPreviewModel(std::make_unique<CharacterCostumeEquipPreviewModel>(ContentsStorageModel)) {}

UserModel::UserModel(const Packet::MoveInServerNotify& packet)
    : UserIdx(packet.UserIndex()),
      UserName(Tavi::ToText(packet.Name())),
      AppearanceEquipModel(packet.AppearanceList()),
      ContentsStorageModel(
          std::make_shared<CharacterContentsStorageModelOther>(MainPair, MakeCostumes(packet.CostumeList()))) {}

// The position in the match picks the contents pair, so the player has the costumes and contents
// of that position and not those of the main pair.
UserModel::UserModel(const Packet::BasketballMatchingUserInfo& info)
    : UserIdx(info.UserIndex()),
      UserName(Tavi::ToText(info.Name())),
      AppearanceEquipModel(info.AppearanceList()),
      ContentsStorageModel(std::make_shared<CharacterContentsStorageModelOther>(
          ContentsPair{Packet::ContentsType::Basketball, ContentsPosition(info.Position())},
          MakeCostumes(info.CostumeList()))) {}

std::unique_ptr<UserModel> UserModel::CreateForNewUser(const std::vector<AppearancePtr>& appearanceList,
                                                       const std::vector<int>& costumeList) {
  // make_unique can't reach the private constructor, hence the plain new. The index stays 0 and
  // the name empty.
  std::unique_ptr<UserModel> user(new UserModel(appearanceList));
  user->ContentsStorageModel =
      std::make_shared<CharacterContentsStorageModelOther>(MainPair, MakeCostumes(costumeList));
  return user;
}

std::unique_ptr<UserModel> UserModel::CreateForTest(int userIdx, ContentsPair pair) {
  std::unique_ptr<UserModel> user(new UserModel(std::vector<AppearancePtr>()));
  user->UserIdx = userIdx;
  user->ContentsStorageModel = std::make_shared<CharacterContentsStorageModelOther>(pair, CostumeList());
  // The stats hang on the current contents, so the storage above has to be set first.
  user->ContentsStorageModel->Get()->StatModel = std::make_unique<CharacterStatModel>(MainPair);
  return user;
}

}  // namespace Game
