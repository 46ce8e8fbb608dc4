#pragma once
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

namespace Engine {

// Reads a file that may be made of others. An object {"from": "Parts/Chat", ...} takes over the object in that file,
// and only says what differs. Components are matched by class, children by name, and everything else by key. Whatever
// has no match is added. "colors": {"#2F6BFF": "#FF7A59"} replaces colours of the object that was taken over.
//
// `name` is where the text lies: a key of the catalog or a path. Parts are named by their key, or relative to the
// folder of the file that uses them.
nlohmann::json ParseWithParts(std::string_view text, const std::string& name);

}  // namespace Engine
