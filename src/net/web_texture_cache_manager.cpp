/*
 * Two maps are kept in step, from key to counted texture and from texture pointer back to key, so
 * that a release needs only the texture.
 */
#include "net/web_texture_cache_manager.h"

#include "engine/render/texture.h"

namespace Tavi {

void WebTextureCacheManager::Add(const std::string& key, std::shared_ptr<Engine::Texture> texture) {
  if (!texture || IsCached(key)) return;
  cachesByTexture[texture.get()] = key;
  cachesByKey[key] = {std::move(texture)};
}

std::shared_ptr<Engine::Texture> WebTextureCacheManager::Load(const std::string& key) {
  auto found = cachesByKey.find(key);
  if (found == cachesByKey.end()) return nullptr;
  ++found->second.RefCount;
  return found->second.Texture;
}

void WebTextureCacheManager::Release(const std::shared_ptr<Engine::Texture>& texture) {
  auto key = cachesByTexture.find(texture.get());
  // Add counts 1, so after Add and one Load the second release destroys the texture. Null or
  // unknown textures are ignored.
  if (key == cachesByTexture.end() || --cachesByKey[key->second].RefCount > 0) return;
  // The key string lives in the other map's entry, so that entry goes last.
  cachesByKey.erase(key->second);
  cachesByTexture.erase(key);
  texture->Destroy();
}

void WebTextureCacheManager::OnDestroy() {
  for (auto& [key, cache] : cachesByKey) cache.Texture->Destroy();
  cachesByKey.clear();
  cachesByTexture.clear();
}

}  // namespace Tavi
