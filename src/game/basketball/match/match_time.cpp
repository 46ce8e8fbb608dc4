#include "game/basketball/match/match_time.h"

#include <algorithm>
#include <utility>

namespace Game {

static constexpr double AtOnce = 0.5;  // what a phone has missed arrives within this time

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
  // If the play was announced in time, an old report only means that its sender has a slow connection.
  if (isAnnouncedLate) playBegins = std::min(*playBegins, now - age + fromReportToPlay);
  if (age < slowConnection) isLate = isAnnouncedLate = false;
}

bool MatchTime::HearsMissedNews() const { return now - lastAway < AtOnce; }

double MatchTime::AgeOfNews() const {
  if (!HearsMissedNews()) return 0;
  // News that come before all reports are from when the phone fell asleep.
  return std::max(now - reportHeard < AtOnce ? reportAge : now - lastHere, 0.0);
}

void MatchTime::AnnouncePlay(double seconds, double untilReport) {
  playBegins = now + seconds;
  fromReportToPlay = seconds - untilReport;
  isAnnouncedLate = HearsMissedNews();
}

bool MatchTime::IsPlayOverdue() const {
  constexpr double tolerance = 0.05;  // a phone that was never away begins each play by its own timer
  return playBegins && now > *playBegins + tolerance;
}

double MatchTime::BeginPlay() { return std::max(now - std::exchange(playBegins, std::nullopt).value_or(now), 0.0); }

}  // namespace Game
