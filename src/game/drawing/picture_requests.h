// Requests for drawings and the gallery, to the world server and to the store of images.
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

// Saves a picture in a slot of the gallery. False if the server didn't take it.
Engine::Observable<bool> PictureSaveClient(int index, std::vector<std::uint8_t> thumbnail,
                                           std::vector<std::uint8_t> image);
// `index` is the gallery picture that the drawing begins with, or -1. With the same seed, those who watch see the same
// spray.
Engine::Observable<bool> PictureDrawingStartClient(int index, int randomSeed);
// Doesn't block the input, since the player is already drawing on.
Engine::Observable<bool> PictureDrawingClient(const DrawingMessage& message);

// How another player's drawing began, or empty if they aren't drawing.
struct DrawingLook {
  int randomSeed, loadIndex;
};
Engine::Observable<std::optional<DrawingLook>> PictureDrawingLookStartClient(int targetUserIndex);
// All changes to that player's drawing after the message with this index.
Engine::Observable<std::vector<DrawingMessage>> PictureDrawingLookClient(int targetUserIndex, int lastSequenceIndex);

std::string PictureUrl(int userIndex, int index);
// Downloads the picture again each time, since it may have changed.
Engine::Observable<std::vector<std::uint8_t>> PictureLoadClientURL(const std::string& url);
// The thumbnail of one of the player's own pictures.
Engine::Observable<std::shared_ptr<Engine::Texture>> ThumbnailLoadClient(int index);

}  // namespace PacketHandlerWorld
}  // namespace Game
