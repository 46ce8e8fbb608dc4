/*
 * Runs a race from loading to the first view of the race screen. InitPre loads the input actions
 * and collects the grid slots, and InitPost shows the waiting screen. The server's packet then
 * leads to InitFromServer, which creates the player's car if needed, puts the listed cars on their
 * slots and shows the race screen a second later. The player's car gets a controller that reads
 * input, while the others get one for network cars.
 */
#include "game/racing/world_object_racing.h"

#include "engine/assets/assets.h"
#include "engine/input/input_action.h"
#include "engine/rig/virtual_camera.h"
#include "engine/timers.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/racing/racing_car_controllers.h"
#include "game/racing/ui_racing_main.h"
#include "game/world/world_manager.h"
#include "net/push_handlers.h"
#include "net/schema/character.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::InputActionSet;
using Engine::Observable;
using Engine::Unit;
using Tavi::UIManager, Tavi::UIUserType;

// The actions load before the base class does its part, and CreateOwnCar dereferences them, so it
// must not run before this load is done. The slots are collected last, after the base step.
Observable<Unit> WorldObjectRacing::InitPre() {
  return Engine::Assets::Load<InputActionSet>(inputActions)
      .Then([this](const std::shared_ptr<const InputActionSet>& loaded) {
        actions = loaded;
        return WorldObject::InitPre();
      })
      .Tap([this] {
        startPivots.clear();
        // The order of the children matters: the server's PositionIndex picks from this list, so
        // index 0 is the first child of the start point.
        if (auto* grid = PlayerStartPoint())
          for (auto* slot : grid->Children()) startPivots.emplace_back(slot);
      });
}

void WorldObjectRacing::InitPost() {
  WorldObject::InitPost();
  // Goes back to the player's usual look, since nobody sees what a driver wears, and the city needs it after the race.
  ModelManager::Instance().GetUserModel().ContentsStorageModel->Back();
  UIManager::Instance().Navigate(UIUserType::MatchingWaitingOtherPlayer);
  // ShowHUD may have run from the timer before the waiting screen came up, which would then cover
  // it. Without a player's car this call does nothing.
  ShowHUD();  // if the race has begun already
}

CharacterObjectBase* WorldObjectRacing::SpawnCharacter(const Packet::MoveInServerNotify& packet) {
  // Cars of players who left are kept, so a player can turn up again under an index that still has
  // a car. That car is handed back instead of a second one being made.
  auto* known = GetCharacter(packet.UserIndex());
  return known ? known : WorldObject::SpawnCharacter(packet);
}

void WorldObjectRacing::BindCharacterController(CharacterObjectBase& character) {
  CharacterControllerBase::Bind<CharacterControllerNetworkRacingCar>(*character.GetMovement());
}

// Gives null for no car, and relies on the controller lookup for cars that the player doesn't
// drive.
static CharacterControllerPlayerRacingCar* DriverOf(CharacterObjectBase* car) {
  return car ? car->GetMovement()->GetController<CharacterControllerPlayerRacingCar>() : nullptr;
}

void WorldObjectRacing::TestMoveStartPosition() {
  WorldObject::TestMoveStartPosition();
  if (auto* driver = DriverOf(GetPlayer())) driver->TestRestart();
}

// ---------- the start ----------

void WorldObjectRacing::CreateOwnCar() {
  auto& car = CreatePlayer(CharacterObjectBase::None);
  if (vcam) vcam->lookAt = vcam->follow = car.Object();
  CharacterControllerBase::Bind<CharacterControllerPlayerRacingCar>(
      *car.GetMovement(),
      CharacterControllerPlayerRacingCar::Parameter{actions, &actions->Find("Move"), &actions->Find("Break"),
                                                    &actions->Find("BoostOn"), &actions->Find("BoostOff")});
}

void WorldObjectRacing::PlaceOnGrid(CharacterObjectBase& car, const Engine::SceneObject& slot) {
  car.GetMovement()->MoveSimpleByPosition(slot.Position());
  car.GetMovement()->SetRotation(slot.Rotation());
  // The rest is for the player's own car only: it records the slot as the start position for later
  // resets, then restarts the driver, which other cars don't have.
  if (&car != GetPlayer()) return;
  TestSetStartPosition(slot.Position(), slot.Rotation());
  DriverOf(&car)->TestRestart();
}

void WorldObjectRacing::InitFromServer(const Packet::RacingInitServerNotify& packet) {
  constexpr double hudDelay = 1;
  // The server may send this packet again, to put all cars back on the grid. The player must not get a second car then,
  // since the controls would steer both.
  if (!GetPlayer()) CreateOwnCar();
  if (packet.PlayerList())
    for (auto* entry : *packet.PlayerList()) {
      // The lookup must include the player, as the own car gets its slot from the same list.
      auto* car = GetCharacterIncludePlayer(entry->UserIndex());
      // A negative index turns into a huge unsigned number, so the range check below rejects it as
      // well. A car without a valid slot stays where it is.
      auto slot = std::size_t(entry->PositionIndex());
      if (car && slot < startPivots.size() && startPivots[slot]) PlaceOnGrid(*car, *startPivots[slot]);
    }
  // The timer is tied to this world, so it doesn't call ShowHUD on one that is gone.
  Engine::After(hudDelay).Subscribe([this] { ShowHUD(); }).AddTo(this);
}

void WorldObjectRacing::ShowHUD() {
  auto& ui = UIManager::Instance();
  auto screen = ui.FindUI(UIUserType::RacingMain);
  // Both callers may come too early, before the screen or the car exists. Init has to precede
  // Navigate, so that the texts are filled in when the screen appears.
  if (!screen || !GetPlayer()) return;
  screen->Root->Get<UIRacingMain>()->Init(*this, *GetPlayer());
  ui.Navigate(UIUserType::RacingMain);
}

void HandleRacing() {
  Tavi::OnPush<Packet::RacingInitServerNotify>([](const auto& packet) {
    // The push is ignored if the current world isn't a race.
    if (auto* race = WorldManager::Instance().CurrentWorld<WorldObjectRacing>()) race->InitFromServer(*packet);
  });
}

}  // namespace Game
