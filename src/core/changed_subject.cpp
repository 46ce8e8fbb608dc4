#include "core/changed_subject.h"

#include "engine/ticks.h"

namespace Tavi {

using Engine::Unit;

Engine::Observable<Unit> ChangedSubject::Observe() const {
  return subject.AsObservable().Batch(Engine::EveryTick(Engine::Tick::LateUpdate)).AsUnit().StartWith({});
}

}  // namespace Tavi
