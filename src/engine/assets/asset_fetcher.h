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

// Downloads files from the asset store into the cache, several at a time. Each one is written to a temporary file,
// checked against its hash, and then renamed, so that all files in the cache are complete. A download that broke off is
// continued. If a file can't be stored, the error is a std::system_error.
class AssetFetcher {
 public:
  using Done = std::function<void(std::exception_ptr)>;

  // Downloads a text, which isn't kept in the cache.
  void FetchText(const std::string& url, std::function<void(const std::string&, std::exception_ptr)> done);
  void Fetch(const std::string& url, std::int64_t size, const std::string& sha256, Done done);
  // How much has arrived of the files that are being downloaded now.
  std::int64_t DownloadedBytes() const;

  static std::filesystem::path Folder();
  static bool IsCached(std::int64_t size, const std::string& sha256);
  // Empty if the file is missing or damaged. A damaged file is removed.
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
  // Continues a job. Empty while it goes on; in the end its error, or null if it succeeded.
  std::optional<std::exception_ptr> Finish(Job& job);
  void KeepPolling();

  static constexpr std::size_t AtOnce = 32;
  std::deque<std::shared_ptr<Job>> jobs;
  std::vector<TextJob> texts;
  SerialSubscription polling;
};

}  // namespace Engine
