// The opening festival: points for matches and for time in the game, and codes with which players invite friends.
#include "server/features/festival.h"

#include <algorithm>
#include <utility>

#include "engine/utf8.h"
#include "net/packet_lists.h"
#include "net/schema/social.h"
#include "rules/design/client_config.h"
#include "server/features/characters.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/purse.h"
#include "server/room.h"

namespace Server {

using Game::DesignManager::CBTEvent;
using Tavi::PacketBuilder;

namespace {

struct Points : Engine::Record {
  FIELDS(Engine::Record, contents, playTime, waiting, stayed, now)

  int contents = 0, playTime = 0;  // today's
  int waiting = 0;                 // earned, but not collected yet
  std::int64_t stayed = 0;         // time in the game since the last reward, in milliseconds
  std::int64_t now = 0;            // the time up to which everything is counted, in milliseconds
  bool isHere = false;

  int Today() const { return contents + playTime; }
  // Adds points up to the day's limit, and returns how many.
  int Earn(int& points, int count) {
    int earned = std::clamp(CBTEvent().dailyCap - Today(), 0, count);
    points += earned;
    waiting += earned;
    return earned;
  }
  // Counts the time in the game up to `until`, and gives points for it. Each day starts at midnight in Seoul.
  void Advance(std::int64_t until) {
    constexpr std::int64_t day = 86'400'000, seoul = 9 * 3'600'000;
    if (now == 0 || now > until) now = until;  // the date may have been wrong, and then set back
    while (now < until) {
      std::int64_t midnight = ((now + seoul) / day + 1) * day - seoul;
      std::int64_t next = std::min({until, midnight, isHere ? now + Patience() - stayed : until});
      if (isHere) stayed += next - now;
      now = next;
      if (now == midnight) contents = playTime = 0;
      if (stayed < Patience()) continue;
      stayed = 0;
      Earn(playTime, CBTEvent().accessTimeRewardCount);
    }
  }
  static std::int64_t Patience() { return std::max(CBTEvent().accessTimeSec, 1) * std::int64_t(1000); }
  int SecondsLeft() const { return int((Patience() - stayed + 999) / 1000); }
};

// Whether the player has been asked for a friend's code, and has entered one.
struct Friends : Engine::Record {
  FIELDS(Engine::Record, isAsked, hasCode)
  bool isAsked = false, hasCode = false;
};

// The codes that players have received to pass on to friends. Only these are valid.
struct Codes : Engine::Record {
  FIELDS(Engine::Record, told)
  std::vector<std::string> told;
};

std::string CodeOf(const Account& account) { return "CITY" + std::to_string(account.userIndex); }

Points& Count(LocalServer& server, Session& session) {
  auto& points = session.Owner()->Of<Points>();
  points.Advance(server.World().Now());
  return points;
}

void TellCode(LocalServer& server, Session& session) {
  auto& account = *session.Owner();
  auto code = HasCharacter(account) ? CodeOf(account) : "";
  auto& told = server.Users().Of<Codes>().told;
  if (!code.empty() && std::ranges::count(told, code) == 0) told.push_back(code);
  session.Send([&](PacketBuilder& builder) {
    return Packet::CreateBetaReferralCodeCheckServerDirect(builder, account.Of<Friends>().isAsked, code.c_str());
  });
}

// Returns 1 if the code is accepted or left empty, 2 if the player has entered one before, and 3 if there is no such
// code.
int TakeCode(LocalServer& server, Account& account, const std::string& code) {
  auto& friends = account.Of<Friends>();
  if (!code.empty() && friends.hasCode) return 2;
  auto typed = Engine::ToLower(code);
  std::erase(typed, ' ');  // keyboards of phones add one after each word
  auto isMeant = [&](const std::string& told) { return Engine::ToLower(told) == typed; };
  bool isKnown = !isMeant(CodeOf(account)) && std::ranges::any_of(server.Users().Of<Codes>().told, isMeant);
  if (!code.empty() && !isKnown) return 3;
  friends.isAsked = true;
  friends.hasCode |= !code.empty();
  return 1;
}

}  // namespace

void RewardMatch(LocalServer& server, Session& session, bool hasWon) {
  auto& points = Count(server, session);
  int reward = hasWon ? CBTEvent().basketballWinRewardCount : CBTEvent().basketballLoseRewardCount;
  int earned = points.Earn(points.contents, reward);
  session.Send([&](PacketBuilder& builder) {
    return Packet::CreateBetaEventPointContentsGetServerNotify(builder, earned, points.Today());
  });
}

void AddFestival(LocalServer& server) {
  auto& world = server.World();
  world.OnEnter([&](Session& session) { Count(server, session).isHere = true; });
  world.OnLeave([&](Session& session) {
    auto isOther = [&](auto& other) { return other.get() != &session && other->Owner() == session.Owner(); };
    Count(server, session).isHere = std::ranges::any_of(world.Sessions(), isOther);
  });
  world.On<Packet::BetaEventPointInfoClient>([&](Session& session, auto&) {
    auto& points = Count(server, session);
    session.Send([&](PacketBuilder& builder) {
      return Packet::CreateBetaEventPointInfoServer(builder, points.contents, points.playTime, points.SecondsLeft(),
                                                    points.waiting);
    });
  });
  world.On<Packet::BetaEventPointGetClient>([&](Session& session, auto&) {
    auto& points = Count(server, session);
    auto& reward = CBTEvent().rewardItem;
    int taken = reward ? std::exchange(points.waiting, 0) : 0;  // points wait until the table has their item again
    if (taken > 0) session.Owner()->Of<Purse>().Give(reward->Id, taken);
    session.Send([&](PacketBuilder& builder) {
      return Packet::CreateBetaEventPointGetServer(builder, taken, points.contents, points.playTime,
                                                   points.SecondsLeft(), points.waiting);
    });
  });
  world.On<Packet::BetaReferralCodeCheckClient>([&](Session& session, auto&) { TellCode(server, session); });
  world.On<Packet::BetaReferralCodeClient>([&](Session& session, auto& request) {
    int result = TakeCode(server, *session.Owner(), Tavi::ToText(request.Code()));
    session.Send([=](PacketBuilder& builder) { return Packet::CreateBetaReferralCodeServer(builder, result); });
  });
}

}  // namespace Server
