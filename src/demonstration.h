#pragma once
#include <string>
#include <vector>

namespace Engine {
class SceneObject;
}

// Lays a screen over whatever there is.
Engine::SceneObject& ShowLayout(const std::string& layout);

// Taps one thing after the other, each once it can be seen, then lets the picture settle. "field=words" types too,
// "name?" only waits, "name*" keeps the finger there, "name!" takes the player there, "name!1.5" to so many
// metres before it, and "+5" lets five seconds pass: at the end, the picture shows that very moment.
class Demonstration {
 public:
  // The layout is a screen to look at, over whatever the taps have led to.
  Demonstration(std::vector<std::string> taps, std::string layout);

  // A frame later.
  bool IsOver();

 private:
  void Visit(const Engine::SceneObject& place, float away) const;

  std::vector<std::string> taps;
  std::string layout;
  std::size_t next = 0;
  int seen = 0, settled = 0;
  float waited = 0;
};
