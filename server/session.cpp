/*
 * Numbers outgoing frames from 1 and keeps them in `unread` until the client confirms them, so
 * that `Resume` can send the rest again.
 */
#include "server/session.h"

#include <utility>

namespace Server {

void Session::SendPayload(Bytes payload) {
  int sequence = ++lastWritten;
  auto& frame = unread[sequence] = Encode({sequence, lastRead, std::move(payload)});
  // `losesNext` is only used up while there is a connection. The frame stays in `unread` either
  // way.
  if (peer && !std::exchange(losesNext, false)) peer->Send(frame);
}

bool Session::Accept(const Frame& frame) {
  if (frame.sequence != lastRead + 1) return false;
  lastRead = frame.sequence;
  // An ack of 7 covers all frames up to 7, so 8 is kept.
  unread.erase(unread.begin(), unread.upper_bound(frame.ack));
  return true;
}

void Session::Resume(std::shared_ptr<Peer> newPeer, int readByClient) {
  patience.Dispose();
  peer = std::move(newPeer);
  unread.erase(unread.begin(), unread.upper_bound(readByClient));
  for (auto& [sequence, frame] : unread) peer->Send(frame);
}

}  // namespace Server
