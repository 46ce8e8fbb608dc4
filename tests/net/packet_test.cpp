/*
 * Checks that packets keep their binary form and that damaged ones do no harm. The helpers at the
 * top each build one packet with known values, and BuildPacket turns them into bytes. The tests
 * then read these bytes either with the FlatBuffers compiler, through PacketTool, or with the
 * game's own Body, after Receive has wrapped them in a Payload. The expected numbers in the tests
 * repeat those in the helpers, so both have to change together.
 */
#include "net/packet.h"

#include <gtest/gtest.h>

#include "net/packet_extension.h"
#include "net/packet_lists.h"
#include "net/packet_tool.h"
#include "net/schema/packet.h"

using namespace Tavi;
using nlohmann::json;

namespace {

Payload Receive(std::vector<std::uint8_t> bytes) {
  return {std::make_shared<const std::vector<std::uint8_t>>(std::move(bytes)), 0};
}

// A packet with texts, and with lists of numbers, structs and tables.
auto UserInfo(PacketBuilder& builder) {
  std::vector<int> looks{11, 12};
  // 1LL << 40 doesn't fit into 32 bits, so a serial number that is cut short on the way would
  // show.
  std::vector<Packet::FurnitureInventoryInfo> furniture{{5, 1LL << 40}};
  std::vector<std::int64_t> worn{71, 72};
  // The styles have to be finished before the packet's own table is begun, as FlatBuffers can't
  // build one table inside another.
  std::vector styles{Packet::CreateStylePacketInfoDirect(builder, Packet::ContentsType::Basketball, 2, &worn)};
  std::vector<Packet::BeginningQuestInfo> quests{{3, 4, true}, {5, 0, false}};
  return Packet::CreateUserInfoServerDirect(builder, "미나", Packet::ContentsType::Main, -1, 90, &looks, &furniture,
                                            &styles, nullptr, nullptr, nullptr, nullptr, nullptr, &quests);
}

// The position is passed a second time as the velocity, which is why the test expects the same
// point for both.
auto Walk(PacketBuilder& builder) {
  auto position = PacketExtension::CreatePacketVector3({1, 2, 3});
  auto rotation = PacketExtension::CreatePacketVector4({0, 1, 0, 0});
  return Packet::CreateMoveClientNotify(builder, 7, 1234567890123, &position, true, &position, &rotation, 0.5f,
                                        Packet::MoveState::FreeFall);
}

auto Furnish(PacketBuilder& builder) {
  std::vector<std::int64_t> removed{8, 9};
  auto removeList = builder.CreateVector(removed);
  auto newList = CreateStructList<Packet::FurniturePosInfo>(builder, {{1, 100, 1, 2, 3, 14}, {2, 200, -4, 5, 6, 0}});
  return Packet::CreateHouseInteriorSettingClient(builder, removeList, newList);
}

// The colour is above the range of a signed 32-bit number: it has to be read back as 4278190335,
// not as a negative value.
auto Draw(PacketBuilder& builder) {
  std::vector<std::uint8_t> points{0};
  return Packet::CreatePictureDrawingClient(
      builder, Packet::CreatePictureDrawingInfoDirect(builder, 16, 0xff0000ff, 1.5f, 3, &points));
}

auto End(PacketBuilder& builder) {
  std::vector<Packet::BasketballResultStatPacketInfo> players{{1, 2, 3, 4, 5, 6, 7, 0, 0, true},
                                                              {2, 0, 0, 0, 0, 0, 0, 0, 0, false}};
  return Packet::CreateBasketballEndServerNotifyDirect(builder, -1, 21, 20, &players, 1000, -5);
}

// Reads everything but the furniture. The verifier doesn't check that structs with 64-bit numbers are aligned to eight
// bytes. Phones can read them all the same, but the sanitiser complains.
std::size_t ReadAll(const Packet::UserInfoServer& info) {
  // For the undamaged packet, the sum is 175: 6 bytes of name and -1 for the position make 5, the
  // looks add 11 + 12, the costumes 71 + 72 and the quests 4 + 0. The -1 wraps around as an
  // unsigned number, but the additions after it bring the sum back.
  std::size_t sum = ToText(info.Name()).size() + std::size_t(info.ContentsPosition());
  ForEach(info.AppearanceList(), [&](int look) { sum += std::size_t(look); });
  ForEach(info.StyleList(), [&](auto* style) {
    ForEach(style->CostumeSerialList(), [&](std::int64_t serial) { sum += std::size_t(serial); });
  });
  ForEach(info.BeginningQuestInfo(), [&](auto* quest) { sum += std::size_t(quest->Count()); });
  return sum;
}

}  // namespace

// The expected JSON only names fields that were written: lists passed as nullptr are left out.
// Structs are stored whole, so the second quest still shows its count of 0 and its false.
TEST(Packets, TheFlatBuffersCompilerReadsTheSameValues) {
  json point{{"x", 1.0}, {"y", 2.0}, {"z", 3.0}};
  struct {
    std::vector<std::uint8_t> bytes;
    const char* code;
    json body;
  } cases[] = {
      {BuildPacket(Packet::CreateUserInfoClient), "UserInfoClient", json::object()},
      {BuildPacket(UserInfo),
       "UserInfoServer",
       {{"name", "미나"},
        {"contents_position", -1},
        {"citizen_exp", 90},
        {"appearance_list", {11, 12}},
        {"furniture_inventory_list", {{{"furniture_index", 5}, {"furniture_serial_index", 1LL << 40}}}},
        {"style_list", {{{"contents_type", "Basketball"}, {"position", 2}, {"costume_serial_list", {71, 72}}}}},
        {"beginning_quest_info",
         {{{"quest_index", 3}, {"count", 4}, {"rewarded", true}},
          {{"quest_index", 5}, {"count", 0}, {"rewarded", false}}}}}},
      {BuildPacket(Walk),
       "MoveClientNotify",
       {{"user_index", 7},
        {"time_msec", 1234567890123},
        {"position", point},
        {"is_stop", true},
        {"velocity", point},
        {"rotation", {{"x", 0.0}, {"y", 1.0}, {"z", 0.0}, {"w", 0.0}}},
        {"anim_speed_rate", 0.5},
        {"state", "FreeFall"}}},
      {BuildPacket(Draw),
       "PictureDrawingClient",
       {{"drawing", {{"type", 16}, {"color", 0xff0000ff}, {"radius", 1.5}, {"random_index", 3}, {"pos_list", {0}}}}}},
  };
  PacketTool tool;
  for (auto& [bytes, code, body] : cases)
    EXPECT_EQ(tool.Read(bytes), (json{{"body_type", code}, {"body", body}})) << code;
}

TEST(Packets, AClientsListsOfStructsAreReversed) {
  // The payload is a temporary, so the test relies on the body to keep the bytes alive. Furnish
  // lists serial number 100 before 200, and here 200 comes first, while the plain numbers in the
  // remove list keep their order.
  auto request = Body<Packet::HouseInteriorSettingClient>(Receive(BuildPacket(Furnish)));
  ASSERT_EQ(request->FurnitureNewList()->size(), 2u);
  auto* first = request->FurnitureNewList()->Get(0);
  EXPECT_EQ(first->FurnitureSerialIndex(), 200);
  EXPECT_EQ(first->PosX(), -4);
  EXPECT_EQ(request->FurnitureNewList()->Get(1)->Direction(), 14);
  EXPECT_EQ(request->FurnitureRemoveList()->Get(0), 8);
  EXPECT_EQ(request->OtherFurnitureRemoveList(), nullptr);
}

TEST(Packets, ResultsOfAMatchAreFortyBytesApart) {
  auto end = Body<Packet::BasketballEndServerNotify>(Receive(BuildPacket(End)));
  // The nine numbers before the flag fill bytes 0 to 35, so the first player's true is at 36.
  // Three bytes of padding follow, and byte 40 is the low byte of the second player's first
  // number, 2.
  auto* stats = reinterpret_cast<const std::uint8_t*>(end->StatList()->Get(0));
  EXPECT_EQ(stats[36], 1);
  EXPECT_EQ(stats[40], 2);
  EXPECT_EQ(end->BuzzerBeaterUserIndex(), -1);
  EXPECT_EQ(end->RewardScore(), -5);
}

// Run under the sanitisers, this shows any byte that is read without having been verified.
TEST(Packets, DamagedBytesAreRefusedOrHarmless) {
  auto sound = BuildPacket(UserInfo);
  std::size_t refused = 0;
  for (std::size_t place = 0; place < sound.size(); ++place)
    for (int damage : {0x01, 0x04, 0x80, 0xff}) {
      auto bytes = sound;
      // XOR with a value other than 0 changes the byte each time, so no round tests the undamaged
      // packet. With four rounds per byte, the check below asks for more than a quarter of them to
      // be refused. The others may give wrong values, but any exception other than DamagedPacket
      // fails the test.
      bytes[place] ^= std::uint8_t(damage);
      try {
        ReadAll(*Body<Packet::UserInfoServer>(Receive(bytes)));
      } catch (const DamagedPacket&) {
        ++refused;
      }
    }
  EXPECT_GT(refused, sound.size());
  EXPECT_EQ(ReadAll(*Body<Packet::UserInfoServer>(Receive(sound))), 175u);

  for (std::size_t size = 0; size < sound.size(); ++size)
    EXPECT_THROW(Body<Packet::UserInfoServer>(Receive({sound.begin(), sound.begin() + long(size)})), DamagedPacket);
}

TEST(Packets, APacketMayLackItsBody) {
  PacketBuilder builder;
  // An offset of 0 leaves the body out. Without a code either, the code reads as 0. A code alone
  // can still be read, but asking for its body throws.
  auto nothing = Receive(FinishPacket(builder, 0, 0));
  EXPECT_EQ(ReadPacketCode(nothing), 0);
  builder.Clear();
  auto named = Receive(FinishPacket(builder, PacketCodeOf<Packet::UserInfoServer>(), 0));
  EXPECT_EQ(ReadPacketCode(named), 10);
  EXPECT_THROW(Body<Packet::UserInfoServer>(named), DamagedPacket);
}
