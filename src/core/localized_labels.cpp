/*
 * Looks up fonts and strings in the LocalizationManager by key and puts them on the text
 * components of the object, at the start or when asked. A font that isn't found leaves the text as
 * it is.
 */
#include "core/localized_labels.h"

#include "core/localization_manager.h"
#include "engine/canvas/text.h"
#include "engine/scene_object.h"
#include "engine/world/world_text.h"

namespace Tavi {

void LocalizedBase::OnStart() {
  auto* style = LocalizationManager::Instance().GetFont(fontKey.Name);
  auto* label = Object().GetInTree<Engine::Text>();
  if (!style || !label) return;
  // An empty part of the style keeps what the label already has.
  if (!style->Font.empty()) label->SetFont(style->Font);
  if (!style->FontMaterial.empty()) label->fontMaterial = style->FontMaterial;
}

void LocalizedBase::SetFontKey(const FontKey& key) {
  if (fontKey.Name == key.Name) return;
  fontKey = key;
  OnStart();
}

void LocalizedInputFieldUI::OnStart() {
  auto* style = LocalizationManager::Instance().GetFont(fontKey.Name);
  if (!style || style->Font.empty()) return;
  for (auto* label : Object().GetAllInTree<Engine::Text>()) label->SetFont(style->Font);
}

void LocalizedTextUIStatic::SetupText() {
  if (textSetted) return;
  // Set before the lookup, so the start does nothing after an early call.
  textSetted = true;
  auto text = LocalizationManager::Instance().GetString(stringKey);
  if (auto* label = Object().GetInTree<Engine::Text>()) label->SetText(text);
  if (auto* sign = Object().Get<Engine::WorldText>()) sign->text = text;
}

}  // namespace Tavi
