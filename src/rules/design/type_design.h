// The enumerations that all design tables share, with their names and icons.
#pragma once
#include <string>
#include <utility>
#include <vector>

#include "net/schema/types.h"

namespace Game {

// Serves as a common scope for the enumerations and is never filled with data. Table columns are
// read into many of these enums by number, and text keys and file names are built from some, so
// values should be added without shifting the existing ones.
struct TypeDesign {
  using ContentsType = Packet::ContentsType;
  using MatchingContentsType = Packet::MatchingContentsType;

  // Gold stands before Gem, and the order of offers in GetCostumeGoods rests on that. Max isn't a
  // type but the end of the list, here 9.
  enum class ItemMainType { None, Gold, Gem, Costume, Vehicle, Tools, RawMaterials, Furniture, WallAndFloor, Max };
  struct ItemSubType {
    enum class ToolsType { None, Drawing, Max };
    enum class RawMaterialsType { None, Normal, Max };
    // A player has several purses for the same currency. Paying empties them in this order.
    static constexpr int GoldTypeConsumeOrder[] = {2, 3, 1};
    // With 30 in purse 2 and 15 in purse 3, a price of 50 takes both and then 5 from purse 1.
    static constexpr int GemTypeConsumeOrder[] = {2, 3, 1};
  };
  enum class ItemGrade { Common, Uncommon, Rare, Epic, Luxury, Max };
  // Enable is 0 here and in the trade and stack types below, so a zeroed field means that the
  // action is allowed.
  enum class ItemSellType { Enable, Disable };
  enum class SellPriceItemType { None };
  enum class ItemTradeType { Enable, Disable };
  enum class ItemStackType { Enable, Disable };

  enum class ContentsPosition {
    // None is -1, as 0 is already a real position. A zeroed field therefore means
    // BasketBall_PointGuard and not "no position".
    None = -1,
    BasketBall_PointGuard,
    BasketBall_ShootingGuard,
    BasketBall_SmallFoward,
    BasketBall_PowerFoward,
    BasketBall_Center
  };
  enum class MatchingMode {
    Team_1on0,
    Team_2on0,
    Team_3on0,
    Team_1on1,
    Team_2on2,
    Team_3on3,
    // The solo modes run from 10 to 15, so 6 to 9 name no mode, and a loop over the numbers from
    // first to last would meet that gap.
    Solo_1 = 10,
    Solo_2,
    Solo_3,
    Solo_4,
    Solo_5,
    Solo_6
  };

  enum class CostumeType { Head, Glass, Beard, Top, Bottoms, Onepiece, Socks, Shoes, Back, Glove, End };
  // Starts at 1, so a value-initialised field names no part. Colour goods of the beauty shop carry
  // this number in their key column. End is 8, one past Nose.
  enum class AppearanceType { Body = 1, Hair, Eyebrow, Eye, Mouth, Skin, Nose, End };
  // Decides how the beauty shop reads the key of a row: as an appearance design's id or as an
  // AppearanceType.
  enum class BeautyShopGoodsType { CharacterAppearance = 1, Color };
  // The area_id column of the kiosk table holds these numbers, and the kiosk goods are grouped by
  // them.
  enum class KioskShopAreaType { Sports = 1, EverydayWear, Fashion, Accessory };
  enum class SocialMotionCategory { All, Greeting, Emotion, Reaction, Special };

  // 0 is no kind of tutorial, and LoadTutorials throws for anything but these two.
  enum class TutorialUIType { Dialogue = 1, Image };
  enum class QuestMissionType { ShopUse = 1, BeginningQuestDone, ContentsPlay };
  enum class QuestMissionParam { BeautyShop = 1, CostumeShop };

  enum class CraftStationType { Personal, Tower };
  // Here All is 0 and NotUse is -1, so a zeroed field doesn't mean "not used".
  enum class CraftChargeType { NotUse = -1, All, CostPirceId_01, CostPirceId_02 };
  enum class CraftCondition { None, Deny, Close, Prefect, Enough, Easy };

  // House stands apart at 99; the numbers from 6 to 98 name no group.
  enum class HouseGroupType { Standard = 1, Premium, Prestige, Grand, Royal, House = 99 };
  enum class FurnitureInstallType { None, Floor, Wall };
  // The numbers don't agree with FurnitureDirection: Forward is 1 here and 0 there, so one must
  // not be cast to the other.
  enum class FurnitureWallNormal { Up, Forward, Back, Right, Left };
  // The values go round in eighths of a turn, first towards the right: BackRight is 3, which makes
  // 3 * 45 = 135 degrees from Forward.
  enum class FurnitureDirection { Forward, ForwardRight, RIght, BackRight, Back, BackLeft, Left, ForwardLeft };
  enum class FurnitureAnimationType { None, JumpSit, JumpBed, Walk };
  enum class FurnitureCategoryMainType { All, Furniture, Life, Deco, WallAndFloor };
  // The tens digit is the FurnitureCategoryMainType: Bath is 17, and 17 / 10 = 1 is Furniture;
  // Tile is 42, and 4 is WallAndFloor. A new subtype has to stay within its ten.
  enum class FurnitureCategorySubType {
    All,
    Bed = 11,
    Chair,
    Table,
    Cabinet,
    HomeAppliance,
    Kitchen,
    Bath,
    Instrument = 21,
    Exercise,
    WallDeco = 31,
    FloorDeco,
    Vase,
    Window = 41,
    Tile,
    WallPaper,
    Partition
  };

  enum class BasketBallShootType {
    ThreeUnstable,
    Three,
    Middle,
    Dunk,
    Layup,
    BottomUnstable,
    Bottom,
    LayupUnstableLeft,
    LayupUnstableRight
  };
  enum class BasketBallShootMoveType { None, ToRim, Backward, DiagonalLeft, DiagonalRight };
  enum class BasketBallBlockReactionType { None, Jump, Dunk };
  enum class BasketBallReboundType { Left, Right, Back };
  // None is -1 because Normal takes 0, so a zeroed field reads as Normal.
  enum class BasketBallStealTiming { None = -1, Normal, OverReceive, ShootFakeExit };

  // The stats come in three blocks, from 100, 110 and 120. A new stat belongs at the end of its
  // block, or those after it shift.
  enum class CharacterStatType {
    None,
    BasketBall_Shoot_Dunk = 100,
    BasketBall_Shoot_Layup,
    BasketBall_Shoot_Bottom,
    BasketBall_Shoot_Middle,
    BasketBall_Shoot_3Point,
    BasketBall_Steal = 110,
    BasketBall_Blocking,
    BasketBall_Defense,
    BasketBall_Rebound = 120,
    BasketBall_Power,
    BasketBall_Dribble,
    BasketBall_Pass,
    BasketBall_Jump,
    BasketBall_Speed
  };
  // These numbers overlap with CharacterStatType but mean other things: 110 is BasketBall_Steal
  // there and BasketBall_Shoot_3Point_Success here. The two must be kept apart wherever they
  // travel as plain integers.
  enum class CharacterStatDetailType {
    None,
    BasketBall_Shoot_Dunk_Success = 100,
    BasketBall_Shoot_Dunk_Blocking_Resist,
    BasketBall_Shoot_Dunk_Trigger,
    BasketBall_Shoot_Layup_Success,
    BasketBall_Shoot_Layup_Blocking_Resist,
    // 105 is skipped, so this number has to be written out; the values after it count on from here
    // up to 111.
    BasketBall_Shoot_Bottom_Success = 106,
    BasketBall_Shoot_Bottom_Blocking_Resist,
    BasketBall_Shoot_Middle_Success,
    BasketBall_Shoot_Middle_Blocking_Resist,
    BasketBall_Shoot_3Point_Success,
    BasketBall_Shoot_3Point_Blocking_Resist,
    BasketBall_Steal_Success = 121,
    BasketBall_Steal_Speed,
    BasketBall_Blocking_Success,
    BasketBall_Blocking_Strong,
    BasketBall_Defense_Success,
    BasketBall_Defense_AnkleBreak_Resist,
    BasketBall_Rebound_Priority = 130,
    BasketBall_Power,
    BasketBall_Dribble_Speed,
    BasketBall_Dribble_Penetration_Speed,
    BasketBall_Dribble_Steal_Resist,
    BasketBall_Dribble_AnkleBreak_Success,
    BasketBall_Pass_Over_Distance,
    BasketBall_Pass_Over_Loose_Resist,
    BasketBall_Pass_Speed,
    BasketBall_Jump_ShootRange = 140,
    BasketBall_Speed_Dribble,
    BasketBall_Speed_Loose,
    BasketBall_Speed_DefenseFar,
    // 144 is skipped as well, which puts this value at 145 rather than right after DefenseFar's
    // 143.
    BasketBall_Speed_DefenseNear = 145,
    BasketBall_Pass_Over_Unstable = 151,
    BasketBall_Blocking_Time_Begin,
    BasketBall_Blocking_Time_End,
    BasketBall_Blocking_Distance,
    BasketBall_Blocking_Angle
  };

  // The first and the last position, or `None` for both.
  static std::pair<ContentsPosition, ContentsPosition> GetContentsPositionRange(ContentsType contentsType);
  // One less than the number of positions: callers only check whether it is 0.
  static int GetContentsPositionCount(ContentsType contentsType);
  // These two throw for contents without matches.
  static MatchingContentsType GetMatchingType(ContentsType contentsType);
  static std::vector<MatchingMode> GetMatchingModes(ContentsType contentsType);

  static std::string GetContentsName(ContentsType contentsType);
  static std::string GetContentsPositionName(ContentsType contentsType, ContentsPosition contentsPosition);
  static std::string GetMatchingModeName(MatchingMode mode);
  static std::string GetContentsPositionIconPath(ContentsType contentsType, ContentsPosition contentsPosition);
  static std::string GetContentsPositionUIIconPath(ContentsType contentsType, ContentsPosition contentsPosition);
  static std::string GetContentsPositionPreviewAnimationPath(ContentsType contentsType,
                                                             ContentsPosition contentsPosition, bool isSelectPosition);

  static bool IsChestPass(Packet::BasketballPassType passType);
  static bool IsOverUnstablePassReceive(Packet::BasketballReceiveType type);
};

}  // namespace Game
