#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace Tavi::Analysis {

enum class LogCategory { None = -1, Default, TCP, Web, Resolution, Trace, Max };

// The text that marks a message of the category, such as "[[TCP]] ".
std::string TagOf(LogCategory category);
// The category whose tag a message begins with.
std::optional<LogCategory> CategoryOf(std::string_view message);

// Which categories reach the console: a bit for each, from the preference "LogCategoryState".
class LogCategoryRepository {
 public:
  static void Load();
  static bool Has(LogCategory category);
};

}  // namespace Tavi::Analysis
