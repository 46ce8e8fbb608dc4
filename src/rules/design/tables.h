// The design tables as a whole. Game and server read the same ones, each into class-wide state of its own.
#pragma once
#include <filesystem>

#include "engine/observable.h"

namespace Game::DesignManager {

// Table after table, since later ones look into earlier ones. The first error ends it.
Engine::Observable<Engine::Unit> LoadTables();
// For who has the files at hand, without an asset catalog.
void ReadTables(const std::filesystem::path& contentFolder);

}  // namespace Game::DesignManager
