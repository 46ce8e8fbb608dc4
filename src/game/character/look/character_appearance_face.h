#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/observable.h"
#include "engine/ref.h"
#include "rules/design/appearance_design.h"

namespace Engine {
class SkinnedMesh;
class Texture;
}  // namespace Engine

namespace Game {

// Eyebrows, eyes or mouth: a texture on the face, and a mask that says where it takes the player's colour.
class CharacterAppearanceFacePart {
 public:
  using AppearanceType = TypeDesign::AppearanceType;

  CharacterAppearanceFacePart(AppearanceType type, Engine::SkinnedMesh* renderer);

  // Loads the texture and its mask, then those of closed eyes; empty paths are skipped. They are shown when all are
  // loaded. Until then, and if one fails, the face stays as it was.
  Engine::Observable<Engine::Unit> CreateTextures(std::vector<std::string> paths);
  // Shows this part's own textures again, after an expression has replaced them on the body.
  void RestoreTextures() { FlipTextures(false); }
  // `second` shows the textures of closed eyes.
  void FlipTextures(bool second);
  void SetColor(const Engine::Color& color);
  // Releases the textures. The face still shows them.
  void DestroyTextures() { textures.clear(); }

 private:
  AppearanceType type;
  Engine::Ref<Engine::SkinnedMesh> renderer;
  std::vector<std::shared_ptr<const Engine::Texture>> textures;
};

// The textures on a body's face. A body can have several such sets: one that the player has chosen, and others that
// replace it for a while. Types that aren't part of a face are ignored.
class CharacterAppearanceFace {
 public:
  using AppearanceType = TypeDesign::AppearanceType;

  CharacterAppearanceFace() = default;
  explicit CharacterAppearanceFace(Engine::SkinnedMesh* renderer);

  Engine::Observable<Engine::Unit> CreateTextures(const CharacterAppearanceDesign& design);
  Engine::Observable<Engine::Unit> CreateTextures(AppearanceType type, std::vector<std::string> paths);
  Engine::Observable<Engine::Unit> CreateTextures(const SocialMotionFaceAnimationPart& part);
  void SetColor(AppearanceType type, const Engine::Color& color);
  void Restore(AppearanceType type);
  void FlipTextures(AppearanceType type, bool second);
  void Destroy(AppearanceType type);
  void Clear();

 private:
  std::map<AppearanceType, CharacterAppearanceFacePart> faceParts;
};

}  // namespace Game
