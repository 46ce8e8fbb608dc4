#pragma once
#include <cstdint>
#include <filesystem>
#include <list>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "core/singletons.h"

namespace Tavi {

// Keeps about 100 MiB of downloaded pictures on disk. The least recently used one is deleted first.
class WebCacheManager : public PersistentSingleton<WebCacheManager> {
 public:
  static constexpr std::int64_t MaxSize = 104'857'600;

  // Finds the pictures that earlier runs have stored, in no particular order. If the folder is inaccessible, it only
  // logs a warning.
  void Init();
  std::optional<std::vector<std::uint8_t>> GetCache(const std::string& url);
  // Failures are only logged, since the picture can be downloaded again.
  void AddCache(const std::string& url, std::span<const std::uint8_t> data);
  void Remove(const std::string& url);
  std::int64_t TotalSize() const { return totalSize; }

 private:
  struct WebCache {
    std::filesystem::path FilePath;
    std::int64_t Size;
    std::list<std::string>::iterator lruRef;
  };
  static std::filesystem::path RootPath();
  static std::filesystem::path FileOf(const std::string& url);
  void Index(const std::string& url, const std::filesystem::path& file, std::int64_t size);
  void CheckCacheSize();

  std::int64_t totalSize = 0;
  std::map<std::string, WebCache> cacheDic;
  std::list<std::string> lru;  // least recently used first
};

}  // namespace Tavi
