#pragma once
#include "ui/ui.h"

namespace Game {

// The screen while the player walks in the city. All of it comes from its layout file.
class UICityMain : public Tavi::UIUser {
 public:
  FIELDS(UIUser)
};

}  // namespace Game
