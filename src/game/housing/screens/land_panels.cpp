/*
 * Fills the icon and grade sign that land screens share, writes the floor count, and answers from
 * the land model whether a plot can be bought or is the player's own.
 */
#include "game/housing/screens/land_panels.h"

#include "engine/text_format.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "rules/design/design_table.h"

namespace Game {

void LandIconPanel::Set(const DesignPtr<BuildingDesign>& building) {
  // Without a building only the picture is cleared; the grade sign stays as it was.
  if (!building) return m_icon->Clear();
  m_icon->Set(building->IconPath, true);
  if (landGradeSelector) landGradeSelector->Setup(building->Grade());
}

std::string FloorsOfLand(const LandDesign& design) {
  return Engine::Format(GetString("ui_land_inform_floor"),
                        ModelManager::Instance().Lands.CurrentExpandedFloorCount(design.Id), design.MaxFloor);
}

bool CanBuyLand(const LandModel& land) { return land.design->IsTradable && !land.UserIndex(); }
bool IsOwnLand(const LandModel& land) { return land.UserIndex() == ModelManager::Instance().GetUserModel().UserIdx; }

}  // namespace Game
