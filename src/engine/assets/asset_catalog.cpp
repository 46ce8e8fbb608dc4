/*
 * Finds assets by key and loads or downloads them. `Initialize` lists local files and then applies
 * the stored remote list. `CheckForUpdates` keeps the store's current list in `newerRemoteText`,
 * and `Update` puts it to use, so a successful check must come first. An entry without a hash is
 * read from its file, while one with a hash goes through the fetcher and its cache. Most results
 * arrive later through handles, but `ReadNow` answers at once.
 */
#include "engine/assets/asset_catalog.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <system_error>

#include "engine/application.h"
#include "engine/assets/asset_fetcher.h"
#include "engine/class_wide.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/main_queue.h"

namespace Engine {

namespace {

constexpr const char* RemoteName = "remote";

// Runs the function from the main queue, so it sees the catalog as it is then, not as it was at
// the call. An exception becomes the error of the handle.
template <class T>
AssetHandle<T> Later(std::function<T()> result) {
  auto handle = std::make_shared<AssetOperation<T>>();
  // Never ends during the call, since the caller has yet to add its callbacks.
  MainQueue::Current()->Post([handle, result] {
    try {
      handle->Succeed(result());
    } catch (...) {
      handle->Fail(std::current_exception());
    }
  });
  return handle;
}

std::filesystem::path CachedList() { return Application::Current().CacheFolder() / "catalog.json"; }

bool IsHash(const std::string& text) {
  return text.size() == 64 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

}  // namespace

AssetCatalog& AssetCatalog::Current() { return ClassWide<AssetCatalog>(); }
AssetCatalog::AssetCatalog() : fetcher(std::make_unique<AssetFetcher>()) {}
AssetCatalog::~AssetCatalog() = default;

// Entries that are already listed keep their keys. The local root counts from the next
// `Initialize`, the remote list from the next check.
void AssetCatalog::SetRoots(std::string newLocalRoot, std::string newRemoteList) {
  localRoot = std::move(newLocalRoot);
  remoteList = std::move(newRemoteList);
}

void AssetCatalog::ListFiles(const std::string& root, const std::filesystem::path& folder) {
  if (!std::filesystem::is_directory(folder)) return;
  for (auto& file : std::filesystem::recursive_directory_iterator(folder))
    if (file.is_regular_file()) {
      // With the root "Assets/Local", the file ui/a.png in the folder gets the key
      // "Assets/Local/ui/a.png". The generic form has forward slashes on every platform.
      auto key = root + "/" + file.path().lexically_relative(folder).generic_string();
      // The empty hash marks the file as local. It has no labels either, so `Missing` never counts
      // it.
      entries[key] = {file.path().string(), std::int64_t(file.file_size()), "", {}};
    }
}

void AssetCatalog::ReadRemoteList(const std::string& text) {
  auto list = nlohmann::json::parse(text);
  // The list is built apart from `entries`, so a damaged text throws before anything has changed.
  decltype(entries) listed;
  for (auto& [key, asset] : list.at("assets").items()) {
    AssetEntry entry{asset.at("location"), asset.at("size"), asset.at("sha256"), asset.at("labels")};
    // The hash becomes a file name, so any other text is refused.
    if (!IsHash(entry.sha256)) throw std::runtime_error("the catalog has no hash for " + key);
    listed[key] = std::move(entry);
  }
  // Drops what the previous remote list brought. The merge then adds only local keys that the new
  // list lacks, so a remote asset wins over a local one with the same key.
  std::erase_if(entries, [](auto& each) { return !each.second.sha256.empty(); });
  listed.merge(entries);
  entries = std::move(listed);
  remoteText = text;
}

AssetCatalog::Keys AssetCatalog::AllKeys() const {
  Keys keys;
  for (auto& [key, entry] : entries) keys.insert(keys.end(), key);
  return keys;
}

AssetHandle<AssetCatalog::Keys> AssetCatalog::Initialize() {
  return Later<Keys>([this] {
    entries.clear();
    remoteText.clear();
    ListFiles(localRoot, Application::Current().ContentFolder());
    // These come after the app's own content, so they replace files with equal keys.
    for (auto& [root, folder] : folders) ListFiles(root, folder);
    if (auto known = ReadFile(CachedList())) try {
        ReadRemoteList(*known);
      } catch (const std::exception& error) {
        // The local files stay usable. `remoteText` is still cleared, so the next check reports
        // the store's list as newer.
        Log::Warning(std::string("the stored asset list is damaged: ") + error.what());
      }
    return AllKeys();
  });
}

AssetHandle<std::vector<std::string>> AssetCatalog::CheckForUpdates() {
  auto handle = std::make_shared<AssetOperation<std::vector<std::string>>>();
  fetcher->FetchText(Locate(remoteList), [this, handle](const std::string& text, std::exception_ptr error) {
    if (error) return handle->Fail(error);
    newerRemoteText = text;
    // The texts are compared as a whole, so even a change of spacing counts as an update.
    handle->Succeed(text == remoteText ? std::vector<std::string>() : std::vector<std::string>{RemoteName});
  });
  return handle;
}

// If there is no room to store the list, it is downloaded again at the next start.
static void KeepList(const std::string& text) try {
  WriteFile(CachedList(), text);
} catch (const std::system_error& error) {
  Log::Warning(error.what());
}

AssetHandle<AssetCatalog::Keys> AssetCatalog::Update(const std::vector<std::string>& catalogs) {
  // The names are searched during the call, because the reference may no longer be valid when the
  // task runs.
  return Later<Keys>([this, wanted = std::count(catalogs.begin(), catalogs.end(), RemoteName) > 0] {
    if (wanted) {
      // Reading comes first, so that only a list that could be read replaces the stored one. If it
      // throws, the handle fails and the old entries remain.
      ReadRemoteList(newerRemoteText);
      KeepList(newerRemoteText);
    }
    return AllKeys();
  });
}

// The pointers lead into `entries`, so they must be used before the catalog changes.
std::vector<const AssetEntry*> AssetCatalog::Missing(const std::string& label) const {
  std::map<std::string, const AssetEntry*> missing;  // by hash, since equal files are downloaded only once
  for (auto& [key, entry] : entries)
    if (std::count(entry.labels.begin(), entry.labels.end(), label) &&
        !AssetFetcher::IsCached(entry.size, entry.sha256))
      missing[entry.sha256] = &entry;
  std::vector<const AssetEntry*> list;
  for (auto& [hash, entry] : missing) list.push_back(entry);
  return list;
}

static std::int64_t SizeOf(const std::vector<const AssetEntry*>& entries) {
  std::int64_t size = 0;
  for (auto* entry : entries) size += entry->size;
  return size;
}

// A file counts with its full size, even if a part of it has already arrived. Two keys with the
// same hash and 500 bytes add 500, not 1000.
AssetHandle<std::int64_t> AssetCatalog::GetDownloadSize(const std::string& label) {
  return Later<std::int64_t>([this, label] { return SizeOf(Missing(label)); });
}

AssetHandle<bool> AssetCatalog::Download(const std::string& label) {
  struct Progress {
    std::int64_t total, done = 0;
    std::size_t left;
  };
  auto missing = Missing(label);
  if (missing.empty()) return Later<bool>([] { return true; });
  auto handle = std::make_shared<AssetOperation<bool>>();
  auto progress = std::make_shared<Progress>(Progress{SizeOf(missing), 0, missing.size()});
  // With 1000 bytes in total, 600 in finished files and 200 of a running one, this gives 0.8. The
  // lower limit of 1 avoids a division by zero if all files are empty.
  handle->SetProgress([this, progress] {
    return float(double(progress->done + fetcher->DownloadedBytes()) /
                 double(std::max<std::int64_t>(progress->total, 1)));
  });
  for (auto* entry : missing)
    fetcher->Fetch(Locate(entry->location), entry->size, entry->sha256,
                   [handle, progress, size = entry->size](std::exception_ptr error) {
                     // The first error ends the handle. The other downloads go on and still fill
                     // the cache, but their results no longer change it.
                     if (error) return handle->Fail(error);
                     // The fetcher has removed the job before this call, so its bytes move from
                     // `DownloadedBytes` to `done` and aren't counted twice.
                     progress->done += size;
                     if (--progress->left == 0) handle->Succeed(true);
                   });
  return handle;
}

// The key is looked up when the task runs, so an `Update` that was queued earlier already counts.
AssetHandle<std::string> AssetCatalog::LoadBytes(const std::string& key) {
  auto handle = std::make_shared<AssetOperation<std::string>>();
  MainQueue::Current()->Post([this, key, handle] {
    auto found = entries.find(key);
    if (found == entries.end())
      return handle->Fail(std::make_exception_ptr(std::runtime_error("the catalog has no asset " + key)));
    if (!found->second.sha256.empty()) return LoadRemote(found->second, handle);
    auto bytes = ReadFile(found->second.location);
    if (!bytes) return handle->Fail(std::make_exception_ptr(std::runtime_error("can't read " + key)));
    handle->Succeed(std::move(*bytes));
  });
  return handle;
}

// Also empty for an unknown key, and for a damaged file in the cache, which `ReadCached` then
// removes.
std::optional<std::string> AssetCatalog::ReadNow(const std::string& key) const {
  auto found = entries.find(key);
  if (found == entries.end()) return std::nullopt;
  auto& entry = found->second;
  return entry.sha256.empty() ? ReadFile(entry.location) : AssetFetcher::ReadCached(entry.sha256);
}

void AssetCatalog::LoadRemote(const AssetEntry& entry, const AssetHandle<std::string>& handle) {
  if (auto bytes = AssetFetcher::ReadCached(entry.sha256)) return handle->Succeed(std::move(*bytes));
  fetcher->Fetch(Locate(entry.location), entry.size, entry.sha256,
                 [handle, sha256 = entry.sha256](std::exception_ptr error) {
                   if (error) return handle->Fail(error);
                   auto bytes = AssetFetcher::ReadCached(sha256);
                   // Happens if the file was changed or removed after the fetcher had stored it.
                   if (!bytes) return handle->Fail(std::make_exception_ptr(std::runtime_error("the cache is damaged")));
                   handle->Succeed(std::move(*bytes));
                 });
}

}  // namespace Engine
