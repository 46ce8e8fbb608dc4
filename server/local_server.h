#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "engine/class_wide.h"

namespace Server {

class Accounts;
class HttpServer;
class IoThread;
class Room;

// All that the client finds on the network, on this machine: the web service, the assets, the pictures, the worlds and
// the chat.
class LocalServer {
 public:
  // Port 0 takes free ones. Throws when the port is taken.
  explicit LocalServer(const std::filesystem::path& assets, std::uint16_t port = 0);
  ~LocalServer();

  std::string Url() const;
  HttpServer& Http() { return *http; }

  // What these give belongs to the server's thread: use it inside `Do`.
  Room& World() { return *world; }
  Room& Chat() { return *chat; }
  Accounts& Users() { return *accounts; }
  // What the web service tells, by order of tests.
  struct Service {
    bool isMaintained = false, needsUpdate = false;
    int loginResult = 1;
  } service;
  void Do(const std::function<void()>& action);
  // Waits until all that has arrived is answered.
  void Settle();

 private:
  Engine::Slots slots;  // the server reads the same tables as the game, and keeps its own
  std::unique_ptr<IoThread> io;
  std::unique_ptr<Accounts> accounts;
  std::unique_ptr<HttpServer> http;
  std::unique_ptr<Room> world, chat;
};

}  // namespace Server
