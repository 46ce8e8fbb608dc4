#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/reactive_property.h"

namespace Tavi {

// Shows one of its objects, and hides the others.
class SceneObjectSelector : public Engine::Component {
 public:
  FIELDS(Engine::Component, objects)
  void Set(int index);
  int selected() const { return selectedIndex; }

 private:
  std::vector<Engine::Ref<Engine::SceneObject>> objects;
  int selectedIndex = 0;
};

// Shows one of its sprites in the image of the same object. `sprites` are asset keys. Any other index hides the image.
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

// Activates or deactivates its object by the latest value of a stream.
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
