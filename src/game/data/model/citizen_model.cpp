/*
 * Adds experience and signals it, then signals a level only if it differs.
 */
#include "game/data/model/citizen_model.h"

namespace Game {

void CitizenModel::AddExp(int value) {
  exp += value;
  expChanged.OnNext();
  auto reached = design();
  if (!reached || reached->level == m_level) return;
  m_level = reached->level;
  levelChanged.OnNext();
}

}  // namespace Game
