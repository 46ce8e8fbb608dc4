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

// What the game needs to know to enter a kind of world. Each feature adds its own in its `register.cpp`.
struct WorldKind {
  // The folder and name of each scene. The last one has the surroundings, and becomes the active scene.
  std::vector<std::string> scenes{};
  // Replaces the last scene if the surroundings depend on the world's index.
  std::function<std::string(int index)> surroundings = nullptr;
  // Requests that are answered before the scenes load. They are sent one after the other.
  std::vector<std::function<Engine::Observable<Engine::Unit>()>> requests{};
  bool needsUser = true;  // whether the player's data is loaded first

  Tavi::ScreenId loadingScreen = Tavi::UIUserType::Loading;
  // Keeps the matchmaking screen until the scenes begin to load.
  bool showsLoadingLate = false;
  // The world closes the loading screen itself, when all players are there.
  bool hidesLoadingItself = false;
};

class WorldKinds {
 public:
  using ServerType = Packet::ServerTypeEnum;
  using MatchingType = std::optional<Packet::MatchingContentsType>;

  static void Add(ServerType type, MatchingType contents, WorldKind kind);
  // Throws if there is no such world.
  static const WorldKind& Get(ServerType type, MatchingType contents);
  // Whether there is such a world, and its first scene is in the content.
  static bool Exist(ServerType type, MatchingType contents = {});
  static Engine::Observable<Engine::Unit> LoadScenes(const WorldKind& kind, int index);
};

}  // namespace Game
