#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/component.h"

namespace Engine {

class Template;
struct MergedMesh;

// Places copies of one template, such as trees, lamps or houses, as children of its object.
class Copies : public Component {
 public:
  FIELDS(Component, of, places, isStatic, isSolid)

  struct Place : Record {
    FIELDS(Record, at, yaw, scale, paint)
    Vector3 at;
    float yaw = 0, scale = 1;
    Color paint = Color::Clear();  // for parts or materials named "paint"; clear leaves them as they are
  };

 protected:
  void OnCreate() override;

  std::vector<Place> places;

 private:
  void Stand(const Template& original);

  std::string of;        // an asset key
  bool isStatic = true;  // the parts of a copy never move, so that their meshes can be merged
  bool isSolid = true;   // keeps the template's colliders
};

// For scenery that never moves: merges all meshes below its object that look alike, to save draw calls.
class StillScenery : public Component {
 protected:
  void OnStart() override;
};

}  // namespace Engine
