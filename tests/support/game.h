#pragma once
#include <filesystem>
#include <memory>

#include "rules/design/type_design.h"
#include "server/local_server.h"
#include "support/player.h"
#include "support/test_folder.h"
#include "ui/screen_id.h"

// A phone: what the game keeps on it stays from one start to the next.
struct Device {
  // With a server of its own, whose time passes with the game's.
  explicit Device(const std::filesystem::path& assets = "content/remote");
  explicit Device(std::shared_ptr<Server::LocalServer> server);
  // While no game plays: what players own is still there.
  void RestartServer();

  TestFolder folder;
  std::filesystem::path assets;
  std::shared_ptr<Server::LocalServer> server;
};

// The whole game, played headless against a local server.
class PlayedGame : public Player {
 public:
  PlayedGame() : PlayedGame(std::make_shared<Device>()) {}
  explicit PlayedGame(std::shared_ptr<Device> device);
  // Any game, against the server at this address.
  static void Start(const std::string& serverUrl, const std::filesystem::path& folder);

  // Downloads what there is to download.
  void ReachTitle();
  // Agrees to the terms and chooses to play as a guest.
  void SignIn();
  // All of it, up to the first world.
  void EnterCity();
  // By whoever has played on this phone before.
  void ReturnToCity();
  // Listens to the welcome that newcomers get.
  bool WaitForCity();
  // Whether this screen is on top.
  bool Shows(Tavi::ScreenId screen);
  // As far as quests are concerned.
  void UseShop(Game::TypeDesign::QuestMissionParam shop);
  // The popup that comes up next, "title: content".
  std::string WaitForNotice();

  std::shared_ptr<Device> device;
  Server::LocalServer& server = *device->server;

 protected:
  void WaitForOthers(double seconds) override;
};
