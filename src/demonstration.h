#pragma once
#include <string>
#include <vector>

namespace Engine {
class SceneObject;
}

// Shows a screen on top of everything else.
Engine::SceneObject& ShowLayout(const std::string& layout);

// Taps objects by their names, one after the other, each as soon as it can be seen. At the end, waits a little for the
// screen to settle. Other steps than a plain "name":
//   "field=words"  taps the field, and types the words
//   "name?"        only waits until the object is there
//   "name*"        keeps the finger down
//   "name!"        takes the player there; "name!1.5" stops 1.5 metres in front of it
//   "+5"           lets five seconds pass; if this is the last step, the screen gets no more time to settle
class Demonstration {
 public:
  // `layout` names a screen to show after the last tap. Empty for none.
  Demonstration(std::vector<std::string> taps, std::string layout);

  // Does what is due in this frame. Returns whether everything is done.
  bool IsOver();

 private:
  void Visit(const Engine::SceneObject& place, float away) const;

  std::vector<std::string> taps;
  std::string layout;
  std::size_t next = 0;
  int seen = 0, settled = 0;
  float waited = 0;
};
