#pragma once
#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "server/session.h"

namespace Server {

class IoThread;

// A game server: opens the door to those with a token, keeps their lines alive, and gives what they send to the
// features that answer it. All on the server's thread.
class Room {
 public:
  using Answer = std::function<void(Session&, const Tavi::Payload&)>;

  Room(IoThread& io, std::uint16_t port, Accounts& accounts);
  std::uint16_t Port() const { return listener.Port(); }

  // One feature for each table; before the first client comes.
  template <class T, class F>
  void On(F answer) {
    answers[Tavi::PacketCodeOf<T>()] = [answer](Session& session, const Tavi::Payload& payload) {
      answer(session, *Tavi::Body<T>(payload));
    };
  }
  // A player stands in the world from now on, and is gone for good.
  void OnEnter(std::function<void(Session&)> action) { enterActions.push_back(std::move(action)); }
  void OnLeave(std::function<void(Session&)> action) { leaveActions.push_back(std::move(action)); }

  const std::vector<std::shared_ptr<Session>>& Sessions() const { return sessions; }
  // Those who stand in the same place, without the one who asks.
  std::vector<Session*> Others(const Session& session) const;

  // Orders of tests, given through the server's thread.
  struct Orders {
    // Takes everything in and says nothing.
    bool isSilent = false;
    bool refusesReconnection = false;
    // The next packet with this code stays unanswered.
    int ignoreNext = 0;
    // New connections get their bytes in pieces of this size. 0: whole.
    std::size_t pieceSize = 0;
    // A lost connection may come back within this time; then the player has left.
    std::chrono::milliseconds patience{5000};
  };
  Orders orders;
  void DropConnections();
  // Late, but after all.
  void AnswerIgnored();

  // The player has arrived: from here on they hear of what happens.
  void SetInside(Session& session);

 private:
  void OnFrame(const std::shared_ptr<Peer>& peer, const Frame& frame);
  void OnFirstFrame(const std::shared_ptr<Peer>& peer, const Frame& frame, const Tavi::Payload& payload);
  void Enter(const std::shared_ptr<Peer>& peer, const Frame& frame, const Tavi::Payload& payload,
             const std::string& token);
  void Reconnect(const std::shared_ptr<Peer>& peer, const std::string& token, int readByClient);
  void Refuse(Peer& peer);
  void Dispatch(const std::shared_ptr<Session>& session, const Tavi::Payload& payload);
  void Leave(const std::shared_ptr<Session>& session);
  void OnClosed(const std::shared_ptr<Peer>& peer);
  std::shared_ptr<Session> Find(const std::shared_ptr<Peer>& peer) const;

  IoThread& io;
  Accounts& accounts;
  std::map<int, Answer> answers;
  std::vector<std::function<void(Session&)>> enterActions, leaveActions;
  std::vector<std::shared_ptr<Session>> sessions;
  std::function<void()> ignored;
  FrameListener listener;
};

}  // namespace Server
