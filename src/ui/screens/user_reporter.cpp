#include "ui/screens/user_reporter.h"

namespace Game {

void Reporter::ShowPopup(const std::string&, const std::string&) {}

}  // namespace Game
