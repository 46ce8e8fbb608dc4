/*
 * Answers the calls that animation clips make to change a face. The name of the texture decides
 * which part changes and, together with what the user wears there, which picture is loaded. Loads
 * are kept by part, so that a new expression takes the place of the last one and a reset can drop
 * it. Init has to come first; until then both calls leave the face alone.
 */
#include "game/character/look/face_from_animation.h"

#include <sstream>

#include "core/asset_catalog_manager.h"
#include "core/config.h"
#include "engine/text_format.h"
#include "game/data/model/user_model.h"

namespace Game {

using AppearanceType = TypeDesign::AppearanceType;

static AppearanceType GetAppearanceType(const std::string& name) {
  // `eyebrow` comes first, since it contains `eye`.
  for (auto [part, type] : {std::pair("eyebrow", AppearanceType::Eyebrow), std::pair("eye", AppearanceType::Eye),
                            std::pair("mouth", AppearanceType::Mouth)})
    if (name.find(part) != name.npos) return type;
  return AppearanceType::End;
}

static std::vector<std::string> Split(const std::string& text, char at) {
  std::vector<std::string> pieces;
  std::istringstream rest(text);
  // An empty text gives no pieces, and a separator at the end adds no empty one: `eye,` gives just
  // `eye`.
  for (std::string piece; std::getline(rest, piece, at);) pieces.push_back(piece);
  return pieces;
}

void FaceFromAnimation::Init(std::shared_ptr<UserModel> model, CharacterAppearanceFace& newEquippedFace,
                             Engine::SkinnedMesh* renderer) {
  user = std::move(model);
  equippedFace = &newEquippedFace;
  animationFace = CharacterAppearanceFace(renderer);
}

bool FaceFromAnimation::OnClipEvent(const std::string& call, const std::string& with) {
  if (call == "face")
    face(with);
  else if (call == "facereset")
    facereset(with);
  else
    return false;
  return true;
}

std::string FaceFromAnimation::GetPath(const std::string& name, const std::string& suffix) const {
  auto root = Tavi::Config::Catalog::RemotePath + "/Player";
  auto pieces = Split(name, '_');
  auto worn = user->AppearanceEquipModel.Get(GetAppearanceType(name));
  if (worn && pieces.size() >= 3) {
    // The last two digits of the worn design's id replace the number in the name. With id 1207,
    // face_feel_eye_01_03 becomes face_feel_eye_07_03, and 7 is padded to 07 to fit the file
    // names. If nothing is worn there, the name is too short or the catalog has no such file, the
    // name is used as it came.
    auto number = std::to_string(worn->Design->Id % 100);
    if (number.size() < 2) number = "0" + number;
    auto own = Engine::Format("{0}/face_feel_{1}_{2}_{3}{4}.png", root, pieces[pieces.size() - 3], number,
                              pieces.back(), suffix);
    if (Tavi::AssetCatalogManager::Instance().IsExistsAddress(own)) return own;
  }
  return root + "/" + name + suffix + ".png";
}

void FaceFromAnimation::face(const std::string& texture) {
  auto type = GetAppearanceType(texture);
  if (!equippedFace || type == AppearanceType::End) return;
  auto mask = type == AppearanceType::Eyebrow ? "" : GetPath(texture, "_mask");
  loading[type] = animationFace.CreateTextures(type, {GetPath(texture, ""), mask}).Subscribe();
}

void FaceFromAnimation::facereset(const std::string& typeStrings) {
  if (!equippedFace) return;
  for (auto& part : Split(typeStrings, ',')) {
    auto type = GetAppearanceType(part);
    // The load goes first, or one that is still under way could bring the expression back after
    // the reset.
    loading.erase(type);
    equippedFace->Restore(type);
    animationFace.Destroy(type);
  }
}

}  // namespace Game
