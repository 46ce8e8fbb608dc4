// What a character can look like and do: face and body, costumes, stats by position, and motions.
#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/maths.h"
#include "rules/design/item_design.h"

namespace Game {

struct CharacterAppearanceDesign {
  using AppearanceType = TypeDesign::AppearanceType;

  explicit CharacterAppearanceDesign(const TableRow& row);

  static bool HasColor(AppearanceType type);
  bool HasColor() const { return HasColor(Type); }
  // Whether every player owns all appearances of this type.
  bool IsFreeType() const;
  // These paths are empty for types without such a file.
  std::string GetPath() const;
  std::string GetMaskPath() const;
  std::string GetFeelPath() const;
  std::string GetFeelMaskPath() const;
  std::string GetIconPath(bool tint) const;

  int Id;
  AppearanceType Type;
  int Value;  // 0xRRGGBB for types with a colour, otherwise the weight of a blend shape
  Engine::Color Color = Engine::Color::Clear();
};

// Turns the single number that tables and packets use into a colour. An invalid one gives `Clear`.
Engine::Color ColorOfTable(int value);
// Ignores rounding errors.
bool IsSameColor(const Engine::Color& a, const Engine::Color& b);

// The tabs of the wardrobe.
enum class CostumeCategory { All, Hat, Face, Top, Bottoms, Onepiece, Socks, Shoes, Back, Glove };

struct CharacterCostumeDesign {
  using CostumeType = TypeDesign::CostumeType;

  explicit CharacterCostumeDesign(const TableRow& row);

  static CostumeCategory GetUICategory(CostumeType costumeType);
  CostumeCategory UICategory() const { return GetUICategory(Type); }
  // Whether this costume and one of that type can't be worn together.
  bool IsSameSlot(CostumeType costumeType) const;
  std::vector<CostumeType> GetSameSlotTypes() const;
  static std::string GetSubPath(CostumeType type);
  // The bone that costumes of this type hang from. Empty for clothes that are rigged to the whole skeleton instead.
  static std::string GetParentName(CostumeType type);
  static bool IsRiggingCostume(CostumeType type);
  std::string GetAssetPath() const;
  std::string GetIconPath() const;

  int Id;
  CostumeType Type;
};

// The stats that a player has in one position of a match.
struct CharacterStatDesign {
  using CharacterStatType = TypeDesign::CharacterStatType;
  using Detail = std::pair<TypeDesign::CharacterStatDetailType, float>;

  std::vector<std::pair<CharacterStatType, int>> Default;
  std::map<std::pair<CharacterStatType, int>, std::vector<Detail>> Details;

  // What the stat is worth at this value. Null if the table doesn't say.
  const std::vector<Detail>* GetDetail(CharacterStatType stat, int value) const;
};

// A texture that one part of the face shows during a motion, until `EndTime`.
struct SocialMotionFaceAnimationPart {
  TypeDesign::AppearanceType type{};
  std::string path;
  float EndTime = 0;

  std::string GetPath() const;
  std::string GetMaskPath() const;
};

struct SocialMotionFaceGroupDesign {
  std::map<int, std::vector<SocialMotionFaceAnimationPart>> parts;  // by the id of the replaced appearance

  const std::vector<SocialMotionFaceAnimationPart>* Get(int appearanceId) const;
};

struct SocialMotionDesign {
  int Id = 0, AniResourceId = 0;
  DesignPtr<SocialMotionFaceGroupDesign> FaceGroupDesign;
  TypeDesign::SocialMotionCategory Category{};

  std::string GetAnimationPath() const;
  std::string GetIconPath() const;
};

namespace DesignManager {

Engine::Observable<Engine::Unit> LoadCharacterAppearancePresets();
// Loads the appearances that a new character can choose from. They are only kept while a character is being created.
Engine::Observable<Engine::Unit> LoadCharacterAppearanceCreate();
void ClearCharacterAppearanceCreate();
Engine::Observable<Engine::Unit> LoadCharacterStat();
Engine::Observable<Engine::Unit> LoadSocial();

const std::vector<DesignPtr<CharacterAppearanceDesign>>& GetCharacterAppearanceDesigns();
DesignPtr<CharacterAppearanceDesign> GetCharacterAppearanceDesign(int id);
std::vector<DesignPtr<CharacterAppearanceDesign>> GetCharacterCreateAppearances(TypeDesign::AppearanceType type);
const std::vector<DesignPtr<CharacterCostumeDesign>>& GetCostumeDesigns();
DesignPtr<CharacterCostumeDesign> GetCostumeDesign(int id);
DesignPtr<CharacterCostumeDesign> GetCostumeDesignByAssetPath(const std::string& path);
std::vector<DesignPtr<CharacterCostumeDesign>> GetDefaultCostumeDesigns();
DesignPtr<CharacterStatDesign> GetCharacterStatDesign(TypeDesign::ContentsType contentsType,
                                                      TypeDesign::ContentsPosition contentsPosition);
// Throws when there is no such group.
DesignPtr<SocialMotionFaceGroupDesign> GetSocialFaceGroupDesign(int groupId);
DesignPtr<SocialMotionDesign> GetSocialMotionDesign(int id);
std::vector<DesignPtr<SocialMotionDesign>> GetSocialMotionDesigns(TypeDesign::SocialMotionCategory category);

}  // namespace DesignManager

}  // namespace Game
