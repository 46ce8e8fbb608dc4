#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/animation/animator.h"
#include "game/character/look/character_appearance_face.h"

namespace Game {

class UserModel;

// Lets animation clips change the face. They call "face" with the name of a texture, such as face_feel_eye_01_03, and
// "facereset" with the parts that get their usual look back, such as eye,mouth.
class FaceFromAnimation : public Engine::Component, public Engine::ClipEventHandler {
 public:
  void Init(std::shared_ptr<UserModel> model, CharacterAppearanceFace& newEquippedFace, Engine::SkinnedMesh* renderer);
  bool OnClipEvent(const std::string& call, const std::string& with) override;
  // Shows the clip's expression again, after something else has replaced it.
  void ShowAgain(TypeDesign::AppearanceType type) { animationFace.Restore(type); }

 private:
  void face(const std::string& texture);
  void facereset(const std::string& typeStrings);
  // The path of an expression's texture. There may be one that was drawn for the player's own eyes or mouth.
  std::string GetPath(const std::string& name, const std::string& suffix) const;

  std::shared_ptr<UserModel> user;
  CharacterAppearanceFace* equippedFace = nullptr;  // belongs to `CharacterAppearance` of the same character
  CharacterAppearanceFace animationFace;
  std::map<TypeDesign::AppearanceType, Engine::SerialSubscription> loading;
};

}  // namespace Game
