#pragma once
#include "engine/subject.h"

namespace Engine {

enum class Tick { PhysicsStep, Update, LateUpdate, EndOfFrame };

// Each time the stage comes, or each n-th time. An observer that throws is logged, and goes on.
Observable<Unit> EveryTick(Tick tick, int nth = 1);
inline Observable<Unit> EveryFrame(int nth = 1) { return EveryTick(Tick::Update, nth); }

class Ticks {
 public:
  static Ticks& Current();
  // The frame loop's part.
  void Run(Tick tick);
  Observable<Unit> Every(Tick tick) const;

 private:
  std::shared_ptr<Detail::Listeners> listeners[4] = {
      std::make_shared<Detail::Listeners>(), std::make_shared<Detail::Listeners>(),
      std::make_shared<Detail::Listeners>(), std::make_shared<Detail::Listeners>()};
};

}  // namespace Engine
