#include "core/changed_subject.h"

#include "engine/ticks.h"

namespace Tavi {

using Engine::Unit;

Engine::Observable<Unit> ChangedSubject::Observe() const {
  return subject.AsObservable()
      .Batch(Engine::EveryTick(Engine::Tick::LateUpdate))
      .Filter([](const std::vector<Unit>& changes) { return !changes.empty(); })
      .Map([](const std::vector<Unit>&) { return Unit(); })
      .StartWith({});
}

}  // namespace Tavi
