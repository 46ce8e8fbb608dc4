#pragma once
#include <cstdint>
#include <memory>

#include "engine/subject.h"

namespace Tavi {

// What a model signals its changes by: however many a frame brings, who shows the model hears one notice, at the
// frame's late update.
class ChangedSubject {
 public:
  void OnNext() const { ++*changes; }
  // One notice at once, so that the subscriber draws the present state, then one for each frame with changes.
  Engine::Observable<Engine::Unit> Observe() const;

 private:
  // Counted, not sent: however often a model changes, that costs its subscribers one comparison a frame.
  std::shared_ptr<std::uint64_t> changes = std::make_shared<std::uint64_t>(0);
};

}  // namespace Tavi
