#include "core/changed_subject.h"

#include <utility>

#include "engine/ticks.h"

namespace Tavi {

using Engine::Unit;

Engine::Observable<Unit> ChangedSubject::Observe() const {
  return Engine::Observable<Unit>::Defer([changes = changes] {
    auto hasChanged = [changes, seen = std::make_shared<std::uint64_t>(*changes)] {
      return std::exchange(*seen, *changes) != *changes;
    };
    return Engine::EveryTick(Engine::Tick::LateUpdate).Filter(hasChanged).StartWith({});
  });
}

}  // namespace Tavi
