#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene_object.h"
#include "game/character/character_object_base.h"

namespace Engine {
class Template;
}

namespace Packet {
struct MoveInServerNotify;
}

namespace Game {

class NavigationWaypointObject;

// The heart of each world's scene: knows who is there, and where the player begins.
class WorldObject : public Engine::Component {
 public:
  FIELDS(Engine::Component, characterPrefab, userNameObjectPrefab, bgm, gmStartPos)

  // Before the others can see the player, and after.
  virtual Engine::Observable<Engine::Unit> InitPre();
  virtual void InitPost();

  // Others come and go as the server says. None when they can't be made.
  virtual CharacterObjectBase* SpawnCharacter(const Packet::MoveInServerNotify& packet);
  virtual void BindCharacterController(CharacterObjectBase& character);
  virtual void DespawnCharacter(int userIdx);

  // Whether the server still wants to hear where everybody is.
  virtual bool CanMoveNotify() const { return true; }

  CharacterObjectBase* GetPlayer() const { return player; }
  CharacterObjectBase* GetCharacter(int userIdx) const;
  CharacterObjectBase* GetCharacterIncludePlayer(int userIdx) const;
  template <class T>
  T* GetPlayer() const {
    return dynamic_cast<T*>(GetPlayer());
  }
  template <class T>
  T* GetCharacter(int userIdx) const {
    return dynamic_cast<T*>(GetCharacter(userIdx));
  }
  std::vector<CharacterObjectBase*> GetCharacters() const;
  // The player first.
  std::vector<CharacterObjectBase*> GetCharactersIncludePlayer() const;

  // Puts the player back to where they began, or to another place.
  virtual void TestMoveStartPosition();
  void TestSetStartPosition(const Engine::Vector3& position, const Engine::Quaternion& rotation) {
    start = {position, rotation};
  }

  // Again and again, unless they are paused. One for each owner.
  void RegisterSchedule(float durationSec, const void* owner, std::function<void()> action);
  void UnregisterSchedule(const void* owner) { schedule.erase(owner); }
  bool IsEnabledSchedule = true;

  // The nearest of that number; none without a player.
  NavigationWaypointObject* GetNavigationWaypoint(int id) const;

  void OnCreate() override;

 protected:
  struct StartPose {
    Engine::Vector3 position;
    Engine::Quaternion rotation;
  };
  CharacterObjectBase& CreatePlayer(int previewType);
  // Whether who comes back begins where they left.
  virtual bool KeepsPlace() const { return true; }
  // One of the scene's, by the player's own number; none when it has none.
  Engine::SceneObject* PlayerStartPoint() const;
  StartPose start;
  Engine::Vector3 gmStartPos{300, 104, 307};  // where a game master begins
  Engine::Ref<CharacterObjectBase> player;
  std::map<int, Engine::Ref<CharacterObjectBase>> characters;

 private:
  void ChooseStart();
  CharacterObjectBase& CreateCharacter(const StartPose& pose, const std::string& name, const char* tag,
                                       std::shared_ptr<UserModel> model, int previewType);

  std::string characterPrefab = "Assets/Remote/Player/Character.json";
  std::string userNameObjectPrefab = "Assets/Remote/Player/UserName.json";
  std::vector<std::string> bgm;
  std::shared_ptr<const Engine::Template> characterTemplate, userNameTemplate;
  std::map<const void*, Engine::SerialSubscription> schedule;
};

// A place that the guide leads to.
class NavigationWaypointObject : public Engine::Component {
 public:
  FIELDS(Engine::Component, id)
  int id = 0;
};

}  // namespace Game
