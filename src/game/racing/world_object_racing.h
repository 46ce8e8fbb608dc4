#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/world/world_object.h"

namespace Engine {
class InputActionSet;
class VirtualCamera;
}  // namespace Engine

namespace Packet {
struct RacingInitServerNotify;
}

namespace Game {

// A race, in which every player is a car. It begins when the server gives each car its place on the grid, and ends when
// the player goes on to another world.
class WorldObjectRacing : public WorldObject {
 public:
  FIELDS(WorldObject, vcam, inputActions)

  Engine::Observable<Engine::Unit> InitPre() override;
  void InitPost() override;
  CharacterObjectBase* SpawnCharacter(const Packet::MoveInServerNotify& packet) override;
  void BindCharacterController(CharacterObjectBase& character) override;
  // The car of a player who leaves stays on the road.
  void DespawnCharacter(int) override {}
  void TestMoveStartPosition() override;

  void InitFromServer(const Packet::RacingInitServerNotify& packet);

 private:
  void CreateOwnCar();
  void PlaceOnGrid(CharacterObjectBase& car, const Engine::SceneObject& slot);
  void ShowHUD();

  Engine::Ref<Engine::VirtualCamera> vcam;
  std::string inputActions = "Assets/Local/Input/Race.json";
  std::shared_ptr<const Engine::InputActionSet> actions;
  std::vector<Engine::Ref<Engine::SceneObject>> startPivots;
};

// Called once, when the app starts.
void HandleRacing();

}  // namespace Game
