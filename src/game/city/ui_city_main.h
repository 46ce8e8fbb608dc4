#pragma once
#include "ui/ui.h"

namespace Game {

// What is on the screen while the player walks in the city. All of it is content.
class UICityMain : public Tavi::UIUser {
 public:
  FIELDS(UIUser)
};

}  // namespace Game
