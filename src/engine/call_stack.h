#pragma once
#include <string>

namespace Engine {

// The names of the running functions, one per line, without the innermost `skip`.
std::string CallStack(int skip = 0);

}  // namespace Engine
