/*
 * Holds the screen's resolution and display size, and converts the safe area to the units of
 * `Size()`.
 */
#include "engine/screen.h"

#include "engine/class_wide.h"

namespace Engine {

Screen& Screen::Current() { return ClassWide<Screen>(); }

void Screen::SetResolution(int newWidth, int newHeight) {
  width = newWidth;
  height = newHeight;
}

void Screen::SetDisplaySize(int newWidth, int newHeight) {
  displayWidth = newWidth;
  displayHeight = newHeight;
  // Replaces any resolution set earlier, so a custom one must be set after this.
  SetResolution(newWidth, newHeight);
}

Rect Screen::SafeArea() const {
  // The area is stored as fractions: a width of 0.5 at size 800 gives 400. Without a positive
  // size, the whole screen counts.
  if (safeArea.size.x <= 0 || safeArea.size.y <= 0) return {{0, 0}, Size()};
  return {safeArea.min * Size(), safeArea.size * Size()};
}

}  // namespace Engine
