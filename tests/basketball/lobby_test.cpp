// The way into a basketball match, and out of it.
#include <gtest/gtest.h>

#include <array>
#include <chrono>
#include <set>
#include <thread>

#include "engine/random.h"
#include "engine/rect_transform.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_default.h"
#include "game/city/world_object_city.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/costume_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/lobby/basketball_team_requests.h"
#include "net/schema/basketball.h"
#include "net/schema/packet.h"
#include "rules/design/appearance_design.h"
#include "server/room.h"
#include "support/match.h"
#include "support/two_players.h"
#include "ui/ui_ids.h"

using namespace Game;
using Packet::ContentsType;
using Tavi::PacketBuilder, Tavi::UIUserType;

namespace {

// Design ids of clothes. The wardrobe names its buttons after them, so a test taps the dress as
// "305001".
constexpr int Shirt = 303025, Jeans = 304017, Dress = 305001, Shoes = 307016;
// Position ids. The picker's buttons carry the same numbers, so "position 4" stands for Centre and
// "position 0" for Guard.
constexpr int Guard = 0, Centre = 4;

// What a player takes part in, at which position, and in which clothes.
struct Part {
  ContentsType contents;
  int position;
  std::set<int> clothes;

  // Copies the state at this moment, so later changes to the user don't reach a Part. Tests
  // therefore build a new one for each check. The set drops the order in which the clothes were
  // put on.
  explicit Part(UserModel& user) {
    auto& storage = *user.ContentsStorageModel;
    auto [kind, place] = storage.Current();
    contents = kind, position = int(place);
    for (auto& piece : storage.Get()->CostumeEquipModel.Get()) clothes.insert(piece->Design->Id);
  }
  Part(ContentsType contents, int position, std::set<int> clothes)
      : contents(contents), position(position), clothes(std::move(clothes)) {}
  // Compares all three fields, so a single EXPECT_EQ notices a wrong contents type, position or
  // outfit.
  bool operator==(const Part&) const = default;
};
// ModelManager::Instance() answers for the app that was made current last. With more than one game
// in a test, the right app has to be made current before this is called.
Part Mine() { return Part(ModelManager::Instance().GetUserModel()); }

// Cuts the match short instead of playing it: once play has begun, the server tells each session
// that the match is over, and the result screen's exit button leads to the lobby. When the waits
// succeed, the caller is in the lobby with a "buttonPlay" that can be tapped.
void PlayToTheEnd(PlayedMatch& game) {
  constexpr int nobody = -1;
  game.WaitForPlay();
  game.server.Do([&] {
    for (auto& session : game.server.World().Sessions())
      session->Send([](PacketBuilder& builder) {
        // The null pointer leaves the list of results out of the packet. The last two numbers are
        // the ranking score and its change.
        return Packet::CreateBasketballEndServerNotifyDirect(builder, nobody, 12, 9, nullptr, 100, 20);
      });
  });
  game.WaitUntil([&] { return game.CanTap("buttonExit"); });
  game.Tap("buttonExit");
  // The lobby being shown isn't enough, because callers tap "buttonPlay" or another of its buttons
  // right away.
  game.WaitUntil([&] { return game.Shows(UIUserType::BasketBallTeamLobby) && game.CanTap("buttonPlay"); }, 60);
}

}  // namespace

// Goes from a match to the lobby, into a second match, back to the lobby and out to the city, and
// compares the whole Part at each stop. Position and dress are changed in between, so the second
// half can't pass with mere defaults.
TEST(BasketballLobby, KeepsPositionAndClothesFromMatchToMatchButNotInTheCity) {
  const std::set<int> casual{Shirt, Jeans, Shoes}, dressed{Dress, Shoes};
  PlayedMatch game;
  ASSERT_TRUE(game.Match());
  EXPECT_EQ(Mine(), Part(ContentsType::Basketball, Guard, casual));
  PlayToTheEnd(game);
  EXPECT_EQ(Mine(), Part(ContentsType::Basketball, Guard, casual));

  game.Tap("buttonTeamPosition");
  game.Tap("position 4");
  // Both the picker and the lobby below it have a "buttonBack". On() makes sure that the tap
  // closes the picker and doesn't leave the lobby. Closing it is also what confirms the chosen
  // position.
  game.On("UIBasketBallPositionSelect").Tap("buttonBack");
  game.WaitUntil([&] { return game.CanTap("buttonCharacterView"); });
  EXPECT_EQ(Mine().position, Centre);
  game.Tap("buttonCharacterView");
  game.Frames(5);
  // The dress takes the place of two pieces: {Shirt, Jeans, Shoes} becomes {Dress, Shoes}.
  game.Tap(std::to_string(Dress));
  game.On("UIMatchingCharacterView").Tap("buttonBack");
  game.WaitUntil([&] { return game.CanTap("buttonPlay"); });
  EXPECT_EQ(Mine(), Part(ContentsType::Basketball, Centre, dressed));

  // The first button starts the search, the second one accepts the team that was found. The second
  // can't be tapped before there is a team, hence the wait in each round.
  for (auto* button : {"buttonPlay", "buttonReady"}) {
    game.WaitUntil([&] { return game.CanTap(button); });
    game.Tap(button);
  }
  // A match may exist before the player's own character does, so both are awaited. Match() has to
  // be asked first, because the second call goes through its result.
  ASSERT_TRUE(game.WaitUntil([&] { return game.Match() && game.Match()->GetMatchPlayer(); }, 60));
  EXPECT_EQ(Mine(), Part(ContentsType::Basketball, Centre, dressed));
  PlayToTheEnd(game);
  EXPECT_EQ(Mine(), Part(ContentsType::Basketball, Centre, dressed));

  game.Tap("buttonBack");
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::CityMain); }, 2));
  // The city has no positions, which is stored as -1, and it keeps an outfit of its own: the dress
  // put on in the lobby doesn't show up here.
  EXPECT_EQ(Mine(), Part(ContentsType::Main, -1, casual));
  // The player comes out near the gate that leads to basketball, not at some other place in the
  // city.
  EXPECT_LT((game.See("Player").Position() - game.See("Gate_Basketball").Position()).Length(), 8);
}

// A sleeping phone is imitated by a single frame that lasts 600 seconds. It falls into the loading
// screen, between the accepted team and the match.
TEST(BasketballLobby, LeadsOntoTheCourtAfterThePhoneSleptOnTheWay) {
  constexpr double nap = 600;
  PlayedMatch game;
  PlayToTheEnd(game);
  for (auto* button : {"buttonPlay", "buttonReady"}) {
    game.WaitUntil([&] { return game.CanTap(button); });
    game.Tap(button);
  }
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::LoadingBasketBall); }));
  game.Pass(0.4);
  // Makes sure that the long frame really hits the loading. If the match existed already, the test
  // would pass without having tried anything.
  ASSERT_FALSE(game.Match());
  game.Frame(nap);
  // Bots are switched on when play begins, so this waits for more than the court being loaded.
  EXPECT_TRUE(game.WaitUntil([&] { return game.Match() && game.Match()->isAiPlayerEnabled; }, 60));
}

// Leaves the lobby while the request for a team is still on its way.
TEST(BasketballLobby, FindsNoTeamForAPlayerWhoLeftAtOnce) {
  PlayedMatch game;
  PlayToTheEnd(game);
  // Slows the server down, so that its answer can't arrive between the two taps that follow.
  game.server.Do([&] { game.server.World().orders.delay = 0.3; });
  game.Tap("buttonPlay");
  game.Tap("buttonBack");
  ASSERT_TRUE(game.Shows(UIUserType::CityMain));
  // Gives late answers plenty of time to arrive. They must not bring back a search, or a position,
  // for a player who stands in the city.
  game.Pass(8);
  EXPECT_EQ(WorldObjectCity::Current()->Team.BasketBallMatchingState, MatchingState::NotMached);
  EXPECT_EQ(Mine().position, -1);
}

// Six taps within 0.6 seconds, as an impatient player makes them, must count as one wish to play.
TEST(BasketballLobby, QuickTapsDontStopTheSearch) {
  PlayedMatch game;
  PlayToTheEnd(game);
  // Remembers the place, not the button. After the first tap something else may be there, and the
  // later taps have to hit just that.
  auto play = game.See("buttonPlay").Rect()->WorldRect().Center();
  for (int tap = 0; tap < 6; ++tap) {
    game.TapAt(play);
    game.Pass(0.1);
  }
  EXPECT_EQ(WorldObjectCity::Current()->Team.BasketBallMatchingState, MatchingState::WaitingTeam);
}

// Turns the usual order of two packets around: the team arrives first, and only then the answer
// that the search has begun. That late answer must not put the lobby back to waiting.
TEST(BasketballLobby, KeepsATeamThatIsFoundBeforeTheSearchIsConfirmed) {
  PlayedGame game;
  // Uses a PlayedGame that hasn't entered the city yet, so that the server's new behaviour is in
  // place before the first search.
  game.server.Do([&] {
    game.server.World().On<Packet::BasketballMatchingRequestClient>([](Server::Session& session, auto&) {
      session.Send([&](PacketBuilder& builder) {
        // The entry has to be built before the packet that contains it, since FlatBuffers doesn't
        // allow one table to be started inside another. The vector may be a local one, because its
        // content is copied into the builder.
        std::vector team{Packet::CreateBasketballMatchingUserInfoDirect(builder, session.UserIndex(), Guard)};
        return Packet::CreateBasketballMatchingResponseServerNotifyDirect(builder, &team);
      });
      session.Send([](PacketBuilder& builder) { return Packet::CreateBasketballMatchingRequestServer(builder, true); });
    });
  });
  game.EnterCity();
  auto gate = game.See("Gate_Basketball").Position();
  // Puts the player at the gate, where "m_buttonEnter" can be tapped.
  game.See("Player").Get<CharacterObjectDefault>()->GetMovement()->MoveSimpleByPosition(gate);
  for (auto* button : {"m_buttonEnter", "buttonPlay"}) {
    game.WaitUntil([&] { return game.CanTap(button); });
    game.Tap(button);
  }
  game.Pass(1);
  // The ready button belongs to a team that has been found, so it shows that the team was kept.
  EXPECT_TRUE(game.CanTap("buttonReady"));
}

// Four players tap buttons at random and lose their connections. As soon as they only tap what leads to a match, they
// all get into one.
TEST(BasketballLobby, LeadsFourPlayersOntoTheCourtAfterRandomTaps) {
  // The buttons for the random taps. Many of them are missing on the screen of the moment, and
  // then the tap is skipped.
  constexpr const char* all[] = {"m_buttonEnter", "buttonPlay",         "buttonReady", "buttonCancel",
                                 "buttonBack",    "buttonTeamPosition", "position 4",  "position 0"};
  PlayedGame first;
  std::vector<std::unique_ptr<PlayedGame>> friends;
  // The friends get devices of their own but share the first one's server, so all four can meet.
  // They are declared after it and are therefore destroyed before it.
  while (friends.size() < 3)
    friends.push_back(std::make_unique<PlayedGame>(std::make_shared<Device>(first.device->server)));
  std::vector games{&first};
  for (auto& each : friends) games.push_back(each.get());
  for (auto* game : games) {
    game->EnterCity();
    auto gate = game->See("Gate_Basketball").Position();
    game->See("Player").Get<CharacterObjectDefault>()->GetMovement()->MoveSimpleByPosition(gate);
  }
  // PlayedMatch::Match() is static and looks into the current app, so each game has to be made
  // current before it is asked.
  auto isPlaying = [](PlayedGame* game) {
    game->app.MakeCurrent();
    return PlayedMatch::Match() && PlayedMatch::Match()->GetMatchPlayer();
  };
  // Taps the first button of the list that can be tapped, and none if there isn't one. The order
  // of the list is thus an order of preference.
  auto tap = [](PlayedGame& game, const auto& buttons) {
    for (auto* button : buttons)
      if (game.CanTap(button)) return game.Tap(button);
  };
  // Runs all games side by side at 30 frames per second of game time, and stops early once
  // everybody is playing. "live(6, ...)" lasts at most 180 frames. Every tenth frame each game may
  // act, which makes three taps per second at most.
  auto live = [&](int seconds, auto act) {
    for (int frame = 0; frame < seconds * 30 && !std::ranges::all_of(games, isPlaying); ++frame) {
      for (auto* game : games) {
        game->Frame(1.0 / 30);
        if (frame % 10 == 0) act(*game);
      }
      // Frame() moves only the game's time. This short pause lets real time pass too, so that
      // other threads get their turn.
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
  };

  // A fixed seed draws the same series of buttons in each run.
  Engine::Random random(5);
  for (int time = 0; time < 10; ++time) {
    live(6, [&](PlayedGame& game) { tap(game, std::array{all[random.Range(0, int(std::size(all)))]}); });
    // Each of the ten rounds ends with lost connections, so the next one starts from wherever that
    // leaves the players.
    first.server.Do([&] { first.server.World().DropConnections(); });
  }
  live(180, [&](PlayedGame& game) {
    // An open picker has to be closed first. Otherwise "buttonBack" is left out, because in the
    // lobby it would lead away from the match.
    bool isChoosing = game.Sees("UIBasketBallPositionSelect");
    tap(game, std::array{isChoosing ? "buttonBack" : "m_buttonEnter", "buttonPlay", "buttonReady"});
  });
  for (auto* game : games) EXPECT_TRUE(isPlaying(game));
}

// ---------- two of a team ----------

namespace {

// Brings Ann and Bob from the city into the same team of three before each test. Both play on one
// server, so a handler set through ann.server works for Bob as well. Only one app is current at a
// time, and the helpers below switch it.
class Team : public TwoPlayers {
 protected:
  Team() {
    for (auto* game : {&ann, &bob}) {
      game->app.MakeCurrent();
      auto gate = game->See("Gate_Basketball").Position();
      game->See("Player").Get<CharacterObjectDefault>()->GetMovement()->MoveSimpleByPosition(gate);
    }
    for (auto* button : {"m_buttonEnter", "buttonPlay"}) {
      // Neither taps before both can, so that the two searches start together and end in one team.
      Until([&] { return ann.CanTap(button) && bob.CanTap(button); });
      ann.Tap(button);
      bob.Tap(button);
    }
    Until([&] { return ann.CanTap("buttonReady") && bob.CanTap("buttonReady"); });
    // The user model is that of the current app, and the loop above has left open which one that
    // is.
    ann.app.MakeCurrent();
    annIndex = ModelManager::Instance().GetUserModel().UserIdx;
  }
  // Also leaves this game's app current. Some tests rely on it: a Mine() right after TeamOf(ann)
  // reads Ann's data.
  static BasketBallTeam& TeamOf(PlayedGame& game) {
    game.app.MakeCurrent();
    return WorldObjectCity::Current()->Team;
  }
  // Ann in Bob's lobby. Null once she has left the team.
  BasketBallTeamMemeber* AnnInTeam() {
    // Looks at Bob's copy of the team and leaves his app current. The pointer belongs to that
    // team, which may change in any frame, so tests ask again after each wait.
    auto& members = TeamOf(bob).TeamMembers;
    auto found = members.find(annIndex);
    return found == members.end() ? nullptr : found->second.get();
  }
  bool BobIs(MatchingState state) { return TeamOf(bob).BasketBallMatchingState == state; }

  int annIndex;
};

}  // namespace

TEST_F(Team, SeesWhatEachMemberChooses) {
  ASSERT_TRUE(AnnInTeam());
  EXPECT_EQ(TeamOf(bob).TeamMembers.size(), 3u);
  // Ann taps the buttons in order, then Bob's picture of her has to satisfy isSeen.
  struct Step {
    std::vector<const char*> taps;
    std::function<bool(BasketBallTeamMemeber&)> isSeen;
  } steps[] = {
      {{"buttonTeamPosition", "position 4", "buttonBack"},
       [](auto& ann) { return Part(*ann.Model).position == Centre; }},
      {{"buttonCharacterView", "305001", "buttonBack"},
       [](auto& ann) { return Part(*ann.Model).clothes.contains(Dress); }},
      {{"buttonReady"}, [](auto& ann) { return ann.IsReady.Value(); }},
      {{"buttonCancel"}, [](auto& ann) { return !ann.IsReady.Value(); }},
  };
  for (auto& [taps, isSeen] : steps) {
    for (auto* name : taps) {
      Until([&] { return ann.CanTap(name); });
      ann.Tap(name);
      Pass(0.3);
    }
    // The change travels through the server, hence the wait. Ann could be missing for a moment, so
    // the pointer is tested before it is used.
    EXPECT_TRUE(Until([&] { return AnnInTeam() && isSeen(*AnnInTeam()); })) << taps.back();
  }
  // Being ready and taking it back hasn't broken up the team.
  EXPECT_TRUE(BobIs(MatchingState::TeamMatched));

  // The back button leaves the team. Bob reads about it in the chat, and gets another teammate.
  ann.Tap("buttonBack");
  EXPECT_TRUE(Until([&] { return BobIs(MatchingState::WaitingTeam); }));
  EXPECT_FALSE(AnnInTeam());
  auto bobsLobby = bob.On("UIBasketBallTeamLobby");
  EXPECT_TRUE(Until([&] { return bobsLobby.Sees("textChattingMessage"); }));
  EXPECT_NE(bobsLobby.Read("textChattingMessage").find("has left the team"), std::string::npos);
  // The first tap on back leaves only the team. Ann is still in the lobby and keeps her position,
  // and it takes the second tap below to get to the city.
  EXPECT_EQ(TeamOf(ann).BasketBallMatchingState, MatchingState::NotMached);
  EXPECT_EQ(Mine().position, Centre);
  EXPECT_TRUE(Until([&] { return BobIs(MatchingState::TeamMatched); }));
  EXPECT_EQ(TeamOf(bob).TeamMembers.size(), 3u);
  ann.Tap("buttonBack");
  EXPECT_TRUE(Until([&] { return !ann.Sees("UIBasketBallTeamLobby"); }));
  EXPECT_EQ(Mine(), Part(ContentsType::Main, -1, {Shirt, Jeans, Shoes}));
}

// Nobody is ready in time. A teammate leaves, and another one is found, while Ann still chooses her position.
TEST_F(Team, IsToldAPositionThatWasChosenWhileTheTeamChanged) {
  for (auto* name : {"buttonTeamPosition", "position 4"}) {
    Until([&] { return ann.CanTap(name); });
    ann.Tap(name);
  }
  // The time to get ready is about 30 seconds, so 40 are enough for it to run out.
  ASSERT_TRUE(Until([&] { return BobIs(MatchingState::WaitingTeam); }, 40));
  ASSERT_TRUE(Until([&] { return BobIs(MatchingState::TeamMatched) && AnnInTeam(); }));
  // A tap on a position only marks it in the picker. The others hear about it when she closes the
  // picker.
  EXPECT_EQ(Part(*AnnInTeam()->Model).position, Guard) << "she hasn't decided yet";
  ann.On("UIBasketBallPositionSelect").Tap("buttonBack");
  EXPECT_TRUE(Until([&] { return AnnInTeam() && Part(*AnnInTeam()->Model).position == Centre; }));
  EXPECT_TRUE(Until([&] { return ann.CanTap("buttonReady"); }));
  EXPECT_EQ(Mine().position, Centre);
}

// Runs once with a server that says no and once with one that says nothing. In both cases the
// picker must stay usable, and the old position must remain.
TEST_F(Team, APositionThatIsRefusedOrUnansweredCanBeGivenUp) {
  for (bool isAnswered : {true, false}) {
    ann.server.Do([&] {
      // The server keeps this handler beyond the current round of the loop, so it holds a copy of
      // isAnswered.
      ann.server.World().On<Packet::BasketballMatchingPositionChangeClient>([=](Server::Session& session, auto&) {
        auto refuse = [](PacketBuilder& builder) {
          return Packet::CreateBasketballMatchingPositionChangeServer(builder, false);
        };
        if (isAnswered) session.Send(refuse);
      });
    });
    ASSERT_TRUE(Until([&] { return ann.CanTap("buttonTeamPosition"); }));
    ann.Tap("buttonTeamPosition");
    auto picker = ann.On("UIBasketBallPositionSelect");
    // Position 4 isn't granted, so the picker stays open. Position 0 is the one Ann has already,
    // and with it she gets out although the server grants nothing.
    for (auto* position : {"position 4", "position 0"}) {
      EXPECT_TRUE(Until([&] { return picker.CanTap(position); }));
      picker.Tap(position);
      picker.Tap("buttonBack");
      Pass(1);
    }
    EXPECT_FALSE(ann.Sees("UIBasketBallPositionSelect"));
    EXPECT_EQ(Mine().position, Guard);
  }
}

// Loses one request of each kind. The player's second attempt has to be sent again, although it
// asks for the same thing as the first.
TEST_F(Team, AnswersARepeatedRequest) {
  using enum Packet::PacketCode;
  // Makes the server overlook the next request of this kind. The one after it is answered as
  // usual.
  auto lose = [&](Packet::PacketCode request) {
    ann.server.Do([&] { ann.server.World().orders.ignoreNext = int(request); });
  };
  for (auto* name : {"buttonTeamPosition", "position 4"}) {
    Until([&] { return ann.CanTap(name); });
    ann.Tap(name);
  }
  lose(BasketballMatchingPositionChangeClient);
  auto picker = ann.On("UIBasketBallPositionSelect");
  picker.Tap("buttonBack");
  Pass(1);
  // Going to 0 and back to 4 ends at the choice that was already sent, so closing the picker has
  // to repeat it.
  picker.Tap("position 0");
  picker.Tap("position 4");
  picker.Tap("buttonBack");
  EXPECT_TRUE(Until([&] { return AnnInTeam() && Part(*AnnInTeam()->Model).position == Centre; }));

  lose(BasketballMatchingReadyClient);
  Until([&] { return ann.CanTap("buttonReady"); });
  // In round 0 the tap is lost, so round 1 still finds Ann not ready. Its tap gets through, and
  // she is ready after the loop.
  for (int time = 0; time < 2; ++time) {
    EXPECT_FALSE(AnnInTeam()->IsReady.Value());
    ann.Tap("buttonReady");
    Pass(1);
  }
  EXPECT_TRUE(AnnInTeam()->IsReady.Value());
}

// A client that is told that its own player has left still keeps the position. The server refuses positions that don't
// exist.
TEST_F(Team, RefusesUnknownPositions) {
  ann.server.Do([&] {
    // Only Ann's phone gets this packet. For the server and for Bob she is still a member, which
    // the end of the test relies on.
    for (auto& session : ann.server.World().Sessions())
      if (session->UserIndex() == annIndex)
        session->Send([&](PacketBuilder& builder) {
          return Packet::CreateBasketballMatchingReadyOutServerNotifyDirect(builder, annIndex, "Ann");
        });
  });
  ASSERT_TRUE(Until([&] { return TeamOf(ann).BasketBallMatchingState == MatchingState::WaitingTeam; }));
  Pass(0.1);
  ann.app.MakeCurrent();
  EXPECT_EQ(Mine(), Part(ContentsType::Basketball, Guard, {Shirt, Jeans, Shoes}));
  for (int position : {-1, 99}) {
    std::vector<bool> answers;
    // Collects every answer instead of the last one, so that a second answer to one request would
    // be noticed too.
    auto note = [&](bool accepted) { answers.push_back(accepted); };
    // Requests leave through the current app, and in the second round AnnInTeam() has just made
    // Bob's current.
    ann.app.MakeCurrent();
    auto change = PacketHandlerWorld::BasketballMatchingPositionChangeClient(position).Subscribe(note);
    Until([&] { return answers.size() == 1; });
    // Called only to make Ann's app current again after the wait.
    TeamOf(ann);
    auto search = PacketHandlerWorld::BasketballMatchingRequestClient(position, 5).Subscribe([] {});
    Pass(1);
    EXPECT_EQ(answers, std::vector<bool>{false});
    // A search that was accepted would have taken her out of the team she is in.
    EXPECT_TRUE(AnnInTeam()) << "no search has begun";
  }
}

// The new team is found while the wardrobe covers the lobby. Its figures still have to be there
// when the wardrobe is closed.
TEST_F(Team, IsShownAfterLeavingTheWardrobe) {
  for (auto* button : {"buttonBack", "buttonPlay", "buttonCharacterView"}) {
    Until([&] { return ann.CanTap(button); });
    ann.Tap(button);
    Pass(0.3);
  }
  ASSERT_TRUE(Until([&] { return TeamOf(ann).BasketBallMatchingState == MatchingState::TeamMatched; }));
  Pass(0.5);
  ann.On("UIMatchingCharacterView").Tap("buttonBack");
  EXPECT_TRUE(Until([&] { return ann.CanTap("buttonReady"); }));
  Pass(0.5);
  // Finding the place of a figure isn't enough: there has to be a character in it.
  for (auto* figure : {"figure 1", "figure 2", "figure 3"})
    EXPECT_TRUE(ann.See(figure).GetInTree<CharacterObjectDefault>()) << figure;
}

// Closes Ann's connection from the server's side. Bob has to lose her as a teammate, and she has
// to be able to search anew.
TEST_F(Team, GoesOnWithoutAPlayerWhoLosesTheConnection) {
  ASSERT_TRUE(AnnInTeam());
  ann.server.Do([&] {
    for (auto& session : ann.server.World().Sessions())
      if (session->UserIndex() == annIndex) session->Connection()->Close();
  });
  EXPECT_TRUE(Until([&] { return BobIs(MatchingState::WaitingTeam) && !AnnInTeam(); }));
  EXPECT_TRUE(Until([&] { return TeamOf(ann).BasketBallMatchingState == MatchingState::NotMached; }));
  EXPECT_TRUE(Until([&] { return ann.CanTap("buttonPlay"); })) << "and looks for another one";
}

// Nobody taps ready here. The remaining time drops by 5 in 5 seconds, then the team loses a
// member, and with the next one the time starts at 30 again.
TEST_F(Team, ReplacesAMemberWhenTheTimeToGetReadyIsOver) {
  ASSERT_TRUE(AnnInTeam());
  int before = TeamOf(bob).MatchLeftTime.Value();
  Pass(5);
  EXPECT_NEAR(TeamOf(bob).MatchLeftTime.Value(), before - 5, 1);
  EXPECT_TRUE(Until([&] { return BobIs(MatchingState::WaitingTeam); }, 30)) << "somebody gave up";
  EXPECT_TRUE(Until([&] { return BobIs(MatchingState::TeamMatched) && AnnInTeam(); }));
  EXPECT_NEAR(TeamOf(bob).MatchLeftTime.Value(), 30, 1);
}
