/*
 * Makes readable captions from field names, and puts widgets that were created for fields into
 * columns on their owner.
 */
#include "engine/canvas/theme.h"

#include <cctype>

#include "engine/canvas/stack.h"
#include "engine/rect_transform.h"
#include "engine/scene_object.h"

namespace Engine {

std::string Theme::CaptionOf(std::string_view fieldName) {
  static constexpr std::string_view kinds[] = {"button", "text", "toggle", "image", "panel", "inputField", "label"};
  // A kind is only cut off before a capital: "buttonStart" becomes "Start", but "textual" stays
  // whole.
  for (auto kind : kinds)
    if (fieldName.size() > kind.size() && fieldName.starts_with(kind) && std::isupper(fieldName[kind.size()])) {
      fieldName.remove_prefix(kind.size());
      break;
    }
  std::string caption;
  for (char c : fieldName) {
    // Each capital starts a new word, so "startURL" becomes "Start U R L".
    if (std::isupper(c) && !caption.empty() && caption.back() != ' ') caption += ' ';
    caption += caption.empty() ? char(std::toupper(c)) : c;
  }
  return caption;
}

void Theme::Arrange(SceneObject& owner, const std::vector<SceneObject*>& made) {
  bool onCanvas = false;
  for (auto* object : made) onCanvas |= object->Rect() != nullptr;
  // An owner that already has a layout group keeps its own arrangement.
  if (!onCanvas || owner.Get<LayoutGroup>()) return;
  if (owner.Children().size() != made.size()) return;  // other children come from a file, which lays out all of them
  if (!owner.Rect()) owner.Add<RectTransform>().Stretch();
  auto& columns = owner.Add<ColumnLayout>();
  columns.paddingMin = columns.paddingMax = {Margin, Margin};
  columns.spacing = {Margin, Gap};
}

}  // namespace Engine
