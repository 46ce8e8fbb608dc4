#pragma once
#include <functional>
#include <map>
#include <memory>

#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "server/person.h"

namespace Server {

class LocalServer;

// Players see each other come, walk, act and go.
class Presence {
 public:
  explicit Presence(LocalServer& server);

  // How people of one place see each other. As long as a place has said nothing, it is like the city.
  struct Rules {
    bool showsAtOnce = true;  // otherwise `Show` does
    bool keepsLeavers = false;
  };
  void SetRules(Place place, Rules rules) { allRules[place] = rules; }
  bool IsOpen(Place place) const { return allRules.contains(place); }
  // Everybody leaves whom the server plays, and nothing of the place is remembered.
  void Close(Place place);

  // From now on others are told that they stand there.
  void Put(int user, Stand at);
  // All who are there, to each other, or to one of them.
  void Show(Place place);
  void ShowTo(Session& session);

  // Others see what somebody looks like now.
  void TellLooks(const Session& session);

  // Whoever somebody's client steers besides its own player. None takes them back.
  void Give(int user, const Session* steering);
  // Whether what this session reports counts for that user.
  bool Counts(const Session& session, int user) const;

  // Whether somebody may do this; on top of what holds for all, such as that a seat is free.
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
