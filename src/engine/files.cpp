/*
 * Reads and writes whole files. Both writers let WriteBeside put the content into a neighbour
 * ending in ".new" and then rename it to the target's name, which replaces an old file there in
 * one step. WriteLastingFile also waits for the disk and moves the old version aside first.
 */
#include "engine/files.h"

#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <fstream>
#include <memory>
#include <system_error>

namespace Engine {

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  if (!file || std::filesystem::is_directory(path)) return std::nullopt;
  std::string content(std::size_t(file.tellg()), '\0');
  file.seekg(0).read(content.data(), std::streamsize(content.size()));
  content.resize(std::size_t(file.gcount()));
  return content;
}

static std::filesystem::path WriteBeside(std::filesystem::path path, std::string_view content, bool toDisk) {
  auto name = path.filename().string();
  path += ".new";
  std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "wb"), &std::fclose);
  // fwrite may only fill a buffer, so a full disk can show up as late as the flush, and fsync only
  // covers what has been flushed.
  bool written = file && std::fwrite(content.data(), 1, content.size(), file.get()) == content.size() &&
                 std::fflush(file.get()) == 0 && (!toDisk || ::fsync(::fileno(file.get())) == 0);
  if (written) return path;
  // Takes errno before unlink can overwrite it.
  std::system_error failure(errno, std::generic_category(), "can't write " + name);
  if (file) ::unlink(path.c_str());  // half a file would take room from smaller ones
  throw failure;
}

void WriteFile(const std::filesystem::path& path, std::string_view content) {
  std::filesystem::rename(WriteBeside(path, content, false), path);
}

void WriteLastingFile(const std::filesystem::path& path, std::string_view content) {
  auto written = WriteBeside(path, content, true);
  // Between these renames nothing is at `path`, but the old version and the finished new one both
  // exist under other names.
  if (std::filesystem::exists(path)) std::filesystem::rename(path, FileBefore(path));
  std::filesystem::rename(written, path);
}

std::filesystem::path FileBefore(std::filesystem::path path) { return path += ".before"; }

std::string WithoutByteOrderMark(std::string text) {
  if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
  return text;
}

}  // namespace Engine
