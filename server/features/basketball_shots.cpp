// The referee's decisions on shots and blocks, and the chances of success.
#include <algorithm>
#include <stdexcept>

#include "engine/log.h"
#include "engine/random.h"
#include "rules/design/appearance_design.h"
#include "server/features/basketball_referee.h"

namespace Server {

using Game::DesignManager::GetBasketBallDesign;
using Packet::BasketballMarkTypeEnum;
using Shots = Game::TypeDesign::BasketBallShootType;

// ---------- chances ----------

float BasketballReferee::StatOf(int user, Stat stat) const {
  using Game::TypeDesign;
  auto* member = Find(user);
  if (!member) return 0;
  auto design = Game::DesignManager::GetCharacterStatDesign(TypeDesign::ContentsType::Basketball,
                                                            TypeDesign::ContentsPosition(member->position));
  float sum = 0;
  for (auto& [kind, value] : design->Default)
    if (auto* worth = design->GetDetail(kind, value))
      for (auto& [detail, amount] : *worth)
        if (detail == stat) sum += amount;
  return sum;
}

bool BasketballReferee::Draw(float percent) const { return Engine::Random::Current().Value() * 100 < percent; }

// The nearest opponent, or nobody if none is near.
BasketballReferee::Guard BasketballReferee::GuardOf(int user) const {
  constexpr float tight = 1.2f;
  float nearest = GetBasketBallDesign()->DefenseDistanceNear;
  Guard guard;
  for (auto& member : members) {
    if (member.side == SideOf(user)) continue;
    float distance = (court.positionOf(member.user) - court.positionOf(user)).Length();
    if (distance > nearest) continue;
    nearest = distance;
    guard = {member.user, distance < tight ? BasketballMarkTypeEnum::Tight : BasketballMarkTypeEnum::Close};
  }
  return guard;
}

// In the enumeration, the stat of each shot is followed by its resistance to blocks.
static Game::TypeDesign::CharacterStatDetailType StatOfShot(Shots type) {
  using enum Game::TypeDesign::CharacterStatDetailType;
  switch (type) {
    case Shots::ThreeUnstable:
    case Shots::Three:
      return BasketBall_Shoot_3Point_Success;
    case Shots::Middle:
      return BasketBall_Shoot_Middle_Success;
    case Shots::Dunk:
      return BasketBall_Shoot_Dunk_Success;
    case Shots::Bottom:
    case Shots::BottomUnstable:
      return BasketBall_Shoot_Bottom_Success;
    default:
      return BasketBall_Shoot_Layup_Success;
  }
}

// Advantages multiply the chance instead of adding to it, so that a bad shot stays bad. People's own shots have an
// advantage over those of bots.
float BasketballReferee::ChanceOfShot(int shooter, const Shot& tried, const Guard& guard) const {
  constexpr float free = 1.3f, encouragement = 1.2f, person = 1.25f, least = 2, most = 95;
  float chance = StatOf(shooter, StatOfShot(tried.design->ShootType));
  float defense = StatOf(guard.user, Stat::BasketBall_Defense_Success);
  if (guard.type == BasketballMarkTypeEnum::None) chance *= free;
  if (guard.type == BasketballMarkTypeEnum::Close) chance -= defense / 3;
  if (guard.type == BasketballMarkTypeEnum::Tight) chance -= defense / 1.5f;
  if (auto found = encouraged.find(shooter); found != encouraged.end() && now < found->second) chance *= encouragement;
  if (auto* member = Find(shooter); member && member->IsPerson()) chance *= person;
  return std::clamp(chance * LuckOf(SideOf(shooter)), least, most);
}

// Keeps matches close: a side that is behind hits more often, and so does a side of bots against people.
float BasketballReferee::LuckOf(int side) const {
  constexpr float eachPoint = 0.05f, most = 0.5f, eachPerson = 0.25f;
  auto people = [&](int ofSide) {
    return std::ranges::count_if(members, [=](auto& each) { return each.side == ofSide && each.IsPerson(); });
  };
  int others = 1 - side;
  float comfort = std::clamp(eachPoint * float(score[others] - score[side]), -most, most);
  return (1 + comfort) * (people(side) ? 1 : 1 + eachPerson * float(people(others)));
}

float BasketballReferee::ChanceOfSteal(int thief, int victim, float bonus) const {
  constexpr float base = 15, least = 5, most = 80;
  return std::clamp(base + bonus + StatOf(thief, Stat::BasketBall_Steal_Success) -
                        StatOf(victim, Stat::BasketBall_Dribble_Steal_Resist),
                    least, most);
}

// ---------- shots ----------

// If the table has no such outcome for the zone, the ball reaches the rim as it does from other zones.
static Game::DesignPtr<Game::BasketBallGoalDesign> ChooseGoal(int zone, bool success) {
  std::vector<Game::DesignPtr<Game::BasketBallGoalDesign>> fitting, others;
  for (auto& goal : Game::DesignManager::GetBasketBallGoalDesigns())
    if (goal->Success == success) (goal->ZoneIdTest == zone ? fitting : others).push_back(goal);
  if (fitting.empty()) fitting = std::move(others);
  if (fitting.empty()) throw std::runtime_error(success ? "no shot can score" : "no shot can miss");
  return fitting[std::size_t(Engine::Random::Current().Range(0, int(fitting.size())))];
}

void BasketballReferee::Hear(int sender, const Packet::BasketballShootClientNotify& tried) try {
  int user = tried.UserIndex();
  TakeForgotten(user);
  if (!HasBall(user)) return Refuse(sender, user);
  Shot next{Game::DesignManager::GetBasketBallShootDesign(tried.ShootIndex()), nullptr, tried.AssistUserIndex()};
  auto guard = GuardOf(user);
  bool success = !tried.OnlyNoGoal() && Draw(ChanceOfShot(user, next, guard));
  next.goal = ChooseGoal(next.design->ZoneId, success);
  next.release = now + next.design->ReleaseTimeSec;
  next.arrival = next.release + std::max(tried.GoalMsec(), 0) / 1000.0;
  shot = next;
  ++records[user].shots;
  ball = Ball::Shot;
  holder = user;
  // At the rim, a goal falls straight down, and a miss bounces towards the court.
  auto& chance = Engine::Random::Current();
  int yaw = success ? 0 : -90 + chance.Range(-50, 51), pitch = success ? -90 : chance.Range(20, 55);
  float speed = success ? 1 : chance.Range(2.0f, 3.5f);
  Say<Packet::BasketballShootServerNotify>({}, user, tried.Position(), tried.ShootIndex(), tried.GoalMsec(),
                                           tried.MoveVelocity(), tried.MoveStartTime(), tried.MoveStopTime(),
                                           shot.goal->Id, yaw, speed, pitch, guard.user, guard.type);
  flight = clock.After(shot.arrival - now + shot.goal->RimBoundTime, [this] {
    if (shot.goal->Success) return Goal();
    hasAttackClock = false;
    int shooter = holder;
    Lose();
    holder = shooter;  // in case this turns out to have been a fake
  });
} catch (const std::exception& error) {
  Engine::Log::Error(error.what());
  Refuse(sender, tried.UserIndex());
}

// On a bad connection, a fake may be heard so late that the others have already seen the ball at the rim. Unless
// somebody has got it since, they see the player catch it.
void BasketballReferee::Hear(int sender, const Packet::BasketballShootFakeClientNotify& decision) {
  int user = decision.UserIndex();
  if (decision.Fake() && holder == user && (ball == Ball::Shot || ball == Ball::Loose)) {
    --records[user].shots;
    if (now >= shot.arrival) {
      Say<Packet::BasketballCatchLooseBallServerNotify>({.except = sender}, user, false, true);
      hasAttackClock = false;  // so that `Take` restarts it
    }
    Take(user);
  }
  Say<Packet::BasketballShootFakeServerNotify>({}, user, decision.Fake());
}

static bool IsFromFar(const Game::BasketBallShootDesign& shot) {
  return shot.ShootType == Shots::Three || shot.ShootType == Shots::ThreeUnstable;
}

void BasketballReferee::Goal() {
  constexpr double celebration = 3.5;
  int shooter = holder, side = SideOf(shooter), points = IsFromFar(*shot.design) ? 3 : 2;
  int before = score[0] - score[1];
  score[side] += points;
  records[shooter].score += points;
  if (shot.assistant != Nobody) ++records[shot.assistant].assist;
  int after = score[0] - score[1];
  bool isLast = remaining == 0,
       decides = isLast && after != 0 && (before > 0) - (before < 0) != (after > 0) - (after < 0);
  Say<Packet::BasketballGoalServerNotify>({}, shooter, shot.design->Id, points, decides, side == 0, shot.assistant);
  if (decides) return EndTime(shooter);
  AfterPause(celebration, [=, this] { isLast ? EndTime(Nobody) : Reset(1 - side); });
}

void BasketballReferee::Hear(int, const Packet::BasketballBlockingClientNotify& block) {
  constexpr float base = 25, least = 10, most = 85;
  int user = block.UserIndex();
  bool success = false;
  // The hand is only up a moment after the button was pressed. By then, the ball may have reached the rim.
  bool isInTime = now + GetBasketBallDesign()->BlockHitTimeSec < shot.arrival;
  if (block.IsBlockable() && isInTime && ball == Ball::Shot && SideOf(user) != SideOf(holder)) {
    auto resistance = Stat(int(StatOfShot(shot.design->ShootType)) + 1);
    success = Draw(std::clamp(base + StatOf(user, Stat::BasketBall_Blocking_Success) - StatOf(holder, resistance) / 2,
                              least, most));
  }
  if (success) {
    ++records[user].block;
    Lose();
  }
  Say<Packet::BasketballBlockingServerNotify>({}, user, success, block.IsStrong(), block.IsLow(), block.BallPosition(),
                                              block.BallVelocity());
}

}  // namespace Server
