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

// Those with whom the player is about to play, from the lobby in the city to the court. The server decides; this only
// follows. While somebody is in it, they are who they are on the court: in that position, and dressed for it.
class BasketBallTeam {
 public:
  std::map<int, std::shared_ptr<BasketBallTeamMemeber>> TeamMembers;
  Tavi::ChangedSubject ChangedTeam, ChangedMatchingState;
  MatchingState BasketBallMatchingState = MatchingState::NotMached;
  // Seconds until the server loses its patience.
  Engine::ReactiveProperty<int> MatchLeftTime;

  // The player alone.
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
