#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/maths.h"
#include "engine/screen.h"

struct SDL_Window;

namespace Engine {

// Letters and digits are their own ASCII code, in lower case.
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
  Composition,  // a syllable that isn't whole yet
  Resize,
  Pause,
  Resume,
  Quit
};

// What the devices report, for the input layer to make sense of.
struct WindowEvent {
  WindowEventKind kind;
  Vector2 position{};  // pixels of the window from the bottom left; the turn of a wheel; the new size
  int button = 0;      // 0 is the primary one
  long long finger = 0;
  Key key = Key::None;
  bool repeated = false;  // by a key held down
  std::string text{};
};

struct WindowSettings {
  std::string title{};
  int width = 1280, height = 720;
  bool offscreen = false;  // needs no display
};

// The one window, with what is needed to draw in it.
class Window {
 public:
  explicit Window(const WindowSettings& settings = {});
  ~Window();
  Window(const Window&) = delete;

  // In pixels.
  Vector2 Size() const;
  // What to draw into: 0, but on iPhones SDL has made a frame buffer of its own.
  unsigned FrameBuffer() const { return unsigned(frameBuffer); }
  void Swap();
  std::vector<WindowEvent> TakeEvents();
  // Whoever types gets a phone's keyboard, and text events; none for nobody.
  void SetTypist(const void* value);
  // Pixels to the inch; 0 when the display doesn't say.
  float Dpi() const;
  ScreenOrientation Orientation() const;
  // What is free of notches, as shares of the window.
  Rect SafeArea() const;
  // True once after a phone has taken the graphics card away: all that was copied there is lost.
  bool TakeContextLoss() { return std::exchange(hasLostContext, false); }

 private:
  void Close();
  // Whether it belongs to whoever types now.
  bool IsTheirs(const WindowEvent& event);

  SDL_Window* window = nullptr;
  void* context = nullptr;
  int frameBuffer = 0, colorBuffer = 0;
  bool hasLostContext = false;
  const void* typist = nullptr;
  std::string composed, leftOver;  // a syllable that isn't whole yet, and the one that the typist before left open
  std::vector<WindowEvent> held;   // the keys that end a syllable are reported before it is whole
};

}  // namespace Engine
