/*
 * Turns log categories into tags at the front of messages and back, and keeps which categories are
 * on.
 */
#include "core/log_category.h"

#include <atomic>

#include "engine/preferences.h"

namespace Tavi::Analysis {

static constexpr const char* names[] = {"None", "Default", "TCP", "Web", "Resolution", "Trace"};
// Read by every thread that logs.
static std::atomic<int> state = 31;

// None is -1, so the index is one higher: TCP is 1 and takes names[2].
std::string TagOf(LogCategory category) { return std::string("[[") + names[int(category) + 1] + "]] "; }

std::optional<LogCategory> CategoryOf(std::string_view message) {
  if (!message.starts_with("[[")) return std::nullopt;
  for (int i = 0; i < int(LogCategory::Max); ++i) {
    auto tag = TagOf(LogCategory(i));
    // Without its last space, the tag also matches a message that ends right after it.
    tag.pop_back();
    if (message.starts_with(tag)) return LogCategory(i);
  }
  return std::nullopt;
}

void LogCategoryRepository::Load() { state = Engine::Preferences::Current().GetInt("LogCategoryState", 31); }
// Category n is bit n. The default 31 has bits 0 to 4 set, so Default to Trace are all on.
bool LogCategoryRepository::Has(LogCategory category) { return state >> int(category) & 1; }

}  // namespace Tavi::Analysis
