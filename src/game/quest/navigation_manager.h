#pragma once
#include "core/singletons.h"
#include "engine/reactive_property.h"
#include "rules/design/tutorial_design.h"

namespace Game {

// Shows the way to a place: a line on the ground from the player towards it, or towards the gate on the way.
class NavigationManager : public Tavi::PersistentSingleton<NavigationManager> {
 public:
  const Engine::ReactiveProperty<bool>& IsShowing() const { return isShowing; }
  void Show(int id) { Show(DesignManager::GetNavigationWaypointDesign(id)); }
  // None, or a place that can't be reached from here, ends the guide.
  void Show(DesignPtr<NavigationWaypointDesign> design);
  // A plot of land in this world.
  void ShowLand(Engine::SceneObject* land);
  void Hide();
  // In a new world: looks for the way from there.
  void Refresh();

  void OnUpdate() override;

 private:
  bool FindWaypoint();
  void DrawGuide(const Engine::Vector3& from, const Engine::Vector3& to);

  Engine::ReactiveProperty<bool> isShowing;
  DesignPtr<NavigationWaypointDesign> destination;
  Engine::Ref<Engine::SceneObject> target;
  float arrivalDistance = 0;               // at a gate the player goes on
  Engine::Ref<Engine::SceneObject> guide;  // ends with its scene, made anew when needed
};

}  // namespace Game
