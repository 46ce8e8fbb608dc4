/*
 * Translates a drawing message to and from the FlatBuffers table that travels over the network,
 * field by field.
 */
#include "rules/drawing/drawing_message.h"

#include "net/schema/drawing.h"

namespace Game {

DrawingMessage DrawingMessage::Read(const Packet::PictureDrawingInfo& info) {
  DrawingMessage message{DrawingCommandType(info.Type()), info.Color(), info.Radius(), info.RandomIndex(), {}};
  if (auto* bytes = info.PosList()) message.PosList.assign(bytes->begin(), bytes->end());
  return message;
}

flatbuffers::Offset<Packet::PictureDrawingInfo> DrawingMessage::Write(Tavi::PacketBuilder& builder) const {
  // An empty list goes out as a single zero byte, so it is read back as {0}, not as empty.
  auto bytes = builder.CreateVector(PosList.empty() ? std::vector<std::uint8_t>{0} : PosList);
  return Packet::CreatePictureDrawingInfo(builder, std::int8_t(Type), Color, Radius, RandomIndex, bytes);
}

}  // namespace Game
