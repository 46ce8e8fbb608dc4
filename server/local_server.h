#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/class_wide.h"
#include "engine/fields.h"

namespace flatbuffers {
class FlatBufferBuilder;
}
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

// All that the client finds on the network, on this machine: the web service, the assets, the pictures, the worlds and
// the chat.
class LocalServer {
 public:
  // Port 0 takes free ones. What players own lasts in the folder; without one, it goes with the server. Throws when the
  // port is taken.
  explicit LocalServer(const std::filesystem::path& assets, std::uint16_t port = 0, std::filesystem::path folder = {});
  ~LocalServer();

  std::string Url() const;
  HttpServer& Http() { return *http; }
  const std::filesystem::path& Folder() const { return folder; }
  // Scenes and all else that the client downloads.
  const std::filesystem::path& Assets() const { return assets; }

  // The server's time stands still until somebody moves it on: the machine's clock from now on, or a test, step by
  // step.
  void FollowRealTime();
  void Pass(double seconds);
  // Those whom the server plays go about their day. Tests are alone unless they ask for company.
  void Populate();
  void OnPopulate(std::function<void()> action) { populateActions.push_back(std::move(action)); }

  // What these give belongs to the server's thread: use it inside `Do`. There, all class-wide state is the server's
  // own, also the `Engine::Random` by which it draws lots.
  Room& World() { return *world; }
  Room& Chat() { return *chat; }
  Accounts& Users() { return *accounts; }
  Clock& Time() { return *clock; }

  // What features share with each other: the one T of this server, which is made with it as its argument.
  template <class T>
  T& Get() {
    auto& part = parts[Engine::KeyOf<T>()];
    if (!part) part = std::make_shared<T>(*this);
    return *static_cast<T*>(part.get());
  }

  // A feature's own fields in the answer with everything that belongs to a player: it makes their lists, and gives back
  // who adds them.
  using InfoFields = std::function<void(Packet::UserInfoServerBuilder&)>;
  using InfoPart = std::function<InfoFields(Account&, flatbuffers::FlatBufferBuilder&)>;
  void OnUserInfo(InfoPart part) { infoParts.push_back(std::move(part)); }
  const std::vector<InfoPart>& InfoParts() const { return infoParts; }

  // What the web service tells, by order of tests.
  struct Service {
    bool isMaintained = false, needsUpdate = false;
    int loginResult = 1;
    // Whether newcomers make their own character. Otherwise they get one.
    bool asksForCharacter = false;
  } service;
  void Do(const std::function<void()>& action);
  // Waits until all that has arrived is answered.
  void Settle();

 private:
  struct RealTime;
  void Advance(double seconds);

  Engine::Slots slots;  // the server reads the same tables as the game, and keeps its own
  bool isFolderKept;
  std::filesystem::path folder, assets;
  std::unique_ptr<IoThread> io;
  std::unique_ptr<Clock> clock;  // goes first: its timers may hold the last of a line
  std::unique_ptr<Accounts> accounts;
  std::unique_ptr<HttpServer> http;
  std::unique_ptr<Room> world, chat;
  std::unique_ptr<RealTime> realTime;
  std::map<Engine::TypeKey, std::shared_ptr<void>> parts;
  std::vector<InfoPart> infoParts;
  std::vector<std::function<void()>> populateActions;
};

}  // namespace Server
