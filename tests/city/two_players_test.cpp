/*
 * Plays two games on one server and checks what each shows of the other: walks, seats, vehicles,
 * names and talk. Ann() is Ann's character as Bob's game shows it, while ann.See("Player") is the
 * one in her own game, and many checks compare the two. Singletons such as WorldManager and
 * Game::Player() belong to the game that is current, so MakeCurrent has to come before each use
 * that is meant for a certain player. Lost connections and slow or missing answers are arranged on
 * the server through Do.
 */
#include "support/two_players.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/camera.h"
#include "engine/scene.h"
#include "engine/world/world_text.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/character/interactable_object_base.h"
#include "game/character/vehicles/vehicle_object_base.h"
#include "game/chat/chatting_manager.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/shop/tower/shop_requests.h"
#include "game/world/presence.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "net/connection_manager.h"
#include "net/schema/character.h"
#include "net/schema/packet.h"
#include "net/schema/social.h"
#include "server/room.h"

using namespace Game;

using Action = Packet::CharacterActionType;

// The character must exist, so the tests wait for Ann() before they ask.
static Action ActionOf(CharacterObjectDefault* character) { return character->Action().CurrentAction().Value(); }

// Uses the same seat in both games.
static void UseSeat(PlayedGame& game) {
  // The search below looks through the scene of the current game.
  game.app.MakeCurrent();
  Engine::Scenes::Current().FindFirst<CharacterActionObject>()->DoInteraction();
}

TEST_F(TwoPlayers, SeeEachOtherWalkJumpAndLeave) {
  ASSERT_TRUE(Until([&] { return Ann(); }));
  auto start = ann.See("Player").Position();
  ann.HoldKey('w');
  Pass(0.5);
  EXPECT_GT((Ann()->Object().Position() - start).Length(), 1) << "while she walks";
  ann.ReleaseKey('w');
  // The figure in the other game follows her with some delay, and needs time to catch up.
  Pass(1);
  EXPECT_LT((Ann()->Object().Position() - ann.See("Player").Position()).Length(), 0.1f) << "where she stands";

  ann.HoldKey(' ');
  EXPECT_TRUE(Until([&] { return Ann()->Object().Position().y > 0.5f; }));
  ann.ReleaseKey(' ');

  // Without patience, the server takes a closed connection for a player who has left, instead of
  // waiting for her return.
  bob.server.Do([&] { bob.server.World().orders.patience = {}; });
  ann.app.MakeCurrent();
  Tavi::ConnectionManager::Instance().CloseAll();
  EXPECT_TRUE(Until([&] { return !Ann(); }));
}

TEST_F(TwoPlayers, ComeOutOfTheTowerSideBySide) {
  auto walkTo = [&](const char* gate, Packet::ServerTypeEnum world) {
    // Both are put into the gate before anyone waits, so that they travel together and come out at
    // about the same time.
    for (auto* player : {&ann, &bob}) {
      player->app.MakeCurrent();
      Game::Player()->GetMovement()->MoveSimpleByPosition(player->See(gate).Position());
    }
    // Each game changes its world in its own time, and has no player in between. Each is therefore
    // made current for its own check.
    for (auto* player : {&ann, &bob})
      ASSERT_TRUE(Until(
          [&] {
            player->app.MakeCurrent();
            return WorldManager::Instance().CurrentWorldType() == world && Game::Player();
          },
          30));
    ASSERT_TRUE(Until([&] { return Ann() && Bob(); }));
  };
  walkTo("Gate_ZundTower", Packet::ServerTypeEnum::ZundTowerServer);
  walkTo("Gate_City", Packet::ServerTypeEnum::WorldServer);
  // At least 0.4 apart, so that they don't stand in each other, and at most 2.5, so that both are
  // still at the gate.
  float apart = (Ann()->Object().Position() - bob.See("Player").Position()).Length();
  EXPECT_GT(apart, 0.4f);
  EXPECT_LT(apart, 2.5f);
}

TEST_F(TwoPlayers, EachHasANameOfTheirOwn) {
  ASSERT_TRUE(Until([&] { return Ann(); }));
  Pass(0.5);
  for (auto* character : {Ann(), Game::Player()}) {
    auto* name = character->Object().GetInTree<Engine::WorldText>();
    ASSERT_TRUE(name);
    EXPECT_EQ(name->text, character->Model()->UserName);
  }
}

TEST_F(TwoPlayers, AnInvalidPositionIsIgnored) {
  ASSERT_TRUE(Until([&] { return Ann(); }));
  auto place = Ann()->Object().Position();
  int user = Ann()->Model()->UserIdx;
  // Not a number would spread from x into the distance below. Comparisons with it are false, so
  // the check fails if the position is taken over.
  Packet::Vector3 nowhere(std::nanf(""), 0, 0), still;
  Packet::Vector4 upright(0, 0, 0, 1);
  bob.server.Do([&] {
    // Sends the move to everybody in Ann's name, as if the server had let it through.
    for (auto& session : bob.server.World().Sessions())
      session->Send([&](Tavi::PacketBuilder& builder) {
        return Packet::CreateMoveServerNotify(builder, user, 0, &nowhere, false, &still, &upright, 5);
      });
  });
  Pass(0.5);
  EXPECT_LT((Ann()->Object().Position() - place).Length(), 0.1f);
}

TEST_F(TwoPlayers, SitDownGetUpAndTakeNoSeatThatIsTaken) {
  ASSERT_TRUE(Until([&] { return Ann(); }));
  UseSeat(ann);
  ASSERT_TRUE(Until([&] { return ActionOf(Ann()) == Action::Sit; }));
  ann.Tap("stand up");
  ASSERT_TRUE(Until([&] { return ActionOf(Ann()) == Action::None; })) << "at once";

  Pass(1.2);
  UseSeat(ann);
  ASSERT_TRUE(Until([&] { return ActionOf(Ann()) == Action::Sit; }));
  Pass(1);
  EXPECT_LT((Ann()->Object().Position() - ann.See("Player").Position()).Length(), 0.05f);
  // A speed left over from walking would push the seated figure on.
  EXPECT_EQ(Ann()->GetMovement()->Velocity.Length(), 0);
  // Also makes Bob's game current, so Game::Player() below is Bob.
  UseSeat(bob);
  Pass(0.5);
  EXPECT_EQ(Game::Player()->Action().CurrentAction().Value(), Action::None) << "the seat is taken";
  EXPECT_TRUE(bob.Sees("UIChattingGMNotice")) << "and the player told so";

  bob.server.Do([&] { bob.server.World().DropConnections(); });
  EXPECT_TRUE(Until([&] { return ActionOf(Ann()) == Action::None; })) << "nobody keeps a seat without a line";
  // Ann's game connects again by itself. The seat is tried only after the new connection is
  // verified.
  ASSERT_TRUE(Until([&] {
    ann.app.MakeCurrent();
    return Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World);
  }));
  Pass(1.2);
  UseSeat(ann);
  EXPECT_TRUE(Until([&] { return ActionOf(Ann()) == Action::Sit; })) << "as if nothing had been";
}

TEST_F(TwoPlayers, OneLeavesWhileSittingDown) {
  ASSERT_TRUE(Until([&] { return Ann(); }));
  UseSeat(ann);
  ASSERT_TRUE(Until([&] { return ActionOf(Ann()) == Action::Sit; }));
  bob.server.Do([&] { bob.server.World().orders.patience = {}; });
  ann.app.MakeCurrent();
  Tavi::ConnectionManager::Instance().CloseAll();
  EXPECT_TRUE(Until([&] { return !Ann(); }, 0.4)) << "before the half second is over that it takes to sit";
  // Lets the half second run out after she is gone: what was still planned for her figure must do
  // no harm.
  Pass(1);
}

TEST_F(TwoPlayers, WaveRightAfterAWalkAndWalkOn) {
  ASSERT_TRUE(Until([&] { return Ann(); }));
  ann.HoldKey('w');
  Pass(0.5);
  ann.ReleaseKey('w');
  ann.app.MakeCurrent();
  PacketHandlerWorld::CharacterActionClient(Action::SocialAction, nullptr, 1).Subscribe();
  ASSERT_TRUE(Until([&] { return ActionOf(Ann()) == Action::SocialAction; }, 1));
  // The last steps of the walk may still be arriving, and mustn't end the wave.
  Pass(1);
  EXPECT_EQ(ActionOf(Ann()), Action::SocialAction);
  ann.HoldKey('w');
  EXPECT_TRUE(Until([&] { return ActionOf(Ann()) == Action::None; }, 0.5));
  ann.ReleaseKey('w');
}

TEST_F(TwoPlayers, AreSeenInTheMiddleOfAnActionByNewPlayers) {
  // Leaves the given game current. After the line that asks for both indices that is Bob's, so the
  // jet pack below is bought by Bob.
  auto indexOf = [](PlayedGame& game) {
    game.app.MakeCurrent();
    return ModelManager::Instance().GetUserModel().UserIdx;
  };
  int sitter = indexOf(ann), rider = indexOf(bob);
  constexpr int jetPack = 4;
  PacketHandlerWorld::VehicleShopBuyClient(DesignManager::GetVehicleShopGoods(jetPack)).Subscribe();
  UseSeat(ann);
  Pass(0.5);
  // UseSeat has made Ann's game current, and Bob is the one to ride.
  bob.app.MakeCurrent();
  PacketHandlerWorld::CharacterActionClient(Action::Vehicle, nullptr, jetPack).Subscribe();
  Pass(4);

  // A new device on the same server. Eve wasn't there when the actions began, so her game has to
  // build up both poses from what it learns on arrival.
  PlayedGame eve{std::make_shared<Device>(ann.device->server)};
  eve.EnterCity();
  eve.Pass(1);
  // Looks in whichever game is current: in Eve's at first, and in Ann's after the switch below.
  auto see = [](int index) {
    return WorldManager::Instance().CurrentWorld()->GetCharacter<CharacterObjectDefault>(index);
  };
  ASSERT_TRUE(see(sitter) && see(rider));
  EXPECT_EQ(ActionOf(see(sitter)), Action::Sit);
  EXPECT_NEAR(see(sitter)->GroundPivot()->LocalPosition().y, -0.49f, 0.001f);
  auto heightOf = [&](const char* part) { return see(sitter)->Object().Find(part)->Position().y; };
  EXPECT_GT(heightOf("words"), heightOf("Bip001 Head") + 0.5f) << "the name isn't on their face";
  auto hips = [](CharacterObjectDefault* person) { return person->BodyRootBone()->LocalPosition(); };
  // Kept from Eve's game, to be compared with Ann's own pose after the switch. The rider's height
  // is kept for the same reason.
  auto seated = hips(see(sitter));
  ASSERT_TRUE(see(rider)->BodyAttachedRoot()->GetInTree<VehicleObjectBase>());
  float afloat = see(rider)->GroundPivot()->LocalPosition().y;
  ann.app.MakeCurrent();
  EXPECT_LT((hips(Game::Player()) - seated).Length(), 0.05f);
  EXPECT_NEAR(see(rider)->GroundPivot()->LocalPosition().y, afloat, 0.001f);
}

TEST_F(TwoPlayers, RideWhatTheyOwn) {
  ASSERT_TRUE(Until([&] { return Ann(); }));
  auto ride = [&](int vehicle) {
    ann.app.MakeCurrent();
    PacketHandlerWorld::CharacterActionClient(Action::Vehicle, nullptr, vehicle).Subscribe();
  };
  auto vehicle = [&] { return Ann()->BodyAttachedRoot()->GetInTree<VehicleObjectBase>(); };
  // She doesn't own this one, so nothing may come of it.
  ride(3);
  Pass(0.5);
  EXPECT_EQ(ActionOf(Ann()), Action::None);
  constexpr int jetPack = 4;
  ann.app.MakeCurrent();
  PacketHandlerWorld::VehicleShopBuyClient(DesignManager::GetVehicleShopGoods(jetPack)).Subscribe();
  Pass(0.5);
  ride(jetPack);
  ASSERT_TRUE(Until(vehicle));
  EXPECT_EQ(vehicle()->Design->Id, jetPack);
  // Comes while she is still getting on. The tap is lost, not saved up, which is why she taps
  // again later.
  ann.Tap("get off");
  EXPECT_FALSE(Until([&] { return !vehicle(); }, 1)) << "not before both feet stand on it";
  Pass(2);
  ann.Tap("get off");
  EXPECT_TRUE(Until([&] { return !vehicle(); }, 2));
}

TEST_F(TwoPlayers, TalkToEachOther) {
  for (auto* player : {&bob, &ann}) {
    ASSERT_TRUE(player->WaitUntil([&] { return !player->Sees("chat spinner"); })) << "no connection while it shows";
  }
  // Measures from Bob's camera along its view, and puts Ann on the ground there. Negative metres
  // place her behind it.
  auto standBefore = [&](float metres) {
    bob.app.MakeCurrent();
    auto& eye = Engine::Camera::Main()->Object();
    auto place = eye.Position() + eye.Forward() * metres;
    ann.See("Player").SetPosition({place.x, 0, place.z});
    Pass(0.5);
  };
  standBefore(6);
  // The blank text mustn't be sent: the first message in Bob's log has to be the second one typed.
  for (auto* text : {"  ", "Good morning"}) {
    ann.Tap("chat input");
    ann.Type(text);
    ann.PressKey(Engine::Key::Enter);
  }
  bob.app.MakeCurrent();
  auto& log = ChattingManager::Instance().Get();
  ASSERT_TRUE(Until([&] { return !log.empty(); }));
  EXPECT_EQ(log.front()->Message, "Good morning");
  EXPECT_TRUE(bob.On("UICityMain").Sees("balloon"));
  EXPECT_TRUE(Until([&] { return ann.On("UICityMain").Sees("balloon"); })) << "her own";
  standBefore(-3);
  EXPECT_FALSE(bob.On("UICityMain").Sees("balloon")) << "she stands behind his back";
}

TEST_F(TwoPlayers, TalkOverABadConnection) {
  auto& chat = ann.server.Chat();
  auto say = [&](const char* text) {
    ann.Tap("chat input");
    ann.Type(text);
    ann.PressKey(Engine::Key::Enter);
    Pass(0.2);
  };
  // Leaves out messages of other types, so that only what players said is compared.
  auto bobRead = [&] {
    bob.app.MakeCurrent();
    std::string all;
    for (auto& message : ChattingManager::Instance().Get())
      if (message->Type == ChattingMessageType::Normal) all += message->Message + " ";
    return all;
  };
  Pass(1);
  // The second message is typed 0.2 seconds after the first, while that one still waits for its
  // answer.
  ann.server.Do([&] { chat.orders.delay = 1; });
  say("one");
  say("two");
  EXPECT_TRUE(Until([&] { return bobRead() == "one two "; }));
  Pass(2);
  for (auto* player : {&ann, &bob}) EXPECT_FALSE(player->Sees("UIPopupYesOrNo")) << "nothing to report";

  int user = Ann()->Model()->UserIdx;
  ann.server.Do([&] {
    chat.orders.delay = 0;
    chat.orders.ignoreNext = int(Packet::PacketCode::UserChatClient);
  });
  say("three");
  // Closes only Ann's line to the chat, and keeps it from coming back for now. "three" has had no
  // answer and "four" is typed without a connection, yet both have to arrive once, and in order.
  ann.server.Do([&] {
    chat.orders.hangsUp = true;
    for (auto& session : chat.Sessions())
      if (session->UserIndex() == user) session->Connection()->Close();
  });
  Pass(1);
  say("four");
  ann.server.Do([&] { chat.orders.hangsUp = false; });
  EXPECT_TRUE(Until([&] { return bobRead() == "one two three four "; })) << bobRead();

  // This time the connection holds. The message without an answer is given up, and the next one
  // gets through.
  ann.server.Do([&] { chat.orders.ignoreNext = int(Packet::PacketCode::UserChatClient); });
  say("ignored");
  say("five");
  EXPECT_TRUE(Until([&] { return bobRead() == "one two three four five "; })) << bobRead();

  ann.server.Do([&] {
    // The line breaks only after the message has been passed on, so Bob can read each try.
    chat.OnAnswered<Packet::UserChatClient>([](Server::Session& session, auto& request) {
      if (request.Message()->str().starts_with("bad")) session.Connection()->Close();
    });
  });
  for (auto* text : {"bad1", "bad2", "six"}) say(text);
  // A message is tried three times and then given up. "six" shows that those behind it aren't held
  // up.
  const std::string tries = "bad1 bad1 bad1 bad2 bad2 bad2 ";
  EXPECT_TRUE(Until([&] { return bobRead() == "one two three four five " + tries + "six "; })) << bobRead();
}
