#include "server/room.h"

#include <algorithm>
#include <asio/steady_timer.hpp>
#include <chrono>

#include "net/schema/connection.h"
#include "net/schema/packet.h"
#include "net/schema/social.h"
#include "server/io_thread.h"

namespace Server {

using Packet::PacketCode;
using Tavi::Payload;

Room::Room(IoThread& io, std::uint16_t port, Accounts& accounts)
    : io(io),
      accounts(accounts),
      listener(io, port,
               {[this](const std::shared_ptr<Peer>& peer, Frame frame) { OnFrame(peer, frame); },
                [this](const std::shared_ptr<Peer>& peer) { OnClosed(peer); }}) {
  On<Packet::UserHeartBeatClient>([](Session& session, const Packet::UserHeartBeatClient&) {
    session.Send([](auto& builder) { return Packet::CreateUserHeartBeatServer(builder); });
  });
}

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
  if (orders.isSilent) return;
  Payload payload(std::make_shared<const Bytes>(frame.payload), 0);
  auto session = Find(peer);
  if (!session) return OnFirstFrame(peer, frame, payload);
  if (session->Accept(frame)) Dispatch(session, payload);
} catch (const Tavi::DamagedPacket&) {
  peer->Close();
}

void Room::OnFirstFrame(const std::shared_ptr<Peer>& peer, const Frame& frame, const Payload& payload) {
  auto text = [](const flatbuffers::String* value) { return value ? value->str() : ""; };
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
  auto before = sessions;
  for (auto& old : before)
    if (old->UserIndex() == ticket->account->userIndex) Leave(old);
  auto session = std::make_shared<Session>(token, *ticket);
  sessions.push_back(session);
  session->Open(peer);
  if (session->Accept(frame)) Dispatch(session, payload);
}

void Room::Reconnect(const std::shared_ptr<Peer>& peer, const std::string& token, int readByClient) {
  auto found = std::ranges::find(sessions, token, &Session::Token);
  if (found == sessions.end() || orders.refusesReconnection) return Refuse(*peer);
  auto reply = Tavi::BuildPacket(
      [&](auto& builder) { return Packet::CreateUserReconnectServer(builder, (*found)->LastRead()); });
  peer->Send(Encode({1, (*found)->LastRead(), reply}));
  (*found)->Resume(peer, readByClient);
}

// Its number must be one that every client takes.
void Room::Refuse(Peer& peer) {
  auto refusal = Tavi::BuildPacket([](auto& builder) {
    return Packet::CreateUserErrorCloseServerNotify(builder, Packet::PacketErrorCode::ReconnectFail);
  });
  peer.Send(Encode({1, 0, refusal}));
}

void Room::Dispatch(const std::shared_ptr<Session>& session, const Payload& payload) {
  int code = Tavi::ReadPacketCode(payload);
  auto found = answers.find(code);
  if (found == answers.end()) return;
  auto answer = [=] { found->second(*session, payload); };
  if (code != orders.ignoreNext) return answer();
  orders.ignoreNext = 0;
  ignored = answer;
}

void Room::AnswerIgnored() {
  if (auto answer = std::exchange(ignored, nullptr)) answer();
}

void Room::SetInside(Session& session) {
  session.isInside = true;
  for (auto& action : enterActions) action(session);
}

void Room::Leave(const std::shared_ptr<Session>& session) {
  if (!std::erase(sessions, session)) return;
  for (auto& action : leaveActions) action(*session);
  session->Close();
}

void Room::OnClosed(const std::shared_ptr<Peer>& peer) {
  auto session = Find(peer);
  if (!session) return;
  session->Open(nullptr);
  auto timer = std::make_shared<asio::steady_timer>(io.Context(), orders.patience);
  timer->async_wait([this, timer, session](asio::error_code) {
    if (!session->Connection()) Leave(session);
  });
}

void Room::DropConnections() {
  for (auto& session : sessions) session->Close();
}

}  // namespace Server
