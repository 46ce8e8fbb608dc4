#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

namespace Server {
class LocalServer;
}

// A checkout's own city: its first game brings the server with it and has a profile that lasts, the next ones join as
// somebody new.
class LocalCity {
 public:
  // A private one has nobody else in it, lives by the frames of its game, and is gone afterwards. Newcomers make their
  // character, or get one.
  LocalCity(const std::filesystem::path& checkout, bool isPrivate, bool asksForCharacter);
  ~LocalCity();
  LocalCity(const LocalCity&) = delete;

  const std::string& Url() const { return url; }
  void PassFrame();
  std::filesystem::path DataFolder() const;
  std::filesystem::path CacheFolder() const;

 private:
  // Leaves it to whoever has opened the port already.
  void Open(const std::filesystem::path& assets, std::uint16_t port, const std::filesystem::path& kept);
  const bool isPrivate;
  bool IsGuest() const { return !guestFolder.empty(); }

  std::unique_ptr<Server::LocalServer> server;
  std::string name, url;
  std::filesystem::path guestFolder;
};
