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

// A game server: lets in clients with a valid token, restores their connections, and passes their packets to the
// features that answer them. Only for use on the server's thread.
class Room {
 public:
  using Handler = std::function<void(Session&, const Tavi::Payload&)>;

  Room(IoThread& io, std::uint16_t port, Accounts& accounts, Clock& clock);
  std::uint16_t Port() const { return listener.Port(); }

  // Sets the function that answers a kind of packet. Call this before the first client connects. If the answer throws,
  // the player gets a notice and returns to the title: a client that asks for something impossible has wrong data, and
  // signing in again replaces it.
  template <class T, class F>
  void On(F answer) {
    answers[Tavi::PacketCodeOf<T>()] = Typed<T>(std::move(answer));
  }
  // `refusal` answers instead when a test wants a refusal.
  template <class T, class F, class G>
  void On(F answer, G refusal) {
    On<T>(std::move(answer));
    refusals[Tavi::PacketCodeOf<T>()] = Typed<T>(std::move(refusal));
  }
  // Adds a function that is called after such a packet has been answered.
  template <class T, class F>
  void OnAnswered(F action) {
    listeners.emplace(Tavi::PacketCodeOf<T>(), Typed<T>(std::move(action)));
  }
  // Fires when a player has arrived in the world.
  void OnEnter(std::function<void(Session&)> action) { enterActions.push_back(std::move(action)); }
  // Fires when a player's connection ends. If they have left, `OnLeave` follows at once. Otherwise they still have some
  // time to reconnect.
  void OnLost(std::function<void(Session&)> action) { lostActions.push_back(std::move(action)); }
  // Fires when a player has left, or hasn't reconnected in time.
  void OnLeave(std::function<void(Session&)> action) { leaveActions.push_back(std::move(action)); }

  // The server's time, in milliseconds since 1970.
  std::int64_t Now() const { return clock.Milliseconds(); }
  // Dropping the returned subscription doesn't stop the timer.
  Engine::Subscription After(double seconds, Clock::Action action) { return clock.After(seconds, std::move(action)); }
  Engine::Subscription Every(double seconds, Clock::Action action) { return clock.Every(seconds, std::move(action)); }

  const std::vector<std::shared_ptr<Session>>& Sessions() const { return sessions; }
  // Adds the session of a client, or of a person whom the server plays. An earlier session of the same player leaves.
  void Join(const std::shared_ptr<Session>& session);
  void Leave(std::shared_ptr<Session> session);
  // Handles a packet of this session.
  void Answer(Session& session, const Tavi::Payload& payload);
  // The other players in the same place.
  std::vector<Session*> Others(const Session& session) const;

  // Faults that tests order. Set them on the server's thread.
  struct Orders {
    // Ignores all packets that arrive.
    bool isSilent = false;
    bool refusesReconnection = false;
    // Closes each new connection at its first packet.
    bool hangsUp = false;
    // The next packet with this code stays unanswered, or is refused.
    int ignoreNext = 0, refuseNext = 0;
    // All packets are handled this many seconds late.
    double delay = 0;
    // New connections receive their data in pieces of this many bytes. 0 sends it whole.
    std::size_t pieceSize = 0;
    // How many seconds a player has to restore a lost connection. After that, they have left.
    double patience = 12;
    // A phone that sends nothing for this many seconds of a match counts as asleep.
    double asleep = 3;
  };
  Orders orders;
  void DropConnections();
  // All players read that the game restarts.
  void SendAllToTitle();
  // False drops all connections and refuses new ones.
  void SetReachable(bool value);
  // Answers the packet that `ignoreNext` has left unanswered.
  void AnswerIgnored();

  // Marks that the player has arrived. From now on, their client is sent what happens in their place.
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
