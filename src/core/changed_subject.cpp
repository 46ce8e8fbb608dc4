#include "core/changed_subject.h"

#include <utility>

#include "engine/ticks.h"

namespace Tavi {

using Engine::Unit;

Engine::Observable<Unit> ChangedSubject::Observe() const {
  auto later = Engine::Observable<Unit>::Defer([changes = changes] {
    auto hasChanged = [changes, seen = std::make_shared<std::uint64_t>(*changes)] {
      return std::exchange(*seen, *changes) != *changes;
    };
    return Engine::EveryTick(Engine::Tick::LateUpdate).Filter(hasChanged);
  });
  // Changes that the subscriber itself makes during the first notice cause no second one.
  return later.StartWith({});
}

}  // namespace Tavi
