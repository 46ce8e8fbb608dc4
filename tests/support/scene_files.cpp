/*
 * Registers the engine, framework, character and racing classes before it loads the given files of
 * a folder, then runs five frames on the result.
 */
#include "support/scene_files.h"

#include "core/scene_files.h"
#include "engine/register.h"
#include "game/register.h"
#include "ui/register.h"

SceneFiles::SceneFiles(const std::string& folder, std::initializer_list<std::string> files) {
  Engine::RegisterEngine();
  Tavi::RegisterFramework();
  Game::RegisterCharacter();
  Game::RegisterRacing();
  std::vector<std::string> paths;
  for (auto& file : files) paths.push_back(folder + "/" + file);
  Tavi::LoadSceneFiles(folder, paths);
  Frames(5);
}
