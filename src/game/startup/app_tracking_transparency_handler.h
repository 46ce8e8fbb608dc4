#pragma once
#include <functional>
#include <memory>

#include "engine/observable.h"

namespace Game {

// The platform's question whether the game may track the player across apps. Most platforms don't ask.
class IDFA {
 public:
  enum class Status { NOT_SUPPORTED, DENIED, AUTHORIZED, NOT_DETERMINED, RESTRICTED };

  virtual ~IDFA() = default;
  // Emits one answer, on any thread.
  virtual Engine::Observable<Status> RequestPopup() = 0;
};

class AppTrackingTransparencyHandler {
 public:
  static void SetPlugin(std::shared_ptr<IDFA> plugin);
  // On platforms that don't ask, `callback` is never called.
  static void ShowPopup(std::function<void(IDFA::Status)> callback = nullptr);
};

}  // namespace Game
