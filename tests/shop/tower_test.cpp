// The shops of the tower: what is tried on, what lies in the basket, what it costs, and what is worn after paying.
#include <gtest/gtest.h>

#include "core/value_ex.h"
#include "engine/bodies/character_mover.h"
#include "engine/bodies/physics.h"
#include "engine/camera.h"
#include "engine/canvas/button.h"
#include "engine/layers.h"
#include "engine/log.h"
#include "engine/rig/virtual_camera.h"
#include "engine/world/mesh_renderer.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_default.h"
#include "game/character/look/character_appearance.h"
#include "game/character/look/character_costume.h"
#include "game/character/look/character_hair_object.h"
#include "game/character/screens/panel_character_preview.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/crafting_storage_model.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/data/model/vehicle_storage_model.h"
#include "game/quest/navigation_manager.h"
#include "game/shop/tower/shop_objects.h"
#include "game/shop/tower/shop_requests.h"
#include "game/shop/tower/ui_zund_tower_beauty_shop.h"
#include "game/shop/tower/world_object_zund_tower.h"
#include "net/connection_manager.h"
#include "net/tcp_client.h"
#include "server/looks.h"
#include "shop/belongings.h"
#include "shop/customer.h"
#include "support/other_tables.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"
#include "ui/widgets/image_dynamic.h"

using namespace Game;
using Tavi::UIUserType;

namespace {

// Each test starts in the tower with a game of its own. Unless a derived fixture hands in a
// device, that is a new one, so no purchases carry over between tests.
class Tower : public testing::Test {
 protected:
  explicit Tower(const std::shared_ptr<Device>& device = std::make_shared<Device>()) : game(device) {
    game.EnterCity();
    EnterTower(game);
  }

  // The first try fails, since the connection is lost for a moment. The popup must stay open.
  void BuyAtTheSecondTry() {
    auto popup = game.On("UIBuyConfirm");
    // A reference to the real connection, so that the flag below changes what the game itself
    // sees.
    auto& line = *Tavi::ConnectionManager::Instance().Get(Tavi::ConnectionType::World);
    // The failed try may log errors, which are expected here. Logging is back on before the second
    // try.
    Engine::Log::SetEnabled(false);
    line.IsVerified = false;
    popup.Tap("buttonBuy");
    game.Pass(0.5);
    line.IsVerified = true;
    Engine::Log::SetEnabled(true);
    // The same popup is tapped again, which works only if the failure left it open.
    popup.Tap("buttonBuy");
  }
  // Takes the game as an argument because one test starts a second game and visits with that one.
  static auto VisitHairdresser(PlayedGame& game) {
    Use(game, game.On("beauty shop").See("way to the seat"), 0.8f);
    game.Pass(1);
    // The question appears some time after sitting down, hence the pause before it.
    game.Tap("buttonYes");
    game.Pass(1);
    return game.On("UIZundTowerBeautyShop");
  }
  auto VisitHairdresser() { return VisitHairdresser(game); }
  // This is the amount the phone knows. What the server has is compared through OnServer.
  static int Gold() { return ModelManager::Instance().Items().GetCount(TypeDesign::ItemMainType::Gold); }
  // Reads what is equipped and not what is tried on, so it stays the same until a purchase has
  // gone through.
  static std::set<int> Worn() {
    std::set<int> worn;
    for (auto& costume : ModelManager::Instance().GetUserModel().ContentsStorageModel->Get()->CostumeEquipModel.Get())
      worn.insert(costume->Design->Id);
    return worn;
  }

  PlayedGame game;
};

// The order of the bases matters: OtherTables has to be built first, since the device of Tower is
// made from its folder.
struct TowerWithOtherTables : OtherTables, Tower {
  TowerWithOtherTables() : Tower(std::make_shared<Device>(folder)) {}
};

}  // namespace

TEST_F(Tower, ShelvesCanBeReached) {
  auto& player = game.See("Player");
  for (auto* area : {"sports", "every day", "fashion", "accessories"}) {
    auto& place = game.See(area);
    auto& mover = *player.Get<Engine::CharacterMover>();
    player.SetPosition(place.Position() + place.Forward() * 4);
    // Moves 40 times 0.1 towards the shelf, which is the whole distance of 4, with a slight push
    // down to stay on the floor. Unlike SetPosition, the mover is stopped by obstacles, so
    // anything in the way leaves the player too far off.
    for (int i = 0; i < 40; ++i) mover.Move(place.Forward() * -0.1f - Engine::Vector3::Up() * 0.02f);
    EXPECT_LT((player.Position() - place.Position()).Length(), 1) << area;
  }
}

TEST_F(Tower, ClothesStopPlayersButNotTheCamera) {
  auto& player = game.See("Player");
  auto shop = game.On("sports");
  for (auto* name : {"kiosk", "mannequin", "rack"}) {
    auto& thing = shop.See(name);
    player.SetPosition(thing.Position() + thing.Forward() * 1.5f);
    // Without an obstacle, 40 steps of 0.1 would lead from 1.5 in front of the thing to 2.5 behind
    // it. The player must still be in front afterwards.
    for (int i = 0; i < 40; ++i) player.Get<Engine::CharacterMover>()->Move(thing.Forward() * -0.1f);
    EXPECT_GT(Engine::Dot(player.Position() - thing.Position(), thing.Forward()), 0.3f) << name;
  }

  // The cast to a reference throws if another kind of camera is live, so the test fails here and
  // not later with odd numbers.
  auto& camera = dynamic_cast<Engine::OrbitCamera&>(*Engine::CameraRig::Current().Live());
  // Places the player, turns the camera, and waits for it to settle before anything is measured.
  auto look = [&](const Engine::Vector3& from, float direction, float height) {
    player.SetPosition(from);
    camera.xAxis = direction;
    camera.yAxis = height;
    game.Pass(1);
  };
  look({8.2f, 0, 0.1f}, 90, 0.41f);
  auto distance = [&] { return (Engine::Camera::Main()->Object().Position() - player.Position()).Length(); };
  float before = distance(), leap = 0;
  for (char key : {'w', 'd', 'a'}) {  // to the wall, behind the mannequin, and behind the kiosk
    game.HoldKey(key);
    for (int frame = 0; frame < 60; ++frame) {
      game.Frame();
      // Keeps the largest step by which the camera came closer within one frame. From 3.0 to 2.4
      // counts as 0.6, while moving away does not count. This has to happen before the old
      // distance is overwritten.
      leap = std::max(leap, before - distance());
      before = distance();
    }
    game.ReleaseKey(key);
  }
  EXPECT_LT(leap, 0.8f);

  // Players who try on clothes there also want to see themselves from the front.
  for (auto* name : {"kiosk", "mannequin", "rack"}) {
    auto& thing = shop.See(name);
    Engine::Component* mesh = thing.GetInTree<Engine::SkinnedMesh>();
    // Things without a skinned mesh are judged by their plain mesh.
    if (!mesh) mesh = thing.GetInTree<Engine::MeshRenderer>();
    // Seen from 90 degrees the thing is shown, and from the other side it must make way. The third
    // look proves that it comes back.
    for (auto [direction, isShown] : {std::pair{90.f, true}, {-90.f, false}, {90.f, true}}) {
      look(thing.Position() + thing.Forward() * 1.1f, direction, 0.41f);
      EXPECT_EQ(mesh->IsEnabled(), isShown) << name << ", seen at " << direction << " degrees";
    }
  }
}

TEST_F(Tower, APartOfATriedOnOutfitCanBeBought) {
  constexpr int cap = 300001, shirt = 303026, shorts = 304018, ownShoes = 307016, newShoes = 307017;
  auto before = Worn();
  int gold = Gold();
  Use(game, game.On("sports").See("mannequin"));
  // The price leaves out the cap, which the player already has.
  EXPECT_EQ(game.On("buttonBasket").Read("text"), "1,520") << "the cap is owned";
  EXPECT_EQ(Worn(), before) << "only tried on";
  game.Tap("buttonBasket");
  game.Pass(0.5);
  // The new shoes go back, so 1,520 falls to the 720 that is paid below, and the player's own
  // shoes must stay on.
  game.On(std::to_string(newShoes)).Tap("buttonRemove");
  game.Pass(0.5);
  game.On("UIZundTowerCostumeBuyConfirm").Tap("buttonBuy");
  // The notice comes up while the purchase is under way and lies over the popup. The popup must
  // still close, and the tower's main screen must be there once the notice is gone.
  Tavi::UIManager::Instance().ShowPopupNotice("", "The shop closes soon.").Subscribe();
  ASSERT_TRUE(game.WaitUntil([&] { return Worn().contains(shirt); }, 3));
  game.Tap("buttonOk");
  game.Pass(0.5);
  EXPECT_EQ(Worn(), (std::set{cap, shirt, shorts, ownShoes}));
  EXPECT_EQ(Gold(), gold - 720);
  EXPECT_TRUE(game.Shows(UIUserType::ZundTowerMain));
  // The condition accepts anything, so this checks that the basket is empty.
  EXPECT_FALSE(WorldObjectZundTower::Current()->CostumeShoppingBasket.Any([](auto&) { return true; }));
}

// The first quest leads to this outfit, and the second one to the hairdresser.
TEST_F(Tower, TheFirstOutfitThatPlayersBuyHidesNoHair) {
  constexpr int dungarees = 305002, price = 770;
  int gold = Gold();
  Use(game, game.On("every day").See("mannequin"));
  game.Tap("buttonBasket");
  game.Pass(0.5);
  game.On("UIZundTowerCostumeBuyConfirm").Tap("buttonBuy");
  ASSERT_TRUE(game.WaitUntil([&] { return Worn().contains(dungarees); }, 3));
  auto& worn = ModelManager::Instance().GetUserModel().ContentsStorageModel->Get()->CostumeEquipModel;
  // The outfit leaves the head free, so nothing covers the hair that the hairdresser is to cut.
  EXPECT_FALSE(worn.Get(TypeDesign::CostumeType::Head));
  EXPECT_EQ(Gold(), gold - price);
}

TEST_F(Tower, TryingClothesOnAndOffKeepsThoseThatAreWorn) {
  constexpr int jersey = 303026;
  auto before = Worn();
  Use(game, game.On("sports").See("kiosk"));
  auto shop = game.On("UIZundTowerKiosk");
  // The first tap puts the jersey on, and the second takes it off again.
  for (int time = 0; time < 2; ++time) {
    shop.Tap(std::to_string(jersey));
    game.Pass(0.2);
  }
  shop.Tap("buttonBack");
  game.Pass(0.5);
  // Opening and closing the appearance screen must not turn what was tried on into what is worn.
  game.Tap("menu");
  game.Pass(0.5);
  game.Tap("buttonAppearance");
  game.Pass(0.5);
  game.On("UICharacterAppearance").Tap("buttonBack");
  game.Pass(1);
  EXPECT_EQ(Worn(), before);
}

TEST_F(Tower, SomebodyWithoutHairTriesAHaircut) {
  // The user's number is read while the lambda is being made, so the server's side does not have
  // to ask the phone's models for it.
  game.server.Do([&, user = AccountManager::Instance().UserIdx] {
    auto& worn = game.server.Users().Find(user)->Of<Server::Looks>().worn;
    // The thousands of a look tell its kind: 2003 / 1000 is 2, which is hair. Looks of other kinds
    // stay.
    std::erase_if(worn, [](int look) { return look / 1000 == 2; });
  });
  // The first game has already loaded the old looks. A second one on the same device gets the
  // changed ones from the server.
  PlayedGame again(game.device);
  again.ReturnToCity();
  EnterTower(again);
  auto shop = VisitHairdresser(again);
  // Asks the figure in the preview, since a haircut that is tried on is not yet the player's own.
  auto hasHair = [&] {
    return shop.See("panelCharacterPreview").GetInTree<CharacterObjectDefault>()->Appearance()->Hair() != nullptr;
  };
  shop.Tap("23");  // a colour for no hair
  again.Pass(0.5);
  shop.Tap("2003");
  EXPECT_TRUE(again.WaitUntil(hasHair, 2));
  // Restoring has to lead back to no hair at all, and not to some usual haircut.
  shop.Tap("buttonRestore");
  again.Pass(0.5);
  EXPECT_FALSE(hasHair());
}

TEST_F(Tower, ANewHaircutInANewColourIsPaidAndKept) {
  constexpr int longHair = 2003, brown = 23;
  int gold = Gold();
  auto& user = ModelManager::Instance().GetUserModel();
  // Fetches the entry anew at each call, since the purchase may replace it.
  auto hair = [&] { return user.AppearanceEquipModel.Get(TypeDesign::AppearanceType::Hair); };
  int usual = hair()->Design->Id;
  auto shop = VisitHairdresser();
  auto canBuy = [&] { return shop.See("buttonBuy").Get<Engine::Button>()->IsInteractable(); };
  // Nothing is chosen yet, so there is nothing to pay.
  EXPECT_FALSE(canBuy());
  shop.Tap(std::to_string(longHair));
  shop.Tap(std::to_string(brown));
  game.Pass(0.1);
  EXPECT_TRUE(canBuy());
  shop.Tap("buttonBack");
  game.Pass(0.5);
  // Leaving with something unpaid raises a question. The answer no keeps the shop open and the
  // choice in the basket, which is bought right after.
  game.Tap("buttonNo");
  game.Pass(0.5);
  shop.Tap("buttonBuy");
  game.Pass(0.5);
  BuyAtTheSecondTry();
  ASSERT_TRUE(game.WaitUntil([&] { return hair()->Design->Id == longHair; }, 3));
  EXPECT_EQ(Tavi::ValueEx::ColorToDecimal(hair()->Color), 7029798);
  // Haircut and colour are paid together.
  EXPECT_EQ(Gold(), gold - 500);
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::ZundTowerMain); }, 1));

  // Opens the screen directly, without another walk to the seat.
  Tavi::UIManager::Instance().Push(UIUserType::ZundTowerBeautyShop, true).Get<UIZundTowerBeautyShop>()->Set();
  game.Pass(1);
  EXPECT_FALSE(canBuy()) << "all is paid";
  // The usual haircut costs nothing, but it differs from the new one, so it is previewed and the
  // basket has nothing to sell. Going back must then ask no question and must drop the preview.
  shop.Tap(std::to_string(usual));
  game.Pass(0.1);
  EXPECT_TRUE(user.AppearanceEquipPreviewModel->Get(TypeDesign::AppearanceType::Hair));
  shop.Tap("buttonBack");
  game.Pass(0.5);
  EXPECT_TRUE(game.Shows(UIUserType::ZundTowerMain)) << "there was nothing to pay";
  EXPECT_FALSE(user.AppearanceEquipPreviewModel->Get(TypeDesign::AppearanceType::Hair));
  EXPECT_TRUE(WorldObjectZundTower::Current()->ShoppingBasketBeautyShop.Get().empty());
}

TEST_F(TowerWithOtherTables, ThePartsOfAFaceNumberTheirOwnColours) {
  constexpr int price = 100;
  auto shop = VisitHairdresser();
  EXPECT_FALSE(game.On("colours").Sees("22")) << "nobody sells colours for hair";
  // Both parts offer a colour with the number 23. Buying it for one must not count as having it
  // for the other, so the price is due twice.
  for (auto* part : {"lookEyebrow", "lookEye"}) {
    // Read again for each part, because the first purchase has already lowered it.
    int gold = Gold();
    shop.Tap(part);
    game.Pass(0.5);
    shop.Tap("23");
    game.Pass(0.1);
    shop.Tap("buttonBuy");
    game.Pass(0.5);
    game.On("UIBuyConfirm").Tap("buttonBuy");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::ZundTowerMain); }, 3)) << part;
    EXPECT_EQ(Gold(), gold - price);
    EXPECT_EQ(OnServer(game), OnPhone());
    // Paying closes the shop, so it is opened again for the next part.
    Tavi::UIManager::Instance().Push(UIUserType::ZundTowerBeautyShop, true).Get<UIZundTowerBeautyShop>()->Set();
    game.Pass(1);
  }
}

TEST_F(TowerWithOtherTables, AKioskShowsItsOwnGoodsAndTakesItsOwnPrices) {
  constexpr int jersey = 303026, price = 100;
  int gold = Gold();
  auto shop = game.On("UIZundTowerKiosk");
  // Opens the kiosk of an area, tries on the jersey if it is there, and leaves. Returns whether
  // the jersey was on offer.
  auto visit = [&](const char* area) {
    Use(game, game.On(area).See("kiosk"));
    auto name = std::to_string(jersey);
    bool sellsJerseys = shop.Sees(name);
    if (sellsJerseys) {
      // Checked right after the kiosk opens and before more time passes, while the icon may still
      // be loading.
      EXPECT_FALSE(shop.See(name).Find("imageIcon")->Get<Tavi::ImageDynamic>()->IsEnabled())
          << "no white square for an early icon";
      shop.Tap(name);
    }
    game.Pass(0.2);
    shop.Tap("buttonBack");
    game.Pass(0.5);
    return sellsJerseys;
  };
  EXPECT_TRUE(visit("sports"));
  EXPECT_FALSE(visit("accessories"));
  game.See("Player").SetPosition({});  // leaves the area before the next one begins
  game.Pass(0.5);
  EXPECT_TRUE(visit("every day"));
  game.Tap("buttonBasket");
  game.Pass(0.5);
  game.On("UIZundTowerCostumeBuyConfirm").Tap("buttonBuy");
  ASSERT_TRUE(game.WaitUntil([&] { return Worn().contains(jersey); }, 3));
  // The jersey was tapped in two kiosks but is paid for once.
  EXPECT_EQ(Gold(), gold - price);
  EXPECT_EQ(OnServer(game), OnPhone());
}

TEST_F(TowerWithOtherTables, AKioskThatTakesGemsNeedsNoGold) {
  constexpr int jersey = 303026;
  auto& items = ModelManager::Instance().Items();
  // Phone and server each keep their own count of gold, so both have to be emptied. Otherwise the
  // comparison at the end would fail even if the purchase were right.
  items.ConsumeCount(ItemWithCountDesign{TypeDesign::ItemMainType::Gold, 0, Gold()});
  game.server.Do([&, user = AccountManager::Instance().UserIdx] {
    auto& purse = game.server.Users().Find(user)->Of<Server::Purse>();
    purse.Give(Server::Purse::Gold, -purse.Count(Server::Purse::Gold));
  });
  auto& basket = WorldObjectZundTower::Current()->CostumeShoppingBasket;
  auto shirt = DesignManager::GetCostumeDesign(jersey);
  // Fills the basket by hand with the goods of the fashion area, so the test depends on no screen.
  basket.Add(DesignManager::GetCostumeKioskDesign(TypeDesign::KioskShopAreaType::Fashion, shirt));
  // The empty error handler swallows a refusal, which then shows as a time-out in the next line.
  PacketHandlerWorld::CostumeShoppingBasketBuyClient(basket).Subscribe([] {}, [](auto&&) {});
  EXPECT_TRUE(game.WaitUntil([&] { return ModelManager::Instance().Costumes().IsOwned(shirt); }, 3));
  EXPECT_EQ(OnServer(game), OnPhone());
}

TEST_F(Tower, OnlyTheHairdressersFigureTakesOffHatGlassesAndBeard) {
  constexpr int cap = 300001, sunglasses = 301002, beard = 302001, jersey = 303026, otherJersey = 303027,
                longHair = 2003;
  // A piece can be worn and still be hidden, so this asks the figure and not the model.
  auto shownOn = [](const CharacterObjectDefault& who) {
    std::set<int> shown;
    who.Costume()->ForEach([&](auto& piece) {
      if (piece.IsShown()) shown.insert(piece.Design->Id);
    });
    return shown;
  };
  // Changes the model on the phone directly. No purchase and no screen is involved.
  auto wear = [&](const std::vector<int>& costumes) {
    ModelManager::Instance().GetUserModel().ContentsStorageModel->Get()->CostumeEquipModel.Equip(
        MakeCostumes(costumes));
    game.Pass(0.5);
  };
  wear({cap, sunglasses, beard, jersey});
  auto whole = shownOn(*Game::Player()), bare = whole;
  // Erase returns how many it removed, so this also proves that the three were visible on the
  // player before the visit.
  for (int piece : {cap, sunglasses, beard}) EXPECT_TRUE(bare.erase(piece)) << piece;
  auto shop = VisitHairdresser();
  auto& figure = *shop.See("panelCharacterPreview").Get<PanelCharacterPreview>()->PreviewCharacter();
  // Checks the figure first with the usual hair and then with the long hair. In both cases hat,
  // glasses and beard are off and the hair is uncut.
  for (auto button : {std::to_string(longHair), std::string("buttonRestore")}) {
    EXPECT_EQ(shownOn(figure), bare);
    EXPECT_EQ(figure.Appearance()->Hair()->Renderer()->GetMaterial().GetFloat(Engine::IdOf("_HairCUT")), 0);
    shop.Tap(button);
    game.Pass(0.5);
  }
  // Other clothes while the shop is open must reach the figure, and still without bringing back
  // the hat.
  wear({cap, sunglasses, beard, otherJersey});
  EXPECT_FALSE(shownOn(figure).contains(cap));
  EXPECT_TRUE(shownOn(figure).contains(otherJersey));
  wear({cap, sunglasses, beard, jersey});
  shop.Tap(std::to_string(longHair));
  shop.Tap("buttonBuy");
  game.Pass(0.5);
  game.On("UIBuyConfirm").Tap("buttonBuy");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::ZundTowerMain); }, 3));
  // The figure in the shop goes without these pieces, but the player gets them all back after
  // paying, and the list of worn costumes has not changed.
  EXPECT_EQ(shownOn(*Game::Player()), whole);
  EXPECT_EQ(Worn(), (std::set{cap, sunglasses, beard, jersey}));
}

TEST_F(Tower, StandingUpAtOnceSkipsTheHairdressersQuestion) {
  Use(game, game.On("beauty shop").See("way to the seat"), 0.8f);
  // Tapped with no pause after sitting down, so the question is still on its way and has to be
  // called off.
  game.Tap("stand up");
  game.Pass(1);
  EXPECT_FALSE(game.Sees("buttonYes"));
}

TEST_F(Tower, TheGuideEndsWhereThereIsAChairToSitDownIn) {
  constexpr int beautyShop = 5;
  auto way = game.See("Waypoint_beauty").Position();
  for (auto& from : {Engine::Vector3(0, 0, 0), {-8, 0, 0}, {-5, 0, 0}}) {
    auto at = from;
    NavigationManager::Instance().Show(beautyShop);
    // Walks straight to the waypoint, at most 200 steps of 0.1, and stops where the guide
    // disappears. The icon for sitting down must be offered at that very place, or the player
    // would be left without a hint.
    for (int step = 0; step < 200; ++step) {
      at += (way - at).Normalized() * 0.1f;
      Game::Player()->GetMovement()->MoveSimpleByPosition(at);
      game.Frame();
      if (!game.Sees("navigation guide")) break;
    }
    game.Pass(0.5);
    EXPECT_TRUE(game.Sees("icon")) << at.x << " " << at.z;
  }
  // Players may also go to a seat other than the one at the waypoint. In front of any of them the
  // guide has to end.
  for (auto* seat : Engine::Scenes::Current().FindAll<CharacterActionSitBeautyShopObject>()) {
    NavigationManager::Instance().Show(beautyShop);
    auto& chair = seat->Object();
    game.See("Player").SetPosition(chair.Position() + chair.Forward() * 0.8f);
    game.Pass(0.1);
    EXPECT_FALSE(game.Sees("navigation guide")) << chair.Position().x;
  }
}

TEST_F(Tower, TheMenuShowsThePlayersFaceInFrontOfKiosksAndDummies) {
  auto skateboard = std::make_shared<VehicleModel>(DesignManager::GetVehicleDesign(1));
  ModelManager::Instance().Vehicles().Add(skateboard);
  auto& player = game.See("Player");
  // The ride comes last, because nothing in the loop gets the player off the skateboard again.
  for (auto [name, aside, rides] : {std::tuple{"kiosk", 0.f, false},
                                    {"mannequin", 0.8f, false},
                                    {"mannequin", 0.5f, false},
                                    {"kiosk", 0.f, true}}) {
    SCOPED_TRACE(testing::Message() << name << ", " << aside << " m aside" << (rides ? ", riding" : ""));
    if (rides) Game::Player()->Action().Action(CharacterAction::Type::Vehicle, 0, nullptr, skateboard->Design->Id);
    auto& thing = game.On("sports").See(name);
    player.SetPosition(thing.Position() + thing.Forward() * 1.1f + thing.Right() * aside);
    // The player faces the thing closely, so the camera has to find room on that side to show the
    // face.
    player.SetRotation(Engine::Quaternion::LookRotation(-thing.Forward()));
    game.Pass(1);
    game.Tap("menu");
    game.Pass(0.5);
    // The line of sight runs from the camera to the chest, 1.2 above the feet, so low things on
    // the floor do not count.
    auto eye = Engine::Camera::Main()->Object().Position(), chest = player.Position() + Engine::Vector3(0, 1.2f, 0);
    auto way = eye - chest;
    auto& layers = Engine::Layers::Current();
    // Triggers are left out, since they are areas to step into and do not block the view.
    Engine::QueryFilter solid{.layers = layers.Bit("Default") | layers.Bit("Furniture"), .triggers = false};
    EXPECT_FALSE(Engine::Physics::World().Raycast({chest, way.Normalized()}, way.Length(), solid));
    // A positive value means that the camera is in front of the player. More than 2 also keeps it
    // from standing right before the face.
    EXPECT_GT(Engine::Dot(way, player.Forward()), 2);
    game.PressBackKey();
    game.Frames(5);
  }
}

TEST_F(Tower, ShowsItsTutorialOnTheFirstVisit) {
  // Walking on leads the player to where the tutorial starts, so the key is held until it shows.
  game.HoldKey('w');
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::Tutorial); }, 2));
  game.ReleaseKey('w');
  // Waits until the button can be tapped before each of the two pages, since a tap that comes too
  // early would be lost.
  for (int page = 0; page < 2; ++page) {
    EXPECT_TRUE(game.WaitUntil([&] { return game.CanTap("buttonListen"); }, 3));
    game.Tap("buttonListen");
    game.Frames(5);
  }
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::ZundTowerMain); }, 3));
}

TEST_F(Tower, AVehicleIsBoughtOnce) {
  constexpr int longboard = 2, skateboard = 1, skateboardRecipe = 4;
  int gold = Gold();
  Use(game, game.See("vehicle shop"), 1.6f);
  auto shop = game.On("UIZundTowerVehicleShop");
  // Selects the vehicle in order to ask, and it stays selected afterwards.
  auto canBuy = [&](int vehicle) {
    shop.Tap(std::to_string(vehicle));
    game.Pass(0.1);
    return shop.See("buttonBuy").Get<Engine::Button>()->IsInteractable();
  };
  EXPECT_TRUE(canBuy(skateboard));
  ModelManager::Instance().Crafts().Add(1, skateboardRecipe, 3, 1);
  EXPECT_FALSE(canBuy(skateboard)) << "it is being made";
  // This call also leaves the longboard selected, and that is what the next tap buys.
  EXPECT_TRUE(canBuy(longboard));
  shop.Tap("buttonBuy");
  game.Pass(0.5);
  BuyAtTheSecondTry();
  // As with clothes, the notice lies over the screens while the answer is on its way, and they
  // must close all the same.
  Tavi::UIManager::Instance().ShowPopupNotice("", "The shop closes soon.").Subscribe();
  ASSERT_TRUE(game.WaitUntil([] { return ModelManager::Instance().Vehicles().Contains(longboard); }, 3));
  EXPECT_EQ(Gold(), gold - 4500);
  game.Tap("buttonOk");
  game.Pass(0.5);
  EXPECT_TRUE(game.Shows(UIUserType::ZundTowerMain)) << "also when a notice lay over it";
  // Opens the shop again, as the player still stands in front of it.
  game.Tap("icon");
  game.Pass(0.5);
  EXPECT_FALSE(canBuy(longboard)) << "there is only one of each";
}

TEST_F(Tower, PurchasesSurviveARestart) {
  auto& models = ModelManager::Instance();
  constexpr int longHair = 2003, brown = 23, skateboard = 1, jersey = 303026;
  auto& tower = *WorldObjectZundTower::Current();
  // Sends a request by subscribing to it and waits for the answer. The purchases thus go through
  // one after the other, and the flag lives until the wait is over.
  auto buy = [&](const Engine::Observable<Engine::Unit>& request) {
    bool isBought = false;
    request.Subscribe([&] { isBought = true; });
    ASSERT_TRUE(game.WaitUntil([&] { return isBought; }, 3));
  };
  auto shirt = DesignManager::GetCostumeDesign(jersey);
  models.GetUserModel().CostumeEquipPreviewModel->Equip({shirt});
  tower.CostumeShoppingBasket.Add(DesignManager::GetCostumeKioskDesign(TypeDesign::KioskShopAreaType(1), shirt));
  buy(PacketHandlerWorld::CostumeShoppingBasketBuyClient(tower.CostumeShoppingBasket));
  auto hair = DesignManager::GetCharacterAppearanceDesign(longHair);
  tower.ShoppingBasketBeautyShop.Add({hair->Type, DesignManager::GetGoodsAppearance(hair), nullptr, hair->Color});
  // The haircut has to be in the basket first, since the colour is changed on that entry.
  tower.ShoppingBasketBeautyShop.ChangeColor(DesignManager::GetGoodsColor(hair->Type, brown));
  buy(PacketHandlerWorld::BeautyShopBuyClient(tower.ShoppingBasketBeautyShop));
  buy(PacketHandlerWorld::VehicleShopBuyClient(DesignManager::GetVehicleShopGoods(skateboard)));

  // Asks for the models anew at each call, so the same function can describe the first game and,
  // later, the second one.
  auto seen = [] {
    auto& now = ModelManager::Instance();
    auto worn = now.GetUserModel().AppearanceEquipModel.Get(TypeDesign::AppearanceType::Hair);
    return std::tuple(Gold(), Worn(), worn->Design->Id, Tavi::ValueEx::ColorToDecimal(worn->Color),
                      now.Vehicles().Contains(skateboard));
  };
  auto before = seen();
  // The jersey costs 500, the haircut 400, its colour 100 and the skateboard 2,000, which leaves
  // 2,000.
  EXPECT_EQ(std::get<0>(before), 5000 - 500 - 400 - 100 - 2000);
  EXPECT_TRUE(std::get<1>(before).contains(jersey));
  PlayedGame again(game.device);
  again.ReturnToCity();
  // The second game has bought nothing itself, so what it shows was kept from the first one.
  EXPECT_EQ(seen(), before);
  again.Tap("quests");
  again.Frames(5);
  EXPECT_EQ(again.Read("panelCompleteMission count done"), "0/2") << "two can be claimed";
  EXPECT_TRUE(again.Sees("claim"));
}

// The phone still shows 5,000 gold.
TEST_F(Tower, ARefusedPurchaseCorrectsTheMoney) {
  game.server.Do([&, user = AccountManager::Instance().UserIdx] {
    // Leaves 5,000 - 4,990 = 10 gold on the server, too little for the outfit.
    game.server.Users().Find(user)->Of<Server::Purse>().Pay({{TypeDesign::ItemMainType::Gold, 0, 4990}});
  });
  Use(game, game.On("sports").See("mannequin"));
  game.Tap("buttonBasket");
  game.Pass(0.5);
  // The refusal and the restart may log errors, so logging stays off until the player is back in
  // the city.
  Engine::Log::SetEnabled(false);
  game.On("UIZundTowerCostumeBuyConfirm").Tap("buttonBuy");
  EXPECT_NE(game.WaitForNotice().find("The game will restart"), std::string::npos);
  game.Tap("buttonOk");
  game.Frames(5);
  game.ReturnToCity();
  Engine::Log::SetEnabled(true);
  // The restarted game shows the server's 10 and no longer its own 5,000.
  EXPECT_EQ(Gold(), 10);
}
