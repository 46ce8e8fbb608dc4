#include "engine/render/late_syllables.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/render/window.h"

namespace Engine {

std::vector<WindowEvent> LateSyllables::Sort(std::vector<WindowEvent> events) {
  std::vector<WindowEvent> sorted;
  auto release = [&] { std::ranges::move(std::exchange(held, {}), std::back_inserter(sorted)); };
  bool isByKey = false;
  for (auto& event : events) {
    bool wasComposing = !composed.empty();
    if (!IsTheirs(event)) continue;
    bool isKey = event.kind == WindowEventKind::KeyDown && event.key < Key::Shift;
    bool isHeld = wasComposing && (isKey || (isByKey && event.kind == WindowEventKind::Text));
    isByKey = isKey;
    if (!wasComposing && !composed.empty()) release();
    (isHeld ? held : sorted).push_back(std::move(event));
  }
  if (composed.empty()) release();
  return sorted;
}

bool LateSyllables::LeaveField() {
  if (composed.empty()) return false;
  leftOver = std::exchange(composed, "");
  held.clear();
  return true;
}

// An unfinished syllable that is left behind in another field is still reported as text later. The field already
// contains the syllable, so that text is dropped.
bool LateSyllables::IsTheirs(const WindowEvent& event) {
  if (event.kind == WindowEventKind::Composition) {
    composed = event.text;
    if (!composed.empty()) leftOver.clear();
  }
  return event.kind != WindowEventKind::Text || event.text != std::exchange(leftOver, "");
}

}  // namespace Engine
