// The player's bag, and what can be done with the items in it.
#include <gtest/gtest.h>

#include "game/character/character_object_default.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/housing/screens/land_panels.h"
#include "game/screens/item_panels.h"
#include "game/shop/bag/ui_character_inventory.h"
#include "shop/customer.h"
#include "ui/ui_ids.h"

using namespace Game;
using Type = CharacterAction::Type;

namespace {

// The bag is used as a player would: a game runs on a device whose owner has known items, and
// tests tap things by name, give the screen frames or time to follow, and read the texts shown.
// Most tests start from a fixture that has already opened the bag with two vehicles in it. One
// test plays two games on one device to see what is kept, and the last one sets icon panels
// directly, without the bag.
void OpenBag(PlayedGame& game) {
  game.Tap("bag");
  game.WaitUntil([&] { return game.On("bag list").Sees("row"); }, 2);
  game.Frames(5);
}

class Bag : public testing::Test {
 protected:
  // Runs after the fields below have been set up, so the game already exists here.
  Bag() {
    game.ReturnToCity();
    OpenBag(game);
  }

  static constexpr int Skateboard = 1, JetPack = 4;
  // Must stay above `game`, which is made from it.
  std::shared_ptr<Device> device = DeviceOfOwner({{Skateboard, 1}, {JetPack, 1}});
  PlayedGame game{device};
};

}  // namespace

TEST_F(Bag, AVehicleIsRiddenAndPutAway) {
  EXPECT_EQ(game.Read("m_nameText"), "Jet pack");
  game.Tap("m_buttonUse");
  auto doing = [] { return Game::Player()->Action().CurrentAction().Value(); };
  // An assertion that ends the test, because putting the vehicle away makes no sense if it was
  // never ridden.
  ASSERT_TRUE(game.WaitUntil([&] { return doing() == Type::Vehicle; }, 2));
  // Using the vehicle leads back to the city by itself, which is why the bag is opened again
  // below.
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(Tavi::UIUserType::CityMain); }, 1));
  game.Pass(3);
  game.Tap("bag");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("m_buttonUnuse"); }, 2));
  EXPECT_FALSE(game.Sees("m_buttonUse"));
  game.Tap("m_buttonUnuse");
  EXPECT_TRUE(game.WaitUntil([&] { return doing() == Type::None; }, 2));
  EXPECT_TRUE(game.WaitUntil([&] { return game.Sees("m_buttonUse"); }, 2));
}

TEST_F(Bag, FavouritesHaveATabAndItemsCanBeSorted) {
  auto first = [&] { return game.Read("m_nameText"); };
  // View 0 holds the favourites and is empty at first. View 1 shows the things again, so that one
  // can be sorted and marked.
  game.Tap("view 0");
  game.Frames(5);
  EXPECT_EQ(game.Read("bag empty"), "Tap the heart of a thing to find it here.");
  game.Tap("view 1");
  game.Frames(5);
  game.Tap("m_sortDirectionToggle");
  // The bag opened with the jet pack first; turning the direction round brings the other vehicle
  // to the front, and the heart below marks that one.
  EXPECT_TRUE(game.WaitUntil([&] { return first() == "Skateboard"; }, 1)) << first();
  game.Tap("m_favoritesToggle");
  game.Tap("view 0");
  game.Frames(5);
  EXPECT_EQ(first(), "Skateboard");
  // The first number counts what this view shows, one of the two things owned; the second is the
  // room in the bag.
  EXPECT_EQ(game.Read("bag capacity"), "1 / 20");
  game.Tap("view 3");
  game.Frames(5);
  EXPECT_FALSE(game.Sees("detail")) << "no tools yet";
}

TEST_F(Bag, MoreRoomIsBought) {
  game.Tap("view 2");
  game.Frames(5);
  EXPECT_EQ(game.Read("bag capacity"), "2 / 20");
  // The offer is opened and closed in two ways, with the button and with the back key, before
  // anything is bought.
  game.Tap("expand");
  game.Frames(3);
  game.Tap("m_closeButton");
  EXPECT_FALSE(game.Sees("more room")) << "later, perhaps";
  game.Tap("expand");
  game.Frames(3);
  game.PressBackKey();
  game.Frames(3);
  EXPECT_FALSE(game.Sees("more room")) << "the back key closes what lies on top";
  auto& items = ModelManager::Instance().Items();
  auto money = [&] {
    return std::pair(items.GetCount(TypeDesign::ItemMainType::Gold), items.GetCount(TypeDesign::ItemMainType::Gem));
  };
  // Each row is the text after a purchase and the gold and gems left. The second step costs 1000
  // gold (4500 to 3500), the third 1500, and the last 30 gems with the gold untouched.
  for (auto& [capacity, left] : {std::pair{"2 / 30", std::pair{4500, 100}},
                                 {"2 / 40", {3500, 100}},
                                 {"2 / 60", {2000, 100}},
                                 {"2 / 80", {2000, 70}}}) {
    game.Tap("expand");
    game.Frames(3);
    game.Tap("m_expandButton");
    EXPECT_TRUE(game.WaitUntil([&] { return game.Read("bag capacity") == capacity; }, 2)) << capacity;
    EXPECT_EQ(money(), left);
  }
  EXPECT_FALSE(game.See("expand").Get<Engine::Button>()->IsInteractable()) << "there is no more";
}

TEST(BagOverTime, AFavouriteStaysOne) {
  constexpr int wood = 601001, stone = 601002;
  auto device = DeviceOfOwner({{wood, 5}, {stone, 5}});
  {
    // The block ends the first game before the second starts, so the mark can only reach it by way
    // of what outlives a game, such as the device.
    PlayedGame game(device);
    game.ReturnToCity();
    OpenBag(game);
    game.Tap("m_favoritesToggle");
    game.Frames(5);
  }
  PlayedGame game(device);
  game.ReturnToCity();
  OpenBag(game);
  game.Tap("view 0");
  game.Frames(5);
  EXPECT_EQ(game.Read("m_nameText"), "Stone");
  EXPECT_EQ(game.Read("bag capacity"), "1 / 20");
  // All five are taken, so the stack is gone, and the favourite with it.
  ModelManager::Instance().GetInventoryItemByDesignID(stone).front()->DecreaseCount(5);
  // Leaving the view and coming back makes it show the changed bag.
  game.Tap("view 1");
  game.Tap("view 0");
  game.Frames(5);
  EXPECT_EQ(game.Read("bag capacity"), "0 / 20") << "used up";
}

// Tables may name an item or a building before the store has its icon.
TEST(Icons, ThatAreMissingShowNothingElse) {
  PlayedGame game;
  game.EnterCity();
  // Sets a design with an icon first and waits for the picture, then one whose icon is missing.
  // The picture must be gone at once, without a wait, or the panel would show the former thing's
  // icon for the new one.
  auto check = [&](auto& panel, const auto& known, const auto& early) {
    auto* icon = panel.Object().template GetInTree<Tavi::ImageDynamic>();
    panel.Set(known);
    EXPECT_TRUE(game.WaitUntil([&] { return icon->OverrideSprite() != nullptr; }, 2));
    panel.Set(early);
    EXPECT_FALSE(icon->OverrideSprite());
  };
  // Both are copies, so the changed paths don't reach the design in the table. All paths are
  // replaced, whichever of them a panel uses.
  auto wood = *DesignManager::Item::GetItemDesign(601001), earlyItem = wood;
  earlyItem.IconPaths.fill("UI/ItemIcon/early");
  check(Engine::SceneObject::Create("icon").Add<PanelIcon>(), wood, earlyItem);
  check(Engine::SceneObject::Create("cell").Add<PanelItemInventoryElement>(), wood, earlyItem);
  auto house = DesignManager::Building::GetBuildingDesign(1);
  // Copied for the same reason: the building in the table keeps its icon.
  auto earlyBuilding = std::make_shared<BuildingDesign>(*house);
  earlyBuilding->IconPath = "early";
  check(Engine::SceneObject::Create("land").Add<LandIconPanel>(), house, DesignPtr<BuildingDesign>(earlyBuilding));
}
