#pragma once
#include <cstdint>
#include <vector>

#include "net/packet.h"
#include "rules/drawing/drawing_page.h"

namespace Packet {
struct PictureDrawingInfo;
}

namespace Game {

enum class DrawingCommandType : std::int8_t {
  None,
  BrushOne,
  BrushStart,
  BrushContinue,
  BrushEnd,
  Painter,
  EraserOne,
  EraserStart,
  EraserContinue,
  EraserEnd,
  SprayOne,
  SprayStart,
  SprayContinue,
  SprayEnd,
  Undo,
  Redo,
  Reset
};

// A change to a picture, or a part of a long stroke, as it is sent to the players who watch.
struct DrawingMessage {
  // A stroke whose packed points take more bytes is sent in parts.
  static constexpr std::size_t MaxBytes = 17'920;

  DrawingCommandType Type = DrawingCommandType::None;
  Ink Color = 0;
  float Radius = 1;  // the tool's relative size, not a length
  int RandomIndex = 0;
  std::vector<std::uint8_t> PosList{0};

  static DrawingMessage Read(const Packet::PictureDrawingInfo& info);
  flatbuffers::Offset<Packet::PictureDrawingInfo> Write(Tavi::PacketBuilder& builder) const;
};

}  // namespace Game
