/*
 * Picks the language and loads its texts. The language comes from `selected`, then from the stored
 * preference, then from the device. `LoadString` reads one table after the other into a single
 * `StringTable` and hands it out when the last one is done.
 */
#include "game/data/design/localization_strategy.h"

#include <stdexcept>

#include "engine/application.h"
#include "engine/preferences.h"
#include "rules/design/design_table.h"

namespace Game {

using Engine::Observable;
using Engine::Unit;
using Tavi::LanguageIsoCode;
using Tavi::StringTable;

static constexpr const char* Preference = "Language";

LanguageIsoCode LocalizationStrategy::selectedLanguageCode() {
  if (selected != LanguageIsoCode::None) return selected;
  auto stored = LanguageIsoCode(Engine::Preferences::Current().GetInt(Preference));
  if (stored == LanguageIsoCode::EN || stored == LanguageIsoCode::KO) return selected = stored;
  // This result isn't kept in `selected`, so the device is asked again at the next call.
  return Engine::Application::Current().Culture() == "ko" ? LanguageIsoCode::KO : LanguageIsoCode::EN;
}

LanguageIsoCode LocalizationStrategy::Select(LanguageIsoCode newCode) {
  // This compares with `selected`, not with the language in use, so confirming the device's
  // language for the first time still stores it.
  if (newCode != selected) {
    selected = newCode;
    Engine::Preferences::Current().SetInt(Preference, int(newCode));
  }
  return selected;
}

static Observable<Unit> LoadTexts(const std::string& name, const std::shared_ptr<StringTable>& texts,
                                  LanguageIsoCode code, bool local) {
  return DesignManager::LoadDesignCsv(
      name,
      [=](const Tavi::CsvParser& table) {
        auto* column = code == LanguageIsoCode::KO ? "KO" : "EN";
        for (int row = 1; row < table.RowCount(); ++row) {
          // All tables share one set of keys, so a key of "ui_string" that comes up again in
          // "item_string" ends in the exception below.
          auto key = table.GetString(row, "string_key");
          if (!texts->emplace(key, table.GetStringUnEscape(row, column)).second)
            throw std::runtime_error("the text " + key + " occurs twice");
        }
      },
      local);
}

Observable<std::shared_ptr<const StringTable>> LocalizationStrategy::LoadString(LanguageIsoCode code, bool local) {
  return Observable<std::shared_ptr<const StringTable>>::Defer([=] {
    // Each subscription gets a new table; otherwise a second load would meet its own keys as
    // duplicates.
    auto texts = std::make_shared<StringTable>();
    // A `local` load ends after this table, any other goes on with eight more.
    auto loading = LoadTexts("system_string", texts, code, local);
    if (!local)
      for (auto* name : {"ui_string", "furniture_string", "item_string", "description_string", "dialogue_string",
                         "social_ani_string", "costume_string", "land_address_string"})
        loading = loading.Then([=] { return LoadTexts(name, texts, code, false); });
    return loading.Map([texts] { return std::shared_ptr<const StringTable>(texts); });
  });
}

}  // namespace Game
