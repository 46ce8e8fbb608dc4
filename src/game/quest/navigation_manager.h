#pragma once
#include "core/singletons.h"
#include "engine/reactive_property.h"
#include "rules/design/tutorial_design.h"

namespace Game {

// Shows the player the way to a place: a line towards it, or towards the gate that leads there.
class NavigationManager : public Tavi::PersistentSingleton<NavigationManager> {
 public:
  const Engine::ReactiveProperty<bool>& IsShowing() const { return isShowing; }
  void Show(int id) { Show(DesignManager::GetNavigationWaypointDesign(id)); }
  // Hides the line if there is no such place, or no way to it from this world.
  void Show(DesignPtr<NavigationWaypointDesign> design);
  // Leads to a plot of land in this world.
  void ShowLand(Engine::SceneObject* land);
  void Hide();
  // Called in a new world, to go on from there.
  void Refresh();

  void OnUpdate() override;

 private:
  bool FindWaypoint();
  void DrawGuide(const Engine::Vector3& from, const Engine::Vector3& to);

  Engine::ReactiveProperty<bool> isShowing;
  DesignPtr<NavigationWaypointDesign> destination;
  Engine::Ref<Engine::SceneObject> target;
  float arrivalDistance = 0;  // negative while the line leads to a gate, which the player has to walk through
  Engine::Ref<Engine::SceneObject> guide;  // destroyed together with its scene, and created again when it is needed
};

}  // namespace Game
