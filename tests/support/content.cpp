/*
 * Sets up an app on a local asset store and brings it to the point where its content and texts are
 * loaded. The constructor runs the steps in order, each awaited before the next, since the texts
 * come from the downloaded content.
 */
#include "support/content.h"

#include "core/asset_catalog_manager.h"
#include "core/localization_manager.h"
#include "core/settings.h"
#include "engine/application.h"
#include "engine/log.h"
#include "game/data/design/localization_strategy.h"
#include "server/asset_store.h"

using Engine::Unit;

ContentApp::ContentApp(const std::string& language, const std::filesystem::path& assets) {
  Engine::Log::SetEnabled(false);
  auto& application = Engine::Application::Current();
  application.SetFolders(folder / "data", folder / "cache");
  application.SetContentFolder("content/local");
  application.SetCulture(language);
  Tavi::AppSettings::Load();
  Server::AddAssetStore(http, assets);
  auto& catalog = Tavi::AssetCatalogManager::Instance();
  catalog.SetRuntimeVariable(http.Url() + "/assets", 1);
  Await(catalog.Init());
  Await(catalog.CheckUpdatedAsset().AsUnit());
  Await(catalog.Download([](float) {}, [] {}));
  Await(Tavi::LocalizationManager::Instance().Init(std::make_shared<Game::LocalizationStrategy>()));
  Await(Tavi::LocalizationManager::Instance().LoadString(false));
}

ContentApp::~ContentApp() {
  // Stops the network thread first, so that it serves no request while the members are destroyed.
  io.Stop();
  Engine::Log::SetEnabled(true);
}

void ContentApp::Await(const Engine::Observable<Unit>& stream) {
  bool done = false;
  std::exception_ptr failure;
  auto running = stream.Subscribe([&] { done = true; }, [&](std::exception_ptr error) { failure = error; });
  player.WaitUntil([&] {
    WaitForDownloads();
    // A failure ends the waiting too, and is thrown only after it, outside the stream's callback.
    return done || failure;
  });
  if (failure) std::rethrow_exception(failure);
  // Reached when the waiting gave up with neither a value nor an error.
  if (!done) throw std::runtime_error("the stream delivers nothing");
}
