/*
 * Picks the language through a strategy, loads its fonts and texts, and answers lookups with a
 * fallback where something is missing. The loading methods are deferred: nothing runs before a
 * subscription. `Init` has to run first, as it supplies the strategy that the others call.
 */
#include "core/localization_manager.h"

#include <nlohmann/json.hpp>

#include "core/config.h"
#include "engine/application.h"
#include "engine/json_fields.h"
#include "engine/log.h"

namespace Engine {

// Lets the asset loader build a font table from JSON. Malformed text makes the parser throw.
template <>
std::shared_ptr<const Tavi::LocalizationFont> DecodeAsset(const std::string& bytes, const std::string&) {
  auto table = std::make_shared<Tavi::LocalizationFont>();
  ReadJson(nlohmann::json::parse(bytes), FieldsOf(*table));
  return table;
}

}  // namespace Engine

namespace Tavi {

using Engine::Observable;
using Engine::Unit;

LanguageIsoCode LocalizationStrategyDefault::selectedLanguageCode() {
  auto& language = Engine::Application::Current().Culture();
  Engine::Log::Info("LocalizationStrategyDefault.Get2LetterISOCodeFromSystemLanguage : " + language);
  // Every culture other than exactly "ko" leads to English.
  return language == "ko" ? LanguageIsoCode::KO : LanguageIsoCode::EN;
}

Observable<std::shared_ptr<const StringTable>> LocalizationStrategyDefault::LoadString(LanguageIsoCode, bool) {
  // With no table, `GetString` returns the keys themselves.
  return Observable<std::shared_ptr<const StringTable>>::Return(nullptr);
}

// The result points into this table, so it's only valid as long as the table lives. Loading the
// fonts again may release it.
const FontStyle* LocalizationFont::GetFont(std::string_view key) const {
  for (auto& style : fonts)
    if (style.Key == key) return &style;
  return nullptr;
}

Observable<Unit> LocalizationManager::Init(std::shared_ptr<ILocalizationStrategy> newStrategy) {
  return Observable<Unit>::Defer([this, newStrategy] {
    strategy = newStrategy ? newStrategy : std::make_shared<LocalizationStrategyDefault>();
    // Must be set before the fonts are loaded, because the code decides which language folder is
    // tried.
    code = strategy->selectedLanguageCode();
    return LoadFont().Then([this] { return LoadString(true); });
  });
}

Observable<Unit> LocalizationManager::LoadString(bool local) {
  return Observable<Unit>::Defer([this, local] {
    return strategy->LoadString(code, local).Map([this](const std::shared_ptr<const StringTable>& table) {
      // Replaced only once loading has succeeded, so the earlier texts stay usable until then.
      strings = table;
      return Unit();
    });
  });
}

Observable<Unit> LocalizationManager::LoadFont() {
  return Observable<Unit>::Defer([this] {
    return LoadAsset<LocalizationFont>(Config::FontDefaultPath).Map([this](const auto& table) {
      font = table;
      return Unit();
    });
  });
}

Observable<Unit> LocalizationManager::Refresh(LanguageIsoCode newCode) {
  return Observable<Unit>::Defer([this, newCode] {
    // Keeps the strategy's answer, which may differ from the requested language.
    if (newCode != code) code = strategy->Select(newCode);
    return Observable<Unit>::Return({});
  });
}

std::string LocalizationManager::ToLocalizedPath(const std::string& path) const {
  // Indexed by the language code, so the order must match `LanguageIsoCode`.
  static constexpr const char* folders[] = {"", "en", "ko"};
  if (code == LanguageIsoCode::None) return path;
  auto slash = path.rfind('/');
  auto folder = slash == path.npos ? "" : path.substr(0, slash);
  return folder + "/" + folders[int(code)] + "/" + path.substr(slash == path.npos ? 0 : slash + 1);
}

// Languages other than Korean, including None, get the English rules.
std::shared_ptr<const IInputValidator> LocalizationManager::GetInputValidatorName(int minLength, int maxLength) const {
  if (code == LanguageIsoCode::KO) return std::make_shared<InputValidatorNameKO>(minLength, maxLength);
  return std::make_shared<InputValidatorNameEN>(minLength, maxLength);
}

std::string LocalizationManager::GetString(const std::string& key) const {
  if (key.empty()) return "Empty";
  if (!strings) return key;
  auto found = strings->find(key);
  // An empty translation counts as missing, so the key shows up instead of a blank.
  return found == strings->end() || found->second.empty() ? key : found->second;
}

}  // namespace Tavi
