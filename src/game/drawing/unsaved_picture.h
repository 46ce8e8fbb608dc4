// What the player has drawn and not yet saved. It stays on the device, whatever becomes of the line, the battery or the
// game, and is there again on the next board that begins from the same place of the gallery, or from none.
#pragma once
#include <cstdint>
#include <span>
#include <vector>

namespace Game::UnsavedPicture {

void Keep(int imageIndex, std::span<const std::uint8_t> png);
void Forget(int imageIndex);
// Empty when there is none.
std::vector<std::uint8_t> Load(int imageIndex);

}  // namespace Game::UnsavedPicture
