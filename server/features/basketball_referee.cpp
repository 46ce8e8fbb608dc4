#include "server/features/basketball_referee.h"

#include <algorithm>

#include "engine/random.h"
#include "net/packet_extension.h"
#include "net/schema/connection.h"
#include "rules/design/appearance_design.h"

namespace Server {

using Game::BasketBallDesign, Game::DesignManager::GetBasketBallDesign;
using Tavi::PacketBuilder;

static constexpr double MatchSec = 180, OvertimeSec = 30;

BasketballReferee::BasketballReferee(std::vector<Member> members, Court court)
    : members(std::move(members)), court(std::move(court)), remaining(MatchSec) {}

const BasketballReferee::Member* BasketballReferee::Find(int user) const {
  auto found = std::ranges::find(members, user, &Member::user);
  return found == members.end() ? nullptr : &*found;
}

int BasketballReferee::SideOf(int user) const {
  auto* member = Find(user);
  return member ? member->side : 0;
}

// ---------- the course of the match ----------

void BasketballReferee::Begin() {
  SayWhoPlays({}, false);
  Reset(0);
}

void BasketballReferee::Welcome(int user) {
  newcomers.push_back(user);
  SayWhoPlays({.only = user}, true);
}

void BasketballReferee::SayWhoPlays(Audience audience, bool isBack) {
  using Game::TypeDesign;
  Say(audience, [&](PacketBuilder& builder) {
    std::vector<flatbuffers::Offset<Packet::UserStatInitInfo>> list;
    for (auto& member : members) {
      std::vector<Packet::PairPacket> stats;
      auto design = Game::DesignManager::GetCharacterStatDesign(TypeDesign::ContentsType::Basketball,
                                                                TypeDesign::ContentsPosition(member.position));
      for (auto& [stat, value] : design->Default) stats.emplace_back(int(stat), value);
      list.push_back(
          Packet::CreateUserStatInitInfo(builder, member.user, member.position, builder.CreateVectorOfStructs(stats)));
    }
    return Packet::CreateUserContentsInitServerNotify(builder, Packet::ContentsType::Basketball,
                                                      builder.CreateVector(list));
  });
  std::vector<int> teams[2];
  for (auto& member : members) teams[member.side].push_back(member.user);
  Say(audience, [&](PacketBuilder& builder) {
    auto own = isBack ? records[audience.only] : Record();
    auto record = isBack ? Packet::CreateBasketballReEnterRecordInfo(builder, own.assist, own.steal, own.block,
                                                                     own.rebound, own.score, own.looseBall, own.error)
                         : 0;
    return Packet::CreateBasketballInitServerNotifyDirect(builder, &teams[0], &teams[1], record, isBack);
  });
}

// Stops play, and calls `action` after the pause. Until then, nobody has the ball, so requests for it are refused.
void BasketballReferee::AfterPause(double seconds, std::function<void()> action) {
  isPlaying = false;
  ball = Ball::Out;
  holder = Nobody;
  flight.Dispose();
  jump.Dispose();
  rebounders.clear();
  pause = clock.After(seconds, std::move(action));
}

// Starts a new play. The attackers get the first places, and the first of them gets the ball.
void BasketballReferee::Reset(int newAttackers) {
  constexpr int places = 3;
  AfterPause(BasketBallDesign::ResetTimeSec(std::exchange(isFirst, false)), [this] { isPlaying = true; });
  attackers = newAttackers;
  attackRemaining = BasketBallDesign::AttackTimeSec;
  hasAttackClock = true;
  marks.clear();
  for (int user : std::exchange(newcomers, {}))
    for (auto& member : members)
      if (member.user == user) member.steeredBy = user;
  court.begin();
  std::vector<Packet::PlayerPosInfo> standing;
  int next[2] = {0, places};
  ball = Ball::Held;
  std::map<int, std::vector<int>> steered;
  for (auto& member : members) {
    if (member.side == attackers && holder == Nobody) holder = member.user;
    standing.emplace_back(member.user, next[member.side != attackers]++);
    if (member.steeredBy != member.user) steered[member.steeredBy].push_back(member.user);
  }
  Say({}, [&](PacketBuilder& builder) {
    std::vector<flatbuffers::Offset<Packet::BotTargetListMap>> bots;
    for (auto& [client, users] : steered) bots.push_back(Packet::CreateBotTargetListMapDirect(builder, client, &users));
    return Packet::CreateBasketballPlayResetServerNotifyDirect(builder, &standing, holder, score[0], score[1],
                                                               int(remaining * 1000), &bots);
  });
}

// A clock that runs out while a shot is in the air only counts after the shot.
void BasketballReferee::Advance(double seconds) {
  now += seconds;
  clock.Advance(seconds);
  if (!isPlaying) return;
  remaining = std::max(remaining - seconds, 0.0);
  if (hasAttackClock) attackRemaining -= seconds;
  if (ball == Ball::Shot) return;
  if (remaining == 0)
    EndTime(Nobody);
  else if ((hasAttackClock && attackRemaining <= 0) || IsDeserted())
    EndAttack();
}

bool BasketballReferee::IsDeserted() const {
  return std::ranges::all_of(members,
                             [&](auto& member) { return std::ranges::count(newcomers, member.steeredBy) > 0; });
}

void BasketballReferee::Obey(Packet::GmCommandType command) {
  constexpr double more = 60;
  if (command == Packet::GmCommandType::BasketballTimeOver) remaining = 0;
  if (command == Packet::GmCommandType::BasketballAttackTimeOver) attackRemaining = 0;
  if (command != Packet::GmCommandType::BasketballAllTimeIncrease) return;
  remaining += more;
  attackRemaining += more;
}

void BasketballReferee::EndAttack() {
  constexpr double notice = 2;
  Say<Packet::BasketballTimeOverServerNotify>({}, Packet::BasketballTimeStopTypeEnum::AttackTimeOver);
  AfterPause(notice, [this] { Reset(1 - attackers); });
}

// A draw leads to overtime.
void BasketballReferee::EndTime(int decidedBy) {
  constexpr double notice = 4;
  if (decidedBy == Nobody)
    Say<Packet::BasketballTimeOverServerNotify>({}, Packet::BasketballTimeStopTypeEnum::TimeOver);
  AfterPause(notice, [=, this] {
    if (score[0] != score[1]) return Finish(decidedBy);
    remaining = OvertimeSec;
    Reset(1 - attackers);
  });
}

void BasketballReferee::Finish(int shooter) {
  isOver = true;
  int winners = score[0] > score[1] ? 0 : 1, best = Nobody;
  for (auto& member : members) {
    int sum = records[member.user].Sum();
    if (member.side == winners && (best == Nobody || sum > records[best].Sum())) best = member.user;
  }
  std::vector<Packet::BasketballResultStatPacketInfo> list;
  for (auto& member : members) {
    auto& record = records[member.user];
    list.emplace_back(member.user, record.assist, record.steal, record.block, record.rebound, record.score,
                      record.looseBall, 0, 0, member.user == best);
  }
  for (auto& member : members) {
    auto rank = court.onEnd ? court.onEnd(member.user, member.side == winners, member.user == best) : Rank();
    Say({.only = member.user}, [&](PacketBuilder& builder) {
      return Packet::CreateBasketballEndServerNotifyDirect(builder, shooter, score[0], score[1], &list, rank.before,
                                                           rank.reward);
    });
  }
}

void BasketballReferee::HandOver(int from, int to, bool isGone) {
  if (isGone) std::erase(newcomers, from);
  std::vector<int> users;
  for (auto& member : members) {
    if (member.steeredBy != from || (member.user == from && !isGone)) continue;
    member.steeredBy = to;
    users.push_back(member.user);
  }
  if (users.empty()) return;
  Say({.only = to},
      [&](PacketBuilder& builder) { return Packet::CreateContentsAISettingServerNotifyDirect(builder, &users); });
}

// ---------- who has the ball ----------

// A player who is about to catch a pass may already have the ball on their own client.
bool BasketballReferee::HasBall(int user) const {
  return holder == user && (ball == Ball::Held || ball == Ball::Passed);
}

// If a phone falls asleep during a shot, the ball may stay in the player's hands on all clients. Then nobody picks it
// up, and after a missed shot, no attack clock would ever end that.
void BasketballReferee::TakeForgotten(int user) {
  constexpr double patience = 3;
  if (ball == Ball::Loose && now - lostAt > patience) Take(user);
}

// Until a shot leaves the hand, the ball can be taken from it.
bool BasketballReferee::IsInHandOf(int user) const {
  return holder == user && (ball == Ball::Held || (ball == Ball::Shot && now < shot.release));
}

// Whether the ball can be won by a rebound. This includes a shot that will miss, even before it reaches the rim, since
// players jump a little earlier.
bool BasketballReferee::IsFree() const { return ball == Ball::Loose || (ball == Ball::Shot && !shot.goal->Success); }

void BasketballReferee::Take(int user) {
  bool isOtherSide = SideOf(user) != attackers;
  flight.Dispose();
  ball = Ball::Held;
  holder = user;
  if (!isOtherSide && hasAttackClock) return;
  attackers = SideOf(user);
  attackRemaining = BasketBallDesign::AttackTimeSec;
  hasAttackClock = true;
  Say<Packet::BasketballAttackTimeClearServerNotify>({}, attackers == 0, isOtherSide);
}

void BasketballReferee::Lose() {
  flight.Dispose();
  ball = Ball::Loose;
  holder = Nobody;
  lostAt = now;
}

// ---------- rebounds ----------

// All players who jump for the ball at about the same time have a chance.
void BasketballReferee::Hear(int, const Packet::BasketballReboundClientNotify& rebound) {
  constexpr double together = 0.2;
  int user = rebound.UserIndex();
  bool success = rebound.InArea() && IsFree();
  Say<Packet::BasketballReboundServerNotify>({}, user, success, rebound.RotationAngle(), rebound.ReboundIndex());
  if (!success) return;
  if (rebounders.empty()) jump = clock.After(together, [this] { ChooseRebounder(); });
  rebounders.push_back(user);
}

void BasketballReferee::ChooseRebounder() {
  auto jumpers = std::exchange(rebounders, {});
  float sum = 0, least = 1;
  auto weightOf = [&](int user) { return least + StatOf(user, Stat::BasketBall_Rebound_Priority); };
  for (int user : jumpers) sum += weightOf(user);
  float drawn = Engine::Random::Current().Value() * sum;
  int winner = Nobody;
  for (int user : jumpers) {
    if (winner == Nobody || drawn > 0) winner = user;
    drawn -= weightOf(user);
  }
  if (!IsFree()) winner = Nobody;
  for (int user : jumpers) Say<Packet::BasketballReboundResultServerNotify>({}, user, user == winner);
  if (winner == Nobody) return;
  ++records[winner].rebound;
  if (ball == Ball::Shot) hasAttackClock = false;  // so that `Take` restarts it
  Take(winner);
}

// ---------- passes ----------

void BasketballReferee::Hear(int sender, const Packet::BasketballPassClientNotify& pass) {
  constexpr float clumsy = 15, nice = 25;
  int user = pass.UserIndex(), receiver = pass.ReceiveUserIndex();
  TakeForgotten(user);
  if (!HasBall(user) || !Find(receiver)) return Refuse(sender, user);
  auto design = GetBasketBallDesign();
  bool isChest = Game::TypeDesign::IsChestPass(pass.PassType());
  float risk = isChest ? 0 : clumsy * (1 - StatOf(user, Stat::BasketBall_Pass_Over_Loose_Resist) / 100);
  bool isMiss = pass.AlwaysMiss() || Draw(risk);
  bool isNice = !isMiss && GuardOf(receiver).user == Nobody && Draw(nice);
  Say<Packet::BasketballPassServerNotify>({}, user, receiver, pass.PassType(), pass.ReceiveType(),
                                          pass.PassUserPosition(), pass.PassSpeedPlane(), pass.InterceptableTime(),
                                          isMiss, isNice);
  if (isNice) Encourage(receiver, design->BuffNicePassTimeSec);
  constexpr float chestRelease = 0.2f;
  auto from = court.positionOf(user), way = court.positionOf(receiver) - from;
  float speed = pass.PassSpeedPlane();
  double release = now + (isChest ? chestRelease : design->PassOverDettachTime);
  thrown = {from, way, release, release + (speed > 0 ? way.Length() / speed : 0)};
  ball = Ball::Passed;
  holder = isMiss ? Nobody : receiver;
  flight = clock.After(thrown.arrival - now, [=, this] { isMiss ? Lose() : Take(receiver); });
}

bool BasketballReferee::HasGoneBy(const Packet::BasketballInterceptClient& intercept) const {
  constexpr double untilTouch = 0.2;
  constexpr float reach = 2.5f;
  double then = now + untilTouch;
  if (then >= thrown.arrival) return true;
  auto flown = thrown.way * float((then - thrown.release) / (thrown.arrival - thrown.release));
  auto hand = Tavi::PacketExtension::Read(intercept.BallPosition()) - thrown.from;
  return Engine::Dot(flown - hand, thrown.way.Normalized()) > reach;
}

void BasketballReferee::Hear(int sender, const Packet::BasketballInterceptClient& intercept) {
  constexpr float caught = 60;
  int user = intercept.UserIndex();
  bool result = ball == Ball::Passed && SideOf(user) != attackers && !HasGoneBy(intercept) &&
                Draw(ChanceOfSteal(user, intercept.PassUserIndex()));
  Say<Packet::BasketballInterceptServer>({.only = sender}, result);
  if (!result) return;
  ++records[intercept.PassUserIndex()].error;
  bool isCaught = Draw(caught);
  Say<Packet::BasketballInterceptServerNotify>(
      {}, user, isCaught, intercept.PassUserIndex(), intercept.ReceiveUserIndex(), intercept.PassUserPosition(),
      intercept.InterceptType(), intercept.BallPosition(), intercept.BallVelocity());
  isCaught ? Take(user) : Lose();
}

// ---------- steals and loose balls ----------

void BasketballReferee::Hear(int, const Packet::BasketballStealClientNotify& steal) {
  constexpr float sleepy = 30, caught = 50;
  int user = steal.UserIndex(), victim = steal.TargetUserIndex();
  bool success = steal.InArea() && IsInHandOf(victim) && SideOf(user) != SideOf(victim) &&
                 Draw(ChanceOfSteal(user, victim, steal.StealupId() ? sleepy : 0));
  bool isCaught = success && Draw(caught);
  Say<Packet::BasketballStealServerNotify>({}, user, success, isCaught, steal.IsRotation(), steal.RotationAngle(),
                                           steal.BallPosition(), steal.BallVelocity());
  if (!success) return;
  ++records[victim].error;
  if (!isCaught) return Lose();
  // Only a caught ball counts as a steal, as on the player's own client.
  ++records[user].steal;
  Take(user);
}

void BasketballReferee::Hear(int, const Packet::BasketballCatchLooseBallClientNotify& grab) {
  int user = grab.UserIndex();
  bool isCaught = ball == Ball::Loose;
  Say<Packet::BasketballCatchLooseBallServerNotify>({}, user, grab.IsLow(), isCaught);
  if (!isCaught) return;
  ++records[user].looseBall;
  Take(user);
}

void BasketballReferee::Hear(int, const Packet::BasketballCatchLooseBallDivingClientNotify& dive) {
  int user = dive.UserIndex();
  bool isCaught = dive.Catchable() && ball == Ball::Loose;
  Say<Packet::BasketballCatchLooseBallDivingServerNotify>({}, user, isCaught);
  if (!isCaught) return;
  ++records[user].looseBall;
  Take(user);
}

// Ignored if the other side has got the ball in the meantime. A ball that has only got loose can still be cleared.
void BasketballReferee::Hear(int, const Packet::BasketballBallClearClientNotify& clear) {
  if (SideOf(clear.UserIndex()) == attackers) Say<Packet::BasketballBallClearServerNotify>({});
}

// Two players of a team may want to mark the same opponent before their clients know of each other: the first one gets
// them. The other is told to mark nobody. The answer to the request is always true, since it names no player, and
// clients would undo the wrong mark if it were false.
void BasketballReferee::Hear(int sender, const Packet::BasketballMarkClient& mark) {
  int user = mark.UserIndex(), target = mark.TargetUserIndex();
  marks[user] = Nobody;
  bool isTaken = std::ranges::any_of(marks, [&](auto& other) { return other.second == target; });
  if (!isTaken) marks[user] = target;
  Say<Packet::BasketballMarkServer>({.only = sender}, true);
  Say<Packet::BasketballMarkServerNotify>({}, user, marks[user]);
}

void BasketballReferee::Refuse(int sender, int user) {
  Say<Packet::BasketballErrorServerNotify>({.only = sender}, user);
}

}  // namespace Server
