#pragma once
#include "engine/maths.h"

namespace Engine {
class SceneObject;
struct ComponentClass;
}  // namespace Engine

namespace Tavi {

class RecycledScrollView;

struct ListLook {
  Engine::Vector2 rowSize{0, 84};
  float spacing = 8;
  int preloadingCount = 20;
  bool horizontal = false;
};

// Turns an object with an adapter into a whole list: adds the viewport, the content, a row template and the view.
RecycledScrollView& BuildList(Engine::SceneObject& object, const Engine::ComponentClass& row,
                              const ListLook& look = {});

}  // namespace Tavi
