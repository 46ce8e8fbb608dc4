// What other players see when somebody draws.
#include <gtest/gtest.h>

#include <set>

#include "net/schema/character.h"
#include "net/schema/drawing.h"
#include "rules/drawing/drawing.h"
#include "server/client.h"
#include "server/clock.h"
#include "support/full_disk.h"

using namespace Server;
using Game::DrawingMessage;
using Packet::CharacterActionType;

namespace {

void Act(Client& client, CharacterActionType type, int target) {
  client.Do([=](auto& builder) { return Packet::CreateCharacterActionClient(builder, type, target); });
}
auto LookStart(Client& client, int user) {
  return client.Ask<Packet::PictureDrawingLookStartServer>(
      [=](auto& builder) { return Packet::CreatePictureDrawingLookStartClient(builder, user); });
}
auto Look(Client& client, int user, int last) {
  return client.Ask<Packet::PictureDrawingLookServer>(
      [=](auto& builder) { return Packet::CreatePictureDrawingLookClient(builder, user, last); });
}
// Undo needs no other fields, yet it is listed as a message of the drawing, which is all these
// tests need. The server answers even when it refuses, so the result can be read without a null
// check.
bool Undo(Client& client) {
  DrawingMessage message{.Type = Game::DrawingCommandType::Undo};
  return client
      .Ask<Packet::PictureDrawingServer>(
          [&](auto& builder) { return Packet::CreatePictureDrawingClient(builder, message.Write(builder)); })
      ->Result();
}

}  // namespace

TEST(Drawings, CanBeWatchedAsLongAsTheyLast) {
  LocalServer server("content/remote");
  server.Do([&] {
    auto ann = Client::Enter(server, "ann"), bob = Client::Enter(server, "bob");
    int user = ann->UserIndex();
    EXPECT_FALSE(Undo(*ann)) << "nobody draws without a board";
    Act(*ann, CharacterActionType::PictureDrawing, -1);
    // Taking out the board isn't enough; watching works only after the start packet below.
    EXPECT_FALSE(LookStart(*bob, user)->Result()) << "she hasn't begun yet";
    ann->Do([](auto& builder) { return Packet::CreatePictureDrawingStartClient(builder, -1, 77); });
    auto start = LookStart(*bob, user);
    EXPECT_TRUE(start->Result());
    EXPECT_EQ(start->RandomSeed(), 77);
    EXPECT_EQ(start->LoadIndex(), -1);
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(Undo(*ann));
    // The number is the index of the last message already seen: -1 gets all three, 1 only the one
    // at index 2, and an index past the end none.
    EXPECT_EQ(Look(*bob, user, -1)->DrawingList()->size(), 3u);
    EXPECT_EQ(Look(*bob, user, 1)->DrawingList()->size(), 1u);
    EXPECT_EQ(Look(*bob, user, 1000)->DrawingList()->size(), 0u);
    Act(*ann, CharacterActionType::None, 0);
    EXPECT_FALSE(LookStart(*bob, user)->Result());
  });
}

TEST(Pictures, StayAsTheyWereWhenTheDiskIsFull) {
  LocalServer server("content/remote");
  server.Do([&] {
    auto ann = Client::Enter(server, "ann");
    auto save = [&](std::size_t thumbnail, std::size_t image) {
      std::vector<std::uint8_t> small(thumbnail), large(image);
      // Limits the disk only until the lambda returns, so the checks below run without it.
      FullDisk full(1000);
      return ann->Ask<Packet::PictureSaveServer>(
          [&](auto& builder) { return Packet::CreatePictureSaveClientDirect(builder, 3, &small, &large); });
    };
    // The sizes 1 and 2 mark this version, so later checks can tell it from the refused ones.
    EXPECT_TRUE(save(1, 2)->Name());
    auto sizeOf = [&](const std::string& name) {
      auto file = name + "_" + std::to_string(ann->UserIndex()) + "_3.png";
      return std::filesystem::file_size(server.Folder() / "pictures" / file);
    };
    // One file fits and the other doesn't, in both orders: neither may replace its old version
    // alone, or thumbnail and picture would no longer match.
    for (auto [thumbnail, image] : {std::pair(10, 5000), std::pair(5000, 10)}) {
      auto answer = save(std::size_t(thumbnail), std::size_t(image));
      ASSERT_TRUE(answer) << "the player has to start again";
      EXPECT_FALSE(answer->Name());
      EXPECT_EQ(sizeOf("picture_thumbnail"), 1u);
      EXPECT_EQ(sizeOf("picture"), 2u);
      EXPECT_FALSE(std::filesystem::exists(server.Folder() / "pictures/waiting")) << "takes room from smaller files";
    }
    EXPECT_TRUE(save(3, 4)->Name()) << "there is room for this one";
  });
}

TEST(Drawings, ThePainterIsNeverIdleForLong) {
  LocalServer server("content/remote");
  server.Populate();
  server.Do([&] {
    auto ann = Client::Enter(server, "ann");
    int painter = 0;
    for (auto& person : ann->HearAll<Packet::MoveInServerNotify>())
      if (person->ActionType() == CharacterActionType::PictureDrawing) painter = person->UserIndex();
    ASSERT_TRUE(painter);
    std::set<int> pictures;
    // last is the index of the newest message replayed in seen, and idle counts the seconds in
    // which there was nothing to watch.
    int seed = -1, last = -1, idle = 0;
    std::unique_ptr<Game::Drawing> seen;
    for (int second = 0; second < 900; ++second) {
      server.Time().Advance(1);
      auto look = LookStart(*ann, painter);
      idle += !look->Result();
      if (!look->Result()) continue;
      // A new seed means a new picture, so the replay starts from an empty one and asks for its
      // messages from the beginning.
      if (!seen || look->RandomSeed() != seed) {
        seed = look->RandomSeed();
        last = -1;
        seen = std::make_unique<Game::Drawing>(seed);
      }
      auto news = Look(*ann, painter, last);
      for (auto* info : *news->DrawingList()) {
        EXPECT_TRUE(seen->Simulate(DrawingMessage::Read(*info)));
        // Keeps pace with the server's index, or the next Look would bring messages again.
        ++last;
      }
      // Counts a picture once it has 32 messages; the set keeps it from counting again each
      // second.
      if (last > 30) pictures.insert(seed);
    }
    EXPECT_LT(idle, 60);
    EXPECT_GE(pictures.size(), 3u);
  });
}
