#include "support/game.h"

#include <unistd.h>

#include "core/runtime_setting.h"
#include "core/scene_startup.h"
#include "core/settings.h"
#include "engine/application.h"
#include "engine/register.h"
#include "flow/register.h"
#include "ui/register.h"
#include "ui/ui_manager.h"

PlayedGame::PlayedGame()
    : folder(std::filesystem::temp_directory_path() / ("tavi_game_" + std::to_string(::getpid()))) {
  std::filesystem::remove_all(folder);
  auto& application = Engine::Application::Current();
  application.SetFolders(folder / "data", folder / "cache");
  application.SetContentFolder("content/local");
  Tavi::AppSettings::Load();
  Tavi::LiveSetting::Instance()->SetServiceUrl(server.Url() + "/service");
  Tavi::LiveSetting::Instance()->AssetDownloadUrl = server.Url() + "/assets";
  Engine::RegisterEngine();
  Tavi::RegisterFramework();
  Game::RegisterGame();
  Tavi::SceneStartup::RestartGame();
}

PlayedGame::~PlayedGame() { std::filesystem::remove_all(folder); }

void PlayedGame::EnterCity() {
  WaitUntil([&] { return Sees("buttonYes") || Sees("buttonStart"); });
  if (Sees("buttonYes")) Tap("buttonYes");
  WaitUntil([&] { return Sees("buttonStart"); });
  Tap("buttonStart");
  WaitUntil([&] { return Sees("buttonAgreeAll"); });
  Tap("buttonAgreeAll");
  Tap("buttonOK");
  WaitUntil([&] { return Sees("buttonGuest"); });
  Tap("buttonGuest");
  WaitUntil([&] { return Sees("buttonYes"); });
  Tap("buttonYes");
  WaitUntil([&] { return Shows(Tavi::UIUserType::CityMain); });
}

bool PlayedGame::Shows(Tavi::ScreenId screen) {
  auto top = Tavi::UIManager::IsInstantiated() ? Tavi::UIManager::Instance().TopUI().Value() : nullptr;
  return top && top->Id == screen;
}
