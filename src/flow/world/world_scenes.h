#pragma once
#include <optional>
#include <string>

#include "engine/observable.h"
#include "net/schema/types.h"

namespace Game {

// The scenes that make a world: what is played, then what surrounds it. All throw for a server that has none.
struct WorldScenes {
  using MatchingType = std::optional<Packet::MatchingContentsType>;

  static std::string GetSceneKey(Packet::ServerTypeEnum type, MatchingType matchingType, const std::string& postfix);
  static std::string GetEnvironmentSceneKey(Packet::ServerTypeEnum type, MatchingType matchingType, int index);
  // Whether the content has that world.
  static bool Exist(Packet::ServerTypeEnum type);
  // One after the other; the last one becomes the active one.
  static Engine::Observable<Engine::Unit> Load(Packet::ServerTypeEnum type, MatchingType matchingType, int index);
};

}  // namespace Game
