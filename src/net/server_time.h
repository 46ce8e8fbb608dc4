#pragma once
#include <cstdint>

#include "engine/clock.h"

namespace Tavi {

// The server's current time, estimated from the time that it has sent last.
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
