/*
 * Turns the gestures of a test into input events, and finds their targets by name in the current
 * scenes. An event takes effect when a frame runs, so gestures run frames between their events,
 * while HoldKey and ReleaseKey leave that to the caller. The app is made current before each
 * search or event, because scenes and input belong to whichever app is current.
 */
#include "support/player.h"

#include <gtest/gtest.h>

#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/canvas/text.h"
#include "engine/input/played_events.h"
#include "engine/rect_transform.h"
#include "engine/scene.h"

using namespace Engine;

using Played::Touch;

static SceneObject* FindBelow(SceneObject& tree, const std::string& name) {
  // An inactive object hides everything below it, so its children aren't searched.
  if (!tree.IsActive()) return nullptr;
  if (tree.Name() == name) return &tree;
  for (auto* child : tree.Children())
    if (auto* found = FindBelow(*child, name)) return found;
  return nullptr;
}

SceneObject* Player::Part::Find(const std::string& name) const {
  player.app.MakeCurrent();
  if (within.empty()) return Scenes::Current().FindByName(name);
  auto* part = Scenes::Current().FindByName(within);
  return part ? FindBelow(*part, name) : nullptr;
}

SceneObject& Player::Part::See(const std::string& name) const {
  auto* object = Find(name);
  if (!object) throw std::runtime_error("the player doesn't see " + within + " " + name);
  return *object;
}

std::string Player::Part::Read(const std::string& name) const {
  // An object without text gives an empty string, but a missing object throws.
  auto* text = See(name).GetInTree<Text>(true);
  return text ? text->GetText() : "";
}

SceneObject* Player::Part::FindTappable(const std::string& name) const {
  player.app.MakeCurrent();
  if (within.empty()) return Played::FindTappable(name);
  auto* part = Scenes::Current().FindByName(within);
  return part ? Played::FindTappable(name, part) : nullptr;
}

void Player::Part::Tap(const std::string& name) const {
  // Called for its exception: a missing object is reported as such, and a failure after this means
  // that it is covered.
  See(name);
  auto* object = FindTappable(name);
  if (!object) throw std::runtime_error("something lies over " + name);
  player.TapAt(object->Rect()->WorldRect().Center());
}

void Player::TapAt(Vector2 point) {
  app.MakeCurrent();
  Touch(WindowEventKind::TouchDown, point);
  // The press gets a frame of its own before the release.
  Frame();
  Touch(WindowEventKind::TouchUp, point);
  Frame();
}

void Player::Drag(Vector2 from, Vector2 to, int steps, double rest) {
  app.MakeCurrent();
  Touch(WindowEventKind::TouchDown, from);
  Frame();
  if (rest > 0) Pass(rest);
  for (int i = 1; i <= steps; ++i) {
    // With 8 steps, the fourth move is halfway and the eighth exactly at `to`.
    Touch(WindowEventKind::TouchMove, from + (to - from) * (float(i) / float(steps)));
    Frame();
  }
  Touch(WindowEventKind::TouchUp, to);
  Frame();
}

void Player::Pinch(Vector2 middle, float from, float to, int steps) {
  app.MakeCurrent();
  auto post = [&](WindowEventKind kind, float distance) {
    // Both fingers move before the frame runs. A distance of 100 puts them 50 to the left and
    // right of the middle.
    for (int finger : {0, 1}) Touch(kind, middle + Vector2{finger ? distance / 2 : -distance / 2, 0}, finger);
    Frame();
  };
  post(WindowEventKind::TouchDown, from);
  for (int i = 1; i <= steps; ++i) post(WindowEventKind::TouchMove, Lerp(from, to, float(i) / float(steps)));
  post(WindowEventKind::TouchUp, to);
}

void Player::TurnWheel(float steps) {
  app.MakeCurrent();
  InputEvents::Current().Post({.kind = WindowEventKind::Wheel, .position = {0, steps}});
  Frame();
}

void Player::Type(const std::string& text) {
  app.MakeCurrent();
  Played::Type(text);
  Frame();
}

void Player::PressKey(Key key) {
  app.MakeCurrent();
  // Both events fall into the same frame, unlike those of HoldKey and ReleaseKey.
  Played::Press(WindowEventKind::KeyDown, key);
  Played::Press(WindowEventKind::KeyUp, key);
  Frame();
}

void Player::HoldKey(char key) {
  app.MakeCurrent();
  Played::Press(WindowEventKind::KeyDown, Key(key));
}
void Player::ReleaseKey(char key) {
  app.MakeCurrent();
  Played::Press(WindowEventKind::KeyUp, Key(key));
}

// This is real time, not game time. A full wait of 30 seconds runs about 900 frames, and so sleeps
// for at least 0.18 seconds.
void Player::GiveThreadsTime() { std::this_thread::sleep_for(std::chrono::microseconds(200)); }
