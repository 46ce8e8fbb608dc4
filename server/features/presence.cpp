/*
 * Remembers for each place and user where they stand, how they move and what they do, and passes
 * changes on to the others there. Handlers for packets check a report, store it in the standing
 * and then tell the others. Somebody who arrives later learns all this from SendMoveIn, which
 * reads the standing, so a change that is only sent and not stored stays unknown to them. The
 * rules of a place decide whether people appear on entering or after Show, and whether leavers are
 * removed. Close drops both the rules and the standings.
 */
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

// Looks the place up without adding it, because IsOpen takes any entry in allRules as an open
// place.
Presence::Rules Presence::RulesOf(const Place& place) const {
  auto found = allRules.find(place);
  return found == allRules.end() ? Rules() : found->second;
}

// Null if the place or the user is unknown. The pointer is good until that standing is erased.
const Presence::Standing* Presence::Find(const Place& place, int user) const {
  auto here = standings.find(place);
  if (here == standings.end()) return nullptr;
  auto found = here->second.find(user);
  return found == here->second.end() ? nullptr : &found->second;
}

// ---------- coming and going ----------

void Presence::Start(Session& session, const Packet::UserInitPositionClientNotify& start) {
  auto& standing = standings[session.Where()][session.UserIndex()];
  if (standing.steeredBy) return;  // another client controls the player, and knows where they are
  // Starts afresh: action, state and speed return to their defaults, and so do a position or
  // rotation that the packet leaves out.
  standing = {session.Owner(), session.As()};
  if (start.Position()) standing.position = *start.Position();
  if (start.Rotation()) standing.rotation = *start.Rotation();
}

void Presence::Enter(Session& session) {
  auto& here = standings[session.Where()];
  auto& standing = here[session.UserIndex()];
  // Fills in only the account and role, so a position set earlier by Start or Put survives the
  // entry.
  standing.account = session.Owner();
  standing.role = session.As();
  if (!RulesOf(session.Where()).showsAtOnce) return;
  for (auto* other : world.Others(session)) {
    SendMoveIn(*other, standing);
    // The lookup may add an empty standing for somebody not yet recorded. It has no account, so
    // SendMoveIn skips it, and adding to a map leaves the reference to the newcomer's standing
    // valid.
    SendMoveIn(session, here[other->UserIndex()]);
  }
}

void Presence::Leave(Session& session) {
  // Where leavers are kept, the others hear nothing and the standing stays until Close.
  if (RulesOf(session.Where()).keepsLeavers) return;
  TellOthers(session,
             [&](PacketBuilder& builder) { return Packet::CreateMoveOutServerNotify(builder, session.UserIndex()); });
  standings[session.Where()].erase(session.UserIndex());
}

// Takes the place by value, so erasing an entry can't destroy the key that the next line still
// needs.
void Presence::Close(Place place) {
  // A copy, since the loop makes people leave and that may change the world's own list. They go
  // before the rules are erased, because Leave asks for the rules and would add the place to
  // standings again.
  auto sessions = world.Sessions();
  for (auto& session : sessions)
    if (session->Where() == place && dynamic_cast<Person*>(session.get())) world.Leave(session);
  allRules.erase(place);
  standings.erase(place);
}

void Presence::Put(const Place& place, int user, Stand at) {
  // May create the standing before the user has entered. Without an account it isn't shown to
  // anybody until Enter completes it.
  auto& standing = standings[place][user];
  standing.position = Tavi::PacketExtension::CreatePacketVector3(at.position);
  standing.rotation = Tavi::PacketExtension::CreatePacketVector4(Engine::Quaternion::FromEuler(0, at.yaw, 0));
}

void Presence::Show(Place place) {
  // Sessions that are still on their way in are passed over.
  for (auto& session : world.Sessions())
    if (session->isInside && session->Where() == place) ShowTo(*session);
}

void Presence::ShowTo(Session& session) {
  for (auto& [user, standing] : standings[session.Where()])
    if (user != session.UserIndex()) SendMoveIn(session, standing);
}

void Presence::SendMoveIn(Session& to, const Standing& who) {
  // Standings made by Put or by a mere lookup have no account yet, so there is nobody to show.
  if (!who.account) return;
  // Worked out once, so that the type and the fields that depend on it agree in the packet.
  auto action = ActionOf(who);
  to.Send([&](PacketBuilder& builder) {
    // Strings and vectors must be complete before the table's builder starts, as FlatBuffers
    // doesn't allow nesting them.
    auto name = builder.CreateString(who.account->name);
    auto looks = builder.CreateVectorOfStructs(who.account->Of<Looks>().Worn());
    auto clothes = builder.CreateVector(ClothesOf(*who.account, who.role));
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
    // Sends the time elapsed rather than the start, so the receiver needn't share the server's
    // clock: an action begun at 5000 and shown at 8000 is sent with 3000.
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

void Presence::Give(int user, const Session& steering) {
  // Zero stands for the user's own client. If player 7 steers 101, the standing of 101 holds 7; if
  // 7 steers 7, it holds 0.
  standings[steering.Where()][user].steeredBy = steering.UserIndex() == user ? 0 : steering.UserIndex();
}

bool Presence::Counts(const Session& session, int user) const {
  if (user == session.UserIndex()) return true;
  // Looks only in the session's own place, so control doesn't reach into another one.
  auto* standing = Find(session.Where(), user);
  return standing && standing->steeredBy == session.UserIndex();
}

static bool IsSound(const Packet::MoveClientNotify& move) {
  using Tavi::PacketExtension::IsFinite;
  // The null checks must come first, as the rest dereferences the fields. Infinite or undefined
  // numbers would otherwise be stored and passed on to everybody in the place.
  return move.Position() && move.Rotation() && move.Velocity() && IsFinite(*move.Position()) &&
         IsFinite(*move.Rotation()) && IsFinite(*move.Velocity()) && std::isfinite(move.AnimSpeedRate());
}

void Presence::Move(Session& session, const Packet::MoveClientNotify& move) {
  // Reports that don't count are dropped without an answer.
  if (!Counts(session, move.UserIndex()) || !IsSound(move)) return;
  // The standing of the user who moved, who needn't be the session's own player.
  auto& standing = standings[session.Where()][move.UserIndex()];
  standing.position = *move.Position();
  standing.rotation = *move.Rotation();
  standing.state = move.State();
  standing.animationSpeed = move.AnimSpeedRate();
  // Walking ends a gesture. Other actions, such as sitting, last until the client reports None.
  if (standing.action == CharacterActionType::SocialAction) standing.action = CharacterActionType::None;
  TellOthers(session, [&](PacketBuilder& builder) {
    return Packet::CreateMoveServerNotify(builder, move.UserIndex(), move.TimeMsec(), move.Position(), move.IsStop(),
                                          move.Velocity(), move.Rotation(), move.AnimSpeedRate(), move.State());
  });
}

// ---------- acting ----------

// Gestures such as waving and dancing end by themselves, and clients don't report that.
CharacterActionType Presence::ActionOf(const Standing& who) const {
  constexpr int longestMotion = 10'000;
  // A gesture begun at 5000 still counts at 15000 and is over at 15001. The stored action stays as
  // it is, so code that needs the current one has to ask here.
  bool isOver = who.action == CharacterActionType::SocialAction && world.Now() - who.actionStart > longestMotion;
  return isOver ? CharacterActionType::None : who.action;
}

CharacterActionType Presence::ActionOf(const Place& place, int user) const {
  auto* standing = Find(place, user);
  return standing ? ActionOf(*standing) : CharacterActionType::None;
}

Engine::Vector3 Presence::PositionOf(const Place& place, int user) const {
  auto* standing = Find(place, user);
  // An unknown user is reported at the origin, which can't be told apart from somebody standing
  // there.
  return standing ? Tavi::PacketExtension::ToVector3(standing->position) : Engine::Vector3();
}

static bool IsForOne(CharacterActionType type) {
  using enum CharacterActionType;
  return type == Sit || type == SitBeautyShop || type == InteractionFurniture;
}

bool Presence::MayStart(Session& session, CharacterActionType type, std::int64_t target) {
  // None means stopping, which is allowed at any time.
  if (type == CharacterActionType::None) return true;
  auto running = ActionOf(session.Where(), session.UserIndex());
  // A gesture may be replaced directly, but any other action must first be ended with None.
  if (running != CharacterActionType::None && running != CharacterActionType::SocialAction) return false;
  // For actions that only one person can do at a target: if somebody sits at target 12, a second
  // Sit with 12 is refused, while 13 is still free.
  bool isTaken = IsForOne(type) && std::ranges::any_of(standings[session.Where()], [&](auto& each) {
                   return each.second.action == type && each.second.actionTarget == target;
                 });
  auto condition = conditions.find(type);
  // The extra condition is asked last, and not at all if the target is taken.
  return !isTaken && (condition == conditions.end() || condition->second(session, target));
}

void Presence::Begin(Session& session, CharacterActionType type, std::int64_t target) {
  // Checks nothing itself, so requests must pass MayStart first. Lose calls it directly to end an
  // action.
  auto& standing = standings[session.Where()][session.UserIndex()];
  standing.action = type;
  standing.actionTarget = target;
  standing.actionStart = world.Now();
  TellOthers(session, [&](PacketBuilder& builder) {
    return Packet::CreateCharacterActionServerNotify(builder, session.UserIndex(), type, target);
  });
}

void Presence::Act(Session& session, const Packet::CharacterActionClient& request) {
  bool mayStart = MayStart(session, request.Type(), request.TargetIndex());
  // The player gets the answer before the others hear of the action. A refusal leaves the standing
  // untouched.
  session.Send([=](PacketBuilder& builder) { return Packet::CreateCharacterActionServer(builder, mayStart); });
  if (mayStart) Begin(session, request.Type(), request.TargetIndex());
}

// A player who loses the connection leaves their seat, since their client makes them stand up, too.
void Presence::Lose(Session& session) {
  auto action = ActionOf(session.Where(), session.UserIndex());
  if (action == CharacterActionType::Sit || action == CharacterActionType::SitBeautyShop)
    Begin(session, CharacterActionType::None, 0);
}

void AddPresence(LocalServer& server) { server.Get<Presence>(); }

}  // namespace Server
