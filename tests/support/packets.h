#pragma once
#include "net/packet.h"

// A packet as it would come from a server.
template <class F>
auto Received(F build) {
  auto bytes = std::make_shared<const std::vector<std::uint8_t>>(Tavi::BuildPacket(build));
  return Tavi::Body<Tavi::BodyBuiltBy<F>>(Tavi::Payload(bytes, 0));
}
