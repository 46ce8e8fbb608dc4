/*
 * Registers the component classes for quests, tutorials and navigation with the engine in one
 * call.
 */
#include "game/register.h"

#include "game/quest/quest_panels.h"
#include "game/quest/tutorial_area.h"
#include "game/quest/tutorial_panels.h"
#include "game/quest/ui_beginning_quest.h"
#include "game/quest/ui_navigation.h"
#include "game/quest/ui_tutorial.h"

namespace Game {

void RegisterQuests() {
  using Engine::ComponentClasses;
  // The names are in alphabetical order. BeginningQuestElement is not among them, since it is the
  // data of a row and not a component.
  ComponentClasses::Register<BeginningQuestElementUI, ButtonBeginningQuest, ButtonGuideInfo, ButtonNavigationCancel,
                             ButtonNavigationPopup, ButtonTutorial, PanelDialogue, PanelImageTutorial,
                             PanelQuestMission, ScrollViewBeginningQuest, TutorialAreaObject, UIBeginningQuest,
                             UINavigation, UINavigationPopup, UITutorial>();
}

}  // namespace Game
