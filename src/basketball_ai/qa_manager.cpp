/*
 * Appends messages, stripped of their colouring, to files in a log folder below the app's data
 * folder.
 */
#include "basketball_ai/qa_manager.h"

#include <fstream>

#include "core/value_ex.h"
#include "engine/application.h"

namespace Game {

void QAManager::WriteLogFile(const std::string& filename, const std::string& message) const {
  if (!LogFile.Value()) return;
  auto folder = Engine::Application::Current().DataFolder() / "log";
  std::filesystem::create_directories(folder);
  // Opened anew for each message; no line break is added.
  std::ofstream(folder / filename, std::ios::app) << Tavi::ValueEx::RemoveColoring(message);
}

}  // namespace Game
