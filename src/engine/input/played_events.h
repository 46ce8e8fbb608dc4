// What a player's fingers and keys do, as the window would report it: for demonstrations and tests.
#pragma once
#include <string>

#include "engine/maths.h"
#include "engine/render/window.h"

namespace Engine::Played {

void Touch(WindowEventKind kind, Vector2 point, int finger = 0);
void Press(WindowEventKind kind, Key key);
void Type(const std::string& text);

}  // namespace Engine::Played
