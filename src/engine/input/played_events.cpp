/*
 * Plays input by posting window events to InputEvents, and finds objects by name that a tap would
 * reach. FindTappable walks the active objects depth first and asks the EventSystem what lies at
 * the centre of each match.
 */
#include "engine/input/played_events.h"

#include "engine/canvas/event_system.h"
#include "engine/canvas/graphic.h"
#include "engine/input_events.h"
#include "engine/rect_transform.h"
#include "engine/scene.h"
#include "engine/screen.h"

namespace Engine::Played {

void Touch(WindowEventKind kind, Vector2 point, int finger) {
  WindowEvent event{kind};
  event.finger = finger;
  // Callers give screen points, while the event carries window ones.
  event.position = Screen::Current().ToWindow(point);
  InputEvents::Current().Post(event);
}

void Press(WindowEventKind kind, Key key) {
  WindowEvent event{kind};
  event.key = key;
  InputEvents::Current().Post(event);
}

void Type(const std::string& text) {
  WindowEvent event{WindowEventKind::Text};
  event.text = text;
  InputEvents::Current().Post(event);
}

static bool IsPartOf(const SceneObject* part, const SceneObject& whole) {
  while (part && part != &whole) part = part->Parent();
  // Null here means that the search went past the root without meeting `whole`.
  return part;
}

// Also true for a button's label, since a tap on it presses the button.
static bool IsReachable(const SceneObject& object) {
  if (!object.Rect()) return false;
  // Only the centre counts, so an object that is covered there isn't reachable even if its edges
  // show.
  auto* over = EventSystem::Current().HitTest(object.Rect()->WorldRect().Center());
  if (!over) return false;
  auto* clicked = over->Object().GetInParents<PointerClickHandler>();
  return IsPartOf(&over->Object(), object) ||
         (clicked && IsPartOf(&object, dynamic_cast<Component*>(clicked)->Object()));
}

static SceneObject* Find(SceneObject& tree, std::string_view name) {
  if (!tree.IsActive()) return nullptr;
  // A match that can't be reached doesn't end the search. Its children and the objects after it
  // are still tried, so a covered namesake doesn't hide a reachable one.
  if (tree.Name() == name && IsReachable(tree)) return &tree;
  for (auto* child : tree.Children())
    if (auto* found = Find(*child, name)) return found;
  return nullptr;
}

SceneObject* FindTappable(std::string_view name, SceneObject* within) {
  if (within) return Find(*within, name);
  for (auto* root : Scenes::Current().Roots())
    if (auto* found = Find(*root, name)) return found;
  return nullptr;
}

}  // namespace Engine::Played
