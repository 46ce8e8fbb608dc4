#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/assets/asset_operation.h"

namespace Engine {

class AssetFetcher;

// Where an asset is stored, and what its bytes must be.
struct AssetEntry {
  std::string location;  // a URL, or a file of the app's own content
  std::int64_t size = 0;
  std::string sha256;  // empty for the app's own files
  std::vector<std::string> labels;
};

// All assets by key: those that ship with the app, and those that an asset store serves. The latter are checked against
// the catalog, and kept in the cache folder.
class AssetCatalog {
 public:
  using Keys = std::set<std::string>;
  static AssetCatalog& Current();
  AssetCatalog();
  ~AssetCatalog();

  // `localRoot` is the first part of the keys of all files that ship with the app. `remoteList` is the location of the
  // asset store's list.
  void SetRoots(std::string localRoot, std::string remoteList);
  // Adds the files of another folder, with keys that begin with `root`. So tools and tests can use a checkout without
  // downloads.
  void AddFolder(std::string root, std::filesystem::path folder) { folders[std::move(root)] = std::move(folder); }
  // The function turns a location into a URL, for example by replacing placeholders. It is called for each download.
  void SetLocationTransform(std::function<std::string(const std::string&)> value) { transform = std::move(value); }

  AssetHandle<Keys> Initialize();
  // The names of catalogs that are newer in the asset store.
  AssetHandle<std::vector<std::string>> CheckForUpdates();
  AssetHandle<Keys> Update(const std::vector<std::string>& catalogs);
  // How many bytes still have to be downloaded for this label.
  AssetHandle<std::int64_t> GetDownloadSize(const std::string& label);
  AssetHandle<bool> Download(const std::string& label);

  bool Exists(const std::string& key) const { return entries.contains(key); }
  AssetHandle<std::string> LoadBytes(const std::string& key);
  // Reads an asset at once. Empty if it would have to be downloaded first.
  std::optional<std::string> ReadNow(const std::string& key) const;

 private:
  void ListFiles(const std::string& root, const std::filesystem::path& folder);
  void ReadRemoteList(const std::string& text);
  Keys AllKeys() const;
  std::string Locate(const std::string& location) const { return transform ? transform(location) : location; }
  std::vector<const AssetEntry*> Missing(const std::string& label) const;
  void LoadRemote(const AssetEntry& entry, const AssetHandle<std::string>& handle);

  std::map<std::string, AssetEntry> entries;
  std::map<std::string, std::filesystem::path> folders;
  std::function<std::string(const std::string&)> transform;
  std::string localRoot = "Assets/Local", remoteList, remoteText, newerRemoteText;
  std::unique_ptr<AssetFetcher> fetcher;
};

}  // namespace Engine
