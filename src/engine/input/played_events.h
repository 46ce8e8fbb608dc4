// Simulates a player's fingers and keys, as the window would report them, for demonstrations and tests.
#pragma once
#include <string>
#include <string_view>

#include "engine/maths.h"
#include "engine/render/window.h"

namespace Engine {
class SceneObject;
}

namespace Engine::Played {

void Touch(WindowEventKind kind, Vector2 point, int finger = 0);
void Press(WindowEventKind kind, Key key);
void Type(const std::string& text);

// The first object of this name that a finger can reach: nothing else covers its middle. Searches below `within`, or
// everywhere.
SceneObject* FindTappable(std::string_view name, SceneObject* within = nullptr);

}  // namespace Engine::Played
