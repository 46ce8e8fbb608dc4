#include "engine/render/window.h"

#include <GLES3/gl3.h>
#include <SDL.h>

#include <cstdlib>
#include <optional>
#include <stdexcept>
#include <string_view>

namespace Engine {

namespace {

bool HasDisplay() {
#if defined(__linux__) && !defined(__ANDROID__)
  return std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
#else
  return true;
#endif
}

// Starts SDL's video once for the whole process, since graphics drivers leak memory each time they are loaded.
bool Start(bool offscreen) {
  if (SDL_WasInit(SDL_INIT_VIDEO)) return true;
  SDL_SetHint(SDL_HINT_VIDEODRIVER, offscreen ? "offscreen" : "");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO)) return false;
  if (!SDL_GL_LoadLibrary(nullptr)) return true;
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  return false;
}

Key KeyOf(SDL_Keycode code) {
  switch (code) {
    case SDLK_AC_BACK:  // a phone's back key
      return Key::Escape;
    case SDLK_KP_ENTER:
      return Key::Enter;
    case SDLK_LEFT:
      return Key::Left;
    case SDLK_RIGHT:
      return Key::Right;
    case SDLK_UP:
      return Key::Up;
    case SDLK_DOWN:
      return Key::Down;
    case SDLK_HOME:
      return Key::Home;
    case SDLK_END:
      return Key::End;
    case SDLK_LSHIFT:
    case SDLK_RSHIFT:
      return Key::Shift;
    case SDLK_LCTRL:
    case SDLK_RCTRL:
      return Key::Control;
    case SDLK_LALT:
    case SDLK_RALT:
      return Key::Alt;
    default:
      return code > 0 && code < 128 ? Key(code) : Key::Other;
  }
}

// SDL counts from 1, and has the middle button before the right one.
int ButtonOf(int button) { return button == SDL_BUTTON_RIGHT ? 1 : button == SDL_BUTTON_MIDDLE ? 2 : button - 1; }

// Converts SDL's coordinates, which start at the top left and may have a larger unit than pixels, to pixels from the
// bottom left.
struct Pixels {
  Vector2 size, scale;

  Vector2 At(float x, float y) const { return {x * scale.x, size.y - y * scale.y}; }
};

std::optional<WindowEvent> PointerEvent(const SDL_Event& event, const Pixels& pixels) {
  using enum WindowEventKind;
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.which == SDL_TOUCH_MOUSEID) return {};
      return WindowEvent{.kind = event.type == SDL_MOUSEBUTTONDOWN ? PointerDown : PointerUp,
                         .position = pixels.At(float(event.button.x), float(event.button.y)),
                         .button = ButtonOf(event.button.button)};
    case SDL_MOUSEMOTION:
      if (event.motion.which == SDL_TOUCH_MOUSEID) return {};
      return WindowEvent{.kind = PointerMove, .position = pixels.At(float(event.motion.x), float(event.motion.y))};
    case SDL_MOUSEWHEEL:
      return WindowEvent{.kind = Wheel, .position = {event.wheel.preciseX, event.wheel.preciseY}};
    case SDL_FINGERDOWN:
    case SDL_FINGERUP:
    case SDL_FINGERMOTION:
      if (event.tfinger.touchId == SDL_MOUSE_TOUCHID) return {};  // phones report a mouse's clicks as touches, too
      return WindowEvent{.kind = event.type == SDL_FINGERDOWN ? TouchDown
                                 : event.type == SDL_FINGERUP ? TouchUp
                                                              : TouchMove,
                         .position = Vector2(event.tfinger.x, 1 - event.tfinger.y) * pixels.size,
                         .finger = event.tfinger.fingerId};
    default:
      return {};
  }
}

std::optional<WindowEvent> OtherEvent(const SDL_Event& event, const Pixels& pixels) {
  using enum WindowEventKind;
  switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return WindowEvent{.kind = event.type == SDL_KEYDOWN ? KeyDown : KeyUp,
                         .key = KeyOf(event.key.keysym.sym),
                         .repeated = event.key.repeat != 0};
    case SDL_TEXTINPUT:
      return WindowEvent{.kind = Text, .text = event.text.text};
    case SDL_TEXTEDITING:
      return WindowEvent{.kind = Composition, .text = event.edit.text};
    case SDL_WINDOWEVENT:
      if (event.window.event != SDL_WINDOWEVENT_SIZE_CHANGED) return {};
      return WindowEvent{.kind = Resize, .position = pixels.size};
    case SDL_APP_WILLENTERBACKGROUND:
      return WindowEvent{.kind = Pause};
    case SDL_APP_DIDENTERFOREGROUND:
      return WindowEvent{.kind = Resume};
    case SDL_QUIT:
      return WindowEvent{.kind = Quit};
    default:
      return {};
  }
}

}  // namespace

Window::Window(const WindowSettings& settings) {
  if (!settings.offscreen && !HasDisplay()) throw std::runtime_error("There is no display to open a window on.");
  if (!Start(settings.offscreen)) throw std::runtime_error(SDL_GetError());
  SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
  SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");  // otherwise, the back button closes the game
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  SDL_GL_SetAttribute(SDL_GL_RED_SIZE, 8);  // otherwise, phones may show only 65,536 colours
  unsigned flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, settings.width,
                            settings.height, flags);
  context = window ? SDL_GL_CreateContext(window) : nullptr;
  SDL_StopTextInput();
  if (!context) {
    std::string error = SDL_GetError();
    Close();
    throw std::runtime_error(error);
  }
  // A new context has the window's own buffers bound.
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &frameBuffer);
  glGetIntegerv(GL_RENDERBUFFER_BINDING, &colorBuffer);
}

Window::~Window() { Close(); }

void Window::Close() {
  if (context) SDL_GL_DeleteContext(context);
  if (window) SDL_DestroyWindow(window);
}

Vector2 Window::Size() const {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window, &width, &height);
  return {float(width), float(height)};
}

void Window::Swap() {
  glBindRenderbuffer(GL_RENDERBUFFER, unsigned(colorBuffer));  // on iPhones, SDL shows what is bound here
  SDL_GL_SwapWindow(window);
}

std::vector<WindowEvent> Window::TakeEvents() {
  std::vector<WindowEvent> events;
  SDL_Event event;
  SDL_PumpEvents();
  bool isKeyboardClosed = typist && !SDL_IsTextInputActive();
  while (SDL_PollEvent(&event)) {
    if (event.type == SDL_RENDER_DEVICE_RESET) {
      context = SDL_GL_GetCurrentContext();
      hasLostContext = true;
    }
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    Pixels pixels{Size(), Size() / Vector2(float(width), float(height))};
    auto taken = PointerEvent(event, pixels);
    if (!taken) taken = OtherEvent(event, pixels);
    if (taken) events.push_back(std::move(*taken));
  }
  events = syllables.Sort(std::move(events));
  // The player has closed the phone's keyboard. Escape ends the typing, since the keyboard would otherwise open again.
  if (isKeyboardClosed) events.insert(events.begin(), {.kind = WindowEventKind::KeyDown, .key = Key::Escape});
  return events;
}

float Window::Dpi() const {
  float dpi = 0;
  return SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), &dpi, nullptr, nullptr) ? 0 : dpi;
}

ScreenOrientation Window::Orientation() const {
  switch (SDL_GetDisplayOrientation(SDL_GetWindowDisplayIndex(window))) {
    case SDL_ORIENTATION_LANDSCAPE_FLIPPED:
      return ScreenOrientation::LandscapeRight;
    case SDL_ORIENTATION_PORTRAIT:
      return ScreenOrientation::Portrait;
    case SDL_ORIENTATION_PORTRAIT_FLIPPED:
      return ScreenOrientation::PortraitUpsideDown;
    default:
      return ScreenOrientation::LandscapeLeft;
  }
}

// Android keeps windows out of notches by itself. SDL doesn't know the notches of iPhones, but all long ones are alike:
// a notch at one end, for which screens leave room at both, and a bar to swipe at the bottom.
Rect Window::SafeArea() const {
  constexpr float Notch = 0.055f, Bar = 0.056f;
  Vector2 size = Size();
  bool isLongIPhone = std::string_view(SDL_GetPlatform()) == "iOS" && size.x > size.y * 2;
  if (!isLongIPhone) return {{0, 0}, {1, 1}};
  return {{Notch, Bar}, {1 - 2 * Notch, 1 - Bar}};
}

void Window::SetTypist(const void* value) {
  if (value != typist && syllables.LeaveField()) SDL_StopTextInput();
  typist = value;
  if (bool(typist) == bool(SDL_IsTextInputActive())) return;
  if (typist)
    SDL_StartTextInput();
  else
    SDL_StopTextInput();
}

}  // namespace Engine
