#pragma once
#include "ui/ui.h"

namespace Game {

// What is on the screen while the player walks in the tower. All of it is content.
class UIZundTowerMain : public Tavi::UIUser {
 public:
  FIELDS(UIUser)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::ZundTowerMain; }
};

}  // namespace Game
