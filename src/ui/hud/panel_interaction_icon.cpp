/*
 * Keeps floating buttons for the things that the model of interaction icons shows, and moves them
 * along with those things on the screen. OnStart subscribes Add, Remove and Clear to the model,
 * and `elements` maps a thing to its button. Each late update places the buttons anew.
 */
#include "ui/hud/panel_interaction_icon.h"

#include "character/character_object_default.h"
#include "data/model/model_manager.h"
#include "engine/camera.h"
#include "engine/rect_transform.h"
#include "flow/world/world_manager.h"
#include "flow/world/world_object.h"

namespace Game {

void PanelInteractionIcon::OnStart() {
  if (pool) pool->SetActive(false);
  auto& icons = ModelManager::Instance().InteractionIcons;
  icons.ObserveShow().Subscribe([this](IInteractableObject* object) { Add(object); }).AddTo(this);
  icons.ObserveHide().Subscribe([this](IInteractableObject* object) { Remove(object); }).AddTo(this);
  icons.ObserveClear().Subscribe([this] { Clear(); }).AddTo(this);
  auto* world = WorldManager::Instance().CurrentWorld();
  // Without a world or a player at this moment, the panel isn't tied to the player's action.
  if (auto* player = world ? world->GetPlayer<CharacterObjectDefault>() : nullptr)
    player->Action()
        .CurrentAction()
        .Subscribe([this](auto action) { Object().SetActive(action == Packet::CharacterActionType::None); })
        .AddTo(this);
}

void PanelInteractionIcon::Add(IInteractableObject* object) {
  // A thing that is shown twice would otherwise leave its first button on the screen, out of the
  // map's reach.
  Remove(object);
  if (!pool || !object->GetIconPivot()) return;
  auto& icon = pool->Copy(&Object());
  icon.SetActive(true);
  // The map and the click below keep the bare pointer, so a thing must be removed here before it
  // goes away.
  elements[object] = icon;
  if (auto* button = icon.GetInTree<Engine::Button>())
    button->Clicked().Subscribe([object] { object->DoInteraction(); }).AddTo(button);
}

void PanelInteractionIcon::Remove(IInteractableObject* object) {
  auto found = elements.find(object);
  if (found == elements.end()) return;
  if (found->second) found->second->Destroy();
  elements.erase(found);
}

void PanelInteractionIcon::Clear() {
  for (auto& [object, icon] : elements)
    if (icon) icon->Destroy();
  elements.clear();
}

void PanelInteractionIcon::OnLateUpdate() {
  auto* camera = Engine::Camera::Main();
  for (auto& [object, icon] : elements)
    if (camera && icon) icon->SetPosition(camera->WorldToScreen(object->GetIconPivot()->Position()));
}

}  // namespace Game
