#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/subscription.h"
#include "net/packet.h"
#include "server/accounts.h"
#include "server/frame_listener.h"

namespace Server {

// A player's visit to a room, which goes on when a lost connection is restored. Numbers the frames that it sends, and
// keeps each until the client has received it, so that it can send them again.
class Session : public std::enable_shared_from_this<Session> {
 public:
  Session(std::string token, Accounts::Ticket ticket) : token(std::move(token)), ticket(std::move(ticket)) {}
  virtual ~Session() = default;

  template <class F>
  void Send(const F& build) {
    SendPayload(Tavi::BuildPacket(build));
  }
  virtual void SendPayload(Bytes payload);

  const std::string& Token() const { return token; }
  const std::shared_ptr<Account>& Owner() const { return ticket.account; }
  int UserIndex() const { return ticket.account->userIndex; }
  const Place& Where() const { return ticket.way.place; }
  const Role& As() const { return ticket.way.role; }

  // Whether the player has arrived in the world, so that their client is sent what happens there.
  bool isInside = false;

  // For the room: whether a frame is the next in order. Others can be ignored, since the client sends them again.
  bool Accept(const Frame& frame);
  void Open(std::shared_ptr<Peer> newPeer) { peer = std::move(newPeer); }
  // Goes on with a new connection, and sends all frames after `readByClient` again.
  void Resume(std::shared_ptr<Peer> newPeer, int readByClient);
  const std::shared_ptr<Peer>& Connection() const { return peer; }
  virtual bool IsLost() const { return !peer; }
  // The timer that ends the session unless its connection is restored.
  Engine::SerialSubscription patience;
  int LastRead() const { return lastRead; }

  // For tests: the next frame gets lost on its way.
  void LoseNext() { losesNext = true; }

 private:
  std::string token;
  Accounts::Ticket ticket;
  std::shared_ptr<Peer> peer;
  int lastRead = 0, lastWritten = 0;
  bool losesNext = false;
  std::map<int, Bytes> unread;
};

}  // namespace Server
