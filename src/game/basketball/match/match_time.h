#pragma once
#include <limits>
#include <optional>

namespace Game {

// Says when the events of a match happened. A phone that slept or was offline learns about them late, but in their
// order, and the position reports of others in between tell how late. All times are in seconds.
class MatchTime {
 public:
  // Sets the present moment, for whatever is called next. `isAway`: this phone slept until now, or is offline.
  MatchTime& At(double moment, bool isAway);
  // Whether this phone was away and hasn't begun a play together with the others since.
  bool IsLate() const { return isLate; }

  // Another player's position report, sent `age` seconds ago.
  void HearReport(double age);
  // How long ago the event happened that this phone learns about now.
  double AgeOfNews() const;

  // A play begins in `seconds`. The others' first position reports of it come after `untilReport` seconds.
  void AnnouncePlay(double seconds, double untilReport);
  // Whether the others have begun the announced play, and this phone hasn't.
  bool IsPlayOverdue() const;
  // Begins the announced play, and returns for how long the others have been playing it.
  double BeginPlay();

 private:
  // Whether this phone was away until just now.
  bool HearsMissedNews() const;

  double now = 0;
  bool isLate = false;
  double lastAway = -1, lastHere = std::numeric_limits<double>::infinity();  // no absence before the first moment
  double reportHeard = -1, reportAge = 0;
  std::optional<double> playBegins;  // null while none is announced
  double fromReportToPlay = 0;
  bool isAnnouncedLate = false;  // this phone was away, and hasn't caught up with the others yet
};

}  // namespace Game
