// New players create a character, and arrive in the city as exactly that person.
#include <gtest/gtest.h>

#include <map>

#include "core/scene_startup.h"
#include "engine/log.h"
#include "engine/random.h"
#include "game/character/character_object_default.h"
#include "game/character/look/character_appearance.h"
#include "game/character/screens/ui_user_name_input.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "net/schema/character.h"
#include "net/schema/packet.h"
#include "net/schema/social.h"
#include "server/looks.h"
#include "server/room.h"
#include "support/game.h"
#include "support/other_tables.h"
#include "ui/ui_ids.h"

using namespace Game;
using Tavi::UIUserType;
using Looks = std::map<int, Engine::Color>;

namespace {

// Maps the number of each worn design to its colour. The map sorts by number, so two looks are
// equal regardless of the order in which the pieces were put on.
Looks LooksOf(UserModel& user) {
  Looks looks;
  for (auto& item : user.AppearanceEquipModel.Get()) looks[item->Design->Id] = item->Color;
  return looks;
}

// Takes the device as a parameter so that a derived fixture can supply one with other tables. The
// server is told to ask for a character before any test signs in, and is given residents, one of
// whom has a name that a test tries to take.
struct NewcomerTest : testing::Test {
  explicit NewcomerTest(const std::shared_ptr<Device>& device = std::make_shared<Device>()) : game(device) {
    game.server.Do([&] { game.server.service.asksForCharacter = true; });
    game.server.Populate();
  }

  void ReachCreation() {
    game.ReachTitle();
    game.SignIn();
    SkipCode();
  }
  // Declines to enter a code, confirms that, and waits for the creation screen. Tests call it
  // directly when they have reached the code screen by another way than ReachCreation.
  void SkipCode() {
    ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("m_skipButton"); }));
    game.Tap("m_skipButton");
    ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("buttonYes"); }));
    game.Tap("buttonYes");
    ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("m_buttonConfirm"); }));
    game.Pass(0.5);
  }
  // Reads the look from the model of the character in the preview, so it shows what the player
  // sees before anything is sent.
  Looks Chosen() { return LooksOf(*game.See("m_panelCharacterPreview").GetInTree<CharacterObjectDefault>()->Model()); }
  void EnterName(const std::string& name) {
    game.Tap("inputField");
    game.Type(name);
    game.Frame();
    game.Tap("buttonConfirm");
  }

  PlayedGame game;
};

// The order of the bases matters: OtherTables comes first, so its folder exists when the device
// for NewcomerTest is made from it.
struct NewcomerWithOtherTables : OtherTables, NewcomerTest {
  NewcomerWithOtherTables() : NewcomerTest(std::make_shared<Device>(folder)) {}
};

}  // namespace

TEST_F(NewcomerTest, CreatesACharacterAndArrivesAsThem) {
  ReachCreation();
  auto first = Chosen();
  EXPECT_EQ(first.size(), 7u);
  // One step back from the first hair goes round to the last, 2010, while one step on from the
  // first nose gives 7002. The opposite steps below must then restore exactly the first look.
  game.On("hair").Tap("m_buttonPrev");
  game.On("nose").Tap("m_buttonNext");
  auto chosen = Chosen();
  EXPECT_TRUE(chosen.contains(2010)) << "the last hair comes before the first";
  EXPECT_TRUE(chosen.contains(7002));
  game.On("hair").Tap("m_buttonNext");
  game.On("nose").Tap("m_buttonPrev");
  EXPECT_EQ(Chosen(), first);

  // A fixed seed makes the random look the same in each run, so it can be relied on to differ from
  // the first one.
  Engine::Random::Current().SetSeed(3);
  game.Tap("m_buttonRandom");
  game.Pass(0.5);
  chosen = Chosen();
  EXPECT_NE(chosen, first);
  game.Tap("m_buttonConfirm");
  game.Pass(0.2);
  // The name is still empty here.
  EXPECT_FALSE(game.See("buttonConfirm").Get<Engine::Button>()->IsInteractable());
  EnterName("Mi na");
  EXPECT_TRUE(game.WaitUntil([&] { return game.Sees("textMessage"); })) << "a resident's name";
  EXPECT_TRUE(game.Shows(UIUserType::UserNameInput));
  // The field keeps what was typed before, and the space doesn't get into the name: \"Mi na\" and
  // \"ki\" make \"Minaki\", which is checked in the city below.
  EnterName("ki");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("flight"); }));
  // Waits for whichever comes first, the loading screen or the end of the flight. If the flight is
  // gone by then, the order was wrong and the player would have seen a gap.
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::Loading) || !game.Sees("flight"); }));
  EXPECT_TRUE(game.Sees("flight")) << "the loading screen comes before the city that was flown over goes";
  ASSERT_TRUE(game.WaitForCity());
  auto& user = ModelManager::Instance().GetUserModel();
  EXPECT_EQ(user.UserName, "Minaki");
  EXPECT_EQ(LooksOf(user), chosen);
  game.server.Do([&] {
    auto& worn = game.server.Users().Login("guest-1001")->Of<Server::Looks>().worn;
    // The thousands of a number tell the kind of the piece: 7002 / 1000 is 7, a nose.
    EXPECT_EQ(worn.front() / 1000, 7) << "servers hear of the nose first, and of the body last";
    EXPECT_EQ(worn.back() / 1000, 1);
  });

  // The next start leads straight into the city.
  Tavi::SceneStartup::RestartGame();
  game.Frame();
  game.ReachTitle();
  game.Tap("buttonStart");
  ASSERT_TRUE(game.WaitForCity());
  EXPECT_EQ(LooksOf(ModelManager::Instance().GetUserModel()), chosen);
}

// These tables offer no nose, so a look has six pieces instead of seven. The creation must hide
// that row, and the random choice must not fail on it.
TEST_F(NewcomerWithOtherTables, IsCreatedWithoutWhatNobodyOffers) {
  ReachCreation();
  EXPECT_TRUE(game.Sees("mouth"));
  EXPECT_FALSE(game.Sees("nose"));
  game.Tap("m_buttonRandom");
  game.Pass(0.5);
  auto chosen = Chosen();
  EXPECT_EQ(chosen.size(), 6u);
  game.Tap("m_buttonConfirm");
  game.Pass(0.2);
  EnterName("Minaki");
  ASSERT_TRUE(game.WaitForCity());
  EXPECT_EQ(LooksOf(ModelManager::Instance().GetUserModel()), chosen);
}

TEST_F(NewcomerTest, MayNameTheFriendWhoInvitedThem) {
  game.ReachTitle();
  game.SignIn();
  ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("m_inputFeld"); }));
  game.Tap("m_inputFeld");
  game.Type("NOBODY");
  // With the answer 0.3 away, the second tap falls into the time in which the first is still being
  // checked. One notice has to be enough for both.
  game.server.Do([&] { game.server.World().orders.delay = 0.3; });
  game.Tap("m_confirmButton");
  game.Tap("m_confirmButton");  // impatiently
  EXPECT_NE(game.WaitForNotice().find("There's no such code."), std::string::npos);
  game.Tap("buttonOk");
  game.Pass(0.5);
  game.PressBackKey();
  ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("buttonNo"); })) << "the back key asks like the button";
  game.Tap("buttonNo");
  game.Pass(0.5);
  SkipCode();
}

TEST_F(NewcomerTest, MayPressTheBackKeyWhileTheCreationLoads) {
  auto& world = game.server.World();
  // Holding back this answer keeps the game on its loading screen for as long as the test needs.
  // AnswerIgnored lets it go on.
  game.server.Do([&] { world.orders.ignoreNext = int(Packet::PacketCode::BetaReferralCodeCheckClient); });
  game.ReachTitle();
  game.SignIn();
  ASSERT_TRUE(game.WaitForIgnored());
  game.PressBackKey();
  EXPECT_TRUE(game.Sees("UILoading"));
  EXPECT_TRUE(game.Shows(Tavi::UISystemType::PopupYesOrNo)) << "behind the loading screen";
  game.server.Do([&] { world.AnswerIgnored(); });
  SkipCode();
}

TEST_F(NewcomerTest, NeedsNoAnswerToHavingNoCode) {
  // The handler sends nothing back, and ReachCreation still has to get as far as the creation
  // screen.
  game.server.Do([&] { game.server.World().On<Packet::BetaReferralCodeClient>([](auto&, auto&) {}); });
  ReachCreation();
}

TEST_F(NewcomerTest, IsAloneEvenIfTheServerAnnouncesOthers) {
  ReachCreation();
  // Number 77 would appear as an object called \"Character #77\" if the creation took part in the
  // life of the city.
  game.server.Do([&] {
    for (auto& session : game.server.World().Sessions())
      session->Send([](auto& builder) { return Packet::CreateMoveInServerNotifyDirect(builder, 77, "Theo"); });
  });
  game.Pass(0.5);
  EXPECT_FALSE(game.Sees("Character #77"));
  EXPECT_TRUE(game.CanTap("m_buttonConfirm"));
}

// Breaks the way twice: a refused request, which restarts the game, and later a lost connection
// while the name is being entered, after which the player just goes on.
TEST_F(NewcomerTest, GetsOnWhateverBreaks) {
  Engine::Log::SetEnabled(false);
  game.server.Do([&] { game.server.World().orders.refuseNext = int(Packet::PacketCode::BetaReferralCodeCheckClient); });
  game.ReachTitle();
  game.SignIn();
  EXPECT_NE(game.WaitForNotice().find("The game will restart"), std::string::npos);
  game.Tap("buttonOk");
  game.Frames(5);
  game.ReachTitle();
  game.Tap("buttonStart");
  SkipCode();
  game.Tap("m_buttonConfirm");
  game.Pass(0.2);

  game.server.Do([&] { game.server.World().DropConnections(); });
  // The first wait sees the field get blocked, the second sees it come back. Without the first,
  // the second would be satisfied before the game had even noticed the loss.
  ASSERT_TRUE(game.WaitUntil([&] { return !game.CanTap("inputField"); }));
  ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("inputField"); }));
  EnterName("Kim");
  EXPECT_TRUE(game.WaitForCity());
  Engine::Log::SetEnabled(true);
}

// Besides whole alphabets, the table covers an accented letter, an emoji, the empty name and bytes
// that are no valid UTF-8. One letter that isn't allowed spoils a name that is otherwise fine, as
// with the emoji after \"Tom\".
TEST(UserName, AllowsLatinKoreanJapaneseAndChineseLetters) {
  for (auto& [name, isValid] : std::map<std::string, bool>{{"Tom", true},
                                                           {"Tom민수", true},
                                                           {"ㅋㅋ", true},
                                                           {"さくらカナ", true},
                                                           {"小明", true},
                                                           {"a.b-c!", true},
                                                           {"", false},
                                                           {"Zoé", false},
                                                           {"Иван", false},
                                                           {"Tom😀", false},
                                                           {"\xEB\xEB", false}})
    EXPECT_EQ(UIUserNameInput::IsValidLanguage(name), isValid) << name;
}
