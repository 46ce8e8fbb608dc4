/*
 * Looks the address up in the catalog, then loads the sprite and lays it over the image's own one.
 */
#include "ui/widgets/image_dynamic.h"

#include "core/asset_catalog_manager.h"
#include "engine/log.h"

namespace Tavi {

void ImageDynamic::Set(const std::string& path, bool ignoreIfNotExists) {
  bool exists = AssetCatalogManager::Instance().IsExistsAddress(path);
  if (!exists && ignoreIfNotExists) return Clear();
  // Drops an earlier load, which could otherwise finish late and replace the newer sprite.
  disposable.Dispose();
  if (!exists) return Engine::Log::Warning("there is no image at " + path);
  if (OverrideSprite() && path == shownPath) return SetEnabled(true);  // loading it again would make it blink
  // With no sprite to show meanwhile, the image stays hidden until the load delivers.
  if (!GetSprite()) SetEnabled(false);
  disposable = Engine::Assets::Load<Engine::Sprite>(path).Subscribe(
      [this, path](const std::shared_ptr<const Engine::Sprite>& sprite) {
        SetOverrideSprite(sprite);
        shownPath = path;
        SetEnabled(true);
      });
}

void ImageDynamic::Clear() {
  disposable.Dispose();
  SetOverrideSprite(nullptr);
  if (!GetSprite()) SetEnabled(false);
}

}  // namespace Tavi
