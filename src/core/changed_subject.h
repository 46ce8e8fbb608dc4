#pragma once
#include <cstdint>
#include <memory>

#include "engine/subject.h"

namespace Tavi {

// Tells observers that a model has changed. They get at most one notice per frame, in the late update, however many
// changes there were.
class ChangedSubject {
 public:
  void OnNext() const { ++*changes; }
  // Gives one notice at once, so that the subscriber draws the present state, then one for each frame with changes.
  Engine::Observable<Engine::Unit> Observe() const;

 private:
  // Changes are only counted. Each subscriber compares the number once per frame, however often the model changes.
  std::shared_ptr<std::uint64_t> changes = std::make_shared<std::uint64_t>(0);
};

}  // namespace Tavi
