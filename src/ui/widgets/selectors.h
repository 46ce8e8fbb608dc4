#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/reactive_property.h"

namespace Tavi {

// Shows one of its objects.
class SceneObjectSelector : public Engine::Component {
 public:
  FIELDS(Engine::Component, objects)
  void Set(int index);
  int selected() const { return selectedIndex; }

 private:
  std::vector<Engine::Ref<Engine::SceneObject>> objects;
  int selectedIndex = 0;
};

// Gives the image beside it one of its sprites, by their asset keys; none for any other index.
class ImageProvider : public Engine::Component {
 public:
  FIELDS(Engine::Component, sprites)
  void Set(int index);

 private:
  std::vector<std::string> sprites;
  Engine::SerialSubscription loading;
};

class ImageSwap : public Engine::Component {
 public:
  FIELDS(Engine::Component, spriteOn, spriteOff)
  void Set(bool on);

 private:
  std::string spriteOn, spriteOff;
  Engine::SerialSubscription loading;
};

// Active as the last value of a stream says.
class ObserverSetActive : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void Set(const Engine::Observable<bool>& source);
  const Engine::ReactiveProperty<bool>& Active() const { return active; }

 private:
  Engine::ReactiveProperty<bool> active;
  Engine::SerialSubscription following;
};

}  // namespace Tavi
