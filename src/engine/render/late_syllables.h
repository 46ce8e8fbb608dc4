#pragma once
#include <string>
#include <vector>

namespace Engine {

struct WindowEvent;

// Input methods report a finished syllable late: after the key that ended it, or even after the player has gone on to
// another field.
class LateSyllables {
 public:
  // Returns the events in the order in which they happened. Keys that end a syllable wait for it, if necessary until
  // the next call.
  std::vector<WindowEvent> Sort(std::vector<WindowEvent> events);
  // The player goes on to another field, or ends the typing. Returns whether a syllable was unfinished.
  bool LeaveField();

 private:
  // False if the event is text that was meant for the field before.
  bool IsTheirs(const WindowEvent& event);

  std::string composed, leftOver;  // the unfinished syllable, and the one that was left behind in another field
  std::vector<WindowEvent> held;   // keys that wait for the syllable that they end
};

}  // namespace Engine
