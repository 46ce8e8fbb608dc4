#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// None when it doesn't exist or can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

// Beside the old file, then renamed: a full disk or a killed app leaves the old one whole. Throws a std::system_error
// when it fails.
void WriteFile(const std::filesystem::path& path, std::string_view content);
// The same for what can't be had again: it is on the disk when this returns, whatever happens to the power, and the
// file before it stays beside it.
void WriteLastingFile(const std::filesystem::path& path, std::string_view content);
std::filesystem::path FileBefore(std::filesystem::path path);

// Text without the byte-order mark that some editors put first.
std::string WithoutByteOrderMark(std::string text);

}  // namespace Engine
