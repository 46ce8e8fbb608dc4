/*
 * Answers questions about single rows of the appearance, costume, stat and motion tables: which
 * files belong to them, which types have a colour, and which costumes exclude each other. Paths
 * are built from the catalog's remote path, a folder and an id, except for a costume's, which come
 * from the item with the same id. An empty path means that there is no such file. Several methods
 * index arrays by the value of a type, so the order of those arrays has to follow the enums.
 */
#include "rules/design/appearance_design.h"

#include <algorithm>

#include "core/config.h"
#include "core/constant.h"
#include "core/value_ex.h"
#include "engine/text_format.h"

namespace Game {

using Engine::Format;
using AppearanceType = TypeDesign::AppearanceType;
using CostumeType = TypeDesign::CostumeType;

static std::string PlayerFolder() { return Tavi::Config::Catalog::RemotePath + "/Player"; }
static std::string UIFolder() { return Tavi::Config::Catalog::RemotePath + "/UI"; }

Engine::Color ColorOfTable(int value) { return Tavi::ValueEx::TryDecimalToRGB(value).value_or(Engine::Color::Clear()); }

bool IsSameColor(const Engine::Color& a, const Engine::Color& b) {
  auto square = [](float value) { return value * value; };
  // Compares the squared distance, so colours may lie about 0.00001 apart. A single step of an
  // 8-bit channel is 1/255, whose square of about 0.000015 is far above the limit, so such colours
  // still differ.
  return square(a.r - b.r) + square(a.g - b.g) + square(a.b - b.b) + square(a.a - b.a) < 1e-10f;
}

// ---------- face and body ----------

CharacterAppearanceDesign::CharacterAppearanceDesign(const TableRow& row)
    : Id(row.Int("appearance_id")), Type(row.Enum<AppearanceType>("appearance_type")), Value(row.Int("param_1")) {
  // For the other types the value isn't a colour, so `Color` stays clear. `Type` and `Value` are
  // set by then, as members are initialised before the body runs.
  if (HasColor()) Color = ColorOfTable(Value);
}

bool CharacterAppearanceDesign::HasColor(AppearanceType type) {
  // Relies on the order of the enum: eyebrows, eyes and mouths lie between hair and skin, and so
  // have a colour too. Body and nose lie outside.
  return type >= AppearanceType::Hair && type <= AppearanceType::Skin;
}

bool CharacterAppearanceDesign::IsFreeType() const {
  return Tavi::ValueEx::In(Type, AppearanceType::Body, AppearanceType::Skin, AppearanceType::Nose);
}

// Hair is a model in a folder of its own, so id 12 gives "Hair/12/custom_hair_12.fbx" below the
// player folder. Eyebrows, eyes and mouths are pictures directly in that folder.
std::string CharacterAppearanceDesign::GetPath() const {
  switch (Type) {
    case AppearanceType::Hair:
      return Format("{0}/Hair/{1}/custom_hair_{1}.fbx", PlayerFolder(), Id);
    case AppearanceType::Eyebrow:
      return Format("{0}/custom_eyebrow_{1}.png", PlayerFolder(), Id);
    case AppearanceType::Eye:
      return Format("{0}/custom_eye_{1}.png", PlayerFolder(), Id);
    case AppearanceType::Mouth:
      return Format("{0}/custom_mouth_{1}.png", PlayerFolder(), Id);
    default:
      return "";
  }
}

std::string CharacterAppearanceDesign::GetMaskPath() const {
  switch (Type) {
    case AppearanceType::Eye:
      return Format("{0}/custom_eye_{1}_mask.png", PlayerFolder(), Id);
    case AppearanceType::Mouth:
      return Format("{0}/custom_mouth_{1}_mask.png", PlayerFolder(), Id);
    default:
      return "";
  }
}

// All eyes share this one picture, whatever their id.
std::string CharacterAppearanceDesign::GetFeelPath() const {
  return Type == AppearanceType::Eye ? PlayerFolder() + "/face_feel_eye_01_03.png" : "";
}
std::string CharacterAppearanceDesign::GetFeelMaskPath() const {
  return Type == AppearanceType::Eye ? PlayerFolder() + "/face_feel_eye_01_03_mask.png" : "";
}

std::string CharacterAppearanceDesign::GetIconPath(bool tint) const {
  static constexpr const char* names[] = {"body", "hair", "eyebrow", "eye", "mouth", "skin", "nose"};
  // Keeps the index below within the array, whose first name belongs to the value 1.
  if (Type < AppearanceType::Body || Type >= AppearanceType::End) return "";
  auto start = Format("{0}/CharacterAppearanceIcon/{1}{2}", UIFolder(), names[int(Type) - 1], tint ? "_tint" : "");
  // Skins share one icon, as they differ only in colour. An eye with id 5 gives "eye_5.png", or
  // "eye_tint_5.png" with `tint`.
  return Type == AppearanceType::Skin ? start + ".png" : Format("{0}_{1}.png", start, Id);
}

// ---------- costumes ----------

static bool IsCostume(CostumeType type) { return type >= CostumeType::Head && type < CostumeType::End; }

CharacterCostumeDesign::CharacterCostumeDesign(const TableRow& row)
    : Id(row.Int("costume_id")), Type(row.Enum<CostumeType>("parts")) {}

CostumeCategory CharacterCostumeDesign::GetUICategory(CostumeType costumeType) {
  using enum CostumeCategory;
  // In the order of the costume types. Glasses and beards share the Face tab, hence its two
  // entries. Anything that isn't a costume type falls back to All.
  static constexpr CostumeCategory categories[] = {Hat, Face, Face, Top, Bottoms, Onepiece, Socks, Shoes, Back, Glove};
  return IsCostume(costumeType) ? categories[int(costumeType)] : All;
}

// A one-piece takes the place of both top and bottoms, and the check works whichever of the two
// costumes is the one-piece. A top and bottoms don't exclude each other.
bool CharacterCostumeDesign::IsSameSlot(CostumeType costumeType) const {
  auto isHalf = [](CostumeType type) { return type == CostumeType::Top || type == CostumeType::Bottoms; };
  return costumeType == Type || (Type == CostumeType::Onepiece && isHalf(costumeType)) ||
         (costumeType == CostumeType::Onepiece && isHalf(Type));
}

// The costume's own type is included. A top gives Top and Onepiece, a one-piece gives Top, Bottoms
// and Onepiece, and shoes give only Shoes.
std::vector<CostumeType> CharacterCostumeDesign::GetSameSlotTypes() const {
  std::vector<CostumeType> types;
  for (int type = 0; type < int(CostumeType::End); ++type)
    if (IsSameSlot(CostumeType(type))) types.push_back(CostumeType(type));
  return types;
}

std::string CharacterCostumeDesign::GetSubPath(CostumeType type) {
  static constexpr const char* folders[] = {"cap",      "glass", "deco",  "shirt",    "pant",
                                            "onepiece", "socks", "shoes", "backpack", "glove"};
  return IsCostume(type) ? folders[int(type)] : "";
}

std::string CharacterCostumeDesign::GetParentName(CostumeType type) {
  if (Tavi::ValueEx::In(type, CostumeType::Head, CostumeType::Glass, CostumeType::Beard))
    return Tavi::Constant::CharacterBone::CharacterHead;
  return type == CostumeType::Back ? Tavi::Constant::CharacterBone::CharacterSpine : "";
}

bool CharacterCostumeDesign::IsRiggingCostume(CostumeType type) {
  // The name of the bone is also empty for values that aren't costumes, so those have to be ruled
  // out first.
  return IsCostume(type) && GetParentName(type).empty();
}

std::string CharacterCostumeDesign::GetAssetPath() const {
  auto item = DesignManager::Item::GetItemDesign(Id);
  return item ? item->GetResourcePath() : "";
}
std::string CharacterCostumeDesign::GetIconPath() const {
  auto item = DesignManager::Item::GetItemDesign(Id);
  return item ? item->GetIconPath(0) : "";
}

// ---------- stats and motions ----------

const std::vector<CharacterStatDesign::Detail>* CharacterStatDesign::GetDetail(CharacterStatType stat,
                                                                               int value) const {
  // Only an exact match of stat and value counts; nothing is interpolated between values. The
  // pointer leads into the map, so it mustn't outlive this design.
  auto found = Details.find({stat, value});
  return found == Details.end() ? nullptr : &found->second;
}

std::string SocialMotionFaceAnimationPart::GetPath() const { return Format("{0}/{1}.png", PlayerFolder(), path); }
std::string SocialMotionFaceAnimationPart::GetMaskPath() const {
  // The same two types have masks here as in CharacterAppearanceDesign::GetMaskPath.
  bool hasMask = type == AppearanceType::Eye || type == AppearanceType::Mouth;
  return hasMask ? Format("{0}/{1}_mask.png", PlayerFolder(), path) : "";
}

const std::vector<SocialMotionFaceAnimationPart>* SocialMotionFaceGroupDesign::Get(int appearanceId) const {
  auto found = parts.find(appearanceId);
  return found == parts.end() ? nullptr : &found->second;
}

std::string SocialMotionDesign::GetAnimationPath() const {
  // Named after the animation's id, whereas the icon uses the motion's own, so several motions can
  // share one animation.
  return Format("{0}/Animation/Default/SocialMotion/{1}.fbx", PlayerFolder(), AniResourceId);
}
std::string SocialMotionDesign::GetIconPath() const {
  return Format("{0}/SocialMotionIcon/icon_Socialmotion_{1}.png", UIFolder(), Id);
}

}  // namespace Game
