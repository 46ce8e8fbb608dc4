#pragma once

namespace Engine {

// Makes the engine's component classes known to files. Calling it again changes nothing.
void RegisterEngine();

}  // namespace Engine
