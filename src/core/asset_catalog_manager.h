#pragma once
#include <functional>
#include <set>
#include <string>

#include "core/singletons.h"
#include "engine/assets/asset_catalog.h"
#include "engine/assets/assets.h"

namespace Engine {
struct SpriteAtlas;
}

namespace Tavi {

// Downloads new versions of the assets, and knows which ones exist.
class AssetCatalogManager : public PersistentSingleton<AssetCatalogManager> {
 public:
  Engine::Observable<Engine::Unit> Init();
  // All later loads take the assets from this address, in this version.
  void SetRuntimeVariable(const std::string& newDownloadUrl, int newVersion);
  // Updates the catalog. The result is how many bytes are still to be downloaded.
  Engine::Observable<std::int64_t> CheckUpdatedAsset();
  // `progress` gets the share that is done, from 0 to 1.
  Engine::Observable<Engine::Unit> Download(std::function<void(float)> progress, std::function<void()> onBegin);
  bool IsExistsAddress(const std::string& address) const { return keys.contains(address); }
  // Called when a sprite needs an atlas. `action` gets the atlas, or null if it can't be loaded.
  void LoadSpriteAtlas(const std::string& tag,
                       const std::function<void(const std::shared_ptr<const Engine::SpriteAtlas>&)>& action);

 protected:
  void OnCreate() override;

 private:
  std::string Transform(const std::string& location) const;

  std::string downloadUrl, version;
  std::set<std::string> keys;
};

template <class T>
Engine::Observable<T> ToObservableWithResult(const Engine::AssetHandle<T>& handle, bool autoReleaseHandle) {
  return Engine::ToObservable(handle, autoReleaseHandle);
}

// An asset that a file names by its key. It remembers its load, so that asking twice loads once.
template <class T>
class AssetReference : public Engine::Record {
 public:
  FIELDS(Engine::Record, key)

  AssetReference() = default;
  explicit AssetReference(std::string key) : key(std::move(key)) {}
  const std::string& Key() const { return key; }

  Engine::AssetHandle<std::shared_ptr<const T>> Load() {
    if (!handle || !handle->IsValid()) handle = Engine::Assets::LoadAsync<T>(key);
    return handle;
  }
  // The next `Load` loads the asset again.
  void Release() {
    if (handle) handle->Release();
    handle = nullptr;
  }

 private:
  std::string key;
  Engine::AssetHandle<std::shared_ptr<const T>> handle;
};

template <class T>
Engine::Observable<std::shared_ptr<const T>> LoadAssetAsyncSafe(std::shared_ptr<AssetReference<T>> reference) {
  return Engine::Observable<std::shared_ptr<const T>>::Defer(
      [reference] { return ToObservableWithResult(reference->Load(), false); });
}

}  // namespace Tavi
