#pragma once
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "server/clock.h"
#include "server/session.h"

namespace Server {

class IoThread;

// A game server: opens the door to those with a token, keeps their lines alive, and gives what they send to the
// features that answer it. All on the server's thread.
class Room {
 public:
  using Handler = std::function<void(Session&, const Tavi::Payload&)>;

  Room(IoThread& io, std::uint16_t port, Accounts& accounts, Clock& clock);
  std::uint16_t Port() const { return listener.Port(); }

  // One feature for each table; before the first client comes. An answer that throws sends the player back to the
  // title, with a notice: who asks for what the client knows to be impossible needs the right data.
  template <class T, class F>
  void On(F answer) {
    answers[Tavi::PacketCodeOf<T>()] = Typed<T>(std::move(answer));
  }
  // With what it says when a test wants a refusal.
  template <class T, class F, class G>
  void On(F answer, G refusal) {
    On<T>(std::move(answer));
    refusals[Tavi::PacketCodeOf<T>()] = Typed<T>(std::move(refusal));
  }
  // Who wants to know of it, too, once it has been answered.
  template <class T, class F>
  void OnAnswered(F action) {
    listeners.emplace(Tavi::PacketCodeOf<T>(), Typed<T>(std::move(action)));
  }
  // A player stands in the world from now on.
  void OnEnter(std::function<void(Session&)> action) { enterActions.push_back(std::move(action)); }
  // The line is lost. The player may come back within moments, or leaves.
  void OnLost(std::function<void(Session&)> action) { lostActions.push_back(std::move(action)); }
  // Gone for good.
  void OnLeave(std::function<void(Session&)> action) { leaveActions.push_back(std::move(action)); }

  // The server's time, in milliseconds since 1970.
  std::int64_t Now() const { return clock.Milliseconds(); }
  // Letting go of the handle doesn't stop the timer.
  Engine::Subscription After(double seconds, Clock::Action action) { return clock.After(seconds, std::move(action)); }
  Engine::Subscription Every(double seconds, Clock::Action action) { return clock.Every(seconds, std::move(action)); }

  const std::vector<std::shared_ptr<Session>>& Sessions() const { return sessions; }
  // In the place of their own; without a line, for those whom the server plays.
  void Join(const std::shared_ptr<Session>& session);
  void Leave(std::shared_ptr<Session> session);
  // What somebody has asked for.
  void Answer(Session& session, const Tavi::Payload& payload);
  // Those who stand in the same place, without the one who asks.
  std::vector<Session*> Others(const Session& session) const;

  // Orders of tests, given through the server's thread.
  struct Orders {
    // Takes everything in and says nothing.
    bool isSilent = false;
    bool refusesReconnection = false;
    // Closes the line of whoever comes.
    bool hangsUp = false;
    // The next packet with this code stays unanswered, or is refused.
    int ignoreNext = 0, refuseNext = 0;
    // Seconds by which everything is heard too late.
    double delay = 0;
    // New connections get their bytes in pieces of this size. 0: whole.
    std::size_t pieceSize = 0;
    // A lost connection may come back within this time; then the player has left.
    double patience = 12;
    // In a match, a phone sleeps of which nothing is heard for so long.
    double asleep = 3;
  };
  Orders orders;
  void DropConnections();
  // They read that the game restarts.
  void SendAllToTitle();
  // As from a lift: nobody gets through.
  void SetReachable(bool value);
  // Late, but after all.
  void AnswerIgnored();

  // The player has arrived: from here on they hear of what happens.
  void SetInside(Session& session);

 private:
  template <class T, class F>
  static Handler Typed(F answer) {
    return [answer](Session& session, const Tavi::Payload& payload) { answer(session, *Tavi::Body<T>(payload)); };
  }
  void OnFrame(const std::shared_ptr<Peer>& peer, const Frame& frame);
  void OnFirstFrame(const std::shared_ptr<Peer>& peer, const Frame& frame, const Tavi::Payload& payload);
  void Enter(const std::shared_ptr<Peer>& peer, const Frame& frame, const Tavi::Payload& payload,
             const std::string& token);
  void Reconnect(const std::shared_ptr<Peer>& peer, const std::string& token, int readByClient);
  void Refuse(Peer& peer);
  void Dispatch(const std::shared_ptr<Session>& session, const Tavi::Payload& payload);
  void Try(const Handler& answer, Session& session, const Tavi::Payload& payload);
  void Lose(Session& session);
  void OnClosed(const std::shared_ptr<Peer>& peer);
  std::shared_ptr<Session> Find(const std::shared_ptr<Peer>& peer) const;

  Accounts& accounts;
  Clock& clock;
  std::map<int, Handler> answers, refusals;
  std::multimap<int, Handler> listeners;
  std::set<int> unanswered;
  std::vector<std::function<void(Session&)>> enterActions, lostActions, leaveActions;
  std::vector<std::shared_ptr<Session>> sessions;
  std::function<void()> ignored;
  FrameListener listener;
};

}  // namespace Server
