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

// The main component of each world's scene. It knows who is there, and where the player starts.
class WorldObject : public Engine::Component {
 public:
  FIELDS(Engine::Component, characterPrefab, userNameObjectPrefab, bgm, gmStartPos)

  // Called before the other players see this one, and after. The base's `InitPre` makes this the current world. What
  // the server's pushes need to create characters must be loaded before.
  virtual Engine::Observable<Engine::Unit> InitPre();
  virtual void InitPost();

  // Characters of other players appear and disappear as the server says. Null if one can't be created.
  virtual CharacterObjectBase* SpawnCharacter(const Packet::MoveInServerNotify& packet);
  virtual void BindCharacterController(CharacterObjectBase& character);
  virtual void DespawnCharacter(int userIdx);

  // Whether this client still reports movements to the server.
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
  // The player comes first.
  std::vector<CharacterObjectBase*> GetCharactersIncludePlayer() const;

  // Moves the player back to the start, which `TestSetStartPosition` can change.
  virtual void TestMoveStartPosition();
  void TestSetStartPosition(const Engine::Vector3& position, const Engine::Quaternion& rotation) {
    start = {position, rotation};
  }

  // Calls `action` regularly while `IsEnabledSchedule` is true. Each owner can have one.
  void RegisterSchedule(float durationSec, const void* owner, std::function<void()> action);
  void UnregisterSchedule(const void* owner) { schedule.erase(owner); }
  bool IsEnabledSchedule = true;

  // The nearest waypoint with this number, or null.
  NavigationWaypointObject* GetNavigationWaypoint(int id) const;

  void OnCreate() override;

 protected:
  struct StartPose {
    Engine::Vector3 position;
    Engine::Quaternion rotation;
  };
  CharacterObjectBase& CreatePlayer(int previewType);
  // Whether players who come back start where they left.
  virtual bool KeepsPlace() const { return true; }
  // A start point of the scene, chosen by the player's user number, or null if there is none.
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

// A place to which the navigation can lead the player.
class NavigationWaypointObject : public Engine::Component {
 public:
  FIELDS(Engine::Component, id)
  int id = 0;
};

}  // namespace Game
