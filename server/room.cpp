/*
 * Takes frames from connections to the features that answer them. `OnFrame` looks for the session
 * of a connection: without one, the first packet must enter or reconnect, and with one, the frame
 * goes through `Session::Accept`, `Dispatch`, `Answer` and `Try` to its handler. `sessions` is the
 * state that all this shares. A session whose connection is lost stays in it until `Reconnect`
 * restores it or `Leave` removes it.
 */
#include "server/room.h"

#include <algorithm>
#include <stdexcept>

#include "engine/log.h"
#include "net/schema/connection.h"
#include "net/schema/packet.h"
#include "net/schema/social.h"

namespace Server {

using Packet::PacketCode;
using Tavi::Payload;

// `listener` is the last member, so everything its callbacks use is constructed before it and
// destroyed after it.
Room::Room(IoThread& io, std::uint16_t port, Accounts& accounts, Clock& clock)
    : accounts(accounts),
      clock(clock),
      listener(io, port,
               {[this](const std::shared_ptr<Peer>& peer, Frame frame) { OnFrame(peer, frame); },
                [this](const std::shared_ptr<Peer>& peer) { OnClosed(peer); }}) {
  On<Packet::UserHeartBeatClient>([](Session& session, const Packet::UserHeartBeatClient&) {
    session.Send([](auto& builder) { return Packet::CreateUserHeartBeatServer(builder); });
  });
}

// Lost sessions and persons have a null connection, so they don't match a real peer.
std::shared_ptr<Session> Room::Find(const std::shared_ptr<Peer>& peer) const {
  auto found = std::ranges::find(sessions, peer, &Session::Connection);
  return found == sessions.end() ? nullptr : *found;
}

std::vector<Session*> Room::Others(const Session& session) const {
  std::vector<Session*> others;
  for (auto& other : sessions)
    if (other.get() != &session && other->isInside && other->Where() == session.Where()) others.push_back(other.get());
  return others;
}

void Room::OnFrame(const std::shared_ptr<Peer>& peer, const Frame& frame) try {
  // Comes before `Accept`, so an ignored frame isn't counted as read and can be accepted when it
  // is sent again.
  if (orders.isSilent) return;
  Payload payload(std::make_shared<const Bytes>(frame.payload), 0);
  auto session = Find(peer);
  // This holds for each frame until the peer has a session, so a refused client can try again on
  // the same connection.
  if (!session) return OnFirstFrame(peer, frame, payload);
  if (session->Accept(frame)) Dispatch(session, payload);
} catch (const Tavi::DamagedPacket&) {
  peer->Close();
}

void Room::OnFirstFrame(const std::shared_ptr<Peer>& peer, const Frame& frame, const Payload& payload) {
  // A string that is absent from the packet reads as null and becomes an empty token.
  auto text = [](const flatbuffers::String* value) { return value ? value->str() : ""; };
  if (orders.hangsUp) return peer->Close();
  peer->SetPieceSize(orders.pieceSize);
  switch (PacketCode(Tavi::ReadPacketCode(payload))) {
    case PacketCode::UserConnectVerifyClient:
      return Enter(peer, frame, payload, text(Tavi::Body<Packet::UserConnectVerifyClient>(payload)->AccessToken()));
    case PacketCode::UserChatConnectVerifyClient:
      return Enter(peer, frame, payload, text(Tavi::Body<Packet::UserChatConnectVerifyClient>(payload)->AccessToken()));
    case PacketCode::UserReconnectClient: {
      auto request = Tavi::Body<Packet::UserReconnectClient>(payload);
      return Reconnect(peer, text(request->AccessToken()), request->LastSeqIndex());
    }
    default:
      return Refuse(*peer);
  }
}

void Room::Enter(const std::shared_ptr<Peer>& peer, const Frame& frame, const Payload& payload,
                 const std::string& token) {
  auto* ticket = accounts.Find(token);
  if (!ticket) return Refuse(*peer);
  auto session = std::make_shared<Session>(token, *ticket);
  Join(session);
  session->Open(peer);
  // A new session expects frame 1. The packet that opened it is then answered like all others, by
  // the handler set for its code.
  if (session->Accept(frame)) Dispatch(session, payload);
}

// A player has only one session. The new one is added before the old one leaves, since a match ends when nobody is left
// in it.
void Room::Join(const std::shared_ptr<Session>& session) {
  // A copy, because `Leave` erases from `sessions` during the loop. It is made before the new
  // session is added, so that this one doesn't leave too.
  auto before = sessions;
  sessions.push_back(session);
  for (auto& old : before)
    if (old->UserIndex() == session->UserIndex()) Leave(old);
}

void Room::Reconnect(const std::shared_ptr<Peer>& peer, const std::string& token, int readByClient) {
  auto found = std::ranges::find(sessions, token, &Session::Token);
  // Persons have an empty token, so without the first check an empty token could take over one of
  // them.
  if (token.empty() || found == sessions.end() || orders.refusesReconnection) return Refuse(*peer);
  auto session = *found;
  // The client may be back before the end of its old connection is noticed. Once the session has
  // let go of the old peer, the late `OnClosed` finds no session and does no harm to the new
  // connection.
  if (!session->IsLost()) Lose(*session);
  auto reply =
      Tavi::BuildPacket([&](auto& builder) { return Packet::CreateUserReconnectServer(builder, session->LastRead()); });
  // Goes directly to the peer, so it takes no number of the session and isn't kept. If 9 frames
  // were written and the client has read 7, it receives this reply, then 8 and 9.
  peer->Send(Encode({1, session->LastRead(), reply}));
  session->Resume(peer, readByClient);
}

// Sends frame number 1, which clients accept at any time.
void Room::Refuse(Peer& peer) {
  auto refusal = Tavi::BuildPacket([](auto& builder) {
    return Packet::CreateUserErrorCloseServerNotify(builder, Packet::PacketErrorCode::ReconnectFail);
  });
  peer.Send(Encode({1, 0, refusal}));
}

void Room::Dispatch(const std::shared_ptr<Session>& session, const Payload& payload) {
  // Holds the session by shared pointer, so a late answer can run even after the player has left.
  auto answer = [=, this] {
    Answer(*session, payload);
    accounts.Save();  // before the answer is sent, which only happens after this task
  };
  // While a delay is set, `ignoreNext` isn't looked at. `refuseNext` is, since `Answer` checks it
  // when the delay is over.
  if (orders.delay) {
    After(orders.delay, answer);
  } else if (Tavi::ReadPacketCode(payload) == orders.ignoreNext) {
    orders.ignoreNext = 0;
    // Only one answer is held: another ignored packet replaces it.
    ignored = answer;
  } else {
    answer();
  }
}

// Refuses packets for which no refusal is set.
static void TurnAway(Session&, const Payload&) { throw std::runtime_error("a test wants a refusal"); }

void Room::Answer(Session& session, const Payload& payload) {
  int code = Tavi::ReadPacketCode(payload);
  if (code == orders.refuseNext) {
    orders.refuseNext = 0;
    auto refusal = refusals.find(code);
    // `TurnAway` throws inside `Try`, so a packet without its own refusal sends the player to the
    // title.
    return Try(refusal != refusals.end() ? refusal->second : TurnAway, session, payload);
  }
  if (auto found = answers.find(code); found != answers.end()) return Try(found->second, session, payload);
  // `insert` reports success only the first time, so each code is logged once.
  if (unanswered.insert(code).second)
    Engine::Log::Warning(std::string("The local server has no answer to ") + Tavi::PacketName(code));
}

static void SendToTitle(Session& session) {
  // Unlike `Refuse`, this goes through the session, so the notice is numbered and is sent again
  // after a lost connection.
  session.Send(
      [](auto& builder) { return Packet::CreateUserErrorCloseServerNotify(builder, Packet::PacketErrorCode::None); });
}

// If the answer throws, the player is sent to the title: without any reply, their input would stay blocked.
void Room::Try(const Handler& answer, Session& session, const Payload& payload) try {
  // Listeners run only if this returns, and they also run after a refusal that doesn't throw. An
  // exception from a listener is handled like one from the answer.
  answer(session, payload);
  auto [first, last] = listeners.equal_range(Tavi::ReadPacketCode(payload));
  for (auto listener = first; listener != last; ++listener) listener->second(session, payload);
} catch (const Tavi::DamagedPacket&) {
  // The connection may have ended before a delayed answer runs, and persons have none.
  if (auto& peer = session.Connection()) peer->Close();
} catch (const std::exception& error) {
  Engine::Log::Warning("The local server turns a player away: " + std::string(error.what()));
  SendToTitle(session);
}

void Room::AnswerIgnored() {
  // Emptied before the call, so a second call does nothing.
  if (auto answer = std::exchange(ignored, nullptr)) answer();
}

void Room::SetInside(Session& session) {
  // Set before the actions run, so that they already find the player inside.
  session.isInside = true;
  for (auto& action : enterActions) action(session);
}

void Room::Lose(Session& session) {
  // Done first, so that whatever the actions send to this session is kept for later. The session
  // stays in `sessions`.
  session.Open(nullptr);
  for (auto& action : lostActions) action(session);
}

void Room::Leave(std::shared_ptr<Session> session) {
  // The parameter is a copy that keeps the session alive after it is erased. If it has left
  // already, nothing happens, so the leave actions run once.
  if (!std::erase(sessions, session)) return;
  // Fetched now because `Lose` clears it.
  auto peer = session->Connection();
  // After a timeout the lost actions have run already, so they are skipped here.
  if (!session->IsLost()) Lose(*session);
  for (auto& action : leaveActions) action(*session);
  if (peer) peer->Close();
}

void Room::OnClosed(const std::shared_ptr<Peer>& peer) {
  auto session = Find(peer);
  if (!session) return;
  Lose(*session);
  // `Resume` disposes of this timer. The weak pointer keeps a session that has left otherwise from
  // living on until the timer fires.
  session->patience = After(orders.patience, [this, weak = std::weak_ptr(session)] {
    if (auto gone = weak.lock()) Leave(gone);
  });
}

void Room::DropConnections() {
  // No session is erased here, so clients can still restore theirs.
  for (auto& session : sessions)
    if (auto& peer = session->Connection()) peer->Close();
}

void Room::SendAllToTitle() {
  for (auto& session : sessions) SendToTitle(*session);
}

void Room::SetReachable(bool value) {
  // Closed first, so that a dropped client can't come straight back in.
  listener.SetOpen(value);
  if (!value) DropConnections();
}

}  // namespace Server
