#pragma once
#include <string>

namespace Engine {

// The functions that are running, a line each, without the innermost `skip`.
std::string CallStack(int skip = 0);

}  // namespace Engine
