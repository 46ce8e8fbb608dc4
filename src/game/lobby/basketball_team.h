#pragma once
#include <map>
#include <memory>

#include "core/changed_subject.h"
#include "engine/reactive_property.h"
#include "engine/subscription.h"

namespace Packet {
struct BasketballMatchingPositionChangeServerNotify;
struct BasketballMatchingResponseServerNotify;
}  // namespace Packet

namespace Game {

class UserModel;

enum class MatchingState { NotMached, WaitingTeam, TeamMatched, Ready };

struct BasketBallTeamMemeber {
  explicit BasketBallTeamMemeber(std::shared_ptr<UserModel> model) : Model(std::move(model)) {}

  std::shared_ptr<UserModel> Model;
  Engine::ReactiveProperty<bool> IsReady;
};

// The team with which the player is about to enter a match. It comes together in the lobby, and the server decides who
// is in it. All members have the position and the clothes in which they will play.
class BasketBallTeam {
 public:
  std::map<int, std::shared_ptr<BasketBallTeamMemeber>> TeamMembers;
  Tavi::ChangedSubject ChangedTeam, ChangedMatchingState;
  MatchingState BasketBallMatchingState = MatchingState::NotMached;
  // How many seconds the team has left to get ready.
  Engine::ReactiveProperty<int> MatchLeftTime;

  // Makes a team of only this phone's player.
  void InitTeamMember(int position);
  void SetTeamMember(const Packet::BasketballMatchingResponseServerNotify& packet);
  void ClearTeamMember();
  void RemoveTeamMember(int userIndex);
  void PositionChange(const Packet::BasketballMatchingPositionChangeServerNotify& packet);
  void SetMachingState(MatchingState state);

 private:
  void Add(const std::shared_ptr<UserModel>& model, int position);
  void CountDown();

  double matchStartTime = 0;
  Engine::SerialSubscription disposable;
};

}  // namespace Game
