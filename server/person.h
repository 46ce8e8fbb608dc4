#pragma once
#include <functional>
#include <map>

#include "engine/maths.h"
#include "server/room.h"

namespace Server {

struct Stand {
  Engine::Vector3 position;
  float yaw = 0;
};

// Somebody whom the server plays: in a team, in a car, on a bench. Others see them come, act and go like any player.
// They have no connection: packets that are sent to them go to their scripts, and their own packets are handled like a
// client's.
//
//   auto mina = Person::Enter(world, account, {}, {{3, 0, 5}, 90});
//   mina->OnHear<Packet::CharacterActionServerNotify>([=](auto& action) { … });
//   mina->Do([](auto& builder) { return Packet::CreateCharacterActionClient(builder, CharacterActionType::Sit, 7); });
class Person : public Session {
 public:
  // They stay until `Leave`, or until somebody signs in with their account.
  static std::shared_ptr<Person> Enter(Room& room, std::shared_ptr<Account> account, Way way, Stand at = {});
  Person(Room& room, Accounts::Ticket ticket) : Session("", std::move(ticket)), room(room) {}
  // Enters the place that the ticket is for.
  void Arrive(Stand at);
  void Leave();

  const Stand& At() const { return at; }
  void Turn(float yaw);
  // Walks from point to point, at `speed` metres per second, and calls `then` at the end. A new `Walk` or `Turn`
  // cancels it.
  void Walk(std::vector<Engine::Vector3> way, float speed, std::function<void()> then);
  // Continues the current walk on another way.
  void Redirect(std::vector<Engine::Vector3> way);

  template <class F>
  void Do(const F& build) {
    Act(Tavi::BuildPacket(build));
  }
  // Sets the script for a kind of packet. It runs after the current task of the server's thread, so that the sender has
  // finished.
  template <class T, class F>
  void OnHear(F action) {
    scripts[Tavi::PacketCodeOf<T>()] = [action](const Tavi::Payload& payload) { action(*Tavi::Body<T>(payload)); };
  }

  void SendPayload(Bytes payload) override;
  bool IsLost() const override { return false; }

 private:
  void Act(Bytes packet);
  void Step(float distance);
  void Report(float speed);

  Room& room;
  Stand at;
  std::vector<Engine::Vector3> way;  // in reverse: the next point is the last
  Engine::SerialSubscription walking;
  std::map<int, std::function<void(const Tavi::Payload&)>> scripts;
};

}  // namespace Server
