#pragma once
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

namespace Engine {

// Files made of files. An object {"from": "Parts/Chat", ...} is the one of that file, named by its key or from the
// folder of its own, and says only what differs: components meet by class, children by name, all else key by key. What
// meets nothing is added. "colors": {"#2F6BFF": "#FF7A59"} paints the part anew. `name` is where the text lies: a key
// of the catalog or a path.
nlohmann::json ParseWithParts(std::string_view text, const std::string& name);

}  // namespace Engine
