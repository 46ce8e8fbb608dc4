#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace Tavi {

// Scenes to look at without a game. What they name lies in the content folder, as the asset store would serve it.
void LoadSceneFiles(const std::filesystem::path& contentFolder, const std::vector<std::string>& files);

}  // namespace Tavi
