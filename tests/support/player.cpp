#include "support/player.h"

#include <gtest/gtest.h>

#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/canvas/text.h"
#include "engine/input_events.h"
#include "engine/rect_transform.h"
#include "engine/scene.h"

using namespace Engine;

static void Post(WindowEventKind kind, Vector2 point, int finger = 0) {
  WindowEvent event{kind};
  event.finger = finger;
  event.position = point;
  InputEvents::Current().Post(event);
}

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
  Post(WindowEventKind::TouchDown, point);
  Frame();
  Post(WindowEventKind::TouchUp, point);
  Frame();
}

void Player::Drag(Vector2 from, Vector2 to, int steps) {
  Post(WindowEventKind::TouchDown, from);
  Frame();
  for (int i = 1; i <= steps; ++i) {
    Post(WindowEventKind::TouchMove, from + (to - from) * (float(i) / float(steps)));
    Frame();
  }
  Post(WindowEventKind::TouchUp, to);
  Frame();
}

void Player::Pinch(Vector2 middle, float from, float to, int steps) {
  auto post = [&](WindowEventKind kind, float distance) {
    for (int finger : {0, 1}) Post(kind, middle + Vector2{finger ? distance / 2 : -distance / 2, 0}, finger);
    Frame();
  };
  post(WindowEventKind::TouchDown, from);
  for (int i = 1; i <= steps; ++i) post(WindowEventKind::TouchMove, Lerp(from, to, float(i) / float(steps)));
  post(WindowEventKind::TouchUp, to);
}

void Player::TurnWheel(float steps) {
  Post(WindowEventKind::Wheel, {0, steps});
  Frame();
}

void Player::Type(const std::string& text) {
  WindowEvent event{WindowEventKind::Text};
  event.text = text;
  InputEvents::Current().Post(event);
  Frame();
}

static void PostKey(WindowEventKind kind, Key key) {
  WindowEvent event{kind};
  event.key = key;
  InputEvents::Current().Post(event);
}

void Player::PressKey(Key key) {
  PostKey(WindowEventKind::KeyDown, key);
  PostKey(WindowEventKind::KeyUp, key);
  Frame();
}

void Player::HoldKey(char key) { PostKey(WindowEventKind::KeyDown, Key(key)); }
void Player::ReleaseKey(char key) { PostKey(WindowEventKind::KeyUp, Key(key)); }

void Player::GiveThreadsTime() { std::this_thread::sleep_for(std::chrono::microseconds(200)); }
