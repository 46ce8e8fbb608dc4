/*
 * Keeps a floating button for each object that the interaction model reports, in the map
 * `elements`. A show event allocates a copy of the template `pool`, a hide or clear event gives it
 * back, and each late update moves the buttons to their objects' places on the screen. The
 * pictures are loaded once, into the template, and the copies look theirs up there.
 */
#include "game/screens/panel_interaction_icon.h"

#include <algorithm>

#include "engine/assets/assets.h"
#include "engine/camera.h"
#include "game/character/character_object_default.h"
#include "game/data/model/interaction_icon_model.h"
#include "game/data/model/model_manager.h"

namespace Game {

void PanelInteractionIconElement::OnCreate() {
  button->Clicked()
      .Subscribe([this] {
        // Read at the click, since a pooled button gets another target each time it is reused.
        if (target) target->DoInteraction();
      })
      .AddTo(this);
}

void PanelInteractionIconElement::LoadPictures(const std::function<void()>& onLoaded) {
  // Each callback holds a reference to an element of `icons`, so the list mustn't be resized while
  // pictures load.
  for (auto& icon : icons)
    Engine::Assets::Load<Engine::Sprite>(icon.Sprite)
        .Subscribe([&icon, onLoaded](const std::shared_ptr<const Engine::Sprite>& picture) {
          icon.picture = picture;
          onLoaded();
        })
        .AddTo(this);
}

std::shared_ptr<const Engine::Sprite> PanelInteractionIconElement::GetButtonIcon(
    const IInteractableObject& thing) const {
  auto icon = std::ranges::find(icons, thing.GetInteractionType(), &Icon::Type);
  // Null both for a type that has no entry and for one whose picture hasn't loaded yet.
  return icon == icons.end() ? nullptr : icon->picture;
}

void PanelInteractionIconElement::ShowPicture(const PanelInteractionIconElement& pool) {
  auto picture = target ? pool.GetButtonIcon(*target) : nullptr;
  // Hides the image while there is no picture. LoadPictures leads back here when one arrives.
  imageIcon->SetEnabled(picture != nullptr);
  imageIcon->SetSprite(std::move(picture));
}

bool PanelInteractionIconElement::Follow() {
  auto* pivot = target ? target->GetIconPivot() : nullptr;
  auto* camera = Engine::Camera::Main();
  if (pivot && camera) Object().SetPosition(camera->WorldToScreen(pivot->Position()));
  // Only a lost pivot counts as gone. Without a main camera the button stays where it was and is
  // kept.
  return pivot;
}

void PanelInteractionIcon::OnStart() {
  if (pool) {
    pool->LoadPictures([this] {
      for (auto& [object, icon] : elements)
        if (icon) icon->ShowPicture(*pool);
    });
    pool->Object().SetActive(false);
  }
  auto& icons = ModelManager::Instance().InteractionIcons;
  icons.ObserveShow().Subscribe([this](IInteractableObject* object) { Add(object); }).AddTo(this);
  icons.ObserveHide().Subscribe([this](IInteractableObject* object) { Remove(object); }).AddTo(this);
  icons.ObserveClear().Subscribe([this] { Clear(); }).AddTo(this);
  if (auto* player = Player())
    player->Action()
        .CurrentAction()
        .Subscribe([this](auto action) { Object().SetActive(action == Packet::CharacterActionType::None); })
        .AddTo(this);
}

void PanelInteractionIcon::Add(IInteractableObject* object) {
  // An object that is shown twice gives back its first button, which would otherwise drop out of
  // the map without being deallocated.
  Remove(object);
  if (!pool || !object->GetIconPivot()) return;
  auto& icon = pool->Allocate(&Object(), false, false);
  icon.Set(*object);
  icon.ShowPicture(*pool);
  elements[object] = icon;
}

// Uses the pointer only as a key and doesn't dereference it, so it also works for an object that
// no longer exists.
void PanelInteractionIcon::Remove(IInteractableObject* object) {
  auto found = elements.find(object);
  if (found == elements.end()) return;
  if (found->second) found->second->Deallocate();
  elements.erase(found);
}

void PanelInteractionIcon::Clear() {
  while (!elements.empty()) Remove(elements.begin()->first);
}

void PanelInteractionIcon::OnLateUpdate() {
  // Collected first, because Remove erases from the map that the loop is walking through.
  std::vector<IInteractableObject*> gone;
  for (auto& [object, icon] : elements)
    if (!icon || !icon->Follow()) gone.push_back(object);
  for (auto* object : gone) Remove(object);
}

}  // namespace Game
