// Small parts that all screens about land share.
#pragma once
#include <memory>

#include "engine/canvas/text.h"
#include "rules/design/housing_design.h"
#include "ui/widgets/image_dynamic.h"
#include "ui/widgets/selectors.h"

namespace Game {

class LandModel;

// Shows one of five signs, for the grade of a land.
class LandGradeSelector : public Tavi::SceneObjectSelector {
 public:
  FIELDS(SceneObjectSelector)
  void Setup(int grade) { Set(grade - 1); }
};

class LandIconPanel : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_icon, landGradeSelector)
  void Set(const DesignPtr<BuildingDesign>& building);

 private:
  Engine::Child<Tavi::ImageDynamic> m_icon;
  Engine::Ref<LandGradeSelector> landGradeSelector;
};

// Such as "2 of 5 floors built".
std::string FloorsOfLand(const LandDesign& design);
bool CanBuyLand(const LandModel& land);
bool IsOwnLand(const LandModel& land);

}  // namespace Game
