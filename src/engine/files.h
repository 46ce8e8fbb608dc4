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
// The same for data that can't be replaced. Keeps the previous version as `FileBefore(path)`, and only renames the new
// one once its content is on the disk. So at least one of them is whole, even if the power fails.
void WriteLastingFile(const std::filesystem::path& path, std::string_view content);
std::filesystem::path FileBefore(std::filesystem::path path);

// Text without the byte-order mark that some editors put first.
std::string WithoutByteOrderMark(std::string text);

}  // namespace Engine
