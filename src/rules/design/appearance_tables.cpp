// Loads and holds what characters can look like and do.
#include "core/debugger.h"
#include "engine/class_wide.h"
#include "engine/text_format.h"
#include "rules/design/appearance_design.h"
#include "rules/design/client_config.h"

namespace Game::DesignManager {

using Engine::Observable;
using Engine::Unit;
using ContentsType = TypeDesign::ContentsType;
using ContentsPosition = TypeDesign::ContentsPosition;

namespace {

// The tables behind all functions of this namespace that are defined here. The loaders fill them,
// and the finders only read. Face groups refer to appearances and motions to face groups, so they
// have to be loaded in that order.
struct Looks {
  DesignTable<CharacterAppearanceDesign> appearances;
  // Entries of `appearances` that are picked out by id, not designs of their own.
  std::vector<DesignPtr<CharacterAppearanceDesign>> forCreation;
  DesignTable<CharacterCostumeDesign> costumes;
  std::map<std::pair<ContentsType, ContentsPosition>, std::shared_ptr<CharacterStatDesign>> stats;
  std::map<int, std::shared_ptr<SocialMotionFaceGroupDesign>> faceGroups;
  DesignTable<SocialMotionDesign> motions;

  static Looks& Current() { return Engine::ClassWide<Looks>(); }
};

std::vector<ContentsPosition> PositionsOf(ContentsType contentsType) {
  auto [first, last] = TypeDesign::GetContentsPositionRange(contentsType);
  std::vector<ContentsPosition> positions;
  // The range includes its last position, hence `<=`.
  for (int position = int(first); position <= int(last); ++position) positions.push_back(ContentsPosition(position));
  return positions;
}

// Each position has its own column, so position 3 is read from "basketball_pos_3".
std::string StatColumn(ContentsPosition position) { return "basketball_pos_" + std::to_string(int(position)); }

CharacterStatDesign& StatsOf(ContentsPosition position) {
  // Looking up a missing key inserts a null pointer, which the next line fills. Whichever loader
  // comes to a position first thus creates its stats, and later rows add to the same object.
  auto& stats = Looks::Current().stats[{ContentsType::Basketball, position}];
  if (!stats) stats = std::make_shared<CharacterStatDesign>();
  return *stats;
}

Observable<Unit> LoadStatDefaults() {
  return LoadRows("stats_basketball_data", [](const TableRow& row) {
    // A row holds one stat for all positions, so it is spread over them: each position gets one
    // pair of the stat and the number in its column.
    for (auto position : PositionsOf(ContentsType::Basketball))
      StatsOf(position).Default.emplace_back(row.Enum<TypeDesign::CharacterStatType>("opt"),
                                             row.Int(StatColumn(position)));
  });
}

Observable<Unit> LoadStatDetails() {
  return LoadRows("stats_basketball_info_data", [](const TableRow& row) {
    // Several rows can have the same stat and value, each with another detail. They gather in one
    // list under this key, which is what GetDetail returns.
    std::pair key{row.Enum<TypeDesign::CharacterStatType>("opt"), row.Int("opt_value")};
    for (auto position : PositionsOf(ContentsType::Basketball))
      StatsOf(position).Details[key].emplace_back(row.Enum<TypeDesign::CharacterStatDetailType>("stat_type"),
                                                  row.Float(StatColumn(position)));
  });
}

Observable<Unit> LoadFaceGroups() {
  // This runs as soon as the function is called, not when the rows arrive. LoadSocial therefore
  // defers the call.
  Looks::Current().faceGroups.clear();
  return LoadRows("social_face_group_data", [](const TableRow& row) {
    auto& group = Looks::Current().faceGroups[row.Int("face_group_id")];
    if (!group) group = std::make_shared<SocialMotionFaceGroupDesign>();
    // The row names only the id; the type of the face part comes from the appearance. The
    // appearance presets must be loaded before this.
    auto appearance = Looks::Current().appearances.Get(row.Int("appearance_id"));
    // Parts for the same appearance stay in the order of the rows.
    group->parts[appearance->Id].push_back({appearance->Type, row.Text("parts_resource"), row.Float("time_end")});
  });
}

Observable<Unit> LoadMotions() {
  Looks::Current().motions.Clear();
  return LoadRows("social_ani_resource_data", [](const TableRow& row) {
    int id = row.Int("id");
    // Looking up the face group throws if it is missing, so the groups have to be complete before
    // the first motion is read.
    Looks::Current().motions.Add(id, {id, row.Int("ani_resource"), GetSocialFaceGroupDesign(row.Int("face_group_id")),
                                      row.Enum<TypeDesign::SocialMotionCategory>("category")});
  });
}

}  // namespace

// ---------- loading ----------

Observable<Unit> LoadCharacterAppearancePresets() {
  return LoadTable("character_appearance_data", Looks::Current().appearances).Then([] {
    return LoadTable("costume_data", Looks::Current().costumes);
  });
}

Observable<Unit> LoadCharacterAppearanceCreate() {
  // Rows are added to what is there already, so ClearCharacterAppearanceCreate has to come between
  // two loads, or the choices appear twice. The ids are looked up among the presets, which must be
  // loaded first. An unknown id is logged and left out, and the rest still load.
  return LoadRows("character_create_data", [](const TableRow& row) {
    int id = row.Int("appearance_id");
    if (auto design = GetCharacterAppearanceDesign(id))
      Looks::Current().forCreation.push_back(design);
    else
      Tavi::Debugger::Error(Tavi::LogCategory::Default,
                            Engine::Format("character_create_data names an unknown appearance: {0}", id));
  });
}
void ClearCharacterAppearanceCreate() { Looks::Current().forCreation.clear(); }

Observable<Unit> LoadCharacterStat() {
  return Observable<Unit>::Defer([] {
    // Both loaders append to lists, so without this a second load would double the stats. Being
    // deferred, it happens when the loading starts rather than when the observable is made.
    Looks::Current().stats.clear();
    return LoadStatDefaults().Then(LoadStatDetails);
  });
}

// The motions come second because each looks up its face group.
Observable<Unit> LoadSocial() { return Observable<Unit>::Defer(LoadFaceGroups).Then(LoadMotions); }

// ---------- finding ----------

const std::vector<DesignPtr<CharacterAppearanceDesign>>& GetCharacterAppearanceDesigns() {
  return Looks::Current().appearances.All();
}
DesignPtr<CharacterAppearanceDesign> GetCharacterAppearanceDesign(int id) {
  return Looks::Current().appearances.Find(id);
}
std::vector<DesignPtr<CharacterAppearanceDesign>> GetCharacterCreateAppearances(TypeDesign::AppearanceType type) {
  // A copy, so that filtering it leaves the shared list whole for the other types.
  auto found = Looks::Current().forCreation;
  std::erase_if(found, [=](auto& design) { return design->Type != type; });
  return found;
}

const std::vector<DesignPtr<CharacterCostumeDesign>>& GetCostumeDesigns() { return Looks::Current().costumes.All(); }
DesignPtr<CharacterCostumeDesign> GetCostumeDesign(int id) { return Looks::Current().costumes.Find(id); }
DesignPtr<CharacterCostumeDesign> GetCostumeDesignByAssetPath(const std::string& path) {
  // Goes through the costumes and works out each path from its item, so the items must be loaded
  // too. Costly compared to finding by id.
  return Looks::Current().costumes.First([&](auto& costume) { return costume.GetAssetPath() == path; });
}
std::vector<DesignPtr<CharacterCostumeDesign>> GetDefaultCostumeDesigns() {
  std::vector<DesignPtr<CharacterCostumeDesign>> costumes;
  // Keeps the order of the configuration.
  for (int id : ClientConfig().DefaultCostumes) costumes.push_back(GetCostumeDesign(id));
  return costumes;
}

DesignPtr<CharacterStatDesign> GetCharacterStatDesign(ContentsType contentsType, ContentsPosition contentsPosition) {
  auto& all = Looks::Current().stats;
  auto found = all.find({contentsType, contentsPosition});
  // Stats are only ever stored for basketball, so other contents types give null, as does
  // everything before LoadCharacterStat has run.
  return found == all.end() ? nullptr : found->second;
}

DesignPtr<SocialMotionFaceGroupDesign> GetSocialFaceGroupDesign(int groupId) {
  return Looks::Current().faceGroups.at(groupId);
}
DesignPtr<SocialMotionDesign> GetSocialMotionDesign(int id) { return Looks::Current().motions.Find(id); }
std::vector<DesignPtr<SocialMotionDesign>> GetSocialMotionDesigns(TypeDesign::SocialMotionCategory category) {
  return Looks::Current().motions.Where([=](const SocialMotionDesign& motion) {
    // `All` is a wildcard here: it matches motions of every category.
    return category == TypeDesign::SocialMotionCategory::All || motion.Category == category;
  });
}

}  // namespace Game::DesignManager
