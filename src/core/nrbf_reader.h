#pragma once
#include <nlohmann/json_fwd.hpp>
#include <string_view>

namespace Tavi {

// The object that an MS-NRBF message holds, as a tree: enumerations are numbers, and members that are null are left
// out. Knows the records that save files need; throws on others and on damaged messages.
nlohmann::json ReadNrbf(std::string_view message);

}  // namespace Tavi
