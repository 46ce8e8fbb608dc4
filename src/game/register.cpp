#include "game/register.h"

#include "core/constant.h"
#include "engine/bodies/physics.h"
#include "game/character/character_object_default.h"
#include "game/world/world_manager.h"
#include "net/upward_calls.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager;

// Says which layers collide. Players pass through others who are busy, and through furniture while they use a piece.
// Furniture doesn't collide with furniture: in a full room, that would be most of the work for the physics.
static void SetLayers() {
  using Layer = Tavi::Constant::Layer;
  auto& layers = Engine::Physics::World().layers;
  for (int busy : {Layer::CharacterIgnore(), Layer::CharacterGhost()})
    for (int other : {Layer::Character(), Layer::CharacterIgnore(), Layer::CharacterGhost()})
      layers.SetCollide(busy, other, false);
  layers.SetCollide(Layer::CharacterGhost(), Layer::Furniture(), false);
  layers.SetCollide(Layer::Furniture(), Layer::Furniture(), false);
  for (int layer = 0; layer < 32; ++layer) layers.SetCollide(Layer::CameraOnly(), layer, false);
}

// Stops a change of world, so that the player can read what happened.
static void StayHere() {
  if (WorldManager::IsInstantiated()) WorldManager::Instance().GiveUpChange();
}

static void ConnectNetwork() {
  auto& calls = Tavi::UpwardCalls::Current();
  calls.ShowWaiting = [] { UIManager::Instance().ShowWaiting(); };
  // The overlay may have been destroyed together with the world that it covered.
  calls.BackWaiting = [](bool all) {
    if (!UIManager::IsInstantiated()) return;
    auto& screens = UIManager::Instance();
    if (all || screens.WaitingUICount() > 0) screens.BackWaiting(all);
  };
  calls.ShowNetworkError = [](int code) {
    StayHere();
    UIManager::Instance().ShowNetworkError(code);
  };
  calls.ShowServerError = [](bool restart, int code) {
    if (restart) StayHere();
    UIManager::Instance().ShowServerError(restart, code);
  };
  calls.ShowAuthError = [] {
    StayHere();
    UIManager::Instance().ShowAuthError();
  };
  calls.ShowUnknownError = [](int code) {
    StayHere();
    UIManager::Instance().ShowUnknownError(true, code);
  };
  calls.IsChangingWorld = [] { return WorldManager::IsInstantiated() && WorldManager::Instance().IsChangingWorld(); };
  calls.SetIsGm = [](bool isGm) { WorldManager::Instance().IsGm = isGm; };
  calls.StartServerTime = [](long long time) { WorldManager::Instance().ServerTime.Start(time); };
  calls.ActionWhenClosedSocket = [] {
    if (auto* player = Player()) player->Action().ActionWhenClosedSocket();
  };
}

void RegisterGame() {
  for (auto* folder : {
           RegisterScreens,
           RegisterStartup,
           RegisterWorlds,
           RegisterCity,
           RegisterRanking,
           RegisterFestival,
           RegisterQuests,
           RegisterChat,
           RegisterCharacter,
           RegisterRacing,
           RegisterHousing,
           RegisterShops,
           RegisterDrawing,
           RegisterLobby,
           RegisterBasketball,
       })
    folder();
  SetLayers();
  ConnectNetwork();
}

}  // namespace Game
