#pragma once
#include <filesystem>
#include <map>
#include <optional>
#include <string>

#include "engine/files.h"

namespace Engine {

// The player's files on this device. If the device is full, they stay in memory until there is room for them.
class SavedFiles {
 public:
  using Writer = void (*)(const std::filesystem::path& path, std::string_view content);

  static SavedFiles& Current();
  SavedFiles();

  // Creates the file's folder, too. Throws a std::system_error when it fails. Then it tries again every 10 seconds,
  // when the player leaves the app or returns, and once more when the app ends.
  void Write(const std::filesystem::path& path, std::string content, Writer write = WriteLastingFile);
  // The newest content, even if it isn't on the disk yet. Returns nothing if the file doesn't exist or can't be read.
  std::optional<std::string> Read(const std::filesystem::path& path) const;
  // Whether all files are on the disk.
  bool AreWritten() const { return waiting.empty(); }

 private:
  struct Waiting {
    std::string content;
    Writer write;
    std::optional<std::string> onDisk;  // what it is to replace
  };
  void TryAgain();

  std::map<std::filesystem::path, Waiting> waiting;
};

}  // namespace Engine
