// Feeds damaged pictures and drawing messages to the drawing code. A message that it refuses mustn't change the page.
#include <fuzzer/FuzzedDataProvider.h>

#include <algorithm>
#include <cstdlib>

#include "core/data_compress_helper.h"
#include "engine/app.h"
#include "engine/log.h"
#include "engine/render/texture.h"
#include "rules/drawing/drawing.h"

using Game::Drawing;
using Game::DrawingMessage;

// Some messages get correctly compressed points, since damaged ones already fail at the decompression.
static DrawingMessage NextMessage(FuzzedDataProvider& data) {
  DrawingMessage message{
      .Type = Game::DrawingCommandType(data.ConsumeIntegral<std::int8_t>()),
      .Color = data.ConsumeIntegral<Game::Ink>(),
      .Radius = data.ConsumeFloatingPointInRange<float>(-1, 3),  // possible sizes, and some beyond them
      .RandomIndex = data.ConsumeIntegral<int>(),
  };
  bool isPacked = data.ConsumeBool();
  message.PosList = data.ConsumeBytes<std::uint8_t>(data.ConsumeIntegralInRange<std::size_t>(0, 256));
  if (isPacked) message.PosList = Tavi::DataCompressHelper::Compress(message.PosList);
  return message;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size) {
  Engine::Log::SetEnabled(false);
  static Engine::App app;
  Drawing drawing(7);
  drawing.Page().FillData({bytes, size});
  FuzzedDataProvider data(bytes, size);
  while (data.remaining_bytes()) {
    auto now = drawing.Page().Texture()->Bytes();
    std::vector before(now.begin(), now.end());
    if (!drawing.Simulate(NextMessage(data)) && !std::ranges::equal(before, now)) std::abort();
  }
  return 0;
}
