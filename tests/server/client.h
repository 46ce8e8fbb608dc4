#pragma once
#include <memory>
#include <string>
#include <vector>

#include "net/schema/connect_info.h"
#include "server/local_server.h"
#include "server/person.h"
#include "support/packets.h"

// Exchanges packets with the local server, without a game and without a connection. Only use it on the server's thread.
class Client : public Server::Person {
 public:
  using Person::Person;
  static std::shared_ptr<Client> Enter(Server::LocalServer& server, const std::string& name, Server::Way way = {}) {
    auto client = std::make_shared<Client>(server.World(), Server::Accounts::Ticket{server.Users().Login(name), way});
    client->Arrive({});
    return client;
  }

  // Enters the place that the server has sent the client to, and leaves the current one.
  std::shared_ptr<Client> Follow(Server::LocalServer& server, const Packet::ClientConnectInfo& door) {
    auto client = std::make_shared<Client>(server.World(), *server.Users().Find(door.AccessToken()->str()));
    Leave();
    client->Arrive({});
    return client;
  }

  void SendPayload(Server::Bytes bytes) override { Tell(heard, std::move(bytes)); }
  // The packets of type T that have arrived since the last call.
  template <class T>
  std::vector<std::shared_ptr<const T>> HearAll() {
    return TakeAll<T>(heard);
  }
  // Only the last of them. Null if none has arrived.
  template <class T>
  std::shared_ptr<const T> Hear() {
    auto all = HearAll<T>();
    return all.empty() ? nullptr : all.back();
  }
  // Sends a request, and returns the answer.
  template <class T, class F>
  std::shared_ptr<const T> Ask(const F& build) {
    Do(build);
    return Hear<T>();
  }

 private:
  std::vector<Tavi::Payload> heard;
};
