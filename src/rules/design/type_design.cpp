/*
 * Answers questions about the shared enumerations: which positions and matching modes some
 * contents have, and what their texts, icons and animations are called. The names are built from
 * the numbers of the enum values, so renumbering a value makes it point to another text or file.
 * No state is kept here; paths start with the configured remote path at the time of the call.
 */
#include "rules/design/type_design.h"

#include <stdexcept>

#include "core/config.h"
#include "engine/text_format.h"
#include "rules/design/design_table.h"

namespace Game {

using Engine::Format;

static const std::string& Root() { return Tavi::Config::Catalog::RemotePath; }

std::pair<TypeDesign::ContentsPosition, TypeDesign::ContentsPosition> TypeDesign::GetContentsPositionRange(
    ContentsType contentsType) {
  using enum ContentsPosition;
  // Both ends are included, which works because the basketball positions follow one another
  // without a gap.
  if (contentsType == ContentsType::Basketball) return {BasketBall_PointGuard, BasketBall_Center};
  return {None, None};
}

int TypeDesign::GetContentsPositionCount(ContentsType contentsType) {
  auto [first, last] = GetContentsPositionRange(contentsType);
  // For basketball this is 4 - 0 = 4, though there are five positions from 0 to 4.
  return first == ContentsPosition::None ? 0 : int(last) - int(first);
}

TypeDesign::MatchingContentsType TypeDesign::GetMatchingType(ContentsType contentsType) {
  switch (contentsType) {
    case ContentsType::Basketball:
      return MatchingContentsType::Basketball;
    case ContentsType::Racing:
      return MatchingContentsType::Racing;
    default:
      throw std::invalid_argument("these contents have no matches");
  }
}

std::vector<TypeDesign::MatchingMode> TypeDesign::GetMatchingModes(ContentsType contentsType) {
  using enum MatchingMode;
  // GetMatchingType throws for contents without matches, so only racing is left for the solo modes
  // below.
  if (GetMatchingType(contentsType) == MatchingContentsType::Basketball)
    return {Team_1on0, Team_2on0, Team_3on0, Team_1on1, Team_2on2, Team_3on3};
  return {Solo_1, Solo_2, Solo_3, Solo_4, Solo_5, Solo_6};
}

std::string TypeDesign::GetContentsName(ContentsType contentsType) {
  return GetString(Format("ui_contents_name_{0}", int(contentsType)));
}

std::string TypeDesign::GetContentsPositionName(ContentsType contentsType, ContentsPosition contentsPosition) {
  return GetString(Format("ui_contents_position_name_{0}_{1}", int(contentsType), int(contentsPosition)));
}

std::string TypeDesign::GetMatchingModeName(MatchingMode mode) {
  // Solo modes count from 10, so Solo_3 looks up "ui_matching_mode_12".
  return GetString(Format("ui_matching_mode_{0}", int(mode)));
}

std::string TypeDesign::GetContentsPositionIconPath(ContentsType contentsType, ContentsPosition contentsPosition) {
  return Format("{0}/Scene/Common/sprite_contents_position_{1}_{2}.png", Root(), int(contentsType),
                int(contentsPosition));
}

std::string TypeDesign::GetContentsPositionUIIconPath(ContentsType contentsType, ContentsPosition contentsPosition) {
  return Format("{0}/UI/ContentsIcon/contentsicon_{1}_{2}.png", Root(), int(contentsType), int(contentsPosition));
}

std::string TypeDesign::GetContentsPositionPreviewAnimationPath(ContentsType contentsType,
                                                                ContentsPosition contentsPosition,
                                                                bool isSelectPosition) {
  auto base = Format("{0}/Player/Animation/Default/PreviewContents/PreviewContents_{1}", Root(), int(contentsType));
  // Without a position there is one animation for the contents as a whole, and isSelectPosition
  // has no effect. For BasketBall_Center the name ends in "_4.fbx", or in "_4_1frame.fbx" when
  // selecting.
  if (contentsPosition == ContentsPosition::None) return base + ".fbx";
  return Format("{0}_{1}{2}.fbx", base, int(contentsPosition), isSelectPosition ? "_1frame" : "");
}

bool TypeDesign::IsChestPass(Packet::BasketballPassType passType) {
  // Relies on the order of the packet's enum: every value up to and including ChestBack counts as
  // a chest pass.
  return passType <= Packet::BasketballPassType::ChestBack;
}

bool TypeDesign::IsOverUnstablePassReceive(Packet::BasketballReceiveType type) {
  // Also a range with both ends included, so a value put between these two in the enum would count
  // as well.
  return type >= Packet::BasketballReceiveType::OverUnstableFront &&
         type <= Packet::BasketballReceiveType::OverUnstableRight;
}

}  // namespace Game
