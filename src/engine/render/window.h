#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/maths.h"
#include "engine/render/late_syllables.h"
#include "engine/screen.h"

struct SDL_Window;

namespace Engine {

// Letters and digits have their ASCII code, in lower case.
enum class Key : int {
  None = 0,
  Backspace = 8,
  Tab = 9,
  Enter = 13,
  Escape = 27,
  Space = 32,
  Delete = 127,
  Left = 256,
  Right,
  Up,
  Down,
  Home,
  End,
  Shift,
  Control,
  Alt,
  Other
};

enum class WindowEventKind {
  PointerDown,
  PointerUp,
  PointerMove,
  Wheel,
  TouchDown,
  TouchUp,
  TouchMove,
  KeyDown,
  KeyUp,
  Text,
  Composition,  // an unfinished syllable, as when typing Korean
  Resize,
  Pause,
  Resume,
  Quit
};

// An event from a device or the system. `InputEvents` passes it on to `Input` and `EventSystem`.
struct WindowEvent {
  WindowEventKind kind;
  Vector2 position{};  // in pixels from the bottom left; or how far a wheel was turned; or the new size
  int button = 0;      // 0 is the primary one
  long long finger = 0;
  Key key = Key::None;
  bool repeated = false;  // the key is held down
  std::string text{};
};

struct WindowSettings {
  std::string title{};
  int width = 1280, height = 720;
  bool offscreen = false;  // needs no display
};

// The game's window, with the OpenGL context to draw in it.
class Window {
 public:
  explicit Window(const WindowSettings& settings = {});
  ~Window();
  Window(const Window&) = delete;

  // In pixels.
  Vector2 Size() const;
  // The frame buffer that the window shows. It is 0, except on iPhones, where SDL makes one of its own.
  unsigned FrameBuffer() const { return unsigned(frameBuffer); }
  void Swap();
  std::vector<WindowEvent> TakeEvents();
  // Tells the window which object the player types into, or null. Opens or closes a phone's keyboard.
  void SetTypist(const void* value);
  // Pixels per inch, or 0 if the display doesn't say.
  float Dpi() const;
  ScreenOrientation Orientation() const;
  // The part of the window that is free of notches, as shares of its size.
  Rect SafeArea() const;
  // True once after a phone has lost the OpenGL context, and with it everything that was copied to the graphics card.
  bool TakeContextLoss() { return std::exchange(hasLostContext, false); }

 private:
  void Close();

  SDL_Window* window = nullptr;
  void* context = nullptr;
  int frameBuffer = 0, colorBuffer = 0;
  bool hasLostContext = false;
  const void* typist = nullptr;
  LateSyllables syllables;
};

}  // namespace Engine
