// The packets' wire format, as the servers speak it. A change of the schema that others couldn't read fails here.
#include <flatbuffers/reflection.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <sstream>

#include "engine/files.h"
#include "net/packet.h"
#include "net/schema/packet.h"

using nlohmann::json;
using reflection::BaseType;

namespace {

// All bodies by their code, from 1 on, and the types of their slots; "-" is a slot that this client leaves alone.
constexpr const char* Bodies = R"(
MoveClientNotify int long Vector3 bool Vector3 Vector4 float MoveState
MoveServerNotify int long Vector3 bool Vector3 Vector4 float MoveState
MoveInServerNotify int string - Vector3 - - Vector4 float MoveState [AppearancePacketInfo] [int] CharacterActionType long int
MoveOutServerNotify int
UserLoginClient
UserLoginServer
UserConnectVerifyClient string
UserConnectVerifyServer ClientConnectInfo bool
UserInfoClient
UserInfoServer string ContentsType int int [int] [FurnitureInventoryInfo] [StylePacketInfo] [CostumeInventoryPacketInfo] [AppearancePacketInfo] [int] [ItemInfo] [int] [BeginningQuestInfo] [PictureInfo] [InventorySlot] [CraftInfo]
UserConnectDoneClient
UserConnectDoneServer long
CharacterCreateClient [AppearancePacketInfo] string
CharacterAppearanceChangeClient [int]
CharacterAppearanceChangeServerNotify int [AppearancePacketInfo]
CharacterAppearanceChangeServer
ServerMoveClient ServerTypeEnum int
ServerMoveServer int ClientConnectInfo
MatchingWaitingCancelClient
MatchingWaitingCancelServer bool
BasketballInitServerNotify [int] [int] BasketballReEnterRecordInfo bool
BasketballPlayResetServerNotify [PlayerPosInfo] int int int int [BotTargetListMap]
BasketballShootClientNotify int Vector3 int int Vector3 float float int bool int
BasketballShootServerNotify int Vector3 int int Vector3 float float int int float int int BasketballMarkTypeEnum -
BasketballShootFakeClientNotify int bool
BasketballShootFakeServerNotify int bool
BasketballGoalServerNotify int int int bool bool int
BasketballCatchLooseBallClientNotify int bool
BasketballCatchLooseBallServerNotify int bool bool
BasketballBlockingClientNotify int bool bool bool Vector3 Vector3
BasketballBlockingServerNotify int bool bool bool Vector3 Vector3 -
BasketballReboundClientNotify int bool float int
BasketballReboundServerNotify int bool float int
BasketballReboundResultServerNotify int bool
BasketballPoseChangeClientNotify int BasketballPose
BasketballPoseChangeServerNotify int BasketballPose
BasketballPassClientNotify int int BasketballPassType BasketballReceiveType Vector3 float float bool
BasketballPassServerNotify int int BasketballPassType BasketballReceiveType Vector3 float float bool bool -
BasketballEndServerNotify int int int [BasketballResultStatPacketInfo] int int
UserErrorCloseServerNotify PacketErrorCode
UserHeartBeatClient int
UserHeartBeatServer
UserReconnectClient string int
UserReconnectServer int
BasketballStealClientNotify int int bool int bool float Vector3 Vector3
BasketballStealServerNotify int bool bool bool float Vector3 Vector3
BasketballKnockBackClientNotify int bool BasketballKnockBackType
BasketballKnockBackServerNotify int BasketballKnockBackType
BasketballPenetrationClientNotify int float
BasketballPenetrationServerNotify int float
BasketballPenetrationMoveClientNotify int bool bool bool
BasketballPenetrationMoveServerNotify int bool bool bool
BasketballAnkleBreakClientNotify int int float bool bool
BasketballAnkleBreakServerNotify int int float bool bool
BasketballErrorServerNotify int
BasketballScreenClientNotify int bool
BasketballScreenServerNotify int bool
BasketballScreenFailClientNotify int int
BasketballScreenFailServerNotify int int
BasketballScreenCollisionClientNotify int bool
BasketballScreenCollisionServerNotify int bool
UserBasketballInfoClient
UserBasketballInfoServer
MatchingRequestClient MatchingContentsType int int
MatchingRequestServer ClientConnectInfo
CharacterStyleChangeClient ContentsType int [long]
CharacterStyleChangeServer
CharacterStyleChangeServerNotify int [int]
GMCommandClient GmCommandType
GMCommandServer int
BasketballPivotRotationClientNotify int BasketballPivotRotationType
BasketballPivotRotationServerNotify int BasketballPivotRotationType
BasketballPostupAttackClientNotify int bool bool
BasketballPostupAttackServerNotify int bool bool
BasketballPostupDefendClientNotify int int bool
BasketballPostupDefendServerNotify int int bool
BasketballPostupActionClientNotify int int BasketballPostupActionType Vector3
BasketballPostupActionServerNotify int int BasketballPostupActionType Vector3
BasketballTimeOverServerNotify BasketballTimeStopTypeEnum
BasketballAttackTimeClearServerNotify bool bool
BasketballBallClearClientNotify int
BasketballBallClearServerNotify
BasketballBoxoutClientNotify int bool
BasketballBoxoutServerNotify int bool
CostumeShoppingBasketBuyClient [int]
CostumeShoppingBasketBuyServer [CostumeInventoryPacketInfo]
BasketballInterceptClient int int int Vector3 BasketballInterceptType Vector3 Vector3
BasketballInterceptServer bool
BasketballInterceptServerNotify int bool int int Vector3 BasketballInterceptType Vector3 Vector3
BasketballPassRequestClientNotify int
BasketballPassRequestServerNotify int
UserInitPositionClientNotify Vector3 Vector4
BeautyShopBuyClient [BeautyShopBuyInfo]
BeautyShopBuyServer
CharacterActionClient CharacterActionType long
CharacterActionServer bool
CharacterActionServerNotify int CharacterActionType long int
UserContentsInitServerNotify ContentsType [UserStatInitInfo]
BasketballMarkClient int int
BasketballMarkServer bool
BasketballMarkServerNotify int int
VehicleShopBuyClient int
VehicleShopBuyServer
TutorialDoneClient int
TutorialDoneServer
BeginningQuestRewardClient int
BeginningQuestRewardServer
RacingInitServerNotify [RacingPlayerInitInfo]
BasketballCatchLooseBallDivingClientNotify int bool
BasketballCatchLooseBallDivingServerNotify int bool
UserChatConnectVerifyClient string
UserChatConnectVerifyServer
UserChatClient string
UserChatServer
UserChatNotifyServer int int string string
CharacterCreateServer int ClientConnectInfo
HouseInfoClient
HouseInfoServer [CellInfo] [CellInfo] - [FurniturePosInfo]
HouseInteriorSettingClient [long] [FurniturePosInfo] [long] [OtherFurniturePosInfo]
HouseInteriorSettingServer
BasketballMatchingRequestClient int int
BasketballMatchingRequestServer bool
BasketballMatchingResponseServerNotify [BasketballMatchingUserInfo]
BasketballMatchingCancelClient
BasketballMatchingCancelServer bool
BasketballMatchingPositionChangeClient int
BasketballMatchingPositionChangeServer bool
BasketballMatchingPositionChangeServerNotify int int [int]
BasketballMatchingReadyClient bool
BasketballMatchingReadyServer bool
BasketballMatchingReadyServerNotify int bool
BasketballMatchingReadyOutClient
BasketballMatchingReadyOutServer bool
BasketballMatchingReadyOutServerNotify int string
BasketballMatchingDoneServerNotify ClientConnectInfo
RankingPreviewClient RankingContentsType long
RankingPreviewServer long [RankingUserData]
RankingClient RankingContentsType long
RankingServer long [RankingUserData]
RankingUserServerNotify RankingContentsType int int
PictureSaveClient int [ubyte] [ubyte]
PictureSaveServer - string
PictureDrawingStartClient int int
PictureDrawingStartServer bool
PictureDrawingClient PictureDrawingInfo
PictureDrawingServer bool
PictureDrawingLookStartClient int
PictureDrawingLookStartServer bool int int
PictureDrawingLookClient int int
PictureDrawingLookServer bool - [PictureDrawingInfo]
ServerMoveServerNotify ServerTypeEnum
ContentsAISettingServerNotify [int]
MyRankingClient RankingContentsType
MyRankingServer int int
InventorySlotUpgradeClient int
InventorySlotUpgradeServer
CraftStartClient int int int
CraftStartServer
CraftImmediatelyDoneClient int int
CraftImmediatelyDoneServer
CraftCancelClient int
CraftCancelServer
CraftDoneClient int
CraftDoneServer [long]
HouseFurnitureBuyClient [int]
HouseFurnitureBuyServer [FurnitureInventoryInfo]
HouseCellBuyClient int [CellInfo] [long] [long]
HouseCellBuyServer
HouseCellSettingClient [CellInfo] [CellInfo] [long] [long]
HouseCellSettingServer
HouseFurnitureOnOffSettingClient
HouseFurnitureOnOffSettingServer
HouseFurnitureOnOffSettingServerNotify
HouseFurnitureOnOffClient
HouseFurnitureOnOffServer
HouseFurnitureOnOffServerNotify
HouseChangeWarpRequestServerNotify [CellInfo] [CellInfo] - [FurniturePosInfo]
HouseChangeWarpClient
HouseChangeWarpServer
HouseChangeWarpServerNotify
LandListInfoClient
LandListInfoServer [LandInfo] [BuildingFloorInfo]
LandOwnedCheckClient
LandOwnedCheckServer
LandUpdateListServerNotify [LandInfo] [BuildingFloorInfo]
LandSpecInfoClient int
LandSpecInfoServer int string [int]
LandBuildingChangeClient int int bool
LandBuildingChangeServer bool
BuildingInfoClient
BuildingInfoServer int string bool [CellInfo] [CellInfo] - [FurniturePosInfo] - bool
BuildingFloorSettingClient string bool
BuildingFloorSettingServer bool
BuildingFurnitureBuyClient [int]
BuildingFurnitureBuyServer [FurnitureInventoryInfo]
BuildingInteriorSettingClient [long] [FurniturePosInfo] [long] [OtherFurniturePosInfo]
BuildingInteriorSettingServer bool
BuildingCellBuyClient int [CellInfo] [long] [long]
BuildingCellBuyServer bool
BuildingCellSettingClient [CellInfo] [CellInfo] [long] [long]
BuildingCellSettingServer bool
BuildingFurnitureOnOffSettingClient
BuildingFurnitureOnOffSettingServer
BuildingFurnitureOnOffSettingServerNotify
BuildingFurnitureOnOffClient
BuildingFurnitureOnOffServer
BuildingFurnitureOnOffServerNotify
BuildingChangeWarpRequestServerNotify [CellInfo] [CellInfo] - [FurniturePosInfo]
BuildingChangeWarpClient
BuildingChangeWarpServer
BuildingChangeWarpServerNotify
BuildingOwnedChangeServerNotify int
BetaReferralCodeCheckClient
BetaReferralCodeCheckServer bool string
BetaReferralCodeClient string
BetaReferralCodeServer int
BetaEventPointInfoClient
BetaEventPointInfoServer int int int int
BetaEventPointGetClient
BetaEventPointGetServer int int int int int
BetaEventPointContentsGetServerNotify int int
)";

// Tables inside bodies.
constexpr const char* InnerTables = R"(
ClientConnectInfo string int string
StylePacketInfo ContentsType int [long]
InventorySlot int int
PictureInfo int string
BuildingFloorInfo int int string bool
RankingUserData int string int
PictureDrawingInfo byte uint float int [ubyte]
UserStatInitInfo int int [PairPacket]
BasketballReEnterRecordInfo int int int int int int int
BotTargetListMap int [int]
BasketballMatchingUserInfo int int [AppearancePacketInfo] [int] string
)";

// Size/alignment, then each member with its place.
constexpr const char* Structs = R"(
Vector3 12/4: float@0 float@4 float@8
Vector4 16/4: float@0 float@4 float@8 float@12
AppearancePacketInfo 8/4: int@0 int@4
BeautyShopBuyInfo 8/4: int@0 int@4
PairPacket 8/4: int@0 int@4
ItemInfo 8/4: int@0 int@4
CellInfo 2/1: byte@0 byte@1
FurniturePosInfo 24/8: int@0 long@8 byte@16 byte@17 byte@18 byte@19
OtherFurniturePosInfo 24/8: int@0 long@8 byte@16 byte@17
FurnitureInventoryInfo 16/8: int@0 long@8
CostumeInventoryPacketInfo 16/8: int@0 long@8
LandInfo 12/4: int@0 int@4 int@8
BeginningQuestInfo 12/4: int@0 int@4 bool@8
CraftInfo 24/4: int@0 int@4 int@8 int@12 int@16 int@20
BasketballResultStatPacketInfo 40/4: int@0 int@4 int@8 int@12 int@16 int@20 int@24 int@28 int@32 bool@36
PlayerPosInfo 8/4: int@0 int@4
RacingPlayerInitInfo 8/4: int@0 int@4
)";

std::vector<std::string> Lines(const char* text) {
  std::vector<std::string> lines;
  std::istringstream all(text);
  for (std::string line; std::getline(all, line);)
    if (!line.empty()) lines.push_back(line);
  return lines;
}

// The `flatc` tool on the schema's root file, writing into a folder of its own.
struct SchemaTest : testing::Test {
  SchemaTest() { std::filesystem::create_directories(folder); }
  ~SchemaTest() override { std::filesystem::remove_all(folder); }

  std::string Compile(const std::string& options, const std::string& result, const std::string& input = "") {
    auto command = "flatc " + options + " -o " + folder.string() + " src/net/schema/packet.fbs " + input;
    EXPECT_EQ(std::system(command.c_str()), 0) << command;
    return Engine::ReadFile(folder / result).value_or("");
  }

  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("schema" + std::to_string(getpid()));
};

struct CompiledSchema {
  explicit CompiledSchema(std::string compiled) : bytes(std::move(compiled)) {
    flatbuffers::Verifier verifier(reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size());
    if (!reflection::VerifySchemaBuffer(verifier)) throw std::runtime_error("flatc wrote no schema");
    schema = reflection::GetSchema(bytes.data());
  }

  static std::string Short(const flatbuffers::String* name) { return name->str().substr(name->str().rfind('.') + 1); }

  std::string TypeName(BaseType type, int index) const {
    if (type == BaseType::Obj) return Short(schema->objects()->Get(unsigned(index))->name());
    if (index >= 0) return Short(schema->enums()->Get(unsigned(index))->name());
    switch (type) {
      case BaseType::Bool:
        return "bool";
      case BaseType::Byte:
        return "byte";
      case BaseType::UByte:
        return "ubyte";
      case BaseType::Int:
        return "int";
      case BaseType::UInt:
        return "uint";
      case BaseType::Long:
        return "long";
      case BaseType::Float:
        return "float";
      case BaseType::String:
        return "string";
      default:
        return reflection::EnumNameBaseType(type);
    }
  }

  std::string TypeOf(const reflection::Field& field) const {
    auto& type = *field.type();
    if (field.deprecated()) return "-";
    if (type.base_type() == BaseType::Vector) return "[" + TypeName(type.element(), type.index()) + "]";
    return TypeName(type.base_type(), type.index());
  }

  std::string Describe(const reflection::Object& object) const {
    std::vector<const reflection::Field*> fields(object.fields()->size());
    for (auto* field : *object.fields()) fields.at(field->id()) = field;
    std::string text = Short(object.name());
    if (object.is_struct())
      text += " " + std::to_string(object.bytesize()) + "/" + std::to_string(object.minalign()) + ":";
    for (auto* field : fields)
      text += " " + TypeOf(*field) + (object.is_struct() ? "@" + std::to_string(field->offset()) : "");
    return text;
  }

  std::string bytes;
  const reflection::Schema* schema;
};

template <class List>
auto* Named(const List& list, const std::string& name) {
  for (auto* each : list)
    if (each->name()->str() == "Packet." + name) return each;
  throw std::runtime_error("the schema has no " + name);
}

std::string FirstWord(const std::string& line) { return line.substr(0, line.find(' ')); }

template <class F>
auto Sent(F build, std::vector<std::uint8_t>& bytes) {
  bytes = Tavi::BuildPacket(build);
  return Tavi::Body<Tavi::BodyBuiltBy<F>>({std::make_shared<const std::vector<std::uint8_t>>(bytes), 0});
}

}  // namespace

TEST_F(SchemaTest, EveryPacketHasItsCodeAndItsSlots) {
  CompiledSchema compiled(Compile("--binary --schema", "packet.bfbs"));
  auto* codes = Named(*compiled.schema->enums(), "PacketCode")->values();
  auto bodies = Lines(Bodies);
  ASSERT_EQ(codes->size(), bodies.size() + 1);
  for (unsigned code = 1; code < codes->size(); ++code) {
    auto* value = codes->Get(code);
    EXPECT_EQ(value->value(), code);
    EXPECT_EQ(value->name()->str(), FirstWord(bodies[code - 1]));
    EXPECT_EQ(Tavi::PacketName(int(code)), FirstWord(bodies[code - 1]));
    auto* table = compiled.schema->objects()->Get(unsigned(value->union_type()->index()));
    EXPECT_EQ(compiled.Describe(*table), bodies[code - 1]) << "code " << code;
  }
}

TEST_F(SchemaTest, InnerTablesAndStructsLieAsOthersReadThem) {
  CompiledSchema compiled(Compile("--binary --schema", "packet.bfbs"));
  for (auto* text : {InnerTables, Structs})
    for (auto& line : Lines(text)) {
      EXPECT_EQ(compiled.Describe(*Named(*compiled.schema->objects(), FirstWord(line))), line);
    }
}

TEST_F(SchemaTest, OtherToolsReadTheSameBytes) {
  using namespace Packet;
  std::vector<std::uint8_t> bytes;
  auto decoded = [&] {
    Engine::WriteFile(folder / "sent.bin", std::string(bytes.begin(), bytes.end()));
    return json::parse(
        Compile("--json --strict-json --raw-binary", "sent.json", "-- " + (folder / "sent.bin").string()));
  };

  auto empty = Sent([](auto& builder) { return CreateUserInfoClient(builder); }, bytes);
  EXPECT_TRUE(empty);
  EXPECT_EQ(decoded(), json::parse(R"({"body_type": "UserInfoClient", "body": {}})"));

  // Numbers, an enumeration and structs inside the table.
  const Vector3 position(1, 2.5f, -3);
  const Vector4 rotation(0, 0.5f, 0, 1);
  auto move = Sent(
      [&](auto& builder) {
        return CreateMoveServerNotify(builder, 7, 1LL << 40, &position, true, nullptr, &rotation, 0.25f,
                                      MoveState::Jump);
      },
      bytes);
  EXPECT_EQ(move->TimeMsec(), 1LL << 40);
  EXPECT_EQ(move->Position()->Z(), -3);
  EXPECT_EQ(move->Velocity(), nullptr);
  EXPECT_EQ(move->State(), MoveState::Jump);
  EXPECT_EQ(decoded(), json::parse(R"({"body_type": "MoveServerNotify", "body": {
    "user_index": 7, "time_msec": 1099511627776, "position": {"x": 1.0, "y": 2.5, "z": -3.0}, "is_stop": true,
    "rotation": {"x": 0.0, "y": 0.5, "z": 0.0, "w": 1.0}, "anim_speed_rate": 0.25, "state": "Jump"}})"));

  // A text, lists of numbers, of structs and of tables.
  auto user = Sent(
      [](auto& builder) {
        std::vector<int> worn{5, 6};
        std::vector<long> serials{1LL << 33};
        std::vector<FurnitureInventoryInfo> furniture{{3, 1LL << 34}, {4, 9}};
        std::vector<flatbuffers::Offset<StylePacketInfo>> styles{
            CreateStylePacketInfoDirect(builder, ContentsType::Basketball, 2, &serials)};
        return CreateUserInfoServerDirect(builder, "나비", ContentsType::Main, -1, 0, &worn, &furniture, &styles);
      },
      bytes);
  EXPECT_EQ(user->Name()->str(), "나비");
  EXPECT_EQ(user->AppearanceList()->Get(1), 6);
  EXPECT_EQ(user->FurnitureInventoryList()->Get(1)->FurnitureSerialIndex(), 9);
  EXPECT_EQ(user->StyleList()->Get(0)->CostumeSerialList()->Get(0), 1LL << 33);
  EXPECT_EQ(decoded(), json::parse(R"({"body_type": "UserInfoServer", "body": {
    "name": "나비", "contents_position": -1, "appearance_list": [5, 6],
    "furniture_inventory_list": [{"furniture_index": 3, "furniture_serial_index": 17179869184},
                                 {"furniture_index": 4, "furniture_serial_index": 9}],
    "style_list": [{"contents_type": "Basketball", "position": 2, "costume_serial_list": [8589934592]}]}})"));

  // A table inside the table.
  auto world = Sent(
      [](auto& builder) {
        return CreateServerMoveServer(builder, 1, CreateClientConnectInfoDirect(builder, "10.0.0.1", 7000, "token"));
      },
      bytes);
  EXPECT_EQ(world->ConnectInfo()->Port(), 7000);
  EXPECT_EQ(decoded(), json::parse(R"({"body_type": "ServerMoveServer", "body": {
    "result": 1, "connect_info": {"ip": "10.0.0.1", "port": 7000, "access_token": "token"}}})"));
}
