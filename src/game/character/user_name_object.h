#pragma once
#include "engine/component.h"
#include "engine/maths.h"

namespace Engine {
class Camera;
class WorldText;
}  // namespace Engine

namespace Game {

// The name above a character.
class UserNameObjectBase : public Engine::Component {
 public:
  FIELDS(Engine::Component, textUserName)

  // Shows or hides the name together with the character.
  void ActivateUserName(bool value);
  void OnStart() override;

 protected:
  bool HasUserName() const { return hasUserName; }
  virtual bool MayShow() const { return hasUserName; }
  void UpdateVisibility();

  Engine::Ref<Engine::WorldText> textUserName;

 private:
  bool hasUserName = false, isActivated = true;
};

// Keeps the name above the head, a little towards the camera. The player's own name has another colour.
class UserNameObjectDefault : public UserNameObjectBase {
 public:
  FIELDS(UserNameObjectBase, pivot, offsetY, colorMine, colorOthers)

  void OnStart() override;

 protected:
  bool MayShow() const override;

 private:
  void Place(const Engine::Camera& camera);

  Engine::Ref<Engine::SceneObject> pivot, head;
  float offsetY = 2;
  Engine::Color colorMine = Engine::Color::FromHex(0xFFE08A), colorOthers = Engine::Color::White();
  bool isMine = false;
};

// A marker on the ground below a character.
class PlayerMarkerObject : public Engine::Component {
 public:
  FIELDS(Engine::Component, markerObject, offset, target)

  void Attach(Engine::SceneObject& newTarget) { target = newTarget; }
  void OnLateUpdate() override;

 private:
  Engine::Ref<Engine::SceneObject> markerObject, target;
  float offset = 0.6f, radius = 0.5f;
};

}  // namespace Game
