#pragma once
#include "engine/component.h"
#include "engine/curve.h"

namespace Engine {

// The sky's colour over a day. The time of day is the global shader value "_Day", from 0 to 1.
class Sky : public Component {
 public:
  FIELDS(Component, color, night, fogStart, fogEnd)

  Color ColorNow() const;
  // From 0 by day to 1 in the dark, when stars, lamps and lit windows show.
  float NightNow() const;
  float fogStart = 30, fogEnd = 250;

  static Sky* Main();

 private:
  void OnPresence(bool present) override;

  Gradient color;
  Curve night;
};

}  // namespace Engine
