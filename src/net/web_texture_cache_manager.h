#pragma once
#include <map>
#include <memory>
#include <string>

#include "core/singletons.h"

namespace Engine {
class Texture;
}

namespace Tavi {

// Keeps the textures of downloaded pictures in memory, by URL. Users of a texture are counted: when the last one
// releases it, it is destroyed.
class WebTextureCacheManager : public PersistentSingleton<WebTextureCacheManager> {
 public:
  bool IsCached(const std::string& key) const { return cachesByKey.contains(key); }
  // Adds a texture with one user. Does nothing if there is one for the key already.
  void Add(const std::string& key, std::shared_ptr<Engine::Texture> texture);
  // Counts one more user of the texture. Null if there is none for the key.
  std::shared_ptr<Engine::Texture> Load(const std::string& key);
  void Release(const std::shared_ptr<Engine::Texture>& texture);
  void OnDestroy() override;

 private:
  struct Cache {
    std::shared_ptr<Engine::Texture> Texture;
    int RefCount = 1;
  };
  std::map<std::string, Cache> cachesByKey;
  std::map<const Engine::Texture*, std::string> cachesByTexture;
};

}  // namespace Tavi
