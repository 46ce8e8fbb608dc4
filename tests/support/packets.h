#pragma once
#include <vector>

#include "net/packet.h"

// Builds a packet and reads it, as if a server had sent it.
template <class F>
auto Received(F build) {
  auto bytes = std::make_shared<const std::vector<std::uint8_t>>(Tavi::BuildPacket(build));
  return Tavi::Body<Tavi::BodyBuiltBy<F>>(Tavi::Payload(bytes, 0));
}

// Removes all packets of type T from `told`, and returns them.
template <class T>
std::vector<std::shared_ptr<const T>> TakeAll(std::vector<Tavi::Payload>& told) {
  std::vector<std::shared_ptr<const T>> wanted;
  std::erase_if(told, [&](auto& payload) {
    bool isWanted = Tavi::ReadPacketCode(payload) == Tavi::PacketCodeOf<T>();
    if (isWanted) wanted.push_back(Tavi::Body<T>(payload));
    return isWanted;
  });
  return wanted;
}

inline void Tell(std::vector<Tavi::Payload>& told, std::vector<std::uint8_t> packet) {
  told.emplace_back(std::make_shared<const std::vector<std::uint8_t>>(std::move(packet)), 0);
}
