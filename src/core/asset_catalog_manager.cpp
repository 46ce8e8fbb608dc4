/*
 * Keeps the asset catalog current, downloads assets and answers requests for sprite atlases.
 * Catalog locations hold placeholders for the address and the version, which `Transform` fills in
 * from the values of `SetRuntimeVariable`, so these must be set before anything remote is fetched.
 * `Init` and `CheckUpdatedAsset` both replace the set of known keys, and `LoadSpriteAtlas` relies
 * on that set: until it is filled, it answers with null.
 */
#include "core/asset_catalog_manager.h"

#include "core/config.h"
#include "engine/canvas/sprite_atlas.h"
#include "engine/log.h"
#include "engine/routine.h"

namespace Tavi {

using Engine::AssetCatalog;
using Engine::Observable;
using Engine::Unit;

void AssetCatalogManager::OnCreate() {
  PersistentSingleton::OnCreate();
  Engine::SpriteAtlases::AnswerRequests([this](const auto& tag, const auto& answer) {
    LoadSpriteAtlas(tag, answer);
  }).AddTo(this);
}

static void ReplaceAll(std::string& text, const std::string& token, const std::string& value) {
  // The search goes on behind the inserted value, so a value that contains its own token can't be
  // replaced again. In "a#b#", "%23" goes in at 1 and the next search starts at 4.
  for (auto at = text.find(token); at != text.npos; at = text.find(token, at + value.size()))
    text.replace(at, token.size(), value);
}

std::string AssetCatalogManager::Transform(const std::string& location) const {
  std::string result = location;
  // The placeholders come first, so that spaces and "#" in the inserted address are escaped too.
  ReplaceAll(result, Config::Catalog::DownloadUrlPlaceholder, downloadUrl);
  ReplaceAll(result, Config::Catalog::VersoinRuntimePlaceholder, version);
  // Some lists contain plain file names. In a URL, neither character can stand for itself.
  ReplaceAll(result, " ", "%20");
  ReplaceAll(result, "#", "%23");
  return result;
}

Observable<Unit> AssetCatalogManager::Init() {
  return Observable<Unit>::Defer([this] {
    auto& catalog = AssetCatalog::Current();
    // The remote root keeps its placeholders, so the address and the version can change without
    // setting the roots again.
    catalog.SetRoots(Config::Catalog::LocalPath, Config::Catalog::DownloadUrlPlaceholder + "/" +
                                                     Config::Catalog::VersoinRuntimePlaceholder + "/catalog.json");
    // The transform holds only a weak link to the manager; once that is gone, locations pass
    // through unchanged.
    catalog.SetLocationTransform([self = Engine::Ref<AssetCatalogManager>(this)](const std::string& location) {
      return self ? self->Transform(location) : location;
    });
    return ToObservableWithResult(catalog.Initialize(), true).Map([this](const AssetCatalog::Keys& known) {
      keys = known;
      return Unit();
    });
  });
}

void AssetCatalogManager::SetRuntimeVariable(const std::string& newDownloadUrl, int newVersion) {
  downloadUrl = newDownloadUrl;
  version = std::to_string(newVersion);
}

Observable<std::int64_t> AssetCatalogManager::CheckUpdatedAsset() {
  auto update = [this](const std::vector<std::string>& catalogs) {
    // With nothing to update, the known keys stay as they are and the chain moves on to the size.
    if (catalogs.empty()) return Observable<Unit>::Return({});
    Engine::Log::Info("updating the asset catalog");
    return ToObservableWithResult(AssetCatalog::Current().Update(catalogs), true).Map([this](const auto& known) {
      keys = known;
      return Unit();
    });
  };
  // The size is asked for last, so that it is worked out from the updated catalog.
  return Observable<std::vector<std::string>>::Defer([] {
           Engine::Log::Info("checking for asset updates");
           return ToObservableWithResult(AssetCatalog::Current().CheckForUpdates(), true);
         })
      .Then(update)
      .Then([] {
        Engine::Log::Info("asking for the download size");
        return ToObservableWithResult(AssetCatalog::Current().GetDownloadSize(Config::Catalog::LabelAll), true);
      });
}

// The callbacks are taken by value because the routine outlives the call: a reference could dangle
// after the first `co_await`.
static Engine::Routine RunDownload(std::function<void(float)> progress, std::function<void()> onBegin) {
  onBegin();
  progress(0);
  auto download = AssetCatalog::Current().Download(Config::Catalog::LabelAll);
  while (!download->IsDone()) {
    progress(download->Progress());
    co_await Engine::NextFrame();
  }
  // A failed download leaves here, before the final progress of 1 is reported.
  if (download->Error()) std::rethrow_exception(download->Error());
  progress(1);
}

Observable<Unit> AssetCatalogManager::Download(std::function<void(float)> progress, std::function<void()> onBegin) {
  return Engine::ToObservable([=] { return RunDownload(progress, onBegin); });
}

void AssetCatalogManager::LoadSpriteAtlas(const std::string& tag, const Engine::SpriteAtlases::Answer& action) {
  bool isLocal = tag.ends_with("_local");
  // Tags with neither ending are not handled here, and `action` isn't called for them.
  if (!isLocal && !tag.ends_with("_remote")) return;
  auto key = (isLocal ? Config::SpriteAtalsLocalPath : Config::SpriteAtalsRemotePath) + "/" + tag + ".spriteatlasv2";
  // An unknown key is answered at once, without starting a load that would fail.
  if (!IsExistsAddress(key)) return action(nullptr);
  Engine::Log::Info("loading the sprite atlas " + key);
  Engine::Assets::Load<Engine::SpriteAtlas>(key)
      .Subscribe(action, [action](std::exception_ptr) { action(nullptr); })
      .AddTo(this);
}

}  // namespace Tavi
