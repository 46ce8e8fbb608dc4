#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/subscription.h"
#include "net/packet.h"
#include "server/accounts.h"
#include "server/frame_listener.h"

namespace Server {

// One player's line to a room. It numbers what it sends and keeps it until the client has it, so that a lost connection
// can be taken up again.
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

  // Whether the player stands in the world and can be told what happens there.
  bool isInside = false;

  // For the room: whether a frame is the next one. All others are dropped without a word, since the client writes them
  // again.
  bool Accept(const Frame& frame);
  void Open(std::shared_ptr<Peer> newPeer) { peer = std::move(newPeer); }
  // The client has read so much; the rest goes out again, as it was.
  void Resume(std::shared_ptr<Peer> newPeer, int readByClient);
  const std::shared_ptr<Peer>& Connection() const { return peer; }
  virtual bool IsLost() const { return !peer; }
  // Runs while the line is lost.
  Engine::SerialSubscription patience;
  int LastRead() const { return lastRead; }

  // By order of tests: the next frame is lost on its way.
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
