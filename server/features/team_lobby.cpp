/*
 * Gathers searching players in an open game, and starts it when both sides are full or the first
 * player has waited long enough. Starting fills the gaps with people whom the server plays and
 * introduces each side. From then on, the sides run on their own timers: a side that loses a
 * member becomes incomplete, and is introduced again after a short search. When both sides are
 * complete and everybody is ready, the game leaves the lobby and is handed to `table.begin`.
 * Callbacks hold games weakly, so dropping a game from `games` ends it.
 */
#include "server/features/team_lobby.h"

#include <algorithm>

#include "engine/random.h"
#include "net/schema/social.h"
#include "server/looks.h"

namespace Server {

using Tavi::PacketBuilder;

static constexpr int PerTeam = 3;
static constexpr Role RoleAt(int position) { return {Packet::ContentsType::Basketball, position}; }

// A user is in one game at most, since `Search` takes them out of any other first. Returns null if
// they are in none.
TeamLobby::GamePtr TeamLobby::GameOf(int user) const {
  for (auto& game : games)
    for (auto& member : game->members)
      if (member.account->userIndex == user) return game;
  return nullptr;
}

// The user must be in the game, because the result of the search is dereferenced unchecked. The
// reference ends when members are added or removed.
TeamLobby::Member& TeamLobby::Find(Game& game, int user) {
  return *std::ranges::find(game.members, user, [](auto& member) { return member.account->userIndex; });
}

// Does nothing if the game has ended by then.
void TeamLobby::After(const GamePtr& game, int side, double seconds, std::function<void(const GamePtr&)> action) {
  // The side owns the timer, so clearing its timers cancels the action. A strong pointer in the
  // callback would keep a dropped game alive.
  game->teams[std::size_t(side)].timers.Own(clock.After(seconds, [action, weak = std::weak_ptr(game)] {
    if (auto still = weak.lock()) action(still);
  }));
}

// ---------- finding a team ----------

void TeamLobby::Search(const std::shared_ptr<Account>& account, int position) {
  constexpr double patience = 4;
  // `Cancel` fails only if the user's team has been found, and then `Leave` applies.
  if (!Cancel(account->userIndex)) Leave(account->userIndex);
  // There is at most one open game, because a new one is only made when none is found here.
  auto open = std::ranges::find_if(games, [](auto& game) { return !game->isFound; });
  bool isNew = open == games.end();
  auto game = isNew ? games.emplace_back(std::make_shared<Game>()) : *open;
  // The first three go to side 0 and the next three to side 1. If somebody on side 0 cancels, the
  // next player takes that place.
  int side = std::ranges::count(game->members, 0, &Member::side) < PerTeam ? 0 : 1;
  game->members.push_back({account, position, side});
  // Only the first player starts the timer, so later ones don't prolong the wait. If the game
  // fills up earlier, `Introduce` clears it along with the other timers of side 0.
  if (isNew) After(game, 0, patience, [this](auto& found) { Start(found); });
  if (game->members.size() == 2 * PerTeam) Start(game);
}

bool TeamLobby::Cancel(int user) {
  auto game = GameOf(user);
  if (!game) return true;
  if (game->isFound) return false;
  std::erase_if(game->members, [=](auto& member) { return member.account->userIndex == user; });
  if (game->members.empty()) std::erase(games, game);
  return true;
}

// Adds people whom the server plays, in the positions that are missing.
void TeamLobby::FillUp(Game& game, int side) {
  auto people = table.people();
  // Also excludes those just added to the other side, since the game is already in `games`.
  std::erase_if(people, [&](auto& one) { return GameOf(one->userIndex) != nullptr; });
  // The order of preference. A lone player in position 4 is joined by people in 0 and 2. If too
  // few people are available, the team stays smaller.
  for (int position : {0, 4, 2, 1, 3}) {
    auto isHere = [=](auto& member) { return member.side == side && member.position == position; };
    bool isFull = std::ranges::count(game.members, side, &Member::side) == PerTeam;
    if (isFull || people.empty() || std::ranges::any_of(game.members, isHere)) continue;
    game.members.push_back({people.back(), position, side, true});
    people.pop_back();
  }
}

void TeamLobby::Start(const GamePtr& game) {
  // Closes the game to further searches, and makes `Cancel` refuse from now on.
  game->isFound = true;
  for (int side : {0, 1}) Introduce(game, side);
}

void TeamLobby::Introduce(const GamePtr& game, int side) {
  auto& team = game->teams[std::size_t(side)];
  team.timers.Clear();
  team.isComplete = true;
  FillUp(*game, side);
  TellTeam(*game, side, [&](PacketBuilder& builder) {
    std::vector<flatbuffers::Offset<Packet::BasketballMatchingUserInfo>> members;
    for (auto& [account, position, itsSide, isPlayed, isReady] : game->members) {
      if (itsSide != side) continue;
      auto looks = account->Of<Looks>().Worn();
      auto clothes = ClothesOf(*account, RoleAt(position));
      members.push_back(Packet::CreateBasketballMatchingUserInfoDirect(builder, account->userIndex, position, &looks,
                                                                       &clothes, account->name.c_str()));
    }
    return Packet::CreateBasketballMatchingResponseServerNotify(builder, builder.CreateVector(members));
  });
  double later = 0;
  for (auto& member : game->members) {
    if (member.side != side || !member.isPlayed) continue;
    // The delays add up, so these people get ready one after another, each 0.5 to 1.3 seconds
    // after the one before.
    later += Engine::Random::Current().Range(0.5f, 1.3f);
    // Keeps the user's number rather than the member, as the list may change by then. `SetReady`
    // ignores users who are gone.
    After(game, side, later, [this, user = member.account->userIndex](auto&) { SetReady(user, true); });
  }
  CountDown(game, side);
}

void TeamLobby::CountDown(const GamePtr& game, int side) {
  constexpr double patience = 30;
  game->teams[std::size_t(side)].countdown = clock.After(patience, [=, this, weak = std::weak_ptr(game)] {
    if (auto still = weak.lock()) Urge(still, side);
  });
}

// ---------- in a team ----------

void TeamLobby::SetPosition(int user, int position) {
  auto game = GameOf(user);
  if (!game) return;
  Find(*game, user).position = position;
  TellClothes(user);
}

void TeamLobby::TellClothes(int user) {
  auto game = GameOf(user);
  if (!game) return;
  auto& member = Find(*game, user);
  auto clothes = ClothesOf(*member.account, RoleAt(member.position));
  auto build = [&](PacketBuilder& builder) {
    return Packet::CreateBasketballMatchingPositionChangeServerNotifyDirect(builder, user, member.position, &clothes);
  };
  // Until the teams are found, the others don't know this player, so only the player is told.
  game->isFound ? TellTeam(*game, member.side, build) : table.say(user, Tavi::BuildPacket(build));
}

void TeamLobby::SetReady(int user, bool isReady) {
  auto game = GameOf(user);
  if (!game) return;
  auto& member = Find(*game, user);
  // Nobody can be ready while the team is waiting for a replacement.
  if (!game->teams[std::size_t(member.side)].isComplete) return;
  member.isReady = isReady;
  TellTeam(*game, member.side, [=](PacketBuilder& builder) {
    return Packet::CreateBasketballMatchingReadyServerNotify(builder, user, isReady);
  });
  if (!std::ranges::all_of(game->teams, &Team::isComplete) || !std::ranges::all_of(game->members, &Member::isReady))
    return;
  // Taken out first, so that the members no longer count as being in the lobby when the match
  // begins. The local pointer keeps them alive for the call.
  std::erase(games, game);
  table.begin(game->members);
}

// Copies the number and name, so the message can still be built once the member is removed.
static auto Left(const TeamLobby::Member& member) {
  return [user = member.account->userIndex, name = member.account->name](PacketBuilder& builder) {
    return Packet::CreateBasketballMatchingReadyOutServerNotifyDirect(builder, user, name.c_str());
  };
}

// Called when half a minute is over. If a player in this team isn't ready and keeps other players waiting, perhaps
// because their phone sleeps, they have to search for a new team. If they only keep people waiting whom the server
// plays, one of those leaves the team.
void TeamLobby::Urge(const GamePtr& game, int side) {
  auto late =
      std::ranges::find_if(game->members, [=](auto& one) { return one.side == side && !one.isPlayed && !one.isReady; });
  if (late == game->members.end()) return CountDown(game, side);  // this team only waits for the other one
  if (std::ranges::any_of(game->members, [](auto& one) { return !one.isPlayed && one.isReady; })) {
    // A copy, because `Remove` erases the member. It also no longer tells this player, who is
    // therefore told separately before searching again.
    auto sleeping = *late;
    int user = sleeping.account->userIndex;
    Remove(game, user);
    table.say(user, Tavi::BuildPacket(Left(sleeping)));
    return Search(sleeping.account, sleeping.position);
  }
  auto bored = std::ranges::find_if(game->members, [=](auto& one) { return one.isPlayed && one.side == side; });
  if (bored != game->members.end()) Remove(game, bored->account->userIndex);
}

bool TeamLobby::Leave(int user) {
  auto game = GameOf(user);
  if (!game) return true;
  if (!game->isFound) return false;
  Remove(game, user);
  // With no players left, the game is dropped, and the replacement that `Remove` has planned does
  // nothing.
  bool isAnybodyThere = !std::ranges::all_of(game->members, &Member::isPlayed);
  if (!isAnybodyThere) std::erase(games, game);
  return true;
}

// Removes somebody from their team, which soon finds a replacement.
void TeamLobby::Remove(const GamePtr& game, int user) {
  constexpr double search = 2;
  auto member = Find(*game, user);
  int side = member.side;
  std::erase_if(game->members, [=](auto& each) { return each.account->userIndex == user; });
  TellTeam(*game, side, Left(member));
  auto& team = game->teams[std::size_t(side)];
  team.countdown.Dispose();
  // Must come before the new timer below, which would be cancelled, too. Those who remain have to
  // get ready again with the new member.
  team.timers.Clear();
  team.isComplete = false;
  for (auto& each : game->members)
    if (each.side == side) each.isReady = false;
  After(game, side, search, [=, this](auto& again) { Introduce(again, side); });
}

}  // namespace Server
