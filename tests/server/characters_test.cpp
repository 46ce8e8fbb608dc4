// How the server stores looks and clothes, and tells other players about them.
#include "server/features/characters.h"

#include <gtest/gtest.h>

#include "game/startup/account_manager.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "server/client.h"
#include "server/looks.h"
#include "server/purse.h"
#include "support/game.h"

using namespace Server;
using Tavi::PacketBuilder;

namespace {

// Item ids, except the last, which is a look. The first three are what a new character wears.
constexpr int Shirt = 303025, Jeans = 304017, Shoes = 307016, OtherHair = 2003;

struct CharactersTest : testing::Test {
  // The closure keeps the pointer and not the text, so pass literals. Look 99 isn't accepted:
  // after creation the list holds only 1001 and 2002.
  static auto Create(const char* name) {
    return [=](PacketBuilder& builder) {
      const std::vector<Packet::AppearancePacketInfo> looks{{1001, 0}, {2002, 0x112233}, {99, 0}};
      return Packet::CreateCharacterCreateClientDirect(builder, &looks, name);
    };
  }
  // Takes serials of owned pieces, not item ids, and copies them, so a temporary list will do.
  // Without a role it sets the clothes for the city.
  static auto Wear(const std::vector<std::int64_t>& serials, Role role = {}) {
    return [=](PacketBuilder& builder) {
      return Packet::CreateCharacterStyleChangeClientDirect(builder, role.contents, role.position, &serials);
    };
  }

  LocalServer server{"content/remote"};
};

}  // namespace

TEST_F(CharactersTest, ANewcomerTakesAFreeNameAndArrivesDressed) {
  server.Do([&] {
    auto ann = Client::Enter(server, "ann");
    // The answer is 2 for a name in use and 1 for success. A refused name leaves the account
    // without a character, so the same client can try again.
    EXPECT_EQ(ann->Ask<Packet::CharacterCreateServer>(Create("Mina"))->Result(), 2) << "she lives here";
    EXPECT_FALSE(HasCharacter(*ann->Owner()));
    auto created = ann->Ask<Packet::CharacterCreateServer>(Create("Ann"));
    EXPECT_EQ(created->Result(), 1);
    EXPECT_EQ(server.Users().Find(created->ConnectInfo()->AccessToken()->str())->way.place, Place());

    auto info = ann->Ask<Packet::UserInfoServer>([](PacketBuilder& b) { return Packet::CreateUserInfoClient(b); });
    EXPECT_EQ(info->Name()->str(), "Ann");
    EXPECT_EQ(std::vector(info->AppearanceList()->begin(), info->AppearanceList()->end()), (std::vector{1001, 2002}));
    EXPECT_EQ(info->ContentsPosition(), -1);
    ASSERT_EQ(info->StyleList()->size(), 1u);
    EXPECT_EQ(info->StyleList()->Get(0)->Position(), -1);
    EXPECT_EQ(ClothesOf(*ann->Owner(), {}), (std::vector{Shirt, Jeans, Shoes}));
    EXPECT_GT(info->CostumeInventoryList()->size(), 3u) << "something to try on";
  });
}

TEST(Newcomer, CreatesACharacterOnlyIfTheServiceAsksForIt) {
  for (bool isAsked : {false, true}) {
    PlayedGame game;
    // Has to be set before SignIn, as where the game goes after that depends on it.
    game.server.Do([&] { game.server.service.asksForCharacter = isAsked; });
    game.ReachTitle();
    game.SignIn();
    auto& next = Game::AccountManager::Instance().NextServerType;
    ASSERT_TRUE(game.WaitUntil([&] { return next != Packet::ServerTypeEnum::None; }));
    EXPECT_EQ(next, isAsked ? Packet::ServerTypeEnum::CharCreateScene : Packet::ServerTypeEnum::WorldServer);
    // If nobody asks, the service has already made a character for the account.
    game.server.Do([&] { EXPECT_EQ(HasCharacter(*game.server.Users().Login("guest-1001")), !isAsked); });
  }
}

TEST_F(CharactersTest, OthersSeeNewHairInItsColour) {
  server.Do([&] {
    auto ann = Client::Enter(server, "ann"), bob = Client::Enter(server, "bob");
    ann->Do(Create("Ann"));
    ann->Owner()->Of<Looks>().Own(OtherHair, 0x445566);
    // 2006 isn't owned. OtherHair takes the place of 2002, and its colour comes from what she
    // owns, since the request carries only ids.
    const std::vector wanted{OtherHair, 2006};
    EXPECT_TRUE(ann->Ask<Packet::CharacterAppearanceChangeServer>(
        [&](PacketBuilder& builder) { return Packet::CreateCharacterAppearanceChangeClientDirect(builder, &wanted); }));
    auto seen = bob->Hear<Packet::CharacterAppearanceChangeServerNotify>();
    ASSERT_EQ(seen->AppearanceList()->size(), 2u) << "hair that isn't owned is left out, the body stays";
    // The size is checked first because a map would hide a look that came twice.
    std::map<int, int> looks;
    for (auto* part : *seen->AppearanceList()) looks[part->AppearanceIndex()] = part->Color();
    EXPECT_EQ(looks, (std::map<int, int>{{1001, 0}, {OtherHair, 0x445566}}));
  });
}

TEST_F(CharactersTest, OthersOnlySeeTheClothesOfThePlayersCurrentRole) {
  server.Do([&] {
    auto ann = Client::Enter(server, "ann"), bob = Client::Enter(server, "bob");
    ann->Do(Create("Ann"));
    auto serial = [&](int id) { return ann->Owner()->Of<Purse>().SerialOf(id); };
    Role centre{Packet::ContentsType::Basketball, 4};
    EXPECT_EQ(ClothesOf(*ann->Owner(), centre).size(), 3u) << "as in the city, until another choice is made";
    EXPECT_TRUE(ann->Ask<Packet::CharacterStyleChangeServer>(Wear({serial(Shirt)}, centre)));
    // Ann is in the city, so what she wears as centre is stored but not announced.
    EXPECT_FALSE(bob->Hear<Packet::CharacterStyleChangeServerNotify>());
    EXPECT_EQ(ClothesOf(*ann->Owner(), centre).size(), 1u);

    // No role this time, so bob hears of it. 12345 is a serial she doesn't have and is dropped,
    // and the notice lists item ids instead of serials.
    EXPECT_TRUE(ann->Ask<Packet::CharacterStyleChangeServer>(Wear({serial(Jeans), 12345})));
    auto seen = bob->Hear<Packet::CharacterStyleChangeServerNotify>();
    ASSERT_EQ(seen->CostumeList()->size(), 1u);
    EXPECT_EQ(seen->CostumeList()->Get(0), Jeans);
  });
}
