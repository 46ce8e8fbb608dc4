#pragma once
#include <filesystem>
#include <vector>

#include "tools/pictures/picture.h"

// Every picture that tools/pictures/*.json describe, and one of the model of each item and building in the tables.
std::vector<Picture> ReadPictureList();
std::vector<Picture> ReadPictures(const std::filesystem::path& file);
