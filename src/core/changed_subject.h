#pragma once
#include "engine/subject.h"

namespace Tavi {

// What a model signals its changes by: however many a frame brings, who shows the model hears one notice, at the
// frame's late update.
class ChangedSubject {
 public:
  void OnNext() const { subject.OnNext({}); }
  // One notice at once, so that the subscriber draws the present state, then one for each frame with changes.
  Engine::Observable<Engine::Unit> Observe() const;

 private:
  Engine::Subject<Engine::Unit> subject;
};

}  // namespace Tavi
