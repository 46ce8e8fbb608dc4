#pragma once
#include <filesystem>
#include <memory>

#include "rules/design/type_design.h"
#include "server/local_server.h"
#include "support/player.h"
#include "support/test_folder.h"
#include "ui/screen_id.h"

// A phone, with the files that the game keeps between one start and the next.
struct Device {
  // With a server of its own, whose time advances with the game's frames.
  explicit Device(const std::filesystem::path& assets = "content/remote");
  explicit Device(std::shared_ptr<Server::LocalServer> server);
  // Starts a new server with the same accounts. Only call this while no game runs on the phone.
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
  // Starts the game in the current app, against the server at this address.
  static void Start(const std::string& serverUrl, const std::filesystem::path& folder);

  // Accepts the download, if the game asks for one, and waits for the title screen.
  void ReachTitle();
  // Agrees to the terms and chooses to play as a guest.
  void SignIn();
  // Goes from the start of the game into the city, as a new guest.
  void EnterCity();
  // The same for a player who has signed in on this phone before.
  void ReturnToCity();
  // Waits until the city is shown, and taps through the welcome that newcomers get.
  bool WaitForCity();
  // Whether this screen is on top.
  bool Shows(Tavi::ScreenId screen);
  // Whether a sound effect is playing whose file name contains `sound`.
  static bool Hears(const std::string& sound);
  // Counts as a purchase in the shop, but only for quests.
  void UseShop(Game::TypeDesign::QuestMissionParam shop);
  // Waits for the next notice, and returns it as "title: content".
  std::string WaitForNotice();
  // Waits until the world's server has received the request that it is to ignore.
  bool WaitForIgnored();

  std::shared_ptr<Device> device;
  Server::LocalServer& server = *device->server;

 protected:
  void WaitForOthers(double seconds) override;
};
