#include "game/basketball/qa/qa_manager.h"

#include <fstream>

#include "core/value_ex.h"
#include "engine/application.h"

namespace Game {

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
          &basketBallGrayScaleDisable};
}

void QAManager::WriteLogFile(const std::string& filename, const std::string& message) const {
  if (!LogFile.Value()) return;
  auto folder = Engine::Application::Current().DataFolder() / "log";
  std::filesystem::create_directories(folder);
  std::ofstream(folder / filename, std::ios::app) << Tavi::ValueEx::RemoveColoring(message);
}

}  // namespace Game
