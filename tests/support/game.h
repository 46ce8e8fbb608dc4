#pragma once
#include <filesystem>

#include "server/local_server.h"
#include "support/player.h"

// The whole game, played headless against a server of its own.
class PlayedGame : public Player {
 public:
  PlayedGame();
  ~PlayedGame();

  // Taps through to the first world, as a guest.
  void EnterCity();

  Server::LocalServer server{"content/remote"};

 private:
  std::filesystem::path folder;
};
