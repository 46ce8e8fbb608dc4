#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace Tavi {

// Loads scenes from files, to look at them without the game. The assets that they name come from the content folder.
void LoadSceneFiles(const std::filesystem::path& contentFolder, const std::vector<std::string>& files);

}  // namespace Tavi
