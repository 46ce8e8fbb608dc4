// Somebody who taps whatever there is, in the tower with all its shops: nothing goes wrong, and phone and server agree
// on what they own and wear.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "engine/canvas/selectable.h"
#include "engine/input/played_events.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/rect_transform.h"
#include "engine/scene.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_default.h"
#include "game/character/interactable_object_base.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/item_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/world/world_manager.h"
#include "server/looks.h"
#include "shop/customer.h"

using namespace Game;

namespace {

struct Belongings {
  std::map<int, int> owned;
  std::set<int> worn;  // clothes and looks
  bool operator==(const Belongings&) const = default;
};

Belongings OnServer(PlayedGame& game) {
  Belongings found;
  game.server.Do([&, user = AccountManager::Instance().UserIdx] {
    auto& account = *game.server.Users().Find(user);
    auto& purse = account.Of<Server::Purse>();
    for (auto& [item, count] : purse.Counts())
      if (count) found.owned[item] = count;
    for (auto type : {TypeDesign::ItemMainType::Costume, TypeDesign::ItemMainType::Vehicle})
      for (auto& thing : purse.Things(type)) ++found.owned[thing.id];
    for (int costume : Server::ClothesOf(account, {})) found.worn.insert(costume);
    for (auto& look : account.Of<Server::Looks>().Worn()) found.worn.insert(look.AppearanceIndex());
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
  for (auto& costume : user.ContentsStorageModel->Get()->CostumeEquipModel.Get())
    found.worn.insert(costume->Design->Id);
  for (auto& look : user.AppearanceEquipModel.Get()) found.worn.insert(look->Design->Id);
  return found;
}

template <class T>
T* AnyOf(const std::vector<T*>& all, Engine::Random& random) {
  return all.empty() ? nullptr : all[std::size_t(random.Range(0, int(all.size())))];
}

// Another language would start the game anew.
std::vector<Engine::SceneObject*> WhatCanBeTapped() {
  std::vector<Engine::SceneObject*> found;
  for (auto* control : Engine::Scenes::Current().FindAll<Engine::Selectable>()) {
    auto& object = control->Object();
    if (object.Name() != "buttonOption" && Engine::Played::FindTappable(object.Name(), object.Parent()) == &object)
      found.push_back(&object);
  }
  return found;
}

void WalkUpTo(PlayedGame& game, const Engine::SceneObject& thing) {
  Game::Player()->GetMovement()->MoveSimpleByPosition(thing.Position() + thing.Forward() * 1.1f);
  game.Pass(1.5);
  if (game.CanTap("icon")) game.Tap("icon");
}

}  // namespace

TEST(RandomTaps, BreakNothingInTheTower) {
  constexpr int steps = 120, visits = 3;  // of ten
  PlayedGame game(DeviceOfOwner({{101, 100'000}, {201, 1000}, {601001, 50}, {1, 1}}));
  game.ReturnToCity();
  WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::ZundTowerServer, -1);
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(Tavi::UIUserType::ZundTowerMain); }));
  std::string done, errors;
  auto before = Engine::Log::SetHandler([&](Engine::LogType type, const std::string& text) {
    if (type != Engine::LogType::Log && type != Engine::LogType::Warning) errors += done + ": " + text + "\n";
  });
  Engine::Random random{1};
  for (int i = 0; i < steps && errors.empty(); ++i) {
    if (random.Range(0, 10) < visits && Game::Player()) {
      auto* thing = AnyOf(Engine::Scenes::Current().FindAll<InteractableObjectBase>(), random);
      if (thing) WalkUpTo(game, thing->Object());
    } else if (auto* control = AnyOf(WhatCanBeTapped(), random)) {
      done = control->Name();
      game.TapAt(control->Rect()->WorldRect().Center());
    }
    game.Pass(random.Range(1, 10) * 0.1);
  }
  Engine::Log::SetHandler(before);
  EXPECT_EQ(errors, "");
  EXPECT_TRUE(game.WaitUntil([&] { return OnPhone() == OnServer(game); }, 3)) << done;
  EXPECT_EQ(OnPhone().owned, OnServer(game).owned);
  EXPECT_EQ(OnPhone().worn, OnServer(game).worn);
}
