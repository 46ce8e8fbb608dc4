/*
 * Keeps a list of listeners for each stage of the frame, which Run notifies and Every wraps as an
 * observable.
 */
#include "engine/ticks.h"

#include "engine/class_wide.h"

namespace Engine {

Ticks& Ticks::Current() { return ClassWide<Ticks>(); }

void Ticks::Run(Tick tick) {
  Unit unit;
  listeners[int(tick)]->Next(&unit, true);
}

Observable<Unit> Ticks::Every(Tick tick) const {
  return Observable<Unit>(
      Detail::MakeSource([list = listeners[int(tick)]](const Detail::SinkPtr& sink) { return list->Add(sink); }));
}

Observable<Unit> EveryTick(Tick tick, int nth) {
  auto every = Observable<Unit>::Defer([tick] { return Ticks::Current().Every(tick); });
  if (nth <= 1) return every;
  // The counter is created for each subscription, not for each call of EveryTick. With nth 3, a
  // subscriber gets the 3rd, 6th and 9th tick after it subscribed.
  return Observable<Unit>::Defer(
      [every, nth] { return every.Filter([nth, count = std::make_shared<int>(0)] { return ++*count % nth == 0; }); });
}

}  // namespace Engine
