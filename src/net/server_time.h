#pragma once
#include <cstdint>

#include "engine/clock.h"

namespace Tavi {

// What the server's clock shows now, by its last word and the time since.
class ServerTime {
 public:
  void Start(std::int64_t serverTimeMilliSec) {
    serverTime = double(serverTimeMilliSec) / 1000;
    clientTime = Engine::Clock::Current().RealTime();
  }
  double CurrentTime() const { return serverTime + (Engine::Clock::Current().RealTime() - clientTime); }
  std::int64_t CurrentTimeMilliSec() const { return std::int64_t(CurrentTime() * 1000); }

 private:
  double serverTime = 0, clientTime = 0;
};

}  // namespace Tavi
