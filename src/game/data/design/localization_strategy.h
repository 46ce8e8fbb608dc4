#pragma once
#include "core/localization_manager.h"

namespace Game {

// English or Korean: the player's choice, else the device's language.
class LocalizationStrategy : public Tavi::ILocalizationStrategy {
 public:
  Tavi::LanguageIsoCode selectedLanguageCode() override;
  Engine::Observable<std::shared_ptr<const Tavi::StringTable>> LoadString(Tavi::LanguageIsoCode code,
                                                                          bool local) override;
  // Remembers the choice for later starts too.
  Tavi::LanguageIsoCode Select(Tavi::LanguageIsoCode newCode) override;

 private:
  Tavi::LanguageIsoCode selected = Tavi::LanguageIsoCode::None;
};

}  // namespace Game
