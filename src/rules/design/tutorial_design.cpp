/*
 * Loads tutorials, beginners' quests and waypoints into the shared Guidance state, and builds the
 * text keys and picture paths that belong to them. Pictures and dialogues are first gathered by
 * group; LoadTutorials then picks one group for each tutorial, so it has to run after both. Quests
 * need the item designs for their rewards. Waypoints load in a chain of their own.
 */
#include "rules/design/tutorial_design.h"

#include "core/config.h"
#include "core/debugger.h"
#include "engine/class_wide.h"
#include "engine/text_format.h"

namespace Game {

using Engine::Format;

static const std::string& Root() { return Tavi::Config::Catalog::RemotePath; }

template <class T>
static const T* At(const std::vector<T>& list, int index) {
  // Any index outside the list gives null: with three parts, 0 to 2 are found, while -1 and 3 are
  // not. The pointer leads into the design's own list, so it must not be kept longer than the
  // design.
  return index >= 0 && index < int(list.size()) ? &list[std::size_t(index)] : nullptr;
}

const DialoguePart* DialogueDesign::Get(int index) const { return At(list, index); }
const ImageTutorialPart* TutorialDesign::Get(int index) const { return At(list, index); }

std::string ImageTutorialPart::GetImagePath() const {
  return Format("{0}/UI/Tutorial/Tutorial_{1}_{2}.png", Root(), group, order);
}
std::string QuestMissionDesign::GetDescription() const {
  // TargetCount isn't part of the key, so missions that differ only in their count share a text.
  // ShopUse with Param 2 reads "description_mission_1_2".
  return GetString(Format("description_mission_{0}_{1}", int(Type), Param));
}
std::string NavigationWaypointDesign::GetName() const { return GetString(Format("popup_header_{0}", Id)); }
std::string NavigationWaypointDesign::GetDesc() const { return GetString(Format("popup_string_{0}", Id)); }
std::string NavigationWaypointDesign::GetImagePath() const {
  return Format("{0}/UI/Navigation/Navigation_{1}.png", Root(), Id);
}

namespace DesignManager {

namespace {

// The maps images and dialogues hold the groups from which LoadTutorials builds the tutorials; the
// getters below read the other three.
struct Guidance {
  std::map<int, std::vector<ImageTutorialPart>> images;
  std::map<int, std::shared_ptr<DialogueDesign>> dialogues;
  DesignTable<TutorialDesign> tutorials;
  DesignTable<BeginningQuestDesign> quests;
  std::vector<DesignPtr<NavigationWaypointDesign>> waypoints;

  static Guidance& Current() { return Engine::ClassWide<Guidance>(); }
};

Engine::Observable<Engine::Unit> LoadImages() {
  Guidance::Current().images.clear();
  return LoadRows("image_tutorial_data", [](const TableRow& row) {
    int group = row.Int("group_id"), order = row.Int("order");
    auto text = GetString(Format("description_image_tutorial_{0}_{1}", group, order));
    // Pages stay in the order of the table's rows. The order column goes into the text key and the
    // picture's path, but nothing sorts by it.
    Guidance::Current().images[group].push_back({group, order, text});
  });
}

Engine::Observable<Engine::Unit> LoadDialogues() {
  Guidance::Current().dialogues.clear();
  return LoadRows("dialogue_data", [](const TableRow& row) {
    int group = row.Int("dialogue_group_id");
    // operator[] gives a null pointer for a new group, so the group's first row creates the
    // dialogue and the later ones append to it. Two rows of group 7 make one dialogue with two
    // parts.
    auto& dialogue = Guidance::Current().dialogues[group];
    if (!dialogue) dialogue = std::make_shared<DialogueDesign>(DialogueDesign{group, {}});
    // The text is fetched while loading and stays the same until the next load, unlike a mission's
    // description, which is looked up at each call.
    dialogue->list.push_back({GetString(Format("dialogue_{0}_{1}", group, row.Int("order")))});
  });
}

Engine::Observable<Engine::Unit> LoadTutorials() {
  Guidance::Current().tutorials.Clear();
  return LoadRows("tutorial_data", [](const TableRow& row) {
    auto& all = Guidance::Current();
    TutorialDesign tutorial{row.Int("tutorial_id"), row.Enum<TypeDesign::TutorialUIType>("tutorial_type"), {}, {}};
    int shows = row.Int("tutorial_value");
    switch (tutorial.Type) {
      case TypeDesign::TutorialUIType::Dialogue:
        // at() throws if the group is missing, so a tutorial never enters the table without its
        // dialogue. The dialogue is shared with the map, whereas the pictures below are copied
        // into the tutorial.
        tutorial.Dialogue = all.dialogues.at(shows);
        break;
      case TypeDesign::TutorialUIType::Image:
        tutorial.list = all.images.at(shows);
        break;
      default:
        throw std::runtime_error("there is no such kind of tutorial");
    }
    all.tutorials.Add(tutorial.Id, tutorial);
  });
}

Engine::Observable<Engine::Unit> LoadQuests() {
  Guidance::Current().quests.Clear();
  return LoadRows("beginning_quest_data", [](const TableRow& row) {
    int rewardId = row.Int("reward_id");
    // A quest with an unknown reward is reported and left out, and the other rows go on. The check
    // must come before GetItemDesign(rewardId) below, whose result is used without a test for
    // null.
    if (!Item::ItemDesignContains(rewardId))
      return Tavi::Debugger::Error(
          Tavi::LogCategory::Default,
          Format("item design is not contain reward_id = {0} from beginning_quest_data", rewardId));
    BeginningQuestDesign quest;
    quest.Id = row.Int("quest_id");
    quest.MissionDesign = {row.Enum<TypeDesign::QuestMissionType>("mission_type"), row.Int("mission_param"),
                           row.Int("mission_count")};
    // The table gives only the reward's id and count; its main type comes from the item's design.
    quest.Reward = {Item::GetItemDesign(rewardId)->Type.MainType, rewardId, row.Int("reward_count")};
    quest.NavigationWaypointId = row.Int("waypoint");
    Guidance::Current().quests.Add(quest.Id, quest);
  });
}

}  // namespace

Engine::Observable<Engine::Unit> LoadTutorial() {
  return Engine::Observable<Engine::Unit>::Defer(LoadImages).Then(LoadDialogues).Then(LoadTutorials).Then(LoadQuests);
}

Engine::Observable<Engine::Unit> LoadNavigation() {
  // Deferred, so that the old waypoints are cleared when the load starts and not when the chain is
  // put together.
  return Engine::Observable<Engine::Unit>::Defer([] {
    Guidance::Current().waypoints.clear();
    return LoadRows("waypoint_data", [](const TableRow& row) {
      Guidance::Current().waypoints.push_back(std::make_shared<const NavigationWaypointDesign>(
          NavigationWaypointDesign{row.Int("waypoint_id"), row.Enum<NavigationWaypointDesign::GroupType>("group"),
                                   row.Enum<NavigationWaypointDesign::GateType>("type")}));
    });
  });
}

DesignPtr<TutorialDesign> GetTutorialDesign(int id) { return Guidance::Current().tutorials.Get(id); }
DesignPtr<BeginningQuestDesign> GetBeginningQuestDesign(int id) { return Guidance::Current().quests.Find(id); }
const std::vector<DesignPtr<BeginningQuestDesign>>& GetBeginningQuestDesigns() {
  return Guidance::Current().quests.All();
}

DesignPtr<NavigationWaypointDesign> GetNavigationWaypointDesign(int id) {
  // Waypoints are kept in a plain list, so this goes through them in turn and the first with the
  // id wins.
  for (auto& waypoint : Guidance::Current().waypoints)
    if (waypoint->Id == id) return waypoint;
  return nullptr;
}

const std::vector<DesignPtr<NavigationWaypointDesign>>& GetNavigationWaypointDesigns() {
  return Guidance::Current().waypoints;
}

}  // namespace DesignManager

}  // namespace Game
