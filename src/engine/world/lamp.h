#pragma once
#include "engine/component.h"

namespace Engine {

// Lights its surroundings at night. Only the lamps nearest to the camera have an effect.
class Lamp : public Component {
 public:
  FIELDS(Component, color, range)

  Color color{1, 0.8f, 0.5f};
  float range = 9;

  static const std::vector<Lamp*>& AllPresent();

 private:
  void OnPresence(bool present) override;
};

}  // namespace Engine
