/*
 * Shares assets that are in use and loads the others. `Start` looks an asset up by type and key.
 * If it is still alive, the result is posted to the main queue; otherwise the bytes are loaded,
 * decoded and remembered. The callbacks hold the handle weakly, so a load whose handle is gone
 * reports nothing.
 */
#include "engine/assets/assets.h"

#include <map>

#include "engine/assets/asset_catalog.h"
#include "engine/class_wide.h"
#include "engine/main_queue.h"

namespace Engine {

namespace {

// Weak pointers keep no asset alive. An expired entry stays until the next load of the same type
// and key replaces it.
struct InUse {
  std::map<std::pair<const void*, std::string>, std::weak_ptr<const void>> assets;
};

}  // namespace

void Assets::Start(const std::string& key, const void* kind, Decode decode,
                   const std::shared_ptr<AssetOperationBase>& handle,
                   std::function<void(const std::shared_ptr<const void>&)> done) {
  if (auto asset = ClassWide<InUse>().assets[{kind, key}].lock())
    return MainQueue::Current()->Post([=, weakHandle = std::weak_ptr(handle)] {
      if (auto alive = weakHandle.lock(); alive && alive->IsValid()) done(asset);
    });
  auto bytes = AssetCatalog::Current().LoadBytes(key);
  handle->SetProgress([bytes] { return bytes->Progress(); });
  handle->SetOnRelease([bytes] { bytes->Release(); });
  bytes->OnCompleted([=, weakHandle = std::weak_ptr(handle), raw = bytes.get()] {
    auto alive = weakHandle.lock();
    if (!alive) return;
    if (raw->Status() == AssetStatus::Failed) return alive->Fail(raw->Error());
    // Looked up again, since another load of the same asset may have finished while this one
    // waited for its bytes.
    auto& known = ClassWide<InUse>().assets[{kind, key}];
    auto asset = known.lock();
    if (!asset) try {
        asset = decode(raw->Result(), key);
        known = asset;
      } catch (...) {
        return alive->Fail(std::current_exception());
      }
    done(asset);
  });
}

}  // namespace Engine
