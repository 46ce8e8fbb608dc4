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

bool Player::Sees(const std::string& name) { return Scenes::Current().FindByName(name) != nullptr; }

SceneObject& Player::See(const std::string& name) {
  auto* object = Scenes::Current().FindByName(name);
  if (!object) throw std::runtime_error("the player doesn't see " + name);
  return *object;
}

std::string Player::Read(const std::string& name) {
  auto* text = See(name).GetInTree<Text>(true);
  return text ? text->GetText() : "";
}

void Player::Tap(const std::string& name) { TapAt(See(name).Rect()->WorldRect().Center()); }

void Player::TapAt(Vector2 point) {
  Touch(WindowEventKind::TouchDown, point);
  Frame();
  Touch(WindowEventKind::TouchUp, point);
  Frame();
}

void Player::Drag(Vector2 from, Vector2 to, int steps) {
  Touch(WindowEventKind::TouchDown, from);
  Frame();
  for (int i = 1; i <= steps; ++i) {
    Touch(WindowEventKind::TouchMove, from + (to - from) * (float(i) / float(steps)));
    Frame();
  }
  Touch(WindowEventKind::TouchUp, to);
  Frame();
}

void Player::Pinch(Vector2 middle, float from, float to, int steps) {
  auto post = [&](WindowEventKind kind, float distance) {
    for (int finger : {0, 1}) Touch(kind, middle + Vector2{finger ? distance / 2 : -distance / 2, 0}, finger);
    Frame();
  };
  post(WindowEventKind::TouchDown, from);
  for (int i = 1; i <= steps; ++i) post(WindowEventKind::TouchMove, Lerp(from, to, float(i) / float(steps)));
  post(WindowEventKind::TouchUp, to);
}

void Player::TurnWheel(float steps) {
  Touch(WindowEventKind::Wheel, {0, steps});
  Frame();
}

void Player::Type(const std::string& text) {
  Played::Type(text);
  Frame();
}

void Player::PressKey(Key key) {
  Played::Press(WindowEventKind::KeyDown, key);
  Played::Press(WindowEventKind::KeyUp, key);
  Frame();
}

void Player::HoldKey(char key) { Played::Press(WindowEventKind::KeyDown, Key(key)); }
void Player::ReleaseKey(char key) { Played::Press(WindowEventKind::KeyUp, Key(key)); }

void Player::GiveThreadsTime() { std::this_thread::sleep_for(std::chrono::microseconds(200)); }
