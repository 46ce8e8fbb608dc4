/*
 * Starts the whole game against a local server and plays it by the names of objects on the screen.
 * A Device keeps the folder and the server, and a PlayedGame shares both, so a later game on the
 * same Device finds the files of an earlier one. The scripted walks build on each other: the title
 * comes first, then signing in or starting, then the wait for the city. While frames pass,
 * WaitForOthers keeps downloads, sockets and server in step with the game.
 */
#include "support/game.h"

#include <algorithm>

#include "core/runtime_setting.h"
#include "core/scene_startup.h"
#include "core/settings.h"
#include "core/sound_manager.h"
#include "engine/application.h"
#include "engine/preferences.h"
#include "engine/register.h"
#include "engine/tcp_socket.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/register.h"
#include "server/accounts.h"
#include "server/features/quests.h"
#include "server/http_server.h"
#include "server/room.h"
#include "ui/register.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

// `assets` stays empty here, which WaitForOthers takes as the sign not to advance this server's
// time.
Device::Device(std::shared_ptr<Server::LocalServer> server) : server(std::move(server)) {}
Device::Device(const std::filesystem::path& assets) : assets(assets) { RestartServer(); }

void Device::RestartServer() {
  // Dropping the old server first lets it shut down, if nobody else holds it, before the new one
  // opens the same folder. A PlayedGame keeps a plain reference to the old server, so none may
  // outlive this call.
  server = nullptr;
  server = std::make_shared<Server::LocalServer>(assets, std::uint16_t(0), folder / "server");
}

// `device` is declared before `server`, so it is already set when the reference is bound to its
// server.
PlayedGame::PlayedGame(std::shared_ptr<Device> used) : device(std::move(used)) { Start(server.Url(), device->folder); }

void PlayedGame::Start(const std::string& serverUrl, const std::filesystem::path& folder) {
  auto& application = Engine::Application::Current();
  application.SetFolders(folder / "data", folder / "cache");
  application.SetContentFolder("content/local");
  // Messages of the category `Trace` would bury the reason of a failure under their call stacks.
  constexpr int allButTrace = 15;
  auto& preferences = Engine::Preferences::Current();
  // A value that is already stored wins over the default.
  preferences.SetInt("LogCategoryState", preferences.GetInt("LogCategoryState", allButTrace));
  Tavi::AppSettings::Load();
  Tavi::LiveSetting::Instance()->SetHost(serverUrl);
  Engine::RegisterEngine();
  Tavi::RegisterFramework();
  Game::RegisterGame();
  Tavi::SceneStartup::RestartGame();
}

// The results of the waits are dropped. If the title doesn't come in time, the next Tap on
// "buttonStart" throws.
void PlayedGame::ReachTitle() {
  WaitUntil([&] { return Sees("buttonYes") || Sees("buttonStart"); });
  if (Sees("buttonYes")) Tap("buttonYes");
  WaitUntil([&] { return Sees("buttonStart"); });
}

void PlayedGame::SignIn() {
  Tap("buttonStart");
  WaitUntil([&] { return Sees("buttonAgreeAll"); });
  Tap("buttonAgreeAll");
  Tap("buttonOK");
  WaitUntil([&] { return Sees("buttonGuest"); });
  Tap("buttonGuest");
  WaitUntil([&] { return Sees("buttonYes"); });
  Tap("buttonYes");
}

void PlayedGame::EnterCity() {
  ReachTitle();
  SignIn();
  WaitForCity();
}

void PlayedGame::ReturnToCity() {
  ReachTitle();
  Tap("buttonStart");
  WaitForCity();
}

bool PlayedGame::WaitForCity() {
  return WaitUntil([&] {
    // The condition itself taps, as the welcome can appear at any moment of the wait. The frames
    // of such a tap don't count towards the time limit.
    if (CanTap("buttonListen")) Tap("buttonListen");
    return Shows(Tavi::UIUserType::CityMain) && !Sees("UILoading");
  });
}

bool PlayedGame::Shows(Tavi::ScreenId screen) {
  app.MakeCurrent();
  auto top = Tavi::UIManager::IsInstantiated() ? Tavi::UIManager::Instance().TopUI().Value() : nullptr;
  return top && top->Id == screen;
}

bool PlayedGame::Hears(const std::string& sound) {
  return std::ranges::any_of(Tavi::SoundManager::Instance().Effects(false).Sources(), [&](auto& source) {
    return source && source->IsPlaying() && source->Clip()->name.find(sound) != std::string::npos;
  });
}

void PlayedGame::UseShop(Game::TypeDesign::QuestMissionParam shop) {
  int user = Game::ModelManager::Instance().GetUserModel().UserIdx;
  // The server and the game count quests separately, so both are told. The user must be known to
  // the server, since the result of Find is dereferenced.
  server.Do([&] { Server::CountShopUse(*server.Users().Find(user), shop); });
  Game::ModelManager::Instance().MissionShopUse.OnNext(shop);
}

std::string PlayedGame::WaitForNotice() {
  if (!WaitUntil([&] { return Shows(Tavi::UISystemType::PopupNotice); })) return "no notice";
  return Read("textTitle") + ": " + Read("textContent");
}

bool PlayedGame::WaitForIgnored() {
  return WaitUntil([&] {
    bool isIgnored = false;
    // Waits for the flag to be cleared, so the test has to set it first. Otherwise this returns
    // true at once.
    server.Do([&] { isIgnored = !server.World().orders.ignoreNext; });
    return isIgnored;
  });
}

void PlayedGame::WaitForOthers(double seconds) {
  // A stalled download isn't waited for, because the test holds it up on purpose.
  if (!server.Http().HasStalled()) WaitForDownloads();
  Engine::TcpSocket::Settle();
  // Sockets settle before and after this, so that requests arrive before the server's time moves
  // on, and its answers before the game's next frame.
  if (!device->assets.empty()) server.Pass(seconds);
  server.Settle();
  Engine::TcpSocket::Settle();
}
