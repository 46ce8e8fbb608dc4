#pragma once
#include <map>
#include <memory>
#include <string>

#include "core/singletons.h"

namespace Engine {
class Texture;
}

namespace Tavi {

// Pictures in memory by their URL, shared and counted: the last to release one destroys it.
class WebTextureCacheManager : public PersistentSingleton<WebTextureCacheManager> {
 public:
  bool IsCached(const std::string& key) const { return cachesByKey.contains(key); }
  // With one user. A key that is there already keeps its picture.
  void Add(const std::string& key, std::shared_ptr<Engine::Texture> texture);
  // Counts one more user.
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
