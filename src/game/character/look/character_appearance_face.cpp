/*
 * Loads the textures of eyebrows, eyes and mouth and writes them, with their colours, to the face
 * material of a body. The face holds one part for each of these types and passes calls on by type.
 * A part keeps its loaded textures in a fixed order, on which FlipTextures relies: texture, mask,
 * closed texture, closed mask. Several faces can write to the same material, and the last one to
 * write is what is seen. Restore therefore works by writing a face's own textures once more.
 */
#include "game/character/look/character_appearance_face.h"

#include <stdexcept>

#include "core/constant.h"
#include "engine/assets/assets.h"
#include "engine/render/texture.h"
#include "engine/text_format.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/look/character_appearance_skin.h"

namespace Game {

using AppearanceType = TypeDesign::AppearanceType;
using Engine::NameId, Engine::Observable, Engine::Texture, Engine::Unit;
using Property = Tavi::Constant::Shader::Property;

namespace {

struct FaceProperties {
  NameId texture, mask, color;  // `mask` is 0 if there is none
};

// A face creates parts only for the three types listed here, so the exception is reached only by a
// part that was built directly with another type.
FaceProperties PropertiesOf(AppearanceType type) {
  switch (type) {
    case AppearanceType::Eyebrow:
      return {Property::CharacterEyebrowTexture, 0, Property::CharacterEyebrowColor};
    case AppearanceType::Eye:
      return {Property::CharacterEyeTexture, Property::CharacterEyeMask, Property::CharacterEyeColor};
    case AppearanceType::Mouth:
      return {Property::CharacterMouthTexture, Property::CharacterMouthMask, Property::CharacterMouthColor};
    default:
      throw std::invalid_argument(Engine::Format("Invalid AppearanceType: {0}", int(type)));
  }
}

}  // namespace

// ---------- one part of the face ----------

CharacterAppearanceFacePart::CharacterAppearanceFacePart(AppearanceType type, Engine::SkinnedMesh* renderer)
    : type(type), renderer(renderer) {}

// The callback holds the address of this part, so whoever keeps the subscription must drop it
// before the part is destroyed. The list is replaced as a whole, so textures of an old and a new
// design never mix.
Observable<Unit> CharacterAppearanceFacePart::CreateTextures(std::vector<std::string> paths) {
  std::vector<Observable<std::shared_ptr<const Texture>>> loads;
  for (auto& path : paths)
    if (!path.empty()) loads.push_back(Engine::Assets::Load<Texture>(path));
  return Engine::WhenAll(loads).Map([this](const auto& loaded) {
    textures = loaded;
    RestoreTextures();
    return Unit();
  });
}

// The open pair starts at index 0 and the closed pair at 2. With two textures loaded, a call with
// `second` true finds 2 <= 2 and returns, so a part without closed textures keeps showing what it
// has. The same test covers a part whose textures aren't loaded or were released.
void CharacterAppearanceFacePart::FlipTextures(bool second) {
  std::size_t first = second ? 2 : 0;
  if (!renderer || textures.size() <= first) return;
  auto& material = renderer->WritableMaterial(PlayerFace);
  auto [texture, mask, color] = PropertiesOf(type);
  material.SetTexture(texture, std::const_pointer_cast<Texture>(textures[first]));
  // Eyebrows have the mask property 0, so this is skipped for them.
  if (mask && textures.size() > first + 1)
    material.SetTexture(mask, std::const_pointer_cast<Texture>(textures[first + 1]));
}

void CharacterAppearanceFacePart::SetColor(const Engine::Color& color) {
  if (renderer) renderer->WritableMaterial(PlayerFace).SetColor(PropertiesOf(type).color, color);
}

// ---------- the whole face ----------

CharacterAppearanceFace::CharacterAppearanceFace(Engine::SkinnedMesh* renderer) {
  // The first `type` is the key of the map, the second goes to the constructor of the part.
  for (auto type : {AppearanceType::Eyebrow, AppearanceType::Eye, AppearanceType::Mouth})
    faceParts.try_emplace(type, type, renderer);
}

Observable<Unit> CharacterAppearanceFace::CreateTextures(const CharacterAppearanceDesign& design) {
  return CreateTextures(design.Type,
                        {design.GetPath(), design.GetMaskPath(), design.GetFeelPath(), design.GetFeelMaskPath()});
}

Observable<Unit> CharacterAppearanceFace::CreateTextures(const SocialMotionFaceAnimationPart& part) {
  // An expression brings only a texture and a mask, so flipping it to closed eyes changes nothing.
  return CreateTextures(part.type, {part.GetPath(), part.GetMaskPath()});
}

Observable<Unit> CharacterAppearanceFace::CreateTextures(AppearanceType type, std::vector<std::string> paths) {
  auto part = faceParts.find(type);
  // An unknown type gives a result at once instead of an error, so a caller that waits for several
  // parts isn't held up.
  return part == faceParts.end() ? Observable<Unit>::Return({}) : part->second.CreateTextures(std::move(paths));
}

void CharacterAppearanceFace::SetColor(AppearanceType type, const Engine::Color& color) {
  if (auto part = faceParts.find(type); part != faceParts.end()) part->second.SetColor(color);
}

// This needs the textures to be still held. After Destroy or Clear it leaves the face as it is.
void CharacterAppearanceFace::Restore(AppearanceType type) { FlipTextures(type, false); }

void CharacterAppearanceFace::FlipTextures(AppearanceType type, bool second) {
  if (auto part = faceParts.find(type); part != faceParts.end()) part->second.FlipTextures(second);
}

void CharacterAppearanceFace::Destroy(AppearanceType type) {
  if (auto part = faceParts.find(type); part != faceParts.end()) part->second.DestroyTextures();
}

void CharacterAppearanceFace::Clear() {
  for (auto& [type, part] : faceParts) part.DestroyTextures();
}

}  // namespace Game
