#pragma once
#include <memory>
#include <string>
#include <vector>

#include "net/schema/connect_info.h"
#include "server/local_server.h"
#include "server/person.h"
#include "support/packets.h"

// Speaks the local server's protocol to it, without a game and without a line. On the server's thread only.
class Client : public Server::Person {
 public:
  using Person::Person;
  static std::shared_ptr<Client> Enter(Server::LocalServer& server, const std::string& name, Server::Way way = {}) {
    auto client = std::make_shared<Client>(server.World(), Server::Accounts::Ticket{server.Users().Login(name), way});
    client->Arrive({});
    return client;
  }

  // Through the door that has been opened for them. Where they were, they are no more.
  std::shared_ptr<Client> Follow(Server::LocalServer& server, const Packet::ClientConnectInfo& door) {
    auto client = std::make_shared<Client>(server.World(), *server.Users().Find(door.AccessToken()->str()));
    Leave();
    client->Arrive({});
    return client;
  }

  void SendPayload(Server::Bytes bytes) override { Tell(heard, std::move(bytes)); }
  // What the client was told since it was last asked for such packets.
  template <class T>
  std::vector<std::shared_ptr<const T>> HearAll() {
    return TakeAll<T>(heard);
  }
  // The last of them; none when there was nothing of the kind.
  template <class T>
  std::shared_ptr<const T> Hear() {
    auto all = HearAll<T>();
    return all.empty() ? nullptr : all.back();
  }
  // The answer.
  template <class T, class F>
  std::shared_ptr<const T> Ask(const F& build) {
    Do(build);
    return Hear<T>();
  }

 private:
  std::vector<Tavi::Payload> heard;
};
