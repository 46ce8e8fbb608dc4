#pragma once
#include "engine/maths.h"

namespace Engine {

enum class ScreenOrientation { Portrait = 1, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

// The display, and the resolution that the game draws in. Screen points and canvas world space are pixels of that
// resolution, from the bottom left.
class Screen {
 public:
  static Screen& Current();

  int Width() const { return width; }
  int Height() const { return height; }
  Vector2 Size() const { return {float(width), float(height)}; }
  void SetResolution(int newWidth, int newHeight);

  // The size of the window in its own pixels. Setting it also sets the resolution.
  int DisplayWidth() const { return displayWidth; }
  int DisplayHeight() const { return displayHeight; }
  void SetDisplaySize(int newWidth, int newHeight);
  // Convert points between the window's own pixels and the resolution.
  Vector2 FromWindow(Vector2 point) const { return point * Size() / DisplaySize(); }
  Vector2 ToWindow(Vector2 point) const { return point * DisplaySize() / Size(); }

  // The area without notches and rounded corners, in pixels of the resolution. By default, this is the whole screen.
  Rect SafeArea() const;
  // `shares` are relative to the screen, from 0 to 1.
  void SetSafeArea(const Rect& shares) { safeArea = shares; }

  float Dpi() const { return dpi; }
  void SetDpi(float value) { dpi = value; }
  ScreenOrientation Orientation() const { return orientation; }
  void SetOrientation(ScreenOrientation value) { orientation = value; }
  // Frames per second; 0 for as many as the display shows.
  int TargetFrameRate() const { return targetFrameRate; }
  void SetTargetFrameRate(int value) { targetFrameRate = value; }

 private:
  Vector2 DisplaySize() const { return {float(displayWidth), float(displayHeight)}; }

  int width = 1280, height = 720, displayWidth = 1280, displayHeight = 720, targetFrameRate = 0;
  Rect safeArea{{0, 0}, {1, 1}};
  float dpi = 160;
  ScreenOrientation orientation = ScreenOrientation::LandscapeLeft;
};

}  // namespace Engine
