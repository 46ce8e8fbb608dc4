#pragma once
#include "core/localization_manager.h"

namespace Game {

// Chooses English or Korean: what the player has selected, otherwise the device's language.
class LocalizationStrategy : public Tavi::ILocalizationStrategy {
 public:
  Tavi::LanguageIsoCode selectedLanguageCode() override;
  Engine::Observable<std::shared_ptr<const Tavi::StringTable>> LoadString(Tavi::LanguageIsoCode code,
                                                                          bool local) override;
  // Also remembers the choice for later starts.
  Tavi::LanguageIsoCode Select(Tavi::LanguageIsoCode newCode) override;

 private:
  Tavi::LanguageIsoCode selected = Tavi::LanguageIsoCode::None;
};

}  // namespace Game
