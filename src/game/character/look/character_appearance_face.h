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

// Eyebrows, eyes or mouth: a picture on the face, and what it takes the player's colour by.
class CharacterAppearanceFacePart {
 public:
  using AppearanceType = TypeDesign::AppearanceType;

  CharacterAppearanceFacePart(AppearanceType type, Engine::SkinnedMesh* renderer);

  // The picture and its mask, then those of closed eyes; empty paths are left out. All are shown at once when the last
  // has come. Until then, and if one fails, the part stays as it was.
  Engine::Observable<Engine::Unit> CreateTextures(std::vector<std::string> paths);
  // Shows its own pictures again, after others were shown on the same body.
  void RestoreTextures() { FlipTextures(false); }
  // The second ones are those of closed eyes.
  void FlipTextures(bool second);
  void SetColor(const Engine::Color& color);
  // Lets go of the pictures. The face keeps what it shows.
  void DestroyTextures() { textures.clear(); }

 private:
  AppearanceType type;
  Engine::Ref<Engine::SkinnedMesh> renderer;
  std::vector<std::shared_ptr<const Engine::Texture>> textures;
};

// The pictures on a body's face. There can be several of them: one for what a player has chosen, others that lie over
// it for a while. Types that are no part of a face are ignored.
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
