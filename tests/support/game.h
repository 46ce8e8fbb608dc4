#pragma once
#include <filesystem>

#include "server/local_server.h"
#include "support/player.h"
#include "ui/screen_id.h"

// The whole game, played headless against a server of its own.
class PlayedGame : public Player {
 public:
  PlayedGame();
  ~PlayedGame();

  // Taps through to the first world, as a guest.
  void EnterCity();
  // Whether this screen is on top.
  static bool Shows(Tavi::ScreenId screen);

  Server::LocalServer server{"content/remote"};

 private:
  std::filesystem::path folder;
};
