/*
 * Lets two simulated phones meet on one server and checks what Bob sees of Ann. Each phone has an
 * app of its own, and the managers reached through Instance() or Current() belong to the app made
 * current last. The helpers therefore switch apps, and a test has to switch back before it acts on
 * the other phone. Time only passes in Until and Pass, which run a frame on both phones in turn.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <cmath>
#include <thread>

#include "character/character_movement_default.h"
#include "character/character_object_default.h"
#include "character/interactable_object_base.h"
#include "data/model/user_model.h"
#include "engine/scene.h"
#include "engine/world/world_text.h"
#include "flow/chat/chatting_manager.h"
#include "flow/world/presence.h"
#include "flow/world/world_manager.h"
#include "flow/world/world_object.h"
#include "net/connection_manager.h"
#include "net/schema/character.h"
#include "server/room.h"
#include "support/game.h"

using namespace Game;

namespace {

// Two phones in one city. Time passes for both.
class TwoPlayers : public testing::Test {
 protected:
  TwoPlayers() {
    ann.EnterCity();
    bob.EnterCity();
  }

  // Checks the condition after each pair of frames, up to 600 times for the usual 10 seconds. The
  // seconds are those of the game; the short sleep gives work on other threads some real time.
  // Returns false when the time is up.
  template <class F>
  bool Until(F condition, double seconds = 10) {
    for (double passed = 0; passed < seconds; passed += 1.0 / 60) {
      ann.Frame();
      bob.Frame();
      if (condition()) return true;
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return false;
  }
  // The condition never holds, so the whole time passes.
  void Pass(double seconds) {
    Until([] { return false; }, seconds);
  }
  // Ann, as Bob sees her.
  CharacterObjectBase* Seen() {
    bob.app.MakeCurrent();
    auto others = WorldManager::Instance().CurrentWorld()->GetCharacters();
    return others.size() == 1 ? others.front() : nullptr;
  }
  using Action = Packet::CharacterActionType;
  // None also stands for not seeing Ann at all, so it only tells that she got up after she was
  // seen sitting.
  Action SeenAction() {
    auto* seen = dynamic_cast<CharacterObjectDefault*>(Seen());
    return seen ? seen->Action().CurrentAction().Value() : Action::None;
  }
  // The same one on both phones.
  static void UseSeat(PlayedGame& game) {
    game.app.MakeCurrent();
    Engine::Scenes::Current().FindFirst<CharacterActionObject>()->DoInteraction();
  }
  Engine::Vector3 Place(PlayedGame& game) {
    game.app.MakeCurrent();
    return game.See("Player").Position();
  }

  PlayedGame ann;
  // Bob's device takes the server from Ann's, so ann has to be declared, and thereby built, first.
  PlayedGame bob{std::make_shared<Device>(ann.device->server)};
};

}  // namespace

TEST_F(TwoPlayers, SeeEachOtherWalkJumpAndLeave) {
  ASSERT_TRUE(Until([&] { return Seen(); }));
  auto start = Place(ann);
  ann.HoldKey('w');
  Pass(0.5);
  EXPECT_GT((Seen()->Object().Position() - start).Length(), 1) << "while she walks";
  // Seen() has made Bob's app the current one, but the key is held on Ann's.
  ann.app.MakeCurrent();
  ann.ReleaseKey('w');
  Pass(1);
  EXPECT_LT((Seen()->Object().Position() - Place(ann)).Length(), 0.1f) << "where she stands";

  ann.app.MakeCurrent();
  ann.HoldKey(' ');
  EXPECT_TRUE(Until([&] { return Seen()->Object().Position().y > 0.5f; }));
  ann.app.MakeCurrent();
  ann.ReleaseKey(' ');

  // Without patience the server doesn't wait for a lost player to return, so closing the line
  // counts as leaving.
  bob.server.Do([&] { bob.server.World().orders.patience = {}; });
  ann.app.MakeCurrent();
  Tavi::ConnectionManager::Instance().CloseAll();
  EXPECT_TRUE(Until([&] { return !Seen(); }));
}

TEST_F(TwoPlayers, EachHasANameOfTheirOwn) {
  ASSERT_TRUE(Until([&] { return Seen(); }));
  Pass(0.5);
  // Seen() comes first in the list and makes Bob's app current, so the world asked for the second
  // character is Bob's as well.
  for (auto* character : {Seen(), WorldManager::Instance().CurrentWorld()->GetPlayer()}) {
    auto* name = character->Object().GetInTree<Engine::WorldText>();
    ASSERT_TRUE(name);
    EXPECT_EQ(name->text, character->Model()->UserName);
  }
}

TEST_F(TwoPlayers, APlaceThatIsNoNumberIsSkipped) {
  ASSERT_TRUE(Until([&] { return Seen(); }));
  auto place = Seen()->Object().Position();
  int user = Seen()->Model()->UserIdx;
  // The x is not a number. The packet goes to every session in Ann's name, as if she had moved
  // there.
  Packet::Vector3 nowhere(std::nanf(""), 0, 0), still;
  Packet::Vector4 upright(0, 0, 0, 1);
  bob.server.Do([&] {
    for (auto& session : bob.server.World().Sessions())
      session->Send([&](Tavi::PacketBuilder& builder) {
        return Packet::CreateMoveServerNotify(builder, user, 0, &nowhere, false, &still, &upright, 5);
      });
  });
  Pass(0.5);
  // Had the place been taken over, the distance would be no number either, and no comparison with
  // that holds.
  EXPECT_LT((Seen()->Object().Position() - place).Length(), 0.1f);
}

TEST_F(TwoPlayers, SitDownGetUpAndTakeNoSeatThatIsTaken) {
  ASSERT_TRUE(Until([&] { return Seen(); }));
  UseSeat(ann);
  ASSERT_TRUE(Until([&] { return SeenAction() == Action::Sit; }));
  ann.app.MakeCurrent();
  ann.Tap("stand up");
  ASSERT_TRUE(Until([&] { return SeenAction() == Action::None; })) << "at once";

  Pass(1.2);
  UseSeat(ann);
  ASSERT_TRUE(Until([&] { return SeenAction() == Action::Sit; }));
  Pass(1);
  // While she sits, both phones must agree on her place, and her figure on Bob's phone must not
  // drift on.
  EXPECT_LT((Seen()->Object().Position() - Place(ann)).Length(), 0.05f);
  EXPECT_EQ(Seen()->GetMovement()->Velocity.Length(), 0);
  UseSeat(bob);
  Pass(0.5);
  // UseSeat has switched to Bob's app, so this is Bob's own player.
  EXPECT_EQ(Game::Player()->Action().CurrentAction().Value(), Action::None) << "the seat is taken";

  bob.server.Do([&] { bob.server.World().DropConnections(); });
  EXPECT_TRUE(Until([&] { return SeenAction() == Action::None; })) << "nobody keeps a seat without a line";
  // The condition switches to Ann's app each time, because Bob's frame runs just before it. She
  // can only take the seat again once her connection to the world is verified.
  ASSERT_TRUE(Until([&] {
    ann.app.MakeCurrent();
    return Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World);
  }));
  Pass(1.2);
  UseSeat(ann);
  EXPECT_TRUE(Until([&] { return SeenAction() == Action::Sit; })) << "as if nothing had been";
}

TEST_F(TwoPlayers, OneLeavesWhileSittingDown) {
  ASSERT_TRUE(Until([&] { return Seen(); }));
  UseSeat(ann);
  ASSERT_TRUE(Until([&] { return SeenAction() == Action::Sit; }));
  bob.server.Do([&] { bob.server.World().orders.patience = {}; });
  ann.app.MakeCurrent();
  Tavi::ConnectionManager::Instance().CloseAll();
  EXPECT_TRUE(Until([&] { return !Seen(); }, 0.4)) << "before the half second is over that it takes to sit";
  // Whatever was still to come of sitting down falls due now, when the figure is already gone, and
  // must cope with that.
  Pass(1);
}

TEST_F(TwoPlayers, TalkToEachOther) {
  // Ann comes last, so her app is the current one when she starts to type.
  for (auto* player : {&bob, &ann}) {
    player->app.MakeCurrent();
    ASSERT_TRUE(player->WaitUntil([&] { return !player->Sees("chat spinner"); })) << "no connection while it shows";
  }
  ann.Tap("chat input");
  ann.Type("Good morning");
  ann.PressKey(Engine::Key::Enter);
  bob.app.MakeCurrent();
  // Taken while Bob's app is current, so this stays Bob's log while the frames of both phones run.
  auto& log = ChattingManager::Instance().Get();
  ASSERT_TRUE(Until([&] { return !log.empty(); }));
  EXPECT_EQ(log.front()->Message, "Good morning");
}
