#pragma once
#include <string>

#include "engine/component.h"

namespace Tavi {

struct FontKey : Engine::Record {
  FIELDS(Engine::Record, Name)
  std::string Name;
};

// Gives the text in its object the font that the present language has for `fontKey`.
class LocalizedBase : public Engine::Component {
 public:
  FIELDS(Engine::Component, fontKey)

  void SetFontKey(const FontKey& key);
  void OnStart() override;

 protected:
  FontKey fontKey;
};

class LocalizedTextUI : public LocalizedBase {
 public:
  FIELDS(LocalizedBase)
};
class LocalizedText3D : public LocalizedBase {
 public:
  FIELDS(LocalizedBase)
};
// Sets the font of an input field, for the typed text and for the placeholder.
class LocalizedInputFieldUI : public Engine::Component {
 public:
  FIELDS(Engine::Component, fontKey)
  void OnStart() override;

 private:
  FontKey fontKey;
};

// Fills a label, or a control with a label, with a text that never changes.
class LocalizedTextUIStatic : public Engine::Component {
 public:
  FIELDS(Engine::Component, stringKey)

  const std::string& StringKey() const { return stringKey; }
  // Sets the text now, for callers that can't wait for the component's start.
  void SetupText();
  void OnStart() override { SetupText(); }

 private:
  std::string stringKey;
  bool textSetted = false;
};

}  // namespace Tavi
