/*
 * Keeps each record in two forms: the live object in `states` and its JSON in `stored`. `Of`
 * creates the live one on first use and fills it through `Restore`, and `Write` copies the live
 * ones back.
 */
#include "server/states.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/json_fields.h"
#include "engine/log.h"

namespace Server {

States::States() : stored(std::make_shared<nlohmann::json>(nlohmann::json::object())) {}

// Throws if the data isn't a JSON object. Records that are already live don't change, so call this
// before their first `Of`.
void States::Read(const nlohmann::json& all) { *stored = all.get_ref<const nlohmann::json::object_t&>(); }

// A record that can't be read starts with its defaults. The damaged data is kept under another name.
void States::Restore(std::string_view name, const State& state) {
  auto found = stored->find(name);
  if (found == stored->end()) return;
  // A failed read may have filled some fields already, so the defaults are noted first and put
  // back afterwards.
  auto fresh = Engine::WriteJson(state.fields);
  try {
    Engine::ReadJson(*found, state.fields);
  } catch (const std::exception& error) {
    Engine::Log::Error("stored " + std::string(name) + ": " + error.what());
    Engine::ReadJson(fresh, state.fields);
    (*stored)[std::string(name) + ".damaged"] = *found;
  }
}

void* States::Checked(const State& state, Engine::TypeKey type) {
  // Records are found by name, so this check must come before `Of` casts the pointer.
  if (state.type != type) throw std::logic_error("two features keep a record of the same name");
  return state.record.get();
}

const nlohmann::json& States::Write() {
  if (isTouched)
    for (auto& [name, state] : states) (*stored)[std::string(name)] = Engine::WriteJson(state.fields);
  isTouched = false;
  return *stored;
}

}  // namespace Server
