#pragma once
#include <string>
#include <vector>

#include "core/singletons.h"
#include "engine/reactive_property.h"

namespace Game {

// Switches with which testers force what is rare. Whoever decides reads them at that moment; nothing saves them.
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

  // All that a match reads.
  std::vector<Switch*> BasketBall();

  // Stands in the world for a moment. Only while `DebugDraw` is on.
  void DrawRay(const Engine::Vector3& from, const Engine::Vector3& way) const;

  Engine::Subject<std::string> Log;
  // Appends to a file of the log folder, without colours. Only while `LogFile` is on.
  void WriteLogFile(const std::string& filename, const std::string& message) const;
};

}  // namespace Game
