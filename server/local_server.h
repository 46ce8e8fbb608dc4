#pragma once
#include <flatbuffers/flatbuffer_builder.h>

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/class_wide.h"
#include "engine/fields.h"

namespace Packet {
struct UserInfoServerBuilder;
}

namespace Server {

class Accounts;
class Clock;
class HttpServer;
class IoThread;
class Room;
struct Account;

// Everything that the client needs from the network, on this machine: the web service, the assets, the pictures, the
// worlds and the chat.
class LocalServer {
 public:
  // Port 0 picks a free one. Players and their belongings are stored in the folder. Without a folder, they are lost
  // when the server ends. Throws if the port is taken.
  explicit LocalServer(const std::filesystem::path& assets, std::uint16_t port = 0, std::filesystem::path folder = {});
  ~LocalServer();

  std::string Url() const;
  HttpServer& Http() { return *http; }
  const std::filesystem::path& Folder() const { return folder; }
  // The folder with the files that clients download, such as scenes.
  const std::filesystem::path& Assets() const { return assets; }

  // The server's time stands still until one of these is called. `FollowRealTime` lets it run with the machine's clock
  // from now on. `Pass` advances it at once, as tests do.
  void FollowRealTime();
  void Pass(double seconds);
  // Brings people whom the server plays into the city. Most tests don't call this, and have the city to themselves.
  void Populate();
  void OnPopulate(std::function<void()> action) { populateActions.push_back(std::move(action)); }

  // Only use these objects on the server's thread, inside `Do`. There, all class-wide state is the server's own,
  // including `Engine::Random::Current()`.
  Room& World() { return *world; }
  Room& Chat() { return *chat; }
  Accounts& Users() { return *accounts; }
  Clock& Time() { return *clock; }

  // Returns the server's only T, which features can share. The first call creates it, with the server as its argument.
  template <class T>
  T& Get() {
    auto& part = parts[Engine::KeyOf<T>()];
    if (!part) part = std::make_shared<T>(*this);
    return *static_cast<T*>(part.get());
  }

  // Adds a feature's fields to the answer that tells a client everything about its player. An `InfoPart` first builds
  // the lists, then returns the function that adds them to the packet.
  using InfoFields = std::function<void(Packet::UserInfoServerBuilder&)>;
  using InfoPart = std::function<InfoFields(Account&, flatbuffers::FlatBufferBuilder&)>;
  void OnUserInfo(InfoPart part) { infoParts.push_back(std::move(part)); }
  const std::vector<InfoPart>& InfoParts() const { return infoParts; }

  // What the web service answers. Tests change it.
  struct Service {
    bool isMaintained = false, needsUpdate = false;
    int loginResult = 1;
    // Whether new players create their own character. Otherwise they get a random one.
    bool asksForCharacter = false;
  } service;
  void Do(const std::function<void()>& action);
  // Waits until everything that has arrived from clients is answered.
  void Settle();

 private:
  struct RealTime;
  void Advance(double seconds);

  Engine::Slots slots;  // class-wide state, such as the server's own copy of the design tables
  bool isFolderKept;
  std::filesystem::path folder, assets;
  std::unique_ptr<IoThread> io;
  std::unique_ptr<Clock> clock;  // destroyed before `io`, since its timers may hold connections
  std::unique_ptr<Accounts> accounts;
  std::unique_ptr<HttpServer> http;
  std::unique_ptr<Room> world, chat;
  std::unique_ptr<RealTime> realTime;
  std::map<Engine::TypeKey, std::shared_ptr<void>> parts;
  std::vector<InfoPart> infoParts;
  std::vector<std::function<void()>> populateActions;
};

}  // namespace Server
