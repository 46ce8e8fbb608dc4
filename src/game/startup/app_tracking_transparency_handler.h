#pragma once
#include <functional>
#include <memory>

#include "engine/observable.h"

namespace Game {

// The platform's question whether the game may follow its player across apps. Most platforms don't ask.
class IDFA {
 public:
  enum class Status { NOT_SUPPORTED, DENIED, AUTHORIZED, NOT_DETERMINED, RESTRICTED };

  virtual ~IDFA() = default;
  // One answer, on any thread.
  virtual Engine::Observable<Status> RequestPopup() = 0;
};

class AppTrackingTransparencyHandler {
 public:
  static void SetPlugin(std::shared_ptr<IDFA> plugin);
  // Where nobody asks, nobody answers.
  static void ShowPopup(std::function<void(IDFA::Status)> callback = nullptr);
};

}  // namespace Game
