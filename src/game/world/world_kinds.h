#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/observable.h"
#include "net/schema/types.h"
#include "ui/screen_id.h"
#include "ui/ui_ids.h"

namespace Game {

// All that the way into a world needs to know of it. A feature adds its own in its `register.cpp`.
struct WorldKind {
  // Folder and name of each; the surroundings come last, and become the active scene.
  std::vector<std::string> scenes{};
  // Other surroundings, where they depend on the world's index.
  std::function<std::string(int index)> surroundings = nullptr;
  // What the server has to tell before the scenes load, one after the other.
  std::vector<std::function<Engine::Observable<Engine::Unit>()>> requests{};
  bool needsUser = true;  // the player's data

  Tavi::ScreenId loadingScreen = Tavi::UIUserType::Loading;
  // The screen that found the others stays until the scenes load.
  bool showsLoadingLate = false;
  // The world takes the loading screen away itself, when all are there.
  bool hidesLoadingItself = false;
};

class WorldKinds {
 public:
  using ServerType = Packet::ServerTypeEnum;
  using MatchingType = std::optional<Packet::MatchingContentsType>;

  static void Add(ServerType type, MatchingType contents, WorldKind kind);
  // Throws for what is no world.
  static const WorldKind& Get(ServerType type, MatchingType contents);
  // Whether the content has its scenes.
  static bool Exist(ServerType type, MatchingType contents = {});
  static Engine::Observable<Engine::Unit> LoadScenes(const WorldKind& kind, int index);
};

}  // namespace Game
