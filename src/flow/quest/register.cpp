/*
 * Names the components of quests, navigation and tutorials to ComponentClasses. The classes are
 * template arguments, so a new one needs both its name in the list and its header included above;
 * nothing is sent or subscribed here.
 */
#include "flow/register.h"

#include "flow/quest/quest_panels.h"
#include "flow/quest/tutorial_area.h"
#include "flow/quest/tutorial_panels.h"
#include "flow/quest/ui_beginning_quest.h"
#include "flow/quest/ui_navigation.h"
#include "flow/quest/ui_tutorial.h"

namespace Game {

void RegisterQuests() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<BeginningQuestElementUI, ButtonBeginningQuest, ButtonGuideInfo, ButtonNavigationCancel,
                             ButtonNavigationPopup, ButtonTutorial, PanelDialogue, PanelImageTutorial,
                             PanelQuestMission, ScrollViewBeginningQuest, TutorialAreaObject, UIBeginningQuest,
                             UINavigation, UINavigationPopup, UITutorial>();
}

}  // namespace Game
