/*
 * Starts a tutorial when the player walks into its area, and lets a button replay it. Both share
 * CurrentTutorialArea: the area writes its id there on entry and 0 on exit, and the button reads
 * it.
 */
#include "game/quest/tutorial_area.h"

#include "engine/scene_object.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/quest_models.h"
#include "game/screens/ui_manager_extension.h"
#include "game/world/gates.h"

namespace Game {

void TutorialAreaObject::OnTriggerEnter(Engine::ColliderBase* other) {
  if (!IsPlayer(other)) return;
  UIManagerExtension::Instance().CurrentTutorialArea.Set(tutorialId);
  UIManagerExtension::ShowTutorial(tutorialId, false);
}

void TutorialAreaObject::OnTriggerExit(Engine::ColliderBase* other) {
  if (IsPlayer(other)) UIManagerExtension::Instance().CurrentTutorialArea.Set(0);
}

void ButtonTutorial::OnStart() {
  auto& area = UIManagerExtension::Instance().CurrentTutorialArea;
  auto& tutorials = ModelManager::Instance().Tutorials();
  // Id 0 means that the player is in no area. Changes of the tutorials count too, so the button
  // can appear while the player still stands in the area.
  auto mayReplay = [&tutorials](int id, Engine::Unit) { return id != 0 && tutorials.IsCompleted(id); };
  Engine::CombineLatest(mayReplay, area.AsObservable(), tutorials.Changed.Observe())
      .Subscribe([this](bool may) { Object().SetActive(may); })
      .AddTo(this);
  // The id is read at the click, so the button replays the area the player is in by then.
  if (button)
    button->Clicked().Subscribe([&area] { UIManagerExtension::ShowTutorial(area.Value(), true); }).AddTo(this);
}

}  // namespace Game
