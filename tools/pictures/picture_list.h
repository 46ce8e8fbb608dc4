#pragma once
#include <filesystem>
#include <vector>

#include "tools/pictures/picture.h"

// All pictures that tools/pictures/*.json describe, and one for each item and building in the design tables.
std::vector<Picture> ReadPictureList();
std::vector<Picture> ReadPictures(const std::filesystem::path& file);
