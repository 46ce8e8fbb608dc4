// A few people whom the server plays live in the city: they stroll around the fountain, sit down, change their clothes,
// and wave back to players.
#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <vector>

#include "engine/files.h"
#include "engine/json_fields.h"
#include "engine/log.h"
#include "engine/random.h"
#include "net/schema/character.h"
#include "rules/design/appearance_design.h"
#include "server/features/characters.h"
#include "server/features/features.h"
#include "server/features/people.h"
#include "server/features/presence.h"
#include "server/local_server.h"
#include "server/looks.h"
#include "server/purse.h"

namespace Server {

using Engine::Vector3;
using Packet::CharacterActionType;
using Tavi::PacketBuilder;

namespace {

// The path between the fountain and the benches, as distances from the middle of the fountain.
constexpr float Inner = 4.8f, Middle = 6.2f, Outer = 7.6f;
// A wave from further away than `Hearing` is ignored.
constexpr float Speed = 1.5f, Hearing = 15;

struct Seat {
  Vector3 position;
  float yaw = 0;
  int id = 0;
};

// The angle counts from the z axis towards x: (0, 0, 1) gives 0 and (1, 0, 0) gives a quarter
// turn. `OnTheWay` is its inverse on a circle around the origin, which is the middle of the
// fountain.
float AngleOf(const Vector3& point) { return std::atan2(point.x, point.z); }
Vector3 OnTheWay(float angle, float radius = Middle) { return {radius * std::sin(angle), 0, radius * std::cos(angle)}; }

// One person whom the server plays. `GoOn` picks an activity, and each activity ends by planning
// the next through `next`, which holds a single plan, so a new plan replaces the old. Sitting is
// the exception: there, the answer to the request carries on, in `OnAnswer`.
class Resident {
 public:
  Resident(LocalServer& server, const std::shared_ptr<Account>& account, const std::vector<Seat>& seats, float angle)
      : server(server), seats(seats), person(Person::Enter(server.World(), account, {}, {OnTheWay(angle)})) {
    // The handlers capture `this`, so a resident must keep its address. `Residents` therefore
    // holds them by `unique_ptr`.
    person->OnHear<Packet::CharacterActionServerNotify>([this](auto& action) { Hear(action); });
    person->OnHear<Packet::CharacterActionServer>([this](auto& answer) { OnAnswer(answer.Result()); });
  }

  // The end of `Chance` is exclusive, so this draws 0 to 3: one in four changes clothes, one in
  // four sits down, and half stroll. Without seats, the second case falls through to a stroll.
  void GoOn() {
    switch (Chance(0, 4)) {
      case 0:
        ChangeClothes();
        return Wait(3, 8);
      case 1:
        if (!seats.empty()) return SitDown(seats[std::size_t(Chance(0, int(seats.size())))]);
        [[fallthrough]];
      default:
        return Stroll();
    }
  }

  void SitDown(const Seat& seat) {
    // Nothing is planned after the request to sit, since `OnAnswer` continues from there.
    Walk(seat.position, [this, seat] {
      person->Turn(seat.yaw);
      Act(CharacterActionType::Sit, seat.id);
    });
  }

 private:
  static int Chance(int from, int end) { return Engine::Random::Current().Range(from, end); }
  void Then(double seconds, std::function<void()> action) { next = server.World().After(seconds, std::move(action)); }
  void Wait(int from, int end) {
    Then(Chance(from, end), [this] { GoOn(); });
  }
  void Stroll() {
    // The target lies on the lane for the direction of the shorter way: 6.2 - 0.6 = 5.6 from the
    // middle if clockwise, otherwise 6.8.
    auto place = OnTheWay(float(Chance(0, 360)) * Engine::DegToRad);
    Walk(place * (UsualLane(Around(place)) / Middle), [this] { Wait(2, 6); });
  }
  // Others walk, too, so the way is planned again and again. If somebody has taken the place, the resident goes
  // elsewhere.
  void Walk(const Vector3& to, std::function<void()> then) {
    constexpr double attention = 0.2;
    if (!IsFree(to)) {
      person->Turn(person->At().yaw);  // stops
      return Wait(1, 3);
    }
    // On arrival, the repeated planning must end before `then` runs, because `then` doesn't always
    // set a new plan. When sitting down, the old one would go on redirecting the resident.
    person->Walk(WayTo(to), Speed, [=, this] {
      next.Dispose();
      then();
    });
    next = server.World().Every(attention, [=, this] { IsFree(to) ? person->Redirect(WayTo(to)) : Stroll(); });
  }

  std::vector<Vector3> Others() const {
    std::vector<Vector3> others;
    for (auto* other : server.World().Others(*person))
      others.push_back(server.Get<Presence>().PositionOf(person->Where(), other->UserIndex()));
    return others;
  }
  // Whether nobody is there, or between the path and a seat. Two people can share a bench.
  bool IsFree(const Vector3& place) const {
    // Each person is compared with the point of the line from the path to the place that is as far
    // from the middle as they are. For a seat at 9, that line runs from 7.2 to 9, so somebody at 8
    // in the same direction blocks it. For a place at 6.8, the line shrinks to the place itself,
    // and the wider room of 1.5 applies.
    float distance = place.Length(), path = std::min(distance, 7.2f), room = distance > Outer ? 0.7f : 1.5f;
    return std::ranges::none_of(Others(), [&](auto& other) {
      return Distance(other, place * (std::clamp(other.Length(), path, distance) / distance)) < room;
    });
  }

  // The shorter way around the fountain, in metres. Clockwise is positive.
  float Around(const Vector3& to) const {
    // The remainder brings the difference into half a turn either way. From 170 to -170 degrees,
    // it turns -340 into 20 degrees, or about 2.2 metres on the middle circle.
    return std::remainder(AngleOf(to) - AngleOf(person->At().position), 2 * Engine::Pi) * Middle;
  }
  // Residents keep to the right.
  static float UsualLane(float around) { return Middle - std::copysign(0.6f, around); }

  // Returns points along the ring, `step` apart as measured on the middle circle, and then the
  // target. Close targets are approached in a straight line. Somebody on a bench outside the ring
  // first goes straight in to its edge, so that the way doesn't cut across other seats.
  std::vector<Vector3> WayTo(const Vector3& to) const {
    constexpr float step = 0.3f, near = 1.8f;
    auto from = person->At().position;
    if (Distance(from, to) < near) return {to};
    float rest = Around(to), radius = from.Length(), lane = ChooseLane(to);
    std::vector<Vector3> way;
    if (radius > Outer) {
      radius = Outer;
      way.push_back(OnTheWay(AngleOf(from), radius));
    }
    for (float walked = step; walked < std::abs(rest); walked += step) {
      // Covers 30% of the remaining difference at each step: from 7.6 to a lane of 6.8, the radius
      // goes 7.36, 7.19 and so on. `ChooseLane` estimates the same easing with its exponential, so
      // the two should change together.
      radius += (lane - radius) * step;  // ever more gently
      way.push_back(OnTheWay(AngleOf(from) + std::copysign(walked, rest) / Middle, radius));
    }
    way.push_back(to);
    return way;
  }

  // How far from the middle of the fountain the resident should walk to pass those ahead.
  float ChooseLane(const Vector3& to) const {
    constexpr float sight = 3, beside = 0.6f, room = 0.9f;
    float rest = Around(to), radius = person->At().position.Length();
    // Close to the target, its own distance from the middle becomes the usual lane, though never
    // beyond the edge of the ring.
    float usual = std::abs(rest) < sight ? std::min(to.Length(), Outer) : UsualLane(rest);
    auto others = Others();
    // The cost of a lane. Leaving the usual lane by a metre costs 0.4, and leaving the current
    // radius by a metre 0.1, which keeps the choice steady between plans. Meeting somebody head-on
    // lacks the full 0.9 of room and costs 10 * 0.81 = 8.1, so a detour wins.
    auto effort = [&](float lane) {
      float sum = 0.4f * std::abs(lane - usual) + 0.1f * std::abs(lane - radius);
      for (auto& other : others) {
        // The sign turns the distance into one along the walking direction, so people behind are
        // negative.
        float ahead = Around(other) * std::copysign(1.f, rest);
        if (ahead < -beside || ahead > sight) continue;
        // How far from the middle the resident will be when passing the other.
        float passing = lane + (radius - lane) * std::exp(-std::max(ahead, 0.3f));
        float lack = std::max(room - std::abs(other.Length() - passing), 0.f);
        sum += 10 * lack * lack;
      }
      return sum;
    };
    // Starting with the usual lane, and replacing it only by a cheaper one, keeps the resident
    // there if nobody is in the way.
    float best = usual;
    for (float lane = Inner; lane < Outer; lane += 0.1f)
      if (effort(lane) < effort(best)) best = lane;
    return best;
  }

  // Sends the request that a client would send. The result comes back to `OnAnswer`.
  void Act(CharacterActionType type, std::int64_t target) {
    person->Do([=](PacketBuilder& builder) { return Packet::CreateCharacterActionClient(builder, type, target); });
  }
  bool IsSitting() const {
    return server.Get<Presence>().ActionOf(person->Where(), person->UserIndex()) == CharacterActionType::Sit;
  }

  // The action is refused if somebody else has taken the seat.
  void OnAnswer(bool isAccepted) {
    if (!isAccepted) return Stroll();
    // Answers to waving and getting up arrive here, too. They need nothing more, as their callers
    // have already planned what follows.
    if (IsSitting()) Rest();
  }
  // Stays seated while somebody stands in front.
  void Rest() {
    Then(Chance(20, 60), [this] { IsFree(person->At().position) ? GetUp([this] { Stroll(); }) : Rest(); });
  }
  // `then` waits until the resident has had time to stand up. Planning it also replaces a pending
  // `Rest`.
  void GetUp(std::function<void()> then) {
    constexpr double duration = 1.2;
    Act(CharacterActionType::None, 0);
    Then(duration, std::move(then));
  }

  void ChangeClothes() {
    auto& account = *person->Owner();
    std::vector<std::int64_t> serials;
    // The request names serials rather than ids, so missing pieces have to be in the purse before
    // it is built.
    for (int id : RandomClothes(Engine::Random::Current())) {
      if (!account.Of<Purse>().SerialOf(id)) account.Of<Purse>().Give(id);
      serials.push_back(account.Of<Purse>().SerialOf(id));
    }
    person->Do([&](PacketBuilder& builder) {
      return Packet::CreateCharacterStyleChangeClientDirect(builder, Packet::ContentsType::Main, -1, &serials);
    });
  }

  // Residents only wave back to players. Among themselves, they would never stop.
  void Hear(const Packet::CharacterActionServerNotify& action) {
    using Category = Game::TypeDesign::SocialMotionCategory;
    if (action.Type() != CharacterActionType::SocialAction || server.Get<People>().Has(action.UserIndex())) return;
    int motion = int(action.TargetIndex());
    auto greetings = Game::DesignManager::GetSocialMotionDesigns(Category::Greeting);
    // Points from the resident to the player. `greet` keeps a copy, so the resident faces where
    // the player was when waving.
    auto way = server.Get<Presence>().PositionOf(person->Where(), action.UserIndex()) - person->At().position;
    if (std::ranges::count(greetings, motion, [](auto& each) { return each->Id; }) == 0 || way.Length() > Hearing)
      return;
    auto greet = [=, this] {
      person->Turn(AngleOf(way) * Engine::RadToDeg);
      Act(CharacterActionType::SocialAction, motion);
      Wait(3, 5);
    };
    if (IsSitting()) return GetUp(greet);
    // Stops a walk. The plan below then replaces the repeated planning, which would otherwise set
    // the resident going again, and waves back after 0.5 to 1.1 seconds.
    person->Turn(person->At().yaw);
    Then(float(Chance(5, 12)) / 10, greet);
  }

  LocalServer& server;
  // Belongs to `Residents`, which declares its seats before its residents so that they are
  // destroyed after them.
  const std::vector<Seat>& seats;
  std::shared_ptr<Person> person;
  Engine::SerialSubscription next;
};

class Residents {
 public:
  explicit Residents(LocalServer& server) : server(server) {
    server.OnPopulate([this] { Arrive(); });
  }

 private:
  void Arrive() {
    // The seats must be known before the first resident chooses what to do.
    ReadSeats();
    constexpr int count = 4;
    for (int i = 0; i < count; ++i) {
      // Takes the first four people, and throws if there are fewer. They start a quarter turn
      // apart.
      auto& account = this->server.Get<People>().All().at(std::size_t(i));
      residents.push_back(std::make_unique<Resident>(server, account, seats, float(i) * 2 * Engine::Pi / count));
    }
    // If there are seats, one resident sits down right away, and the loop below skips that one.
    if (!seats.empty()) residents.front()->SitDown(seats.front());
    for (std::size_t i = seats.empty() ? 0 : 1; i < residents.size(); ++i) residents[i]->GoOn();
  }

  // Only reads the seats around the fountain.
  void ReadSeats() try {
    // Measured from the origin. Without the file, there are no seats and residents just don't sit.
    // An exception is logged, and the seats read before it remain.
    constexpr float furthest = 10;
    auto file = Engine::ReadFile(server.Assets() / "Scene/City/Seats.json");
    if (!file) return;
    auto all = nlohmann::json::parse(*file);
    for (auto& seat : all.at("children")) {
      auto position = Engine::ToVector3(seat.at("position"));
      if (position.Length() < furthest)
        seats.push_back(
            {position, Engine::ToVector3(seat.at("rotation")).y, seat.at("components").at(0).at("targetId")});
    }
  } catch (const std::exception& error) {
    Engine::Log::Error(std::string("Seats.json: ") + error.what());
  }

  LocalServer& server;
  std::vector<Seat> seats;
  std::vector<std::unique_ptr<Resident>> residents;
};

}  // namespace

// The constructor registers for the arrival, so it is enough to have the object created.
void AddResidents(LocalServer& server) { server.Get<Residents>(); }

}  // namespace Server
