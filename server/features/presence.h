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
  void Put(const Place& place, int user, Stand at);
  // Lets a player who hasn't arrived yet stand there already. Another client controls them until they have.
  void Expect(const std::shared_ptr<Account>& account, const Way& way) {
    standings[way.place][account->userIndex] = {account, way.role};
  }
  // Shows everybody in the place to each other, or to a single player.
  void Show(Place place);
  void ShowTo(Session& session);

  // Tells others how the player looks now.
  void TellLooks(const Session& session);

  // Lets only the client of `steering` control this user, in the place where it is.
  void Give(int user, const Session& steering);
  // Whether the session's client controls the user, so that its reports about them count.
  bool Counts(const Session& session, int user) const;

  // Sets a condition for an action, in addition to the general ones, for example that a seat is free.
  using MayAct = std::function<bool(Session&, std::int64_t target)>;
  void SetCondition(Packet::CharacterActionType type, MayAct mayAct) { conditions[type] = std::move(mayAct); }
  Packet::CharacterActionType ActionOf(const Place& place, int user) const;
  Engine::Vector3 PositionOf(const Place& place, int user) const;

  template <class F>
  void TellOthers(const Session& session, const F& build) {
    for (auto* other : world.Others(session)) other->Send(build);
  }

 private:
  struct Standing {
    std::shared_ptr<Account> account;
    Role role;
    Packet::Vector3 position{};
    Packet::Vector4 rotation{0, 0, 0, 1};
    Packet::MoveState state = Packet::MoveState::Ground;
    float animationSpeed = 0;
    Packet::CharacterActionType action = Packet::CharacterActionType::None;
    std::int64_t actionTarget = 0, actionStart = 0;
    int steeredBy = 0;  // the user whose client controls this one, or 0 for their own
  };

  void Start(Session& session, const Packet::UserInitPositionClientNotify& start);
  void Enter(Session& session);
  void Move(Session& session, const Packet::MoveClientNotify& move);
  void Act(Session& session, const Packet::CharacterActionClient& request);
  void Lose(Session& session);
  void Leave(Session& session);

  bool MayStart(Session& session, Packet::CharacterActionType type, std::int64_t target);
  void Begin(Session& session, Packet::CharacterActionType type, std::int64_t target);
  const Standing* Find(const Place& place, int user) const;
  Packet::CharacterActionType ActionOf(const Standing& who) const;
  void SendMoveIn(Session& to, const Standing& who);
  Rules RulesOf(const Place& place) const;

  Room& world;
  // By user. A player who has left a running match still stands on the court, and also in the city.
  std::map<Place, std::map<int, Standing>> standings;
  std::map<Place, Rules> allRules;
  std::map<Packet::CharacterActionType, MayAct> conditions;
};

}  // namespace Server
