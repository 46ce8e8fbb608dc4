// What guides new players: dialogues, picture stories, small quests and the places that the guide leads to.
#pragma once
#include <string>
#include <vector>

#include "rules/design/item_design.h"

namespace Game {

struct DialoguePart {
  std::string Message;
};

struct DialogueDesign {
  int Id = 0;
  std::vector<DialoguePart> list;

  const DialoguePart* Get(int index) const;
};

struct ImageTutorialPart {
  int group = 0, order = 0;
  std::string Description;

  std::string GetImagePath() const;
};

// Either a dialogue or a story in pictures, by its type.
struct TutorialDesign {
  int Id = 0;
  TypeDesign::TutorialUIType Type{};
  DesignPtr<DialogueDesign> Dialogue;
  std::vector<ImageTutorialPart> list;

  int Count() const { return int(list.size()); }
  const ImageTutorialPart* Get(int index) const;
};

struct QuestMissionDesign {
  TypeDesign::QuestMissionType Type{};
  int Param = 0, TargetCount = 0;

  std::string GetDescription() const;
};

struct BeginningQuestDesign {
  int Id = 0;
  QuestMissionDesign MissionDesign;
  ItemWithCountDesign Reward;
  int NavigationWaypointId = 0;  // 0 if there is nowhere to guide the player
};

struct NavigationWaypointDesign {
  enum class GroupType { City = 1, ZundTower };
  enum class GateType { None, ZundTowerIn, ZundTowerOut, BuildingOut, HouseOut };

  int Id = 0;
  GroupType Group{};
  GateType Gate{};

  std::string GetName() const;
  std::string GetDesc() const;
  std::string GetImagePath() const;
};

namespace DesignManager {

Engine::Observable<Engine::Unit> LoadTutorial();
Engine::Observable<Engine::Unit> LoadNavigation();

// Throws when there is no such tutorial.
DesignPtr<TutorialDesign> GetTutorialDesign(int id);
DesignPtr<BeginningQuestDesign> GetBeginningQuestDesign(int id);
const std::vector<DesignPtr<BeginningQuestDesign>>& GetBeginningQuestDesigns();
// Null if there is no such waypoint.
DesignPtr<NavigationWaypointDesign> GetNavigationWaypointDesign(int id);
const std::vector<DesignPtr<NavigationWaypointDesign>>& GetNavigationWaypointDesigns();

}  // namespace DesignManager

}  // namespace Game
