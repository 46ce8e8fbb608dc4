/*
 * Sends the player's lobby requests to the server, and applies the answers and the server's pushes
 * to the city's BasketBallTeam. An accepted request to search, cancel or leave moves the search
 * state when its answer arrives, whereas position and readiness are updated by a push. The team
 * belongs to WorldObjectCity, so it is looked up each time, and team updates are dropped when
 * there is no city. The push that ends the search works without a team and moves the player to the
 * match.
 */
#include "game/lobby/basketball_team_requests.h"

#include "core/debugger.h"
#include "engine/render/rich_text.h"
#include "engine/text_format.h"
#include "game/chat/chatting_manager.h"
#include "game/city/world_object_city.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/world/world_manager.h"
#include "net/packet_handler.h"
#include "net/push_handlers.h"
#include "net/schema/social.h"
#include "rules/design/design_table.h"

namespace Game {

using Engine::Observable;
using Tavi::PacketBuilder;

static BasketBallTeam* Team() {
  auto* city = WorldObjectCity::Current();
  return city ? &city->Team : nullptr;
}

template <class Reply, class F>
static Observable<bool> Ask(const F& build) {
  return Tavi::PacketHandler::SendNoBlocking<Reply>(Tavi::ConnectionType::World, build)
      .Map([](const auto& reply) { return reply->Result(); })
      .TapError(Tavi::LogError);
}

// Team() is looked up when the answer arrives, not when the request is made, because the player
// may leave the city in between. A refusal leaves the state as it was.
static Observable<bool> ThenState(const Observable<bool>& answer, MatchingState state) {
  return answer.Tap([=](bool accepted) {
    if (auto* team = accepted ? Team() : nullptr) team->SetMachingState(state);
  });
}

Observable<Engine::Unit> PacketHandlerWorld::BasketballMatchingRequestClient(int position, int mode) {
  auto build = [=](PacketBuilder& builder) {
    // The packet takes the mode before the position, the reverse of this method's parameters.
    return Packet::CreateBasketballMatchingRequestClient(builder, mode, position);
  };
  return Ask<Packet::BasketballMatchingRequestServer>(build)
      .Tap([](bool accepted) {
        // Moving back from TeamMatched to WaitingTeam would stop the countdown and set
        // MatchLeftTime to 0, so a late answer must not do it.
        auto* team = accepted ? Team() : nullptr;
        // The server may have found a team before it answers.
        if (team && team->BasketBallMatchingState == MatchingState::NotMached)
          team->SetMachingState(MatchingState::WaitingTeam);
      })
      .AsUnit();
}

Observable<bool> PacketHandlerWorld::BasketballMatchingCancelClient() {
  return ThenState(Ask<Packet::BasketballMatchingCancelServer>(Packet::CreateBasketballMatchingCancelClient),
                   MatchingState::NotMached);
}

Observable<bool> PacketHandlerWorld::BasketballMatchingPositionChangeClient(int position) {
  return Ask<Packet::BasketballMatchingPositionChangeServer>(
      [=](PacketBuilder& builder) { return Packet::CreateBasketballMatchingPositionChangeClient(builder, position); });
}

Observable<bool> PacketHandlerWorld::BasketballMatchingReadyClient(bool isReady) {
  return Ask<Packet::BasketballMatchingReadyServer>(
      [=](PacketBuilder& builder) { return Packet::CreateBasketballMatchingReadyClient(builder, isReady); });
}

Observable<bool> PacketHandlerWorld::BasketballMatchingReadyOutClient() {
  return ThenState(Ask<Packet::BasketballMatchingReadyOutServer>(Packet::CreateBasketballMatchingReadyOutClient),
                   MatchingState::NotMached);
}

// ---------- pushes ----------

static void OnReady(BasketBallTeam& team, const Packet::BasketballMatchingReadyServerNotify& packet) {
  auto member = team.TeamMembers.find(packet.UserIndex());
  if (member == team.TeamMembers.end()) return;
  member->second->IsReady.Set(packet.Value());
  // Only the own player's readiness moves the search state. Both results count as having a team,
  // so a running countdown goes on: true gives Ready, false gives TeamMatched.
  if (packet.UserIndex() == ModelManager::Instance().GetUserModel().UserIdx)
    team.SetMachingState(packet.Value() ? MatchingState::Ready : MatchingState::TeamMatched);
}

static void OnReadyOut(BasketBallTeam& team, const Packet::BasketballMatchingReadyOutServerNotify& packet) {
  team.RemoveTeamMember(packet.UserIndex());
  // Readiness was given for the old team, so those who remain start again as not ready.
  for (auto& [user, member] : team.TeamMembers) member->IsReady.Set(false);
  team.SetMachingState(MatchingState::WaitingTeam);
  auto text = GetString("ui_contents_messgae_teamout_other");
  // A missing name becomes empty text, and tags are taken out so that a name can't restyle the
  // chat line.
  ChattingManager::Instance().AddMessage(
      ChattingMessageType::BasketBallTeamOut, "",
      Engine::Format(text, Engine::WithoutTags(packet.Name() ? packet.Name()->str() : "")));
}

// Packets about a team are skipped outside the city.
template <class T, class F>
static void ForTeam(F handle) {
  Tavi::OnPush<T>([handle](const auto& packet) {
    if (auto* team = Team()) handle(*team, *packet);
  });
}

void HandleBasketballTeam() {
  using namespace Packet;
  ForTeam<BasketballMatchingResponseServerNotify>([](BasketBallTeam& team, auto& packet) {
    // The team is filled before the state changes, so that listeners of the state find the new
    // members.
    team.SetTeamMember(packet);
    team.SetMachingState(MatchingState::TeamMatched);
  });
  ForTeam<BasketballMatchingPositionChangeServerNotify>(
      [](BasketBallTeam& team, auto& packet) { team.PositionChange(packet); });
  ForTeam<BasketballMatchingReadyServerNotify>(OnReady);
  ForTeam<BasketballMatchingReadyOutServerNotify>(OnReadyOut);
  Tavi::OnPush<BasketballMatchingDoneServerNotify>([](const auto& packet) {
    if (packet->ConnectInfo())
      WorldManager::Instance().ChangeWorldForBasketBall(Tavi::ConnectionInfo(*packet->ConnectInfo()));
  });
}

}  // namespace Game
