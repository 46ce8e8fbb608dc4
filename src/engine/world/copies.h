#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/component.h"

namespace Engine {

class Template;
struct MergedMesh;

// Stands copies of one template at many places, as children of its object: trees, lamps, houses.
class Copies : public Component {
 public:
  FIELDS(Component, of, places, isStatic, isSolid)

  struct Place : Record {
    FIELDS(Record, at, yaw, scale, paint)
    Vector3 at;
    float yaw = 0, scale = 1;
    Color paint = Color::Clear();  // for the template's parts named "paint"
  };

 protected:
  void OnCreate() override;

  std::vector<Place> places;

 private:
  void Stand(const Template& original);

  std::string of;        // an asset key
  bool isStatic = true;  // parts never move against each other, so that they are drawn as one
  bool isSolid = true;   // with the template's colliders
};

// What stands below its object never moves: what looks alike is drawn as one.
class StillScenery : public Component {
 protected:
  void OnStart() override;
};

}  // namespace Engine
