#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/fields.h"

namespace Tavi {

// One object and all that it holds, as a whole MS-NRBF message. A field without an address is a text that is null.
std::string WriteNrbf(std::string_view className, const std::vector<Engine::Field>& fields);

}  // namespace Tavi
