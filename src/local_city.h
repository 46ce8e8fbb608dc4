#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

namespace Server {
class LocalServer;
}

// Locks a folder for this process. The system unlocks it when the process ends, even by a crash.
class FolderLock {
 public:
  FolderLock() = default;
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  // Returns false if another process has locked the folder.
  bool Take(const std::filesystem::path& folder);
  bool IsMine() const { return file >= 0; }

 private:
  int file = -1;
};

// The city of this checkout. The first window runs its server, and later ones join. When the first one closes, another
// one starts the server again, with all that people own there. Each window has a profile of its own, which is kept.
class LocalCity {
 public:
  // A private city is for this process only. Its time passes with the frames of the game, and its files are deleted at
  // the end.
  LocalCity(const std::filesystem::path& checkout, bool isPrivate);
  ~LocalCity();
  LocalCity(const LocalCity&) = delete;

  // With `asksForCharacter`, new players create their character themselves. Otherwise, they are given one.
  void Open(bool asksForCharacter);
  // Call this from time to time. If no window runs the server any more, this one starts it, and returns true.
  bool KeepOpen();
  void PassFrame();
  // False if this window runs the server, and the disk has no room for what players earn.
  bool CanSave() const;

  const std::string& Url() const { return url; }
  bool IsHost() const { return server != nullptr; }
  std::filesystem::path DataFolder() const { return dataFolder; }
  std::filesystem::path CacheFolder() const { return cacheFolder; }

 private:
  void ChooseFolders(const std::string& name);
  void Start();

  const bool isPrivate;
  bool asksForCharacter = false;
  std::uint16_t port = 0;
  std::string url;
  std::filesystem::path assets, kept, dataFolder, cacheFolder;
  FolderLock cityLock, profileLock;
  std::unique_ptr<Server::LocalServer> server;
};
