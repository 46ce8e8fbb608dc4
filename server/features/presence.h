#pragma once
#include <functional>
#include <map>
#include <memory>

#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "server/person.h"

namespace Server {

class LocalServer;

// Tells players how others in the same place come, walk, act and leave.
class Presence {
 public:
  explicit Presence(LocalServer& server);

  // How players in a place see each other. Without rules, a place works like the city.
  struct Rules {
    bool showsAtOnce = true;  // false: players only see each other after `Show`
    bool keepsLeavers = false;
  };
  void SetRules(Place place, Rules rules) { allRules[place] = rules; }
  bool IsOpen(Place place) const { return allRules.contains(place); }
  // Removes the people whom the server plays there, and forgets the place.
  void Close(Place place);

  // Sets where the user stands. Others see it when the user is shown to them.
  void Put(int user, Stand at);
  // Shows everybody in the place to each other, or to a single player.
  void Show(Place place);
  void ShowTo(Session& session);

  // Tells others how the player looks now.
  void TellLooks(const Session& session);

  // Lets the client of `steering` control this user besides its own player. Null ends that.
  void Give(int user, const Session* steering);
  // Whether the session's client controls the user, so that its reports about them count.
  bool Counts(const Session& session, int user) const;

  // Sets a condition for an action, in addition to the general ones, for example that a seat is free.
  using MayAct = std::function<bool(Session&, std::int64_t target)>;
  void SetCondition(Packet::CharacterActionType type, MayAct mayAct) { conditions[type] = std::move(mayAct); }
  Packet::CharacterActionType ActionOf(int user) const;
  Engine::Vector3 PositionOf(int user) const;

  template <class F>
  void TellOthers(const Session& session, const F& build) {
    for (auto* other : world.Others(session)) other->Send(build);
  }

 private:
  struct Standing {
    std::shared_ptr<Account> account;
    Way way;
    Packet::Vector3 position{};
    Packet::Vector4 rotation{0, 0, 0, 1};
    Packet::MoveState state = Packet::MoveState::Ground;
    float animationSpeed = 0;
    Packet::CharacterActionType action = Packet::CharacterActionType::None;
    std::int64_t actionTarget = 0, actionStart = 0;
    int steeredBy = 0;
  };

  void Start(Session& session, const Packet::UserInitPositionClientNotify& start);
  void Enter(Session& session);
  void Move(Session& session, const Packet::MoveClientNotify& move);
  void Act(Session& session, const Packet::CharacterActionClient& request);
  void Lose(Session& session);
  void Leave(Session& session);

  bool MayStart(Session& session, Packet::CharacterActionType type, std::int64_t target);
  void Begin(Session& session, Packet::CharacterActionType type, std::int64_t target);
  void SendMoveIn(Session& to, const Standing& who);
  Rules RulesOf(const Place& place) const;

  Room& world;
  std::map<int, Standing> standings;  // by user
  std::map<Place, Rules> allRules;
  std::map<Packet::CharacterActionType, MayAct> conditions;
};

}  // namespace Server
