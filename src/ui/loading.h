#pragma once

namespace Tavi {

// A loading screen, which shows the progress from 0 to 1.
class IUILoading {
 public:
  virtual void AddRate(float value) = 0;
  virtual void SetRate(float value) = 0;
};

}  // namespace Tavi
