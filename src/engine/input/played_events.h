// What a player's fingers and keys do, as the window would report it: for demonstrations and tests.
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

// The first of that name, below an object or anywhere, that a finger reaches: nothing else lies over its middle.
SceneObject* FindTappable(std::string_view name, SceneObject* within = nullptr);

}  // namespace Engine::Played
