#pragma once
#include <deque>
#include <exception>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/http.h"
#include "engine/subscription.h"

namespace Engine {

// Brings files from the store into the cache, a few at a time. Each is written aside, checked against its hash, then
// renamed: what lies in the cache is whole. A download that broke off goes on where it stopped. Where it can't be
// stored, the error is a std::system_error.
class AssetFetcher {
 public:
  using Done = std::function<void(std::exception_ptr)>;

  // Any text by its URL, without the cache.
  void FetchText(const std::string& url, std::function<void(const std::string&, std::exception_ptr)> done);
  void Fetch(const std::string& url, std::int64_t size, const std::string& sha256, Done done);
  // Of the files being fetched now.
  std::int64_t DownloadedBytes() const;

  static std::filesystem::path Folder();
  static bool IsCached(std::int64_t size, const std::string& sha256);
  // None when it is missing or damaged; what is damaged is removed.
  static std::optional<std::string> ReadCached(const std::string& sha256);

 private:
  struct Job {
    std::string url, sha256;
    std::int64_t size;
    Done done;
    std::shared_ptr<HttpOperation> operation;
    bool triedAnew = false;
  };
  struct TextJob {
    std::shared_ptr<HttpOperation> operation;
    std::function<void(const std::string&, std::exception_ptr)> done;
  };
  void Poll();
  void Begin(Job& job);
  // None while the job goes on.
  std::optional<std::exception_ptr> Finish(Job& job);
  void KeepPolling();

  static constexpr std::size_t AtOnce = 32;
  std::deque<std::shared_ptr<Job>> jobs;
  std::vector<TextJob> texts;
  SerialSubscription polling;
};

}  // namespace Engine
