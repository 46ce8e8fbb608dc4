#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/animation/animator.h"
#include "game/character/look/character_appearance_face.h"

namespace Game {

class UserModel;

// Animation clips call "face" with the name of a picture, such as face_feel_eye_01_03, and "facereset" with the parts
// of the face that shall look as always, such as eye,mouth.
class FaceFromAnimation : public Engine::Component, public Engine::ClipEventHandler {
 public:
  void Init(std::shared_ptr<UserModel> model, CharacterAppearanceFace& newEquippedFace, Engine::SkinnedMesh* renderer);
  bool OnClipEvent(const std::string& call, const std::string& with) override;
  // Over what has been shown since.
  void ShowAgain(TypeDesign::AppearanceType type) { animationFace.Restore(type); }

 private:
  void face(const std::string& texture);
  void facereset(const std::string& typeStrings);
  // The expression as drawn for the eyes or the mouth that the player has chosen, if there is such a picture.
  std::string GetPath(const std::string& name, const std::string& suffix) const;

  std::shared_ptr<UserModel> user;
  CharacterAppearanceFace* equippedFace = nullptr;  // the appearance's, of the same character
  CharacterAppearanceFace animationFace;
  std::map<TypeDesign::AppearanceType, Engine::SerialSubscription> loading;
};

}  // namespace Game
