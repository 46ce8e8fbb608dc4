#pragma once
#include <string>
#include <vector>

#include "core/singletons.h"
#include "engine/reactive_property.h"

namespace Game {

// Switches for testers, mostly to cause rare events in a match. They aren't saved.
class QAManager : public Tavi::PersistentSingleton<QAManager> {
 public:
  using Switch = Engine::ReactiveProperty<bool>;

  Switch CharacterSpeedUp, Slow, TimeOfDayInEditor, TimeOfDayFast, TimeOfDay12, TimeOfDay24, LogUI, LogFile, DebugDraw;
  Switch BasketBallShootNoGoal, BasketBallPassOverUnstable, BasketBallPassOverUnstableMiss;
  Switch BasketBallAnkleBreakWeak, BasketBallAnkleBreakStrong;
  Switch BasketBallScreenButtonEasy, BasketBallScreenFail, BasketBallScreenCollisionThrough,
      BasketBallScreenCollisionBlock;
  Switch BasketBallBlockStrong, BasketBallBlockWeak, BasketBallBlockSlow, BasketBallDunk, BasketBallDunkBlock,
      BasketBallLayup;
  Switch BasketBallReboundLeft, BasketBallReboundRight, BasketBallReboundBack, BasketBallReboundSlow;
  Switch BasketBallPostupButtonEasy, BasketBallPostupCollisionFront, BasketBallPostupCollisionBack,
      BasketBallPostupCollisionKnockdown, BasketBallPostupCollisionPivot, BasketBallPostupCollisionStop;
  Switch BasketBallBoxoutButtonEasy, BasketBallPassRequestButtonEasy, BasketBallNavigationForcely;
  Switch BasketBallBallTrailDisable{true}, BasketBallMyTeamMarkerDisable, basketBallGrayScaleDisable;
  Switch TutorialPlayForce;

  // The switches for basketball, in the order of the toggles in `PanelQABasketBall`.
  std::vector<Switch*> BasketBall();

  // Shows a ray in the world for a second, if `DebugDraw` is on.
  void DrawRay(const Engine::Vector3& from, const Engine::Vector3& way) const;

  Engine::Subject<std::string> Log;
  // Appends a message to a file in the log folder, without its colour tags, if `LogFile` is on.
  void WriteLogFile(const std::string& filename, const std::string& message) const;
};

}  // namespace Game
