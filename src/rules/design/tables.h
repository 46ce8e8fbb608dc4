// Loads all design tables. Game and server read the same files, each into class-wide state of its own.
#pragma once
#include <filesystem>

#include "engine/observable.h"

namespace Game::DesignManager {

// Loads one table after the other, since later ones refer to earlier ones. The first error ends it.
Engine::Observable<Engine::Unit> LoadTables();
// Reads the files directly, for the server, which has no asset catalog.
void ReadTables(const std::filesystem::path& contentFolder);

}  // namespace Game::DesignManager
