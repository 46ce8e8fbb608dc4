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

// A race: everybody is a car. It begins when the server names each one's place on the grid, and ends with the next
// change of worlds.
class WorldObjectRacing : public WorldObject {
 public:
  FIELDS(WorldObject, vcam, inputActions)

  Engine::Observable<Engine::Unit> InitPre() override;
  void InitPost() override;
  CharacterObjectBase* SpawnCharacter(const Packet::MoveInServerNotify& packet) override;
  void BindCharacterController(CharacterObjectBase& character) override;
  // Whoever leaves stays on the road as an empty car.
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

// Once, at the app's start.
void HandleRacing();

}  // namespace Game
