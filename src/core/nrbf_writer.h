#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/fields.h"

namespace Tavi {

// Writes an object with everything in it as an MS-NRBF message. A field without an address becomes a null string.
std::string WriteNrbf(std::string_view className, const std::vector<Engine::Field>& fields);

}  // namespace Tavi
