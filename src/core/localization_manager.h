#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/asset_catalog_manager.h"
#include "core/input_validator.h"
#include "core/singletons.h"
#include "engine/assets/assets.h"
#include "engine/text_format.h"

namespace Tavi {

enum class LanguageIsoCode { None, EN, KO, Max };

using StringTable = std::map<std::string, std::string, std::less<>>;

// Chooses the language and supplies its texts.
class ILocalizationStrategy {
 public:
  virtual ~ILocalizationStrategy() = default;
  virtual LanguageIsoCode selectedLanguageCode() = 0;
  // With `local`, loads only what ships with the app, since there is nothing else before the first download.
  virtual Engine::Observable<std::shared_ptr<const StringTable>> LoadString(LanguageIsoCode code, bool local) = 0;
  virtual LanguageIsoCode Select(LanguageIsoCode newCode) = 0;
};

// Follows the system's language and has no texts.
class LocalizationStrategyDefault : public ILocalizationStrategy {
 public:
  LanguageIsoCode selectedLanguageCode() override;
  Engine::Observable<std::shared_ptr<const StringTable>> LoadString(LanguageIsoCode code, bool local) override;
  LanguageIsoCode Select(LanguageIsoCode newCode) override { return newCode; }
};

struct FontStyle : Engine::Record {
  FIELDS(Engine::Record, Key, Font, FontMaterial)
  std::string Key, Font, FontMaterial;
};

struct LocalizationFont : Engine::Record {
  FIELDS(Engine::Record, fonts)
  std::vector<FontStyle> fonts;

  const FontStyle* GetFont(std::string_view key) const;
};

// All texts and language-dependent assets of the game.
class LocalizationManager : public PersistentSingleton<LocalizationManager> {
 public:
  Engine::Observable<Engine::Unit> Init(std::shared_ptr<ILocalizationStrategy> strategy);
  Engine::Observable<Engine::Unit> LoadString(bool local);
  Engine::Observable<Engine::Unit> LoadFont();
  // Changes the language, but loads no texts: the restart that follows does that.
  Engine::Observable<Engine::Unit> Refresh(LanguageIsoCode newCode);

  // "folder/ko/file" for "folder/file".
  std::string ToLocalizedPath(const std::string& path) const;
  template <class T>
  Engine::Observable<std::shared_ptr<const T>> LoadAsset(const std::string& path) {
    auto own = ToLocalizedPath(path);
    return Engine::Assets::Load<T>(AssetCatalogManager::Instance().IsExistsAddress(own) ? own : path);
  }

  // Returns the key itself if the text is missing.
  std::string GetString(const std::string& key) const;
  template <class... A>
  std::string GetStringFormat(const std::string& key, const A&... arguments) const {
    return Engine::Format(GetString(key), arguments...);
  }
  bool HasString(const std::string& key) const { return strings && strings->contains(key); }
  // The rules for names in the present language.
  std::shared_ptr<const IInputValidator> GetInputValidatorName(int minLength, int maxLength) const;
  const FontStyle* GetFont(std::string_view key) const { return font ? font->GetFont(key) : nullptr; }

  ILocalizationStrategy* Strategy() const { return strategy.get(); }
  LanguageIsoCode Code() const { return code; }

 private:
  std::shared_ptr<ILocalizationStrategy> strategy;
  LanguageIsoCode code = LanguageIsoCode::None;
  std::shared_ptr<const LocalizationFont> font;
  std::shared_ptr<const StringTable> strings;
};

}  // namespace Tavi
