/*
 * Keeps the lobby team in step with what the server reports, and runs the countdown for getting
 * ready. A member's position is a contents entry pushed on their UserModel, which `Back` takes
 * away when they leave. Listeners learn of new members through ChangedTeam and of the search
 * through ChangedMatchingState. The search state also decides whether the timer behind
 * MatchLeftTime runs.
 */
#include "game/lobby/basketball_team.h"

#include "engine/clock.h"
#include "engine/timers.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/costume_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/world/world_manager.h"
#include "net/packet_lists.h"
#include "net/schema/social.h"
#include "rules/design/appearance_design.h"

namespace Game {

// `Back` returns to the earliest position that is remembered. That must be the one from before the lobby, so no other
// one may be remembered.
static void PlayAs(UserModel& model, int position) {
  auto& contents = *model.ContentsStorageModel;
  // Going from position 1 to 3 drops the entry for 1 before adding 3, so one later `Back` is
  // enough.
  contents.Back();
  contents.Push({Packet::ContentsType::Basketball, TypeDesign::ContentsPosition(position)});
}

// ---------- members ----------

void BasketBallTeam::Add(const std::shared_ptr<UserModel>& model, int position) {
  PlayAs(*model, position);
  TeamMembers[model->UserIdx] = std::make_shared<BasketBallTeamMemeber>(model);
}

void BasketBallTeam::InitTeamMember(int position) {
  TeamMembers.clear();
  Add(ModelManager::Instance().ShareUserModel(), position);
  ChangedTeam.OnNext();
}

void BasketBallTeam::SetTeamMember(const Packet::BasketballMatchingResponseServerNotify& packet) {
  // Takes the old members' positions back first, which also announces an empty team for a moment.
  ClearTeamMember();
  auto& mine = ModelManager::Instance().ShareUserModel();
  Tavi::ForEach(packet.TeamList(), [&](auto* info) {
    // This phone's player keeps the shared model, so the position reaches it; the others get a new
    // model from the packet.
    Add(info->UserIndex() == mine->UserIdx ? mine : std::make_shared<UserModel>(*info), info->Position());
  });
  ChangedTeam.OnNext();
}

void BasketBallTeam::ClearTeamMember() {
  for (auto& [user, member] : TeamMembers) member->Model->ContentsStorageModel->Back();
  TeamMembers.clear();
  ChangedTeam.OnNext();
}

// The server may also remove this phone's player, who then waits for another team and keeps the chosen position.
void BasketBallTeam::RemoveTeamMember(int userIndex) {
  auto member = TeamMembers.find(userIndex);
  if (member == TeamMembers.end() || userIndex == ModelManager::Instance().GetUserModel().UserIdx) return;
  member->second->Model->ContentsStorageModel->Back();
  TeamMembers.erase(member);
  ChangedTeam.OnNext();
}

void BasketBallTeam::PositionChange(const Packet::BasketballMatchingPositionChangeServerNotify& packet) {
  auto member = TeamMembers.find(packet.UserIndex());
  if (member == TeamMembers.end()) return;
  auto& model = *member->second->Model;
  PlayAs(model, packet.Position());
  model.ContentsStorageModel->Get()->CostumeEquipModel.Equip(MakeCostumes(packet.CostumeList()));
  ChangedTeam.OnNext();
}

// ---------- progress of the search ----------

void BasketBallTeam::SetMachingState(MatchingState state) {
  // Only the step from no team to a team starts the timer. Going between TeamMatched and Ready
  // leaves it running with the same start time.
  auto hasTeam = [](MatchingState each) { return each > MatchingState::WaitingTeam; };
  if (!hasTeam(state)) {
    disposable.Dispose();
    MatchLeftTime.Set(0);
  } else if (!hasTeam(BasketBallMatchingState)) {
    matchStartTime = WorldManager::Instance().ServerTime.CurrentTime();
    CountDown();
    disposable = Engine::Every(Engine::Clock::PhysicsStep).Subscribe([this] { CountDown(); });
  }
  // Stored last, because the test above needs the previous state.
  BasketBallMatchingState = state;
  ChangedMatchingState.OnNext();
}

void BasketBallTeam::CountDown() {
  constexpr double matchWaitingTime = 30;
  double left = matchWaitingTime - (WorldManager::Instance().ServerTime.CurrentTime() - matchStartTime);
  // The cast cuts towards zero: 29.98 left shows 29, and anything between 1 and -1 shows 0. At -1
  // or less the timer stops without setting a value.
  if (left > -1) return MatchLeftTime.Set(int(left));
  disposable.Dispose();
}

}  // namespace Game
