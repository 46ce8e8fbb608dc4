#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// None when it doesn't exist or can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

// Beside the old file, then renamed: a full disk or a killed app leaves the old one whole. Throws when it fails.
void WriteFile(const std::filesystem::path& path, std::string_view content);

// Text without the byte-order mark that some editors put first.
std::string WithoutByteOrderMark(std::string text);

}  // namespace Engine
