/*
 * Sums up what a player owns and wears in two ways, from the server's account and from the phone's
 * models, so that tests can compare the results with ==. Both leave out counts of zero, because a
 * map entry of 0 would not equal a missing one. Each starts from an empty summary and keeps no
 * state between calls.
 */
#include "shop/belongings.h"

#include "game/data/model/contents_models.h"
#include "game/data/model/furniture_storage_model.h"
#include "game/data/model/item_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/startup/account_manager.h"
#include "server/features/homes.h"
#include "server/looks.h"
#include "server/purse.h"

using namespace Game;

Belongings OnServer(PlayedGame& game) {
  Belongings found;
  // The block fills `found` by reference, so this relies on Do having finished when it returns.
  game.server.Do([&, user = AccountManager::Instance().UserIdx] {
    auto account = game.server.Users().Find(user);
    if (!account) return;  // nobody is signed in
    auto& purse = account->Of<Server::Purse>();
    for (auto& [item, count] : purse.Counts())
      if (count) found.owned[item] = count;
    for (auto type : {TypeDesign::ItemMainType::Costume, TypeDesign::ItemMainType::Vehicle})
      for (auto& thing : purse.Things(type)) ++found.owned[thing.id];
    for (auto type : {TypeDesign::ItemMainType::Furniture, TypeDesign::ItemMainType::WallAndFloor})
      for (auto& thing : purse.Things(type)) found.furniture.insert(thing.serial);
    // This has to come after the loop above, which inserts every piece: erasing a serial before it
    // is inserted would leave the placed piece in the set.
    for (auto serial : account->Of<Server::PlacedFurniture>().serials) found.furniture.erase(serial);
    for (int costume : Server::ClothesOf(*account, {})) found.worn.insert(costume);
    for (auto& look : account->Of<Server::Looks>().Worn()) found.worn.insert(look.AppearanceIndex());
  });
  return found;
}

Belongings OnPhone() {
  Belongings found;
  auto& models = ModelManager::Instance();
  auto& user = models.GetUserModel();
  for (auto& item : models.GetInventoryItems())
    if (item->Count) found.owned[item->Design->Id] = item->Count;
  for (auto& [serial, costume] : models.Costumes().Get()) ++found.owned[costume->Design->Id];
  for (auto& piece : models.Furniture().Get()) found.furniture.insert(piece->Serial);
  for (auto& costume : user.ContentsStorageModel->Get()->CostumeEquipModel.Get())
    found.worn.insert(costume->Design->Id);
  for (auto& look : user.AppearanceEquipModel.Get()) found.worn.insert(look->Design->Id);
  return found;
}
