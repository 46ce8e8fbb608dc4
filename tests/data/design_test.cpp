#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "core/asset_catalog_manager.h"
#include "core/config.h"
#include "core/localization_manager.h"
#include "core/value_ex.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "game/data/design/design_manager.h"
#include "rules/design/appearance_design.h"
#include "rules/design/banned_words.h"
#include "rules/design/basketball_design.h"
#include "rules/design/client_config.h"
#include "rules/design/craft_design.h"
#include "rules/design/housing_design.h"
#include "rules/design/shop_design.h"
#include "rules/design/tutorial_design.h"
#include "support/content.h"
#include "support/game.h"

using namespace Game;

namespace {

TableRow RowOf(Tavi::CsvParser& table, const std::string& text) {
  table.Parse(text);
  return TableRow(table, 1);
}

struct DesignTest : testing::Test {
  DesignTest() { content.Await(DesignManager::Init()); }
  ContentApp content;
};

}  // namespace

TEST_F(DesignTest, EveryReferenceLeadsSomewhere) {
  std::string missing;
  auto expect = [&](bool found, const std::string& what) {
    if (!found) missing += what + "\n";
  };
  auto number = [](int id) { return std::to_string(id); };
  auto& texts = Tavi::LocalizationManager::Instance();
  auto text = [&](const std::string& key) { expect(texts.HasString(key), "the text " + key); };

  for (auto& item : DesignManager::Item::GetItemDesigns()) {
    text(item->nameKey);
    text(item->descKey);
  }
  for (auto& costume : DesignManager::GetCostumeDesigns())
    expect(DesignManager::Item::ItemDesignContains(costume->Id), "the item of costume " + number(costume->Id));
  for (auto& costume : DesignManager::GetDefaultCostumeDesigns()) expect(costume != nullptr, "a default costume");
  for (int id : {303025, 304017, 307016})
    expect(DesignManager::GetCostumeDesign(id) != nullptr, "the first costume " + number(id));
  for (auto& vehicle : DesignManager::GetVehicleDesigns())
    expect(vehicle->itemDesign() != nullptr, "the item of vehicle " + number(vehicle->Id));
  for (auto& goods : DesignManager::GetVehicleShopGoods()) expect(goods->Design != nullptr, "a vehicle that is sold");
  for (auto& goods : DesignManager::GetFurnitureShopDesigns())
    expect(DesignManager::FindFurnitureDesign(goods->ItemId) != nullptr, "furniture " + number(goods->ItemId));
  for (auto& land : DesignManager::Building::GetLandDesigns()) {
    text(land->m_address);
    expect(DesignManager::Building::GetBuildingDesign(land->DefaultBuildingId) != nullptr,
           "the building on land " + number(land->Id));
    EXPECT_GT(land->GetSize(), 0);
  }
  for (auto& goods : DesignManager::Building::GetBuildingShopDesigns())
    expect(goods->buildingDesign != nullptr, "a building that is sold");
  for (auto& recipe : DesignManager::Craft::GetRecipeDesigns()) {
    expect(DesignManager::Item::ItemDesignContains(recipe->productItemId),
           "what recipe " + number(recipe->Id) + " makes");
    for (auto& material : recipe->consumeDatas)
      expect(DesignManager::Item::ItemDesignContains(material.ItemId), "material " + number(material.ItemId));
    for (int level = 1; level <= 10; ++level)
      EXPECT_NE(DesignManager::Craft::GetCraftCondition(*recipe, level).condition, TypeDesign::CraftCondition::None);
  }
  for (auto& waypoint : DesignManager::GetNavigationWaypointDesigns()) {
    text("popup_header_" + number(waypoint->Id));
    text("popup_string_" + number(waypoint->Id));
  }
  for (int quest : {1, 2, 3}) {
    auto design = DesignManager::GetBeginningQuestDesign(quest);
    ASSERT_TRUE(design);
    auto& mission = design->MissionDesign;
    text("description_mission_" + number(int(mission.Type)) + "_" + number(mission.Param));
    if (design->NavigationWaypointId)
      expect(DesignManager::GetNavigationWaypointDesign(design->NavigationWaypointId) != nullptr, "a quest's waypoint");
  }
  for (auto& goods : DesignManager::GetGoodsAppearances())
    expect(goods->AppearanceDesign != nullptr, "the look that goods " + number(goods->Id) + " sell");
  for (auto& look : DesignManager::GetCharacterAppearanceDesigns()) {
    if (look->HasColor())
      expect(DesignManager::GetGoodsAppearance(look) != nullptr, "a price for the look " + number(look->Id));
    if (look->HasColor() && !look->IsFreeType())
      expect(DesignManager::GetGoodsColor(look->Type, look->Color) != nullptr,
             "the first colour of " + number(look->Id));
  }
  for (auto area : {1, 2, 3, 4})
    EXPECT_FALSE(DesignManager::GetCostumeKioskDesigns(TypeDesign::KioskShopAreaType(area)).empty());
  for (auto type : {2, 3, 4, 5, 6})
    EXPECT_FALSE(DesignManager::GetGoodsColors(TypeDesign::AppearanceType(type)).empty());
  for (int position = 0; position < 5; ++position) {
    auto stats =
        DesignManager::GetCharacterStatDesign(Packet::ContentsType::Basketball, TypeDesign::ContentsPosition(position));
    ASSERT_TRUE(stats);
    for (auto& [stat, value] : stats->Default)
      expect(stats->GetDetail(stat, value) != nullptr,
             "what stat " + number(int(stat)) + " is worth at " + number(value));
  }
  for (int shot = 1; shot <= 6; ++shot)
    EXPECT_FALSE(DesignManager::GetBasketBallShootDesignsByZoneId(shot).empty()) << shot;
  EXPECT_TRUE(DesignManager::CBTEvent().rewardItem);
  EXPECT_GT(DesignManager::ClientConfig().EventToastPopupLifeTime, 0);
  EXPECT_EQ(missing, "");
}

// Rows that loading leaves out, or that show a key in place of a text, would go unnoticed in the game.
TEST_F(DesignTest, NoRowIsLost) {
  using Engine::Format;
  std::string missing;
  auto expect = [&](bool found, const std::string& what) {
    if (!found) missing += what + "\n";
  };
  auto check = [&](const char* table, std::function<void(const TableRow&)> row) {
    content.Await(DesignManager::LoadRows(table, row));
  };
  auto& texts = Tavi::LocalizationManager::Instance();

  struct Reference {
    const char *table, *column;
    std::function<bool(int)> exists;
  };
  auto isItem = DesignManager::Item::ItemDesignContains;
  auto isLook = [](int id) { return DesignManager::GetCharacterAppearanceDesign(id) != nullptr; };
  auto isCostume = [](int id) { return DesignManager::GetCostumeDesign(id) != nullptr; };
  for (auto& [table, column, exists] : {Reference{"costume_kiosk_data", "costume_id", isCostume},
                                        {"character_create_data", "appearance_id", isLook},
                                        {"beginning_quest_data", "reward_id", isItem}})
    check(table, [&](auto& row) {
      expect(exists(row.Int(column)), Format("{0} names {1} {2}", table, column, row.Int(column)));
    });

  for (auto* table : {"building_shop_data", "furniture_shop_data", "costume_kiosk_data", "beauty_shop_data",
                      "vehicle_shop_data", "inventory_slot_upgrade_data"})
    check(table, [&](auto& row) {
      auto price = ItemWithCountDesign::PriceOf(row);
      bool isMoney = Tavi::ValueEx::In(price.ItemType, TypeDesign::ItemMainType::Gold, TypeDesign::ItemMainType::Gem);
      expect(isMoney || (int(price.ItemType) == 0 && isItem(price.ItemId)), Format("a price in {0}", table));
    });

  struct Text {
    const char *table, *key, *first, *second;
  };
  for (auto& [table, key, first, second] :
       {Text{"dialogue_data", "dialogue_{0}_{1}", "dialogue_group_id", "order"},
        {"image_tutorial_data", "description_image_tutorial_{0}_{1}", "group_id", "order"},
        {"beginning_quest_data", "description_mission_{0}_{1}", "mission_type", "mission_param"},
        {"furniture_data", "furniture_desc_{0}", "furniture_id", "furniture_id"}})
    check(table, [&](auto& row) {
      auto text = Format(key, row.Int(first), row.Int(second));
      expect(texts.HasString(text), "the text " + text);
    });
  EXPECT_EQ(missing, "");
}

TEST_F(DesignTest, EveryNamedAssetIsThere) {
  std::set<std::string> missing;
  auto expect = [&](const std::string& key) {
    if (!key.empty() && !Tavi::AssetCatalogManager::Instance().IsExistsAddress(key)) missing.insert(key);
  };
  for (auto& item : DesignManager::Item::GetItemDesigns()) {
    for (int icon = 0; icon < int(item->IconPaths.size()); ++icon) expect(item->GetIconPath(icon));
    if (!item->ResourcePath.empty()) expect(item->GetResourcePath());
  }
  for (int id = 1; auto building = DesignManager::Building::GetBuildingDesign(id); ++id) {
    expect(building->TemplatePath());
    expect(building->IconPath);
  }
  for (auto& look : DesignManager::GetCharacterAppearanceDesigns()) {
    for (auto& key : {look->GetPath(), look->GetMaskPath(), look->GetFeelPath(), look->GetFeelMaskPath()}) expect(key);
    expect(look->GetIconPath(false));
    if (look->HasColor()) expect(look->GetIconPath(true));
  }
  for (int category = 1; category <= 4; ++category)
    for (auto& motion : DesignManager::GetSocialMotionDesigns(TypeDesign::SocialMotionCategory(category))) {
      expect(motion->GetIconPath()), expect(motion->GetAnimationPath());
      for (auto& [look, parts] : motion->FaceGroupDesign->parts)
        for (auto& part : parts) expect(part.GetPath()), expect(part.GetMaskPath());
    }
  for (auto& waypoint : DesignManager::GetNavigationWaypointDesigns()) expect(waypoint->GetImagePath());
  for (int order = 1; order <= 3; ++order) expect(ImageTutorialPart{1, order, ""}.GetImagePath());
  for (int position = 0; position < 5; ++position) {
    auto place = TypeDesign::ContentsPosition(position);
    expect(TypeDesign::GetContentsPositionUIIconPath(Packet::ContentsType::Basketball, place));
    for (bool isSelected : {false, true})
      expect(TypeDesign::GetContentsPositionPreviewAnimationPath(Packet::ContentsType::Basketball, place, isSelected));
  }
  for (auto& item : DesignManager::Item::GetItemDesigns())
    if (auto furniture = DesignManager::FindFurnitureDesign(item->Id)) {
      expect(furniture->GetEnterAnimationPath());
      expect(furniture->GetExitAnimationPath());
    }
  for (int contents = 0; contents < 3; ++contents)
    expect(Tavi::Config::Catalog::RemotePath + "/UI/ContentsImage/contents_" + std::to_string(contents) + ".png");
  EXPECT_EQ(missing, std::set<std::string>());
}

TEST_F(DesignTest, CraftingCountsEachPieceOnItsOwn) {
  auto recipe = *DesignManager::Craft::GetRecipeDesign(2);  // level 1, 60 s, 8 points
  recipe.productTime = 7;
  recipe.rewardExp = 9;
  EXPECT_EQ(DesignManager::Craft::GetFinalProductionTime(recipe, 1, 3), 21);
  EXPECT_EQ(DesignManager::Craft::GetFinalProductionTime(recipe, 6, 3), 12) << "half of 7 is 4, three times";
  EXPECT_EQ(DesignManager::Craft::GetFinalRewardExp(recipe, 6, 2), 18);
  EXPECT_TRUE(DesignManager::Craft::GetCraftCondition(recipe, 5000).condition == TypeDesign::CraftCondition::None);
  EXPECT_FALSE(DesignManager::Craft::GetCraftCondition(recipe, 5000).possible);

  EXPECT_EQ(DesignManager::Citizen::GetLevelDesignByExp(99)->level, 1);
  EXPECT_EQ(DesignManager::Citizen::GetLevelDesignByExp(100)->level, 2);
  EXPECT_EQ(DesignManager::Citizen::GetLevelDesignByExp(2'000'000'001)->level, 10);

  using enum TypeDesign::ItemMainType;
  EXPECT_EQ(DesignManager::Inventory::GetSlotUpgradeDesignByMainTypeLevel(Tools, 2)->capacity, 30);
  EXPECT_FALSE(DesignManager::Inventory::ExistSlotUpgradeDesignByMainTypeLevel(Tools, 6));
}

TEST_F(DesignTest, EachLinkComesFromItsOwnRow) {
  std::map<std::string, std::string> sheet;
  content.Await(
      DesignManager::LoadRows("client_config_data", [&](auto& row) { sheet[row.Text("name")] = row.Text("value"); }));
  auto& config = DesignManager::ClientConfig();
  EXPECT_EQ(config.OpenSeaUrl, sheet["market page"]);
  EXPECT_EQ(config.LandCertificationUrl, sheet["land certification page"]);
  EXPECT_EQ(config.DiscordUrl, sheet["players' channel"]);
  EXPECT_EQ(config.HomeUrl, sheet["home page"]);
  EXPECT_EQ(config.CSemail, sheet["support mail"]);
  EXPECT_EQ(config.GuideWebUrl, sheet["guide page"]);
  EXPECT_EQ(config.TemrsPrivacyUrl, sheet["terms and privacy page"]);
  EXPECT_EQ(config.AppStoreUrl, sheet["store page"]);
}

TEST_F(DesignTest, AGoalForTestsTakesThePlaceOfAnother) {
  auto& goals = DesignManager::GetBasketBallGoalDesigns();
  auto count = goals.size();
  auto second = goals[1]->Id;
  DesignManager::SetBasketBallGoalDesignQA({second, false, 7, 0, 0, 0});
  DesignManager::SetBasketBallGoalDesignQA({0, true, 3, 0, 0, 0});
  EXPECT_EQ(goals[1]->RimPositionId, 7);
  EXPECT_EQ(DesignManager::GetBasketBallGoalDesign(second), goals[1]);
  EXPECT_EQ(goals.size(), count + 1);
  EXPECT_EQ(goals.back()->Id, 0);
}

TEST_F(DesignTest, NamesMayContainNoForbiddenWords) {
  EXPECT_TRUE(DesignManager::IsForbiddenUserName("TheADMIN"));
  EXPECT_TRUE(DesignManager::IsForbiddenUserName("stupidname")) << "banned in the chat";
  EXPECT_FALSE(DesignManager::IsForbiddenUserName("Mina"));
  EXPECT_TRUE(DesignManager::IsForbiddenUserName("Cunt")) << "only where a word begins";
  EXPECT_FALSE(DesignManager::IsForbiddenUserName("Scunthorpe"));
}

TEST_F(DesignTest, PricesAddUp) {
  using enum TypeDesign::ItemMainType;
  std::vector<ItemWithCountDesign> prices{{Gold, 0, 100}, {None, 42, 2}, {Gold, 0, 50}, {None, 42, 1}, {Gem, 0, 3}};
  std::vector<ItemWithCountDesign> sums{{Gold, 0, 150}, {Gem, 0, 3}, {None, 42, 3}};
  EXPECT_EQ(ItemWithCountDesign::CombineItemCounts(prices), sums);
  EXPECT_EQ(prices[0].itemDesign()->Id, 101);
  EXPECT_FALSE(prices[1].itemDesign());
  EXPECT_FALSE((ItemWithCountDesign{None, 0, 5}.Validate()));
}

TEST_F(DesignTest, TypesNameTheirTextsAndFiles) {
  using Packet::ContentsType;
  auto center = TypeDesign::ContentsPosition::BasketBall_Center;
  EXPECT_EQ(TypeDesign::GetContentsPositionCount(ContentsType::Basketball), 4);
  EXPECT_EQ(TypeDesign::GetContentsPositionCount(ContentsType::Racing), 0);
  EXPECT_EQ(TypeDesign::GetContentsPositionName(ContentsType::Basketball, center), "Centre");
  EXPECT_TRUE(TypeDesign::GetContentsPositionPreviewAnimationPath(ContentsType::Basketball, center, true)
                  .ends_with("PreviewContents_1_4_1frame.fbx"));
  EXPECT_THROW(TypeDesign::GetMatchingType(ContentsType::Main), std::invalid_argument);
  EXPECT_TRUE(DesignManager::GetCharacterAppearanceDesign(6001)->GetIconPath(true).ends_with("/skin_tint.png"));
  EXPECT_EQ(DesignManager::GetCharacterAppearanceDesign(2002)->Color, Engine::Color::FromHex(0x2B2320));
}

TEST(DesignTables, LanguagesHaveTheirTexts) {
  ContentApp content("ko");
  EXPECT_EQ(Tavi::LocalizationManager::Instance().GetString("system_ok"), "확인");
}

TEST(DesignRecords, Shots) {
  TestApp game;
  Tavi::CsvParser table;
  auto shot = [&](int type, float start, float end) {
    return BasketBallShootDesign(RowOf(
        table,
        "shoot_id,shoot_type,hand_type,block_type,use_fake,look_type,zone_id,shot_animation,shoot_time,"
        "landing_time,block_angle,block_start,block_end,move_type,move_rim_distance,move_range,move_start,"
        "move_end,move_input,move_angle,ball_speed,to_rim_time_min,to_rim_time_max\n1,4,0,1,0,1,4,4,1,1.2,110,"
        "0.4,0.8," +
            std::to_string(type) + ",1,2," + std::to_string(start) + "," + std::to_string(end) + ",1,80,4,0.2,0.6"));
  };
  Engine::Vector3 shooter{0, 1, 0}, rim{0, 3, 5};
  EXPECT_NEAR(shot(1, 0.5f, 2).GenerateMoveInfo(shooter, rim, false).velocity.z, 8, 1e-4) << "4 m in half a second";
  EXPECT_NEAR(shot(1, 0.5f, 2).GenerateMoveInfo(shooter, rim, true).velocity.z, 2, 1e-4) << "2 m in a second";
  EXPECT_NEAR(shot(2, 0, 1).GenerateMoveInfo(shooter, rim, false).velocity.z, -2, 1e-4);
  EXPECT_LT(shot(3, 0, 1).GenerateMoveInfo(shooter, rim, false).velocity.x, -1);
  EXPECT_EQ(shot(2, 1, 1).GenerateMoveInfo(shooter, rim, false).velocity, Engine::Vector3());
  EXPECT_EQ(shot(0, 0, 1).GenerateMoveInfo(shooter, rim, false).stopTime, 0);

  BasketBallStealDesign steal(RowOf(table, "stealup_id,stealup_start,stealup_end\n0,1,0"));
  EXPECT_FLOAT_EQ(steal.CalculateTime().end - steal.CalculateTime().begin, 3599);
  EXPECT_THROW(BasketBallShootZoneDesign::ColliderNameToArea("wall"), std::runtime_error);
}

// Each column has a different value, so that no two can be confused.
TEST(DesignRecords, AMatchHasItsNumbersFromTheirColumns) {
  auto header = Engine::ReadFile("content/remote/DesignData/basketball_data.csv").value();
  header.resize(header.find('\n'));
  std::string numbers = "1";
  for (auto i = 2; i <= 1 + std::ranges::count(header, ','); ++i) numbers += "," + std::to_string(i);
  Tavi::CsvParser table;
  auto row = RowOf(table, header + "\n" + numbers);
  BasketBallDesign design(row);
  auto at = [&](const char* column) { return row.Float(column); };
  float speed = at("move_speed");
  EXPECT_EQ(design.MovingDribbleSpeed, speed * at("dribble_speed"));
  EXPECT_EQ(design.MovingDefenseNearSpeed, speed * at("defence_mark_speed"));
  EXPECT_EQ(design.MovingDefenseFarSpeed, speed);
  EXPECT_EQ(design.MovingDefenseFarBackSpeed, speed * at("defence_recoil_speed"));
  EXPECT_EQ(design.BlockHighJumpDuration(), at("block_movefar_jumpe_time") - at("block_movefar_jumps_time"));
  EXPECT_EQ(design.BlockLowDownDuration(), at("block_movesclose_downe_time") - at("block_movesclose_downs_time"));
  EXPECT_EQ(design.LongHoldPenaltyValue, (100 - at("dribble_penalty_value")) / 100);
  EXPECT_EQ(design.DivingCatchMoveSpeed, at("Divingcatch_move_distance") / at("Divingcatch_move_time"));
  EXPECT_EQ(design.DivingCatchStandTimeSec, at("Divingcatch_time") - at("Divingcatch_move_time"));
  EXPECT_EQ(design.PassChestSpeed, at("psss_speed_chest"));
  EXPECT_EQ(design.GravityBallShoot, at("gravity_shoot_value"));
}

TEST(DesignRecords, BannedWordsAreFoundWithTheirSpelling) {
  std::vector<std::string> words{"badword", "bad"};
  EXPECT_EQ(DesignManager::GetForbiddenWords("BadWord bad", words),
            (std::vector<std::string>{"BadWord", "Bad", "bad"}));
  EXPECT_EQ(DesignManager::GetForbiddenWords("aaaa", {"aa"}).size(), 2u);
  EXPECT_TRUE(DesignManager::GetForbiddenWords("all is well", {"", " "}).empty());
  EXPECT_EQ(DesignManager::GetForbiddenWords("Ass, “ass” (assess) the bass 'ass'", {" ass"}),
            (std::vector<std::string>{"Ass", "ass", "ass", "ass"}));
  EXPECT_EQ(DesignManager::GetForbiddenWords("병신 병신! 병신경", {" 병신 "}).size(), 2u);
}

TEST(ServerTables, DontDependOnTheGamesTables) {
  Device device;
  device.server->Do([] { EXPECT_EQ(DesignManager::Item::GetItemDesign(101)->Type.SubType, 1); });
  ContentApp content;
  EXPECT_FALSE(DesignManager::Item::ItemDesignContains(101));
}
