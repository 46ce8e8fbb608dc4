#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// Returns nothing if the file doesn't exist or can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

// Writes a new file and then renames it, so that the old one stays whole if the disk is full or the app is killed.
// Throws a std::system_error when it fails.
void WriteFile(const std::filesystem::path& path, std::string_view content);
// The same for data that can't be replaced. When this returns, the file is on the disk, even if the power fails. The
// previous version is kept as `FileBefore(path)`.
void WriteLastingFile(const std::filesystem::path& path, std::string_view content);
std::filesystem::path FileBefore(std::filesystem::path path);

// Text without the byte-order mark that some editors put first.
std::string WithoutByteOrderMark(std::string text);

}  // namespace Engine
