// How basketball teams are formed, and what their members are told.
#include "server/features/team_lobby.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/random.h"
#include "net/schema/social.h"
#include "rules/design/tables.h"
#include "support/packets.h"
#include "support/test_app.h"

using namespace Packet;
using Server::Account, Server::TeamLobby;

namespace {

// A TeamLobby is run without a server: three callbacks store its packets by user, offer it people
// to fill teams with, and record the matches that begin. A test lets users search, moves time
// forward in small steps and then looks at what each user was told. Reading packets also uses them
// up, so a later look finds later news, and some tests clear the store before the part they
// measure. The people on offer have the indices 1 to 12, while searching users start at 1001, so
// the two can't be confused.
struct Lobby : testing::Test {
  // Maps each member's user index to their position, as the server has sent it to one of them.
  using Team = std::map<int, int>;

  Lobby() {
    Game::DesignManager::ReadTables("content/remote");
    // Fixed so that random choices are the same in each run.
    Engine::Random::Current().SetSeed(3);
    for (int i = 1; i <= 12; ++i) people.push_back(Make(i));
  }
  static std::shared_ptr<Account> Make(int user) {
    return std::make_shared<Account>(user, "", "Player" + std::to_string(user));
  }
  void Search(int user, int position = 0) { lobby.Search(Make(user), position); }
  // Time passes in quarter seconds, so 3.5 makes 14 steps. Other amounts are rounded up: 0.3 makes
  // two steps. A quarter is exact in binary, so no error adds up.
  void Pass(double seconds) {
    for (; seconds > 0; seconds -= 0.25) lobby.Advance(0.25);
  }
  template <class T>
  std::vector<std::shared_ptr<const T>> Heard(int user) {
    return TakeAll<T>(said[user]);
  }
  // The latest team notice counts, as a team may have changed several times. The result is empty
  // if none has arrived since the last reading.
  Team TeamOf(int user) {
    Team team;
    auto heard = Heard<BasketballMatchingResponseServerNotify>(user);
    if (!heard.empty())
      for (auto* member : *heard.back()->TeamList()) team[member->UserIndex()] = member->Position();
    return team;
  }

  TestApp app;
  std::vector<std::shared_ptr<Account>> people;
  std::map<int, std::vector<Tavi::Payload>> said;
  std::vector<TeamLobby::Members> begun;
  // Comes last because its callbacks use the fields above, which are therefore made before it and
  // destroyed after it. `people` is still empty at this point; the callback copies the list when
  // asked, so the constructor can fill it afterwards.
  TeamLobby lobby{{[this](int user, auto packet) { Tell(said[user], std::move(packet)); }, [this] { return people; },
                   [this](auto& members) { begun.push_back(members); }}};
};

}  // namespace

TEST_F(Lobby, FillsBothTeamsWithPositionsThatAreMissing) {
  Search(1001, 2);
  Pass(3.5);
  EXPECT_TRUE(TeamOf(1001).empty());
  Search(1002, 4);
  // Now four seconds have passed since the first search, though the second user has waited only
  // half a second: the team doesn't wait longer for latecomers.
  Pass(0.5);
  auto team = TeamOf(1001);
  EXPECT_EQ(team, TeamOf(1002));
  ASSERT_EQ(team.size(), 3u);
  EXPECT_EQ(team[1001], 2);
  EXPECT_EQ(team[1002], 4);
  std::set<int> positions;
  for (auto [user, position] : team) positions.insert(position);
  // The third member got neither 2 nor 4, the positions that were already taken.
  EXPECT_EQ(positions.size(), 3u);

  Pass(10);
  EXPECT_TRUE(begun.empty()) << "people aren't ready by themselves";
  lobby.SetReady(1001, true);
  lobby.SetReady(1002, true);
  ASSERT_EQ(begun.size(), 1u);
  for (int side : {0, 1}) EXPECT_EQ(std::ranges::count(begun[0], side, &TeamLobby::Member::side), 3);
}

TEST_F(Lobby, KeepsTeamsEvenAfterACancelledSearch) {
  for (int user : {1001, 1002, 1003, 1004}) Search(user);
  // The second call finds no search to end and is still answered with true. Three searchers
  // remain, and the next three make six.
  for (int time = 0; time < 2; ++time) EXPECT_TRUE(lobby.Cancel(1001));
  for (int user : {1005, 1006, 1007}) Search(user);
  for (int user : {1002, 1004}) EXPECT_EQ(TeamOf(user).size(), 3u) << "six are enough, at once";
  EXPECT_TRUE(TeamOf(1001).empty());
  EXPECT_FALSE(lobby.Cancel(1002)) << "who has a team leaves it";
}

TEST_F(Lobby, ReplacesAPlayerWhoLeaves) {
  for (int user : {1001, 1002}) Search(user, user - 1001);
  Pass(4);
  // Reading this also uses up the first team notice, so `after` below comes from a new one.
  auto before = TeamOf(1002);
  lobby.SetReady(1002, true);
  EXPECT_TRUE(lobby.Leave(1001));
  auto left = Heard<BasketballMatchingReadyOutServerNotify>(1002);
  ASSERT_EQ(left.size(), 1u);
  EXPECT_EQ(left[0]->Name()->str(), "Player1001");
  EXPECT_TRUE(Heard<BasketballMatchingReadyOutServerNotify>(1001).empty());
  Pass(2);
  auto after = TeamOf(1002);
  EXPECT_EQ(after.size(), 3u);
  EXPECT_FALSE(after.contains(1001));
  Pass(20);
  // User 1002 was ready before the teammate left. That mark no longer counts, so 20 seconds bring
  // no match until it is set again.
  EXPECT_TRUE(begun.empty()) << "a new team gets ready anew";
  lobby.SetReady(1002, true);
  EXPECT_EQ(begun.size(), 1u);
}

TEST_F(Lobby, ATeamKeepsItsReadyMarksWhenTheOtherOneChanges) {
  for (int user : {1001, 1002, 1003, 1004}) Search(user, user - 1001);
  Pass(4);
  // User 1004 isn't ready, which keeps the match from beginning before that player leaves.
  for (int user : {1001, 1002, 1003}) lobby.SetReady(user, true);
  Pass(10);
  said.clear();
  EXPECT_TRUE(lobby.Leave(1004));
  // Taken back and set again while the other side is one short: even a fresh mark must not start
  // the match. These two changes are also the two packets expected below.
  lobby.SetReady(1001, false);
  lobby.SetReady(1001, true);
  EXPECT_TRUE(begun.empty()) << "nobody plays against two";
  Pass(10);
  for (auto& heard : {said[1001], said[1002]}) EXPECT_EQ(heard.size(), 2u) << "only one's own marks";
  ASSERT_EQ(begun.size(), 1u) << "the new one was ready, too";
  EXPECT_EQ(begun[0].size(), 6u);
}

TEST_F(Lobby, OnlyLosesServerPlayedMembersWhenTheTimeIsOver) {
  Search(1001);
  Pass(4);
  auto before = TeamOf(1001);
  Pass(30);
  auto left = Heard<BasketballMatchingReadyOutServerNotify>(1001);
  // After 34 seconds one member is gone, and it isn't the user, who keeps the place without having
  // been ready.
  ASSERT_EQ(left.size(), 1u);
  EXPECT_TRUE(before.contains(left[0]->UserIndex()));
  EXPECT_NE(left[0]->UserIndex(), 1001);
  Pass(2);
  EXPECT_EQ(TeamOf(1001).size(), 3u);
  lobby.Leave(1001);
  said.clear();
  Pass(60);
  // Sending even one packet would create an entry in the map, so an empty map means that nobody at
  // all was told anything.
  EXPECT_TRUE(said.empty()) << "nobody is left to play with";
}

// First a teammate sleeps, then an opponent.
TEST_F(Lobby, ReplacesAPlayerWhoSleepsThroughTheCountdown) {
  for (int sleeping : {1003, 1004}) {
    begun.clear();
    for (int user : {1001, 1002, 1003, 1004}) Search(user, user - 1001);
    Pass(4);
    auto getReady = [&] {
      for (int user : {1001, 1002, 1003, 1004})
        if (user != sleeping) lobby.SetReady(user, true);
    };
    getReady();
    Pass(30);
    EXPECT_TRUE(begun.empty());
    EXPECT_EQ(Heard<BasketballMatchingReadyOutServerNotify>(sleeping).size(), 1u);
    // The result is ignored: this uses up the notices of the old team, so that the next reading
    // can only show a new one.
    TeamOf(sleeping);
    Pass(6);
    // The sleeper got this team without another call to Search.
    EXPECT_EQ(TeamOf(sleeping).size(), 3u) << "a new team";
    getReady();
    ASSERT_EQ(begun.size(), 1u);
    // The three who got ready are people; the other three of the six are played by the server, one
    // of them in the sleeper's place.
    EXPECT_EQ(std::ranges::count(begun[0], false, &TeamLobby::Member::isPlayed), 3);
  }
}

TEST_F(Lobby, TellsPositionsAndReadyMarksToTheWholeTeam) {
  for (int user : {1001, 1002, 1003, 1004}) Search(user);
  // Before there is a team, the change is confirmed to the user alone. It is kept, and the team
  // notice later shows 4 for this user.
  lobby.SetPosition(1001, 4);
  EXPECT_EQ(Heard<BasketballMatchingPositionChangeServerNotify>(1001).size(), 1u) << "still searching";
  EXPECT_TRUE(Heard<BasketballMatchingPositionChangeServerNotify>(1002).empty());
  Pass(4);
  EXPECT_EQ(TeamOf(1002)[1001], 4);
  said.clear();
  lobby.SetPosition(1001, 3);
  lobby.SetReady(1001, true);
  // The one who made the change is told as well, just like both teammates.
  for (int user : {1001, 1002, 1003}) {
    auto moved = Heard<BasketballMatchingPositionChangeServerNotify>(user);
    ASSERT_EQ(moved.size(), 1u);
    EXPECT_EQ(moved[0]->Position(), 3);
    auto marks = Heard<BasketballMatchingReadyServerNotify>(user);
    ASSERT_EQ(marks.size(), 1u);
    EXPECT_EQ(marks[0]->UserIndex(), 1001);
  }
  EXPECT_TRUE(said[1004].empty()) << "an opponent";
}
