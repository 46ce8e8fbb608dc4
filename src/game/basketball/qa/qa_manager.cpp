/*
 * Gives testers a list of switches for a panel, rays drawn in the world, and log files. The
 * drawing and the logging look at their switch on each call, so callers needn't check it, and a
 * change works at once.
 */
#include "game/basketball/qa/qa_manager.h"

#include <fstream>

#include "core/value_ex.h"
#include "engine/application.h"
#include "engine/scene_object.h"
#include "engine/timers.h"
#include "engine/world/mesh_renderer.h"

namespace Game {

// Toggles are paired with these by position, so a switch inserted in the middle shifts the ones
// after it. The pointers lead to members of the manager.
std::vector<QAManager::Switch*> QAManager::BasketBall() {
  return {&BasketBallShootNoGoal,
          &BasketBallPassOverUnstable,
          &BasketBallPassOverUnstableMiss,
          &BasketBallAnkleBreakWeak,
          &BasketBallAnkleBreakStrong,
          &BasketBallScreenButtonEasy,
          &BasketBallScreenFail,
          &BasketBallScreenCollisionThrough,
          &BasketBallScreenCollisionBlock,
          &BasketBallBlockStrong,
          &BasketBallBlockWeak,
          &BasketBallBlockSlow,
          &BasketBallDunk,
          &BasketBallDunkBlock,
          &BasketBallLayup,
          &BasketBallReboundLeft,
          &BasketBallReboundRight,
          &BasketBallReboundBack,
          &BasketBallReboundSlow,
          &BasketBallPostupButtonEasy,
          &BasketBallPostupCollisionFront,
          &BasketBallPostupCollisionBack,
          &BasketBallPostupCollisionKnockdown,
          &BasketBallPostupCollisionPivot,
          &BasketBallPostupCollisionStop,
          &BasketBallBoxoutButtonEasy,
          &BasketBallPassRequestButtonEasy,
          &BasketBallNavigationForcely,
          &BasketBallBallTrailDisable,
          &BasketBallMyTeamMarkerDisable,
          &basketBallGrayScaleDisable,
          &DebugDraw};
}

// The box is centred on its object, hence the half way: from the origin along (0, 0, 4), it sits
// at (0, 0, 2) with a length of 4. A zero way has no direction to look in.
void QAManager::DrawRay(const Engine::Vector3& from, const Engine::Vector3& way) const {
  constexpr float thickness = 0.05f, seconds = 1;
  if (!DebugDraw.Value() || way == Engine::Vector3()) return;
  auto& ray = Engine::SceneObject::Create("debug ray");
  ray.SetPosition(from + way / 2);
  ray.SetRotation(Engine::Quaternion::LookRotation(way));
  auto& line = ray.Add<Engine::MeshRenderer>();
  line.SetShape("box", {thickness, thickness, way.Length()});
  line.castsShadow = false;
  // Tied to the ray's own component, so that the timer ends with it if the ray is destroyed
  // earlier.
  Engine::After(seconds).Subscribe([&ray] { ray.Destroy(); }).AddTo(&line);
}

// Adds no line break, so the message has to bring its own.
void QAManager::WriteLogFile(const std::string& filename, const std::string& message) const {
  if (!LogFile.Value()) return;
  auto folder = Engine::Application::Current().DataFolder() / "log";
  std::filesystem::create_directories(folder);
  std::ofstream(folder / filename, std::ios::app) << Tavi::ValueEx::RemoveColoring(message);
}

}  // namespace Game
