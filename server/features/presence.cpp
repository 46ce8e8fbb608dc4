#include "server/features/presence.h"

#include <algorithm>
#include <cmath>

#include "net/packet_extension.h"
#include "net/schema/connection.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/looks.h"

namespace Server {

using Packet::CharacterActionType;
using Tavi::PacketBuilder;

Presence::Presence(LocalServer& server) : world(server.World()) {
  world.On<Packet::UserInitPositionClientNotify>([this](Session& session, auto& start) { Start(session, start); });
  world.On<Packet::MoveClientNotify>([this](Session& session, auto& move) { Move(session, move); });
  world.On<Packet::CharacterActionClient>(
      [this](Session& session, auto& request) { Act(session, request); },
      [](Session& session, auto&) {
        session.Send([](PacketBuilder& builder) { return Packet::CreateCharacterActionServer(builder, false); });
      });
  world.OnEnter([this](Session& session) { Enter(session); });
  world.OnLost([this](Session& session) { Lose(session); });
  world.OnLeave([this](Session& session) { Leave(session); });
}

Presence::Rules Presence::RulesOf(const Place& place) const {
  auto found = allRules.find(place);
  return found == allRules.end() ? Rules() : found->second;
}

// ---------- coming and going ----------

void Presence::Start(Session& session, const Packet::UserInitPositionClientNotify& start) {
  auto& standing = standings[session.UserIndex()] = {session.Owner(), {session.Where(), session.As()}};
  if (start.Position()) standing.position = *start.Position();
  if (start.Rotation()) standing.rotation = *start.Rotation();
}

void Presence::Enter(Session& session) {
  auto& standing = standings[session.UserIndex()];
  standing.account = session.Owner();
  standing.way = {session.Where(), session.As()};
  if (!RulesOf(session.Where()).showsAtOnce) return;
  for (auto* other : world.Others(session)) {
    SendMoveIn(*other, standing);
    SendMoveIn(session, standings[other->UserIndex()]);
  }
}

void Presence::Leave(Session& session) {
  if (RulesOf(session.Where()).keepsLeavers) return;
  TellOthers(session,
             [&](PacketBuilder& builder) { return Packet::CreateMoveOutServerNotify(builder, session.UserIndex()); });
  standings.erase(session.UserIndex());
}

void Presence::Close(Place place) {
  auto sessions = world.Sessions();
  for (auto& session : sessions)
    if (session->Where() == place && dynamic_cast<Person*>(session.get())) world.Leave(session);
  allRules.erase(place);
  std::erase_if(standings, [&](auto& each) { return each.second.way.place == place; });
}

void Presence::Put(int user, Stand at) {
  auto& standing = standings[user];
  standing.position = Tavi::PacketExtension::CreatePacketVector3(at.position);
  standing.rotation = Tavi::PacketExtension::CreatePacketVector4(Engine::Quaternion::FromEuler(0, at.yaw, 0));
}

void Presence::Show(Place place) {
  for (auto& session : world.Sessions())
    if (session->isInside && session->Where() == place) ShowTo(*session);
}

void Presence::ShowTo(Session& session) {
  for (auto& [user, standing] : standings)
    if (user != session.UserIndex() && standing.way.place == session.Where()) SendMoveIn(session, standing);
}

void Presence::SendMoveIn(Session& to, const Standing& who) {
  if (!who.account) return;
  auto action = ActionOf(who.account->userIndex);
  to.Send([&](PacketBuilder& builder) {
    auto name = builder.CreateString(who.account->name);
    auto looks = builder.CreateVectorOfStructs(who.account->Of<Looks>().Worn());
    auto clothes = builder.CreateVector(ClothesOf(*who.account, who.way.role));
    Packet::MoveInServerNotifyBuilder packet(builder);
    packet.add_UserIndex(who.account->userIndex);
    packet.add_Name(name);
    packet.add_AppearanceList(looks);
    packet.add_CostumeList(clothes);
    packet.add_Position(&who.position);
    packet.add_Rotation(&who.rotation);
    packet.add_State(who.state);
    packet.add_AnimSpeedRate(who.animationSpeed);
    packet.add_ActionType(action);
    if (action != CharacterActionType::None) {
      packet.add_ActionTargetIndex(who.actionTarget);
      packet.add_ActionElapsedMsec(int(world.Now() - who.actionStart));
    }
    return packet.Finish();
  });
}

void Presence::TellLooks(const Session& session) {
  auto looks = session.Owner()->Of<Looks>().Worn();
  TellOthers(session, [&](PacketBuilder& builder) {
    return Packet::CreateCharacterAppearanceChangeServerNotifyDirect(builder, session.UserIndex(), &looks);
  });
}

// ---------- moving ----------

void Presence::Give(int user, const Session* steering) {
  standings[user].steeredBy = steering ? steering->UserIndex() : 0;
}

bool Presence::Counts(const Session& session, int user) const {
  if (user == session.UserIndex()) return true;
  auto found = standings.find(user);
  return found != standings.end() && found->second.steeredBy == session.UserIndex() &&
         found->second.way.place == session.Where();
}

static bool IsSound(const Packet::MoveClientNotify& move) {
  using Tavi::PacketExtension::IsFinite;
  return move.Position() && move.Rotation() && move.Velocity() && IsFinite(*move.Position()) &&
         IsFinite(*move.Rotation()) && IsFinite(*move.Velocity()) && std::isfinite(move.AnimSpeedRate());
}

void Presence::Move(Session& session, const Packet::MoveClientNotify& move) {
  if (!Counts(session, move.UserIndex()) || !IsSound(move)) return;
  auto& standing = standings[move.UserIndex()];
  standing.position = *move.Position();
  standing.rotation = *move.Rotation();
  standing.state = move.State();
  standing.animationSpeed = move.AnimSpeedRate();
  if (standing.action == CharacterActionType::SocialAction) standing.action = CharacterActionType::None;
  TellOthers(session, [&](PacketBuilder& builder) {
    return Packet::CreateMoveServerNotify(builder, move.UserIndex(), move.TimeMsec(), move.Position(), move.IsStop(),
                                          move.Velocity(), move.Rotation(), move.AnimSpeedRate(), move.State());
  });
}

// ---------- acting ----------

// Gestures such as waving and dancing end by themselves, and clients don't report that.
CharacterActionType Presence::ActionOf(int user) const {
  constexpr int longestMotion = 10'000;
  auto found = standings.find(user);
  if (found == standings.end()) return CharacterActionType::None;
  auto& standing = found->second;
  bool isOver =
      standing.action == CharacterActionType::SocialAction && world.Now() - standing.actionStart > longestMotion;
  return isOver ? CharacterActionType::None : standing.action;
}

Engine::Vector3 Presence::PositionOf(int user) const {
  auto found = standings.find(user);
  return found == standings.end() ? Engine::Vector3() : Tavi::PacketExtension::ToVector3(found->second.position);
}

static bool IsForOne(CharacterActionType type) {
  using enum CharacterActionType;
  return type == Sit || type == SitBeautyShop || type == InteractionFurniture;
}

bool Presence::MayStart(Session& session, CharacterActionType type, std::int64_t target) {
  if (type == CharacterActionType::None) return true;
  auto running = ActionOf(session.UserIndex());
  if (running != CharacterActionType::None && running != CharacterActionType::SocialAction) return false;
  bool isTaken = IsForOne(type) && std::ranges::any_of(standings, [&](auto& each) {
                   auto& [user, other] = each;
                   return other.way.place == session.Where() && other.action == type && other.actionTarget == target;
                 });
  auto condition = conditions.find(type);
  return !isTaken && (condition == conditions.end() || condition->second(session, target));
}

void Presence::Begin(Session& session, CharacterActionType type, std::int64_t target) {
  auto& standing = standings[session.UserIndex()];
  standing.action = type;
  standing.actionTarget = target;
  standing.actionStart = world.Now();
  TellOthers(session, [&](PacketBuilder& builder) {
    return Packet::CreateCharacterActionServerNotify(builder, session.UserIndex(), type, target);
  });
}

void Presence::Act(Session& session, const Packet::CharacterActionClient& request) {
  bool mayStart = MayStart(session, request.Type(), request.TargetIndex());
  session.Send([=](PacketBuilder& builder) { return Packet::CreateCharacterActionServer(builder, mayStart); });
  if (mayStart) Begin(session, request.Type(), request.TargetIndex());
}

// A player who loses the connection leaves their seat, since their client makes them stand up, too.
void Presence::Lose(Session& session) {
  auto action = ActionOf(session.UserIndex());
  if (action == CharacterActionType::Sit || action == CharacterActionType::SitBeautyShop)
    Begin(session, CharacterActionType::None, 0);
}

void AddPresence(LocalServer& server) { server.Get<Presence>(); }

}  // namespace Server
