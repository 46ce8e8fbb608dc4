#pragma once
#include <string>

#include "engine/canvas/event_system.h"
#include "engine/input_events.h"
#include "engine/scene_object.h"
#include "support/test_app.h"

// A player who taps, drags and types on a device. Objects on the screen are found by their names.
class Player : public TestApp {
 public:
  // Everything below one object, for names that several screens use: game.On("UIMainMenu").Tap("buttonClose").
  class Part {
   public:
    Part(Player& player, std::string within) : player(player), within(std::move(within)) {}

    // The active object with that name. Throws if there is none, which fails the test.
    Engine::SceneObject& See(const std::string& name) const;
    bool Sees(const std::string& name) const { return Find(name); }
    std::string Read(const std::string& name) const;
    // Whether the object is there, and nothing covers it.
    bool CanTap(const std::string& name) const { return FindTappable(name); }
    // Throws if the object is missing or covered, which fails the test.
    void Tap(const std::string& name) const;

   private:
    Engine::SceneObject* Find(const std::string& name) const;
    Engine::SceneObject* FindTappable(const std::string& name) const;

    Player& player;
    std::string within;
  };
  Part On(const std::string& screen) { return Part(*this, screen); }

  Engine::SceneObject& See(const std::string& name) { return On("").See(name); }
  bool Sees(const std::string& name) { return On("").Sees(name); }
  std::string Read(const std::string& name) { return On("").Read(name); }
  bool CanTap(const std::string& name) { return On("").CanTap(name); }
  void Tap(const std::string& name) { On("").Tap(name); }
  void TapAt(Engine::Vector2 point);
  // Before the finger moves, it rests for `rest` seconds.
  void Drag(Engine::Vector2 from, Engine::Vector2 to, int steps = 8, double rest = 0);
  // Two fingers move until they are `to` pixels apart, instead of `from`.
  void Pinch(Engine::Vector2 middle, float from, float to, int steps = 8);
  void TurnWheel(float steps);
  void Type(const std::string& text);
  void PressBackKey() { PressKey(Engine::Key::Escape); }
  void PressKey(Engine::Key key);
  void HoldKey(char key);
  void ReleaseKey(char key);

  // Runs frames until the condition holds, with some real time for other threads. Returns false after `seconds` of game
  // time.
  template <class F>
  bool WaitUntil(F condition, double seconds = 30) {
    for (double passed = 0; passed < seconds; passed += Step) {
      if (condition()) return true;
      Frame(Step);
      GiveThreadsTime();
    }
    return condition();
  }

 private:
  static constexpr double Step = 1.0 / 30;
  static void GiveThreadsTime();
};
