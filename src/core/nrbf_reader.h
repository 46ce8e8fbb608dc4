#pragma once
#include <nlohmann/json_fwd.hpp>
#include <string_view>

namespace Tavi {

// Reads the object in an MS-NRBF message. Enumerations become numbers, and members that are null are left out. Throws
// on damaged messages, and on records that no save file needs.
nlohmann::json ReadNrbf(std::string_view message);

}  // namespace Tavi
