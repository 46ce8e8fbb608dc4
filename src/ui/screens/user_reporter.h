#pragma once
#include "core/category_log_handler.h"
#include "core/singletons.h"

namespace Game {

// Hands errors that the log has met to whoever asks the player about them.
class Reporter : public Tavi::PersistentSingleton<Reporter>, public Tavi::Analysis::IReporter {
 public:
  void ShowPopup(const std::string& message, const std::string& callStack) override;
};

}  // namespace Game
