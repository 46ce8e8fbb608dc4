#pragma once
#include "engine/subject.h"

namespace Engine {

enum class Tick { PhysicsStep, Update, LateUpdate, EndOfFrame };

// Fires each time the frame gets to this stage, or only each n-th time. If an observer throws, that is logged, and it
// stays subscribed.
Observable<Unit> EveryTick(Tick tick, int nth = 1);
inline Observable<Unit> EveryFrame(int nth = 1) { return EveryTick(Tick::Update, nth); }

class Ticks {
 public:
  static Ticks& Current();
  // For the frame loop.
  void Run(Tick tick);
  Observable<Unit> Every(Tick tick) const;

 private:
  std::shared_ptr<Detail::Listeners> listeners[4] = {
      std::make_shared<Detail::Listeners>(), std::make_shared<Detail::Listeners>(),
      std::make_shared<Detail::Listeners>(), std::make_shared<Detail::Listeners>()};
};

}  // namespace Engine
