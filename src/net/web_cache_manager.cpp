/*
 * Indexes the picture files of one cache folder by URL. A map holds each file's path and size, and
 * a list holds the URLs in order of use; each map entry points at its list node, so moving or
 * erasing it needs no search. `Init` rebuilds both from the file names, which are escaped URLs,
 * and `totalSize` must change along with them.
 */
#include "net/web_cache_manager.h"

#include "core/debugger.h"
#include "engine/application.h"
#include "engine/files.h"
#include "engine/log.h"
#include "net/url_text.h"

namespace Tavi {

namespace fs = std::filesystem;

fs::path WebCacheManager::RootPath() { return Engine::Application::Current().CacheFolder() / "WebImageCache"; }
fs::path WebCacheManager::FileOf(const std::string& url) { return RootPath() / EscapeUrl(url); }

void WebCacheManager::Init() try {
  cacheDic.clear();
  lru.clear();
  totalSize = 0;
  fs::create_directories(RootPath());
  for (auto& file : fs::directory_iterator(RootPath()))
    if (file.is_regular_file())
      Index(UnescapeUrl(file.path().filename().string()), file.path(), std::int64_t(file.file_size()));
} catch (const fs::filesystem_error& error) {
  Engine::Log::Warning(std::string("pictures are not kept: ") + error.what());
}

// The URL must not be indexed yet, or its old list node and size would stay behind. `AddCache`
// calls `Remove` first for that reason.
void WebCacheManager::Index(const std::string& url, const fs::path& file, std::int64_t size) {
  lru.push_back(url);
  cacheDic[url] = {file, size, std::prev(lru.end())};
  totalSize += size;
  Debugger::Log(LogCategory::Web, "Cache Add : " + url + " " + file.string());
}

std::optional<std::vector<std::uint8_t>> WebCacheManager::GetCache(const std::string& url) {
  auto found = cacheDic.find(url);
  if (found == cacheDic.end()) return std::nullopt;
  std::error_code ignored;
  fs::last_write_time(found->second.FilePath, fs::file_time_type::clock::now(), ignored);
  // Splicing moves the node itself, so the stored `lruRef` stays valid.
  lru.splice(lru.end(), lru, found->second.lruRef);
  Debugger::Log(LogCategory::Web, "Cache Hit : " + url + " " + found->second.FilePath.string());
  auto bytes = Engine::ReadFile(found->second.FilePath);
  // The entry stays in the index. The caller can download the picture again, and `AddCache` then
  // replaces it.
  if (!bytes) {
    Debugger::Error(LogCategory::Web, "can't read the cached file of " + url);
    return std::nullopt;
  }
  return std::vector<std::uint8_t>(bytes->begin(), bytes->end());
}

void WebCacheManager::AddCache(const std::string& url, std::span<const std::uint8_t> data) {
  Remove(url);
  try {
    fs::create_directories(RootPath());
    // Writes the file outside of the folder and then moves it there, since the next start takes every file in the
    // folder for a whole picture.
    auto beside = RootPath().parent_path() / "WebImageCache.part";
    Engine::WriteFile(beside, {reinterpret_cast<const char*>(data.data()), data.size()});
    fs::rename(beside, FileOf(url));
    // Reached only if the write and the move have succeeded, so a failure leaves no entry for a
    // missing file.
    Index(url, FileOf(url), std::int64_t(data.size()));
    CheckCacheSize();
  } catch (const std::exception& error) {
    // Only a warning: a player whose device is full needn't report that.
    Engine::Log::Warning(std::string("a picture is not kept: ") + error.what());
  }
}

void WebCacheManager::CheckCacheSize() {
  if (totalSize <= MaxSize) return;
  Debugger::Log(LogCategory::Web, "Cache Max : " + std::to_string(totalSize) + " > " + std::to_string(MaxSize) + ". " +
                                      std::to_string(cacheDic.size()));
  // Passes a copy, because `Remove` erases this list node and still uses the URL afterwards for
  // its log line.
  Remove(std::string(lru.front()));
}

void WebCacheManager::Remove(const std::string& url) {
  auto found = cacheDic.find(url);
  if (found == cacheDic.end()) return;
  std::error_code ignored;
  // Copied, since the log line below needs the path after the entry is gone.
  auto file = found->second.FilePath;
  fs::remove(file, ignored);
  totalSize -= found->second.Size;
  lru.erase(found->second.lruRef);
  cacheDic.erase(found);
  Debugger::Log(LogCategory::Web, "Cache Remove : " + url + " " + file.string());
}

}  // namespace Tavi
