#pragma once
#include <string>

#include "engine/component.h"

namespace Tavi {

struct FontKey : Engine::Record {
  FIELDS(Engine::Record, Name)
  std::string Name;
};

// Gives the text beside it the font that the language has for a key.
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
// What is typed, and what stands in the field before.
class LocalizedInputFieldUI : public Engine::Component {
 public:
  FIELDS(Engine::Component, fontKey)
  void OnStart() override;

 private:
  FontKey fontKey;
};

// A label, or a control with one, whose text never changes.
class LocalizedTextUIStatic : public Engine::Component {
 public:
  FIELDS(Engine::Component, stringKey)

  const std::string& StringKey() const { return stringKey; }
  // Once; the component's start does it otherwise.
  void SetupText();
  void OnStart() override { SetupText(); }

 private:
  std::string stringKey;
  bool textSetted = false;
};

}  // namespace Tavi
