/*
 * Checks the client's model store against one made-up player: what it keeps of the server's
 * answer, and how money, clothes, lands, quests and crafts change afterwards. The fixture waits
 * for the design tables first, since the models are looked up there by number. Tests that need the
 * player then call Init(), which packs the data into a server packet and hands it to the
 * ModelManager; the others work on the store as it starts. Within a test the steps build on each
 * other, so a changed amount or a moved line also changes what the later expectations should be.
 */
#include <gtest/gtest.h>

#include "engine/clock.h"
#include "game/data/design/design_manager.h"
#include "game/data/model/appearance_models.h"
#include "game/data/model/cbt_event_model.h"
#include "game/data/model/citizen_model.h"
#include "game/data/model/crafting_storage_model.h"
#include "game/data/model/favorites_repository.h"
#include "game/data/model/furniture_storage_model.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/picture_storage_model.h"
#include "game/data/model/quest_models.h"
#include "game/data/model/ranking_models.h"
#include "game/data/model/user_model.h"
#include "game/data/model/vehicle_storage_model.h"
#include "game/world/world_manager.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "net/schema/housing.h"
#include "net/schema/social.h"
#include "support/content.h"
#include "support/packets.h"

using namespace Game;
using flatbuffers::FlatBufferBuilder;
using ItemMainType = TypeDesign::ItemMainType;

namespace {

struct ModelTest : testing::Test {
  // The member content is constructed before this body runs, though it is declared last, so it can
  // already wait for the tables here.
  ModelTest() { content.Await(DesignManager::Init()); }

  // Loads the data of a player who has a little of everything.
  void Init() {
    // FlatBuffers can't build one object inside another, so the strings, styles, slots and
    // pictures are finished before the user table that refers to them is begun. Several lists end
    // with a number that the design tables lack (99, 1, 77, 88, 5, 55), to show that such entries
    // are dropped without harming their neighbours.
    auto packet = Received([](FlatBufferBuilder& b) {
      using namespace Packet;
      // Only the first element names its type: the vector's element type is deduced from it, and
      // the braces after it are converted to that type.
      std::vector looks{
          AppearancePacketInfo(2001, 0x0000FF), {3001, 0}, {4001, 0x123456}, {5001, 0}, {6002, 0xFF8800}, {99, 0}};
      std::vector costumes{CostumeInventoryPacketInfo(303025, 11), {304017, 12}, {305001, 13}, {303026, 14}, {1, 15}};
      // Gold lies in 101, 102 and 103, 18 in all, and several tests count on that sum. 601002 is
      // known but has a count of 0, which isn't the same as being unknown.
      std::vector items{ItemInfo(101, 10), {102, 5},    {103, 3},    {201, 8},
                        {501001, 5},       {601001, 6}, {601002, 0}, {77, 1}};
      // The first number is the station and the second the recipe. Craft 2 has nothing left to
      // wait for, craft 3 still has 20, and craft 4 names a recipe that doesn't exist.
      std::vector crafts{CraftInfo(2, 1, 30, 0, 5, 1), {3, 2, 60, 20, 8, 1}, {4, 4711, 9, 9, 1, 1}};
      std::vector quests{BeginningQuestInfo(1, 0, true), {2, 0, false}, {3, 0, false}, {88, 0, true}};
      std::vector furniture{FurnitureInventoryInfo(712001, 501), {5, 502}};
      // These are the serial numbers of the costumes above, not their design numbers: 11 and 12
      // are worn, and 99 belongs to no costume, so two pieces remain.
      std::vector<std::int64_t> serials{11, 12, 99};
      std::vector styles{CreateStylePacketInfoDirect(b, ContentsType::Main, -1, &serials)};
      std::vector slots{CreateInventorySlot(b, 5, 2)};
      std::vector pictures{CreatePictureInfo(b, 7, b.CreateString("beach")),
                           CreatePictureInfo(b, 12, b.CreateString("lost"))};
      std::vector<int> worn{1001, 2001, 3001, 4001, 5001, 6002, 7001}, vehicles{1, 4, 55}, done{1};
      return CreateUserInfoServerDirect(b, "Mina", ContentsType::Main, -1, 800, &worn, &furniture, &styles, &costumes,
                                        &looks, &vehicles, &items, &done, &quests, &pictures, &slots, &crafts);
    });
    // The 7 is the player's own user number, by which the land tests tell the player's lands from
    // those of others.
    store().Init(*packet, 7);
  }
  ModelManager& store() { return ModelManager::Instance(); }

  ContentApp content;
};

}  // namespace

// Covers the whole path from packet to models. The store has to be empty before Init(), and a
// second Init() must throw instead of adding the same things again.
TEST_F(ModelTest, TheFirstAnswerFillsTheStore) {
  EXPECT_TRUE(store().GetInventoryItems().empty());
  Init();
  EXPECT_EQ(store().GetUserModel().UserIdx, 7);
  EXPECT_EQ(store().Citizen().level(), 4);
  // Eight items are sent and only 77 is dropped. 601002 is kept in spite of its count of 0, which
  // makes seven.
  EXPECT_EQ(store().Items().models().size(), 7u) << "what the tables don't know is left out";
  EXPECT_EQ(store().Vehicles().Count(), 2);
  EXPECT_EQ(store().Furniture().Get().size(), 1u);
  EXPECT_EQ(store().Pictures().PictureDatas()[7].name, "beach");
  EXPECT_EQ(store().Crafts().CompletedCount(), 1);
  EXPECT_FALSE(store().Crafts().Exist(4)) << "nobody knows that recipe";
  std::vector<int> looks;
  for (auto& look : store().Appearances().Get()) looks.push_back(look->Design->Id);
  // Cuts the list to the five looks that the server sent, so the comparison doesn't depend on what
  // else the store holds after them.
  looks.resize(5);
  EXPECT_EQ(looks, (std::vector{2001, 3001, 4001, 5001, 6002})) << "as the server lists them";
  EXPECT_TRUE(store().Tutorials().IsCompleted(1));
  EXPECT_EQ(store().GetStorageLevel(ItemMainType::Tools), 2);
  EXPECT_EQ(store().GeStorageCapacity(ItemMainType::Tools), 30);
  // A level beyond the table isn't refused: both 6 and a thousand million give the capacity of the
  // last row.
  for (int lost : {6, 1'000'000'000}) {
    store().SetStorageLevel(ItemMainType::Tools, lost);
    EXPECT_EQ(store().GeStorageCapacity(ItemMainType::Tools), 80) << "the highest level in the table";
  }
  // Usage counts kinds, not pieces: five of tool 501001 take one place. A kind with a count of 0
  // takes none, and a type without such a storage answers -1.
  EXPECT_EQ(store().GetStorageUsage(ItemMainType::Tools), 1);
  EXPECT_EQ(store().GetStorageUsage(ItemMainType::RawMaterials), 1) << "the other material is used up";
  EXPECT_EQ(store().GetStorageUsage(ItemMainType::Costume), -1);
  EXPECT_THROW(Init(), std::logic_error);
}

TEST_F(ModelTest, AVehicleThatIsNoItemMatchesNone) {
  Init();
  // The copy agrees with vehicle 1 in all but its Id. If the search for 1 went by anything else
  // they share, it would find two.
  VehicleDesign unknown(*DesignManager::GetVehicleDesign(1));
  unknown.Id = 4711;
  store().Vehicles().Add(std::make_shared<VehicleModel>(std::make_shared<const VehicleDesign>(unknown)));
  EXPECT_EQ(store().GetInventoryItemByDesignID(1).size(), 1u);
}

TEST_F(ModelTest, MoneyIsPaidFromThePursesInTheirOrder) {
  Init();
  auto& items = store().Items();
  int changes = 0;
  // Subscribing delivers a first notification at once, which Skip(1) drops. The frame and the
  // reset below then clear away what Init() caused, so only the payments are counted.
  auto seen = store().inventoryChanged.Observe().Skip(1).Subscribe([&] { ++changes; });
  content.player.Frame();
  changes = 0;
  // The factor 5 would make 60, more than the player has. Only 12 are taken: 5 from 102, 3 from
  // 103 and the last 4 from 101, which goes from 10 to 6.
  EXPECT_EQ(items.ConsumeCount({ItemMainType::Gold, 0, 12}, 5), 0) << "money isn't multiplied";
  EXPECT_EQ(items.GetCount(102), 0);
  EXPECT_EQ(items.GetCount(103), 0);
  EXPECT_EQ(items.GetCount(101), 6);
  EXPECT_TRUE(items.GetById(102)) << "an empty purse stays";
  // The result is the part that couldn't be paid: 30 wanted, 6 there, 24 lacking. A result of 0
  // therefore means success.
  EXPECT_EQ(items.ConsumeCount({ItemMainType::Gold, 0, 30}), 24);

  // For other items the factor does count: 2 times 3 uses up all six. Unlike an empty purse, the
  // item then leaves the store.
  EXPECT_EQ(items.ConsumeCount({ItemMainType::None, 601001, 2}, 3), 0);
  EXPECT_FALSE(items.GetById(601001));
  EXPECT_TRUE(items.HasEnough({ItemMainType::Gem, 0, 8}));
  // Needing none of something is always fulfilled, even for an item that doesn't exist.
  EXPECT_TRUE(items.HasEnough({ItemMainType::None, 4711, 0}));
  // Of 30 places one is taken, so 29 more fit and 30 don't.
  EXPECT_TRUE(items.HasEnoughSpace(ItemMainType::Tools, 29));
  EXPECT_FALSE(items.HasEnoughSpace(ItemMainType::Tools, 30));
  // Notifications are gathered until the next frame, so the payments above arrive as a single
  // change.
  content.player.Frame();
  EXPECT_EQ(changes, 1);
}

TEST_F(ModelTest, CostumesAreTriedOnOverWhatIsWorn) {
  Init();
  using enum TypeDesign::CostumeType;
  auto& preview = *store().GetUserModel().CostumeEquipPreviewModel;
  auto costume = [](int id) { return DesignManager::GetCostumeDesign(id); };
  // 305001 covers both the worn top 303025 and the worn bottoms 304017, so both are hidden under
  // it.
  preview.Equip({costume(305001)});
  EXPECT_EQ(preview.GetHiddenTypes(), (std::set{Top, Bottoms}));
  // The worn top takes the place of the piece that covered everything. The bottoms stay hidden,
  // because putting on a top doesn't bring them back.
  preview.Equip({costume(303025)});
  EXPECT_TRUE(preview.Get().empty()) << "what is worn already is only shown again";
  EXPECT_EQ(preview.GetHiddenTypes(), std::set{Bottoms});
  preview.Equip({costume(303026)});
  // Taking off a piece that was tried on leaves the place bare; the worn top isn't shown again by
  // itself.
  preview.Unequip({costume(303026)});
  EXPECT_EQ(preview.GetHiddenTypes(), (std::set{Top, Bottoms}));

  auto isOwned = [&](int id) {
    auto goods = DesignManager::GetCostumeKioskDesign(TypeDesign::KioskShopAreaType::EverydayWear, costume(id));
    return store().Costumes().IsOwned(goods->CostumeDesign);
  };
  EXPECT_TRUE(isOwned(303025));
  EXPECT_FALSE(isOwned(303027));
}

TEST_F(ModelTest, LooksKeepTheirColours) {
  Init();
  auto& worn = store().GetUserModel().AppearanceEquipModel;
  EXPECT_EQ(worn.Get(TypeDesign::AppearanceType::Hair)->Color, Engine::Color::FromHex(0x0000FF))
      << "leading zeros count";
  EXPECT_EQ(worn.Get(TypeDesign::AppearanceType::Skin)->Color, Engine::Color::FromHex(0xFF8800))
      << "a free look may have a colour that was bought";
  auto hair = DesignManager::GetCharacterAppearanceDesign(2001);
  // The colour is set in the storage, yet the worn look shows it too, so no second call is needed
  // to bring them into line.
  store().Appearances().SetColor(hair, Engine::Color::FromHex(0x00FF00));
  EXPECT_EQ(worn.Get(TypeDesign::AppearanceType::Hair)->Color, Engine::Color::FromHex(0x00FF00));
}

TEST_F(ModelTest, EachPositionHasItsClothesAndStats) {
  Init();
  auto& mine = dynamic_cast<CharacterContentsStorageModelMine&>(*store().GetUserModel().ContentsStorageModel);
  auto at = [](int position) {
    return ContentsPair{Packet::ContentsType::Basketball, TypeDesign::ContentsPosition(position)};
  };
  EXPECT_EQ(mine.Get()->CostumeEquipModel.Get().size(), 2u);
  // No clothes were sent for this position, so it starts with the two pieces of the main one.
  mine.Push(at(0));
  EXPECT_EQ(mine.Get()->CostumeEquipModel.Get().size(), 2u);
  EXPECT_EQ(mine.Get()->StatModel->GetStat(TypeDesign::CharacterStatType::BasketBall_Dribble), 10);
  EXPECT_GT(mine.Get()->StatModel->GetStatDetail(TypeDesign::CharacterStatDetailType::BasketBall_Dribble_Speed), 0);
  mine.Push(at(4));
  // Back() takes from the front of the history, not from its end. After two pushes the history is
  // main, then position 0, so main comes first and position 0 second.
  mine.Back();
  EXPECT_EQ(mine.Current(), MainPair) << "the earliest comes back first";
  mine.Back();
  EXPECT_EQ(mine.Current(), at(0));
  // Marks the clothes of the current position, 0, as its own. When main is then emptied and the
  // others are brought up to date, position 0 keeps its two pieces, while position 4 still follows
  // main and has none.
  mine.EquipSended();
  mine.Get(MainPair)->CostumeEquipModel.Equip(CostumeList());
  mine.UpdateUnsettedCostumes();
  EXPECT_EQ(mine.Get(at(0))->CostumeEquipModel.Get().size(), 2u);
  EXPECT_EQ(mine.Get(at(4))->CostumeEquipModel.Get().size(), 0u);

  auto tester = UserModel::CreateForTest(3, at(2))->ContentsStorageModel;
  EXPECT_EQ(tester->Current(), at(2));
  EXPECT_TRUE(tester->Get()->StatModel->Get().empty()) << "nothing is asked of anybody in the city";
  // A test user has no stats until TestChange() names a position, even though its current one is
  // already a basketball position.
  tester->Get()->StatModel->TestChange(at(0));
  EXPECT_EQ(tester->Get()->StatModel->GetStat(TypeDesign::CharacterStatType::BasketBall_Dribble), 10);
}

TEST_F(ModelTest, QuestsCountWhatHappens) {
  Init();
  auto& quests = *store().BeginningQuests();
  // The index counts places in the list, while Complete() takes the quest's number: place 1 holds
  // quest 2.
  auto& shopping = *quests.Get()[1];
  store().MissionShopUse.OnNext(TypeDesign::QuestMissionParam::BeautyShop);
  EXPECT_FALSE(shopping.IsCompletable());
  store().MissionShopUse.OnNext(TypeDesign::QuestMissionParam::CostumeShop);
  // The second visit comes after the goal is reached, and the progress stays at 1/1 instead of
  // going past it.
  store().MissionShopUse.OnNext(TypeDesign::QuestMissionParam::CostumeShop);
  EXPECT_EQ(shopping.MissionModel->CreateProgressText(), "1/1");
  quests.Complete(2);
  for (int i = 0; i < 5; ++i) store().MissionBeginningQuestDone.OnNext({});
  EXPECT_TRUE(quests.Get()[2]->IsCompletable());
  // Quest 1 was sent as done already, so this finishes the set. Only then is the list emptied;
  // after quest 2 it still held its places, as index 2 above shows.
  quests.Complete(3);
  EXPECT_TRUE(quests.Get().empty());
}

TEST_F(ModelTest, LandsAndFloors) {
  auto& lands = store().Lands;
  // The land's number stands above the lower 16 bits and the index within them: 5 * 65536 + 2 =
  // 327682.
  EXPECT_EQ(lands.Get(5)->GetWorldIndex(2), 327682);
  EXPECT_EQ(LandModel::ParseWorldIndex(327682), (std::pair{5, 2}));
  EXPECT_EQ(lands.CurrentExpandedFloorCount(4), 1);
  lands.SetFloor(4, 3, "", true);
  // There is no floor 99, and the call must neither fail nor lengthen the list of five. Setting
  // floors doesn't raise the expanded count either.
  lands.SetFloor(4, 99, "", true);
  EXPECT_EQ(lands.GetBuildingFloors(4)->size(), 5u);
  EXPECT_EQ(lands.CurrentExpandedFloorCount(4), 1);
  auto list = Received([](FlatBufferBuilder& b) {
    // Each entry is land, owner, building. Land 1234 doesn't exist and is not created, so user 7
    // has one land, and lands that aren't listed have owner 0.
    std::vector land{Packet::LandInfo(3, 7, 2), {1234, 7, 2}};
    return Packet::CreateLandListInfoServerDirect(b, &land);
  });
  lands.Set(*list);
  EXPECT_EQ(lands.Count(7), 1);
  EXPECT_EQ(lands.Get(19)->UserIndex(), 0);
  EXPECT_FALSE(lands.Get(1234));
}

TEST_F(ModelTest, ALandThatChangesTellsItsObservers) {
  Init();
  auto& lands = store().Lands;
  auto land = lands.Get(5), other = lands.Get(3);
  int buildings = 0, changes = 0;
  // Both subscriptions report once on subscribing, so the totals below are one higher than the
  // number of updates that reached them.
  auto built = land->buildingDesign.Subscribe([&] { ++buildings; });
  auto changed = lands.changed.Observe().Subscribe([&] { ++changes; });
  auto update = [&](int owner, int building) {
    lands.Set(*Received([=](FlatBufferBuilder& b) {
      // Land 5 comes before land 3 on purpose: GetOwned() has to keep this order.
      std::vector land{Packet::LandInfo(5, owner, building), {3, 7, 2}};
      return Packet::CreateLandUpdateListServerNotifyDirect(b, &land);
    }));
    content.player.Frame();
  };
  update(7, 2);
  EXPECT_EQ(land->UserIndex(), 7);
  EXPECT_EQ(land->buildingDesign.Value()->Id, 2);
  EXPECT_EQ(lands.GetOwned(), (std::vector{land, other})) << "as they came, not by their numbers";
  update(8, 2);
  EXPECT_EQ(lands.GetOwned(), std::vector{other});
  // One for subscribing and one for each update, though every update carries two lands.
  EXPECT_EQ(changes, 3);
  EXPECT_EQ(buildings, 2) << "the same building stands";
}

TEST_F(ModelTest, OneVehicleIsRiddenAtATime) {
  Init();
  auto& vehicles = store().Vehicles();
  auto board = vehicles.Get(1), pack = vehicles.Get(4);
  vehicles.SetUsed(1);
  vehicles.SetUsed(4);
  EXPECT_FALSE(board->IsUsed());
  EXPECT_TRUE(pack->IsUsed());
  // An unknown number must not clear the vehicle in use, so it has to be looked up before the old
  // one is put away.
  vehicles.SetUsed(4711);
  EXPECT_TRUE(pack->IsUsed()) << "nobody has that one";
  vehicles.SetUsed(1);
  vehicles.ClearUsed();
  EXPECT_FALSE(board->IsUsed() || pack->IsUsed());
}

TEST_F(ModelTest, ALookIsTriedOnAndGivenBack) {
  Init();
  auto& preview = *store().GetUserModel().AppearanceEquipPreviewModel;
  auto& worn = store().GetUserModel().AppearanceEquipModel;
  auto before = worn.Get();
  auto hair = DesignManager::GetCharacterAppearanceDesign(2002);
  std::string seen;
  // Collects the type of each look that is taken off, so that a second notification for the same
  // look would show in the string.
  auto unequips = preview.UnequipChanged().Subscribe([&](auto type) { seen += std::to_string(int(type)) + " "; });
  preview.Equip(hair, Engine::Color::FromHex(0x112233));
  preview.ChangeColor(hair, Engine::Color::FromHex(0x445566));
  ASSERT_TRUE(preview.Get(hair->Type));
  EXPECT_EQ(preview.Get(hair->Type)->Color, Engine::Color::FromHex(0x445566));
  preview.Restore();
  EXPECT_EQ(seen, std::to_string(int(hair->Type)) + " ");
  EXPECT_TRUE(preview.Get().empty());
  EXPECT_EQ(worn.Get(), before);
}

TEST_F(ModelTest, FavouritesComeBack) {
  Init();
  auto tool = store().Items().GetById(501001);
  store().Favorites.ChangeFavorites(tool, true);
  // Empties the list in memory while the saved data still has the tool. The next call therefore
  // finds nothing to remove and doesn't write, and Load() can bring the favourite back.
  store().Favorites.Initialize({}, {});
  store().Favorites.ChangeFavorites(tool, false);
  EXPECT_FALSE(tool->IsFavorite()) << "set right, though the list lacked it: nothing to write";
  FavoritesSaveData::Load();
  EXPECT_TRUE(tool->IsFavorite());
  EXPECT_EQ(store().Favorites.count(), 1);
  // Using up all five removes the item's model, so the mark has to be remembered by number for the
  // new model that IncreaseCount() makes.
  store().Items().ConsumeCount({{}, 501001, 5});
  EXPECT_FALSE(store().Items().GetById(501001));
  store().Items().IncreaseCount(501001, 2);
  EXPECT_TRUE(store().Items().GetById(501001)->IsFavorite()) << "it was only used up for a while";
  EXPECT_EQ(store().Items().GetCount(501001), 2);
}

TEST_F(ModelTest, EventPointsKeepToTheDay) {
  constexpr double time = 1'704'033'000;  // half an hour before the new year in Seoul
  auto& event = store().CBTEvent;
  EXPECT_EQ(event.GetDailyRewardLimitResetTime(time), 1800);
  event.Set(200, 90, 5, 0, time);
  event.UpdateTimer(time);
  EXPECT_EQ(event.playTimePoint.Value(), 100) << "no more than the day allows";
  EXPECT_EQ(event.remainReceivePoint.Value(), 15);
  event.OnNotification(30, 120);
  // Taking the response also clears it, so each one is handed out once.
  EXPECT_EQ(event.TakeContentsGetResponse(), (std::pair{30, 120}));
  EXPECT_FALSE(event.TakeContentsGetResponse());
  event.OnNotification(0, 300);
  EXPECT_FALSE(event.TakeContentsGetResponse()) << "nothing was received";
  // With no time remaining the next update starts a new day, and both kinds of points go back to
  // 0.
  event.dailyRewardLimitResetTimer.SetRemainingTimeSec(0);
  event.UpdateTimer(time);
  EXPECT_EQ(event.contentsPoint.Value() + event.playTimePoint.Value(), 0);
}

TEST_F(ModelTest, ARankingIsReplacedOnlyByAnother) {
  Init();
  ContentsRankingInfoStorageModel rankings;
  auto& basketball = rankings.Get(Packet::RankingContentsType::Baskeball);
  auto list = Received([](FlatBufferBuilder& b) {
    std::vector rows{Packet::CreateRankingUserDataDirect(b, 1, "Jun", 90),
                     Packet::CreateRankingUserDataDirect(b, 2, "Mina", 80)};
    return Packet::CreateRankingPreviewServerDirect(b, 4, &rows);
  });
  // The player's own row is found by the name Mina, which Init() gave; the rows don't contain user
  // number 7.
  basketball.SetPreviewRanking(4, list->RankingList());
  EXPECT_EQ(basketball.MyRanking()->Score, 80);
  // A missing list leaves the earlier one in place, and so does a rank of -1 for the player's own
  // row.
  basketball.SetPreviewRanking(4, nullptr);
  EXPECT_EQ(basketball.GetRanking(ContentsRankingType::PreviewRanking)->size(), 2u);
  basketball.SetMyRanking(-1, 5);
  EXPECT_EQ(basketball.MyRanking()->Ranking, 2);
}

TEST_F(ModelTest, CraftingNeedsMoneyAndAFreeStation) {
  Init();
  auto& recipe = *DesignManager::Craft::GetRecipeDesign(1);
  EXPECT_FALSE(store().IsCraftable(1, recipe)) << "two crafts are under way";
  // Removing the finished craft frees a station, but the player's 18 gold are still 2 short of the
  // price. With 100 more the craft becomes possible.
  store().Crafts().Remove(2);
  EXPECT_FALSE(store().IsCraftable(1, recipe)) << "it costs 20 gold";
  store().Items().IncreaseCount(101, 100);
  EXPECT_TRUE(store().IsCraftable(1, recipe));
  EXPECT_FALSE(store().IsCraftable(0, recipe));
  EXPECT_FALSE(store().IsCraftable(3, recipe)) << "something is made there";
  // Goes just past the 20 that craft 3 had left, so it now counts as completed in place of the one
  // removed.
  content.player.Pass(21);
  EXPECT_EQ(store().Crafts().CompletedCount(), 1);
}
