#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

namespace Server {
class LocalServer;
}

// Belongs to this process until it ends, however it ends.
class FolderLock {
 public:
  FolderLock() = default;
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  // False while another process has it.
  bool Take(const std::filesystem::path& folder);
  bool IsMine() const { return file >= 0; }

 private:
  int file = -1;
};

// A checkout's own city. Its first window brings the server with it, the next ones join; when the first one closes, one
// of them opens the city again, with all that people own there. Each window has a profile that lasts.
class LocalCity {
 public:
  // A private one has nobody else in it, lives by the frames of its game, and is gone afterwards.
  LocalCity(const std::filesystem::path& checkout, bool isPrivate);
  ~LocalCity();
  LocalCity(const LocalCity&) = delete;

  // Newcomers make their character, or get one.
  void Open(bool asksForCharacter);
  // From time to time: if nobody has the city open any more, this window does so, and says true.
  bool KeepOpen();
  void PassFrame();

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
