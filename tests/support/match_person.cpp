/*
 * Plays the user's character through keys and touches. Each call of Act chooses a wish from the
 * present state of the match, queues it, and carries out an older one, which makes the reaction
 * late. The wish depends on who has the ball; Steer turns its direction into held keys, and Press
 * its button into a touch. Held buttons and the pause between steals are timed by counting calls,
 * so Act relies on a steady rhythm.
 */
#include "support/match_person.h"

#include <algorithm>

#include "core/value_ex.h"
#include "engine/camera.h"
#include "engine/input/played_events.h"
#include "engine/rect_transform.h"
#include "game/basketball/ball/ball_state_machine.h"

using Engine::Distance, Engine::Vector3;
using Engine::Played::Touch;
using Tavi::ValueEx::SetZeroY;

void MatchPerson::Act() {
  constexpr std::size_t reaction = 3;  // in units of `Moment`
  game.app.MakeCurrent();
  now += Moment;
  wishes.push_back(Choose());
  // The first three calls only fill the queue. The fourth carries out the wish of the first, 0.3
  // seconds old, and from then on three wishes remain waiting.
  if (wishes.size() > reaction) {
    Steer(wishes.front().way);
    Press(wishes.front());
    wishes.pop_front();
  }
}

// ---------- what to do ----------

Vector3 MatchPerson::Rim() { return Match().WorldInfo()->RimCenterPosPlane; }

float MatchPerson::WayToGuard(const Machine& player) {
  // Without any opponent the result is 100, which counts as unguarded for every threshold used
  // here.
  float nearest = 100;
  for (auto* other : Match().GetPlayers())
    if (!other->IsMyTeam(player)) nearest = std::min(nearest, Distance(other->PlanePosition(), player.PlanePosition()));
  return nearest;
}

float MatchPerson::WayToOthers(const Vector3& place) {
  float nearest = 100;
  // Teammates count too, so that two of them don't choose the same place.
  for (auto* other : Match().GetPlayers())
    if (other != &Mine()) nearest = std::min(nearest, Distance(other->PlanePosition(), place));
  return nearest;
}

MatchPerson::Wish MatchPerson::Choose() {
  using enum Game::BasketBallSituationType;
  if (manner == Manner::Idle) return {};
  switch (Match().GetSituation(Mine())) {
    case Owned:
      return Attack();
    case OwnedMyTeam:
      return Support();
    case Defense:
      return manner == Manner::Blind ? Chase() : Defend();
    case Free:
      return Chase();
  }
  return {};
}

MatchPerson::Wish MatchPerson::Attack() const {
  constexpr float far = 6, near = 2.5f, inTheFace = 1.5f, alone = 2.3f, late = 4;
  constexpr double shot = 0.4;
  auto& match = Match();
  auto& mine = Mine();
  Vector3 toRim = Rim() - mine.PlanePosition();
  float way = toRim.Length(), guard = WayToGuard(mine);
  // This comes before the manners, so even a blind player first moves away from the rim here.
  if (match.IsEnabledBallOutLine()) return {-toRim};
  if (manner == Manner::Blind) return {toRim, "buttonShoot", shot};
  if (manner == Manner::FromAfar) return way > far ? Wish{toRim, "buttonShoot", shot} : Wish{-toRim};
  // At 5 from the rim with the nearest opponent 2.6 away, this shoots. With the opponent at 2 it
  // walks on towards the rim, and at 1.2 it passes or breaks through.
  bool isGoodShot = way < near || (way < far && guard > alone);
  // When the time for the attack runs out, any shot is better than none.
  if (isGoodShot || match.RemainingTimeAttackForUI() < late) return {toRim, "buttonShoot", shot};
  if (guard > inTheFace) return {toRim};
  for (auto* mate : match.GetPlayers())
    if (mate != &mine && mate->IsMyTeam(mine) && WayToGuard(*mate) > alone)
      return {mate->PlanePosition() - mine.PlanePosition(), "buttonPass"};
  // No teammate is free, so the way leads past the opponent, 45° off the straight line to the rim.
  return {Engine::Quaternion::FromEuler(0, 45, 0) * toRim, "buttonPenetration"};
}

// Goes where nobody stands, and asks for the ball when unguarded.
MatchPerson::Wish MatchPerson::Support() const {
  constexpr Vector3 places[] = {{-2, 0, 1.5f}, {2, 0, 1.5f},  {0, 0, 4.5f}, {-4, 0, 3.5f},
                                {4, 0, 3.5f},  {-4, 0, 6.5f}, {4, 0, 6.5f}};
  constexpr float alone = 2.5f, there = 0.5f;
  auto& mine = Mine();
  // Room counts fully and the walk half: a place with 4 of room and 2 to walk is worth 3, and
  // beats one with 5 of room and 6 to walk, worth 2.
  auto worth = [&](const Vector3& place) {
    return WayToOthers(Rim() + place) - Distance(Rim() + place, mine.PlanePosition()) / 2;
  };
  Vector3 way = Rim() + *std::ranges::max_element(places, {}, worth) - mine.PlanePosition();
  bool asks = WayToGuard(mine) > alone && manner != Manner::Blind;
  // Close to the chosen place the direction is zero, which keeps the player from running to and
  // fro over it.
  return {way.Length() > there ? way : Vector3(), asks ? "buttonPassRequest" : ""};
}

// Stands between the rim and the opponent with the ball. If a teammate is nearer to that opponent, guards the nearest
// of the others instead.
MatchPerson::Wish MatchPerson::Defend() {
  constexpr float reach = 2.2f, stealing = 1.7f, there = 0.4f;
  constexpr double pause = 2;
  auto& match = Match();
  auto& mine = Mine();
  auto* holder = match.WorldInfo()->Ball->LastOwnedCharacter.Get();
  if (!holder) return {};
  float distance = Distance(holder->PlanePosition(), mine.PlanePosition());
  if (holder->IsShooting(true) && distance < reach) return {{}, "buttonBlock"};
  // Blocking a shot has been considered before this. A steal is wished for at most once in two
  // seconds.
  if (distance < stealing && now > nextSteal) {
    nextSteal = now + pause;
    return {{}, "buttonSteal"};
  }
  auto* guarded = holder;
  for (auto* mate : match.GetPlayers())
    if (mate != &mine && mate->IsMyTeam(mine) && Distance(mate->PlanePosition(), holder->PlanePosition()) < distance)
      guarded = nullptr;
  if (!guarded) {
    auto free = match.GetPlayers();
    // This leaves the opponents without the ball, of whom the nearest to this player is guarded.
    std::erase_if(free, [&](auto* each) { return each == holder || each->IsMyTeam(mine); });
    guarded = *std::ranges::min_element(
        free, {}, [&](auto* each) { return Distance(each->PlanePosition(), mine.PlanePosition()); });
  }
  // One unit from the guarded player towards the rim.
  Vector3 place = guarded->PlanePosition() + (Rim() - guarded->PlanePosition()).Normalized();
  Vector3 way = place - mine.PlanePosition();
  return {way.Length() > there ? way : Vector3()};
}

MatchPerson::Wish MatchPerson::Chase() {
  constexpr float reach = 1.6f, low = 1.6f, high = 3.1f, ahead = 0.6f;
  auto& ball = *Match().WorldInfo()->Ball;
  // Runs to where the ball will be, or to where it is now if there is no prediction.
  auto then = ball.CalculatePredictedPosition(ahead).value_or(ball.Object().Position());
  Vector3 way = SetZeroY(then) - Mine().PlanePosition();
  // A ball 1 away at a height of 2.5 is jumped for. At a height of 3.5 the player only runs
  // beneath it.
  bool jumps = way.Length() < reach && then.y > low && then.y < high;
  return {way, jumps ? "buttonRebound" : ""};
}

// ---------- thumbs ----------

void MatchPerson::Steer(const Vector3& way) {
  constexpr float least = 0.38f;  // the sine of 22.5°, for eight directions
  auto& eye = Engine::Camera::Main()->Object();
  Vector3 to = way.Normalized();
  // The camera's axes are flattened, so its tilt doesn't weaken a direction. A way 30° to the
  // right of ahead gives 0.87 and 0.5, thus 'w' and 'd'; at 10° the 0.17 is too little for 'd'.
  float right = Dot(to, SetZeroY(eye.Right()).Normalized()), ahead = Dot(to, SetZeroY(eye.Forward()).Normalized());
  std::string next;
  if (ahead > least) next += 'w';
  if (ahead < -least) next += 's';
  if (right > least) next += 'd';
  if (right < -least) next += 'a';
  // Keys wanted both before and now are left alone, so they stay down without a new press.
  for (char key : keys)
    if (next.find(key) == std::string::npos) game.ReleaseKey(key);
  for (char key : next)
    if (keys.find(key) == std::string::npos) game.HoldKey(key);
  keys = next;
}

void MatchPerson::Press(const Wish& wish) {
  using enum Engine::WindowEventKind;
  // While a button is down, the buttons of newer wishes are dropped. A hold of 0.1 goes down in
  // one call and up in the next.
  if (held > 0) {
    held -= Moment;
    if (held <= 0) Touch(TouchUp, finger);
  } else if (!wish.button.empty() && game.CanTap(wish.button)) {
    // The point is kept for the release, when the button may have moved or vanished.
    finger = game.See(wish.button).Rect()->WorldRect().Center();
    held = wish.hold;
    Touch(TouchDown, finger);
  }
}
