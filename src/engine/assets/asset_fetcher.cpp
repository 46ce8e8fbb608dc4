/*
 * Downloads files and texts, driven by a poll in every frame while there is work. `FetchText`
 * sends its request at once, whereas `Fetch` only queues a job. `Poll` passes the first jobs of
 * the queue to `Finish`, which starts, checks and stores them, and it ends its own subscription
 * when nothing is left.
 */
#include "engine/assets/asset_fetcher.h"

#include <algorithm>
#include <stdexcept>
#include <system_error>
#include <utility>

#include "engine/application.h"
#include "engine/files.h"
#include "engine/sha256.h"
#include "engine/ticks.h"

namespace Engine {

namespace fs = std::filesystem;

static std::exception_ptr MakeError(const std::string& text) {
  return std::make_exception_ptr(std::runtime_error(text));
}

// Some stores refuse to send only the rest of a file, each with a status of its own. 408, 429 and those above 501 only
// ask for patience.
static bool MayRefuseTheRest(const HttpOperation& operation) {
  auto status = operation.Status();
  // So 416 and 501 count as a refusal, but 429 and 503 don't.
  return status >= 400 && status <= 501 && status != 408 && status != 429;
}

static std::exception_ptr ErrorOf(const HttpOperation& operation, const std::string& url) {
  if (operation.Outcome() == HttpOutcome::Success) return nullptr;
  // This becomes a std::system_error, so that callers can tell a lack of room from a failed
  // connection.
  if (operation.Outcome() == HttpOutcome::DataProcessingError)
    return std::make_exception_ptr(std::system_error(std::make_error_code(std::errc::no_space_on_device), url));
  auto reason = operation.Outcome() == HttpOutcome::ProtocolError ? "status " + std::to_string(operation.Status())
                                                                  : operation.ErrorText();
  return MakeError("can't download " + url + ": " + reason);
}

fs::path AssetFetcher::Folder() { return Application::Current().CacheFolder() / "assets"; }

bool AssetFetcher::IsCached(std::int64_t size, const std::string& sha256) {
  std::error_code missing;
  // Compares only the size, which is quick enough to do for many files. `ReadCached` checks the
  // content.
  return std::int64_t(fs::file_size(Folder() / sha256, missing)) == size && !missing;
}

std::optional<std::string> AssetFetcher::ReadCached(const std::string& sha256) {
  auto bytes = ReadFile(Folder() / sha256);
  if (bytes && Sha256(*bytes) == sha256) return bytes;
  std::error_code ignored;
  // A damaged file of the right size would still pass `IsCached`, and `Fetch` would never replace
  // it.
  fs::remove(Folder() / sha256, ignored);
  return std::nullopt;
}

void AssetFetcher::FetchText(const std::string& url, std::function<void(const std::string&, std::exception_ptr)> done) {
  texts.push_back({Http::Send({.url = url, .timeout = 0}), std::move(done)});
  KeepPolling();
}

void AssetFetcher::Fetch(const std::string& url, std::int64_t size, const std::string& sha256, Done done) {
  jobs.push_back(std::make_shared<Job>(Job{url, sha256, size, std::move(done), nullptr}));
  KeepPolling();
}

std::int64_t AssetFetcher::DownloadedBytes() const {
  std::int64_t sum = 0;
  for (auto& job : jobs)
    if (job->operation) sum += job->operation->Downloaded();
  return sum;
}

void AssetFetcher::KeepPolling() {
  // One subscription serves all jobs, so it is only renewed after `Poll` has ended it.
  if (polling.IsDisposed()) polling = EveryFrame().Subscribe([this] { Poll(); });
}

void AssetFetcher::Begin(Job& job) {
  fs::create_directories(Folder());
  auto part = Folder() / (job.sha256 + ".part");
  std::error_code missing;
  // A part as long as the file leaves nothing to continue, so the download starts over. With 700
  // of 1000 bytes the part stays. If there is none, the size is converted to -1 and nothing is
  // removed.
  if (std::int64_t(fs::file_size(part, missing)) >= job.size) fs::remove(part, missing);
  job.operation = Http::Send({.url = job.url, .timeout = 0, .toFile = part});
}

std::optional<std::exception_ptr> AssetFetcher::Finish(Job& job) try {
  if (!job.operation) {
    // Equal files have the same place in the cache, so only one of them is downloaded.
    if (IsCached(job.size, job.sha256)) return nullptr;
    // This job waits without an operation. Once the other one succeeds, `IsCached` ends this one
    // too; if it fails, this one starts its own download.
    if (std::ranges::any_of(jobs, [&](auto& other) { return other->operation && other->sha256 == job.sha256; }))
      return std::nullopt;
    Begin(job);
  }
  if (!job.operation->IsDone()) return std::nullopt;
  auto part = Folder() / (job.sha256 + ".part");
  // Without a part, the whole file was refused.
  if (MayRefuseTheRest(*job.operation) && fs::remove(part)) {
    // Without an operation, the next poll begins the job again, now from the first byte.
    job.operation = nullptr;
    return std::nullopt;
  }
  if (auto error = ErrorOf(*job.operation, job.url)) return error;
  auto bytes = ReadFile(part);
  if (bytes && std::int64_t(bytes->size()) == job.size && Sha256(*bytes) == job.sha256) {
    fs::rename(part, Folder() / job.sha256);
    return nullptr;
  }
  // The part that an earlier run left may be damaged, so the file is downloaded once more from the start.
  fs::remove(part);
  // The first mismatch sets the flag and starts again; the second one is reported.
  if (std::exchange(job.triedAnew, true)) return MakeError(job.url + " is not what the catalog says");
  job.operation = nullptr;
  return std::nullopt;
} catch (const fs::filesystem_error&) {
  // Becomes the error of this job alone, so `Poll` can go on with the others. It is a
  // std::system_error too.
  return std::current_exception();
}

void AssetFetcher::Poll() {
  // The list is emptied first, because a callback may call `FetchText` and add to it during the
  // loop.
  for (auto& text : std::exchange(texts, {})) {
    if (!text.operation->IsDone())
      texts.push_back(std::move(text));
    else
      text.done(text.operation->Body(), ErrorOf(*text.operation, "the list of assets"));
  }
  std::vector<std::pair<std::shared_ptr<Job>, std::exception_ptr>> finished;
  // Only the front of the queue is worked on, and later jobs move up as others finish. Nothing is
  // erased here, so the indices stay right.
  for (std::size_t i = 0; i < std::min(AtOnce, jobs.size()); ++i)
    if (auto result = Finish(*jobs[i])) finished.emplace_back(jobs[i], *result);
  // All finished jobs leave the queue before any callback runs, since a callback may call `Fetch`
  // or ask for `DownloadedBytes`.
  for (auto& [job, error] : finished) std::erase(jobs, job);
  for (auto& [job, error] : finished) job->done(error);
  // Checked last, so that work added by the callbacks keeps the polling alive.
  if (jobs.empty() && texts.empty()) polling.Dispose();
}

}  // namespace Engine
