// Pictures of the world connection and the image store.
#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/observable.h"

namespace Engine {
class Texture;
}

namespace Game {

struct DrawingMessage;

namespace PacketHandlerWorld {

// True once the server has the picture; then the gallery knows it too.
Engine::Observable<bool> PictureSaveClient(int index, std::vector<std::uint8_t> thumbnail,
                                           std::vector<std::uint8_t> image);
// The slot that the drawing begins from, or -1, and what the spray's chance begins with.
Engine::Observable<bool> PictureDrawingStartClient(int index, int randomSeed);
// Nobody waits for it: the next stroke has begun already.
Engine::Observable<bool> PictureDrawingClient(const DrawingMessage& message);

// How somebody's drawing began; none when they don't draw.
struct DrawingLook {
  int randomSeed, loadIndex;
};
Engine::Observable<std::optional<DrawingLook>> PictureDrawingLookStartClient(int targetUserIndex);
// All that they have done since.
Engine::Observable<std::vector<DrawingMessage>> PictureDrawingLookClient(int targetUserIndex, int lastSequenceIndex);

std::string PictureUrl(int userIndex, int index);
// Uncached, as it is now.
Engine::Observable<std::vector<std::uint8_t>> PictureLoadClientURL(const std::string& url);
// Of the player's own.
Engine::Observable<std::shared_ptr<Engine::Texture>> ThumbnailLoadClient(int index);

}  // namespace PacketHandlerWorld
}  // namespace Game
