/*
 * Writes files and keeps the content in memory, by path, when a write fails with a system error.
 * `Write` takes a path off that map on success and puts it there on failure, `Read` prefers the
 * map to the disk, and `TryAgain` sends what is waiting through `Write` again.
 */
#include "engine/saved_files.h"

#include <system_error>
#include <utility>

#include "engine/app.h"
#include "engine/application.h"
#include "engine/timers.h"

namespace Engine {

namespace fs = std::filesystem;

SavedFiles& SavedFiles::Current() { return ClassWide<SavedFiles>(); }

SavedFiles::SavedFiles() {
  auto& app = App::Current();
  Every(10, TimeKind::Real).Subscribe([this] { TryAgain(); }).AddTo(app);
  Application::Current().PauseChanged().Subscribe([this] { TryAgain(); }).AddTo(app);
  Subscription([this] { TryAgain(); }).AddTo(app);
}

void SavedFiles::Write(const fs::path& path, std::string content, Writer write) try {
  fs::create_directories(path.parent_path());
  write(path, content);
  waiting.erase(path);
} catch (const std::system_error&) {
  // Remembers what the disk holds now, so that `TryAgain` can tell whether the file has changed
  // since and then drop this content.
  waiting[path] = {std::move(content), write, ReadFile(path)};
  throw;
}

std::optional<std::string> SavedFiles::Read(const fs::path& path) const {
  auto found = waiting.find(path);
  return found == waiting.end() ? ReadFile(path) : found->second.content;
}

void SavedFiles::TryAgain() {
  // Empties the map first, since `Write` puts files that fail again back into it during the loop.
  for (auto& [path, file] : std::exchange(waiting, {})) {
    // Another app may have written something newer meanwhile, or removed the whole folder.
    if (ReadFile(path) != file.onDisk || !fs::exists(Application::Current().DataFolder())) continue;
    try {
      Write(path, std::move(file.content), file.write);
    } catch (const std::system_error&) {
      // It waits again.
    }
  }
}

}  // namespace Engine
