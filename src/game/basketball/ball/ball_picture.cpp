#include "game/basketball/ball/ball_picture.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/scene_object.h"
#include "game/basketball/ball/ball_state_machine.h"

namespace Game {

void BasketBallBallPicture::OnLateUpdate() {
  constexpr float sudden = 12, arrival = 0.12f;  // metres per second, seconds
  constexpr float leap = 7;                      // a longer jump, as for a new play, isn't smoothed
  float seconds = Engine::Clock::Current().DeltaTime();
  if (seconds <= 0) return;
  auto now = Object().Parent()->Position(), step = now - place.value_or(now), jump = step - velocity * seconds;
  left = std::max(left - seconds, 0.f);
  // A fast pass begins as suddenly as a jump, but the ball has to leave the hands at once.
  bool isPassed = Object().Parent()->Get<BasketBallBallStateMachine>()->Is(BasketBallBallStateType::Pass);
  if (!isPassed && jump.Length() > sudden * seconds) {
    behind = behind * (left / arrival) - jump;
    left = jump.Length() < leap ? arrival : 0;
  }
  place = now;
  // Limits the velocity that is expected for the next frame. After a jump, neither a ball that flies on nor one that
  // lies still then counts as another jump.
  float speed = step.Length() / seconds;
  velocity = step.Normalized() * std::min(speed, std::max(velocity.Length(), sudden * 0.8f));
  Object().SetPosition(now + behind * (left / arrival));
}

}  // namespace Game
