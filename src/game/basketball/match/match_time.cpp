#include "game/basketball/match/match_time.h"

#include <algorithm>
#include <utility>

namespace Game {

MatchTime& MatchTime::At(double moment, bool isAway) {
  now = moment;
  (isAway ? lastAway : lastHere) = now;
  isLate |= isAway;
  return *this;
}

void MatchTime::HearReport(double age) {
  constexpr double slowConnection = 0.7;
  reportHeard = now;
  reportAge = age;
  if (!playBegins) return;
  // For a phone that was never away, an old report only means that its sender has a slow connection.
  if (isLate) playBegins = std::min(*playBegins, now - age + fromReportToPlay);
  if (age < slowConnection) isLate = false;
}

double MatchTime::AgeOfNews() const {
  constexpr double atOnce = 0.5;  // what a phone has missed arrives all at once
  if (now - lastAway >= atOnce) return 0;
  // News that come before all reports are from when the phone fell asleep.
  return std::max(now - reportHeard < atOnce ? reportAge : now - lastHere, 0.0);
}

void MatchTime::AnnouncePlay(double seconds, double untilReport) {
  playBegins = now + seconds;
  fromReportToPlay = seconds - untilReport;
}

bool MatchTime::IsPlayOverdue() const {
  constexpr double tolerance = 0.05;  // a phone that was never away begins each play by its own timer
  return playBegins && now > *playBegins + tolerance;
}

double MatchTime::BeginPlay() { return std::max(now - std::exchange(playBegins, std::nullopt).value_or(now), 0.0); }

}  // namespace Game
