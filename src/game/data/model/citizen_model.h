#pragma once
#include "core/changed_subject.h"
#include "rules/design/craft_design.h"

namespace Game {

// The player's experience as a citizen, and the level that it leads to.
class CitizenModel {
 public:
  explicit CitizenModel(int exp) { AddExp(exp); }

  void AddExp(int value);
  int Exp() const { return exp; }
  int level() const { return m_level; }
  DesignPtr<Design::Citizen::LevelDesign> design() const { return DesignManager::Citizen::GetLevelDesignByExp(exp); }

  Tavi::ChangedSubject expChanged, levelChanged;

 private:
  int exp = 0, m_level = -1;
};

}  // namespace Game
