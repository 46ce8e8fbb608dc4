#pragma once
#include <string>

// Packs all pictures of a folder in content/remote into the sprite atlas that the game looks for.
void PackAtlas(const std::string& folder);
