/*
 * Keeps settings as a map of texts, which is read from a JSON file at the first access and written
 * as a whole after a change. Numbers pass through the text methods. Damaged content and failed
 * writes end in a warning, and the game goes on with the values in memory.
 */
#include "engine/preferences.h"

#include <nlohmann/json.hpp>

#include "engine/application.h"
#include "engine/class_wide.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/saved_files.h"

namespace Engine {

Preferences& Preferences::Current() { return ClassWide<Preferences>(); }

static std::filesystem::path File() { return Application::Current().DataFolder() / "preferences.json"; }

void Preferences::Load() {
  if (loaded) return;
  // Set before reading, so that an absent or damaged file isn't read again at every access.
  loaded = true;
  auto text = ReadFile(File());
  if (!text) return;
  try {
    nlohmann::json::parse(*text).get_to(values);
  } catch (const nlohmann::json::exception& error) {
    Log::Warning(std::string("preferences are damaged and start anew: ") + error.what());
  }
}

void Preferences::Save() {
  if (Application::Current().DataFolder().empty()) return;
  try {
    // Invalid UTF-8 is replaced, where the default setting would throw.
    auto text = nlohmann::json(values).dump(1, ' ', false, nlohmann::json::error_handler_t::replace);
    SavedFiles::Current().Write(File(), std::move(text), WriteFile);
  } catch (const std::exception& error) {
    Log::Warning(std::string("preferences are not stored: ") + error.what());
  }
}

std::string Preferences::GetText(std::string_view key, std::string otherwise) {
  Load();
  auto found = values.find(key);
  return found == values.end() ? std::move(otherwise) : found->second;
}

int Preferences::GetInt(std::string_view key, int otherwise) {
  try {
    return std::stoi(GetText(key, std::to_string(otherwise)));
  } catch (const std::exception&) {
    // Reached if the text doesn't begin with a number or the number doesn't fit an int.
    return otherwise;
  }
}

void Preferences::SetText(std::string_view key, std::string value) {
  Load();
  auto& stored = values[std::string(key)];
  // A new key starts with an empty text, so an empty value can't tell whether the key was there
  // before. It is saved in any case.
  if (stored == value && !value.empty()) return;
  stored = std::move(value);
  Save();
}

void Preferences::SetInt(std::string_view key, int value) { SetText(key, std::to_string(value)); }

void Preferences::Remove(std::string_view key) {
  Load();
  auto found = values.find(key);
  if (found == values.end()) return;
  values.erase(found);
  Save();
}

}  // namespace Engine
