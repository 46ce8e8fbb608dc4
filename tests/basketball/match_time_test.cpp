/*
 * Checks the clock by which a phone knows when a play begins and how old its news are. The tests
 * give it the time and whether the phone was away through At, then announcements and reports in
 * the order in which they arrive, and read back whether the play is overdue. The age of a report
 * moves the beginning forward if the phone was away, but not if the sender is merely slow.
 */
#include "game/basketball/match/match_time.h"

#include <gtest/gtest.h>

using Game::MatchTime;

TEST(MatchTime, APlayBeginsOnAllPhonesAtOnce) {
  constexpr double now = 100, seconds = 9.5;
  struct {
    const char* phone;
    bool wasAway;
    double untilReport, reportAge, begins;
  } cases[] = {{"was there", false, 0, 0.1, 109.5},
               {"was there, while another one has a slow connection", false, 0, 2.3, 109.5},
               {"slept for a moment", true, 0, 2, 107.5},
               {"slept until the play ran", true, 0, 12, 97.5},
               {"slept for a moment, and the others were hidden at first", true, 4, 2, 103.5}};
  // A phone that was away subtracts both the wait for the report and its age: the last case gives
  // 100 + 9.5 - 4 - 2 = 103.5.
  for (auto& each : cases) {
    MatchTime time;
    time.At(now, each.wasAway).AnnouncePlay(seconds, each.untilReport);
    time.HearReport(each.reportAge);
    // A second, fresh report must not move the beginning that the first one has settled.
    time.HearReport(0.1);
    EXPECT_FALSE(time.At(each.begins, false).IsPlayOverdue()) << each.phone;
    EXPECT_TRUE(time.At(each.begins + 1, false).IsPlayOverdue()) << each.phone;
    // BeginPlay returns how late the play begins, here 1 s, and the play is no longer overdue
    // afterwards.
    EXPECT_NEAR(time.BeginPlay(), 1, 0.001) << each.phone;
    EXPECT_FALSE(time.IsPlayOverdue()) << each.phone;
  }
}

// All of this phone's news are on time again, but another player's reports aren't.
TEST(MatchTime, APhoneThatWasAwayEarlierBeginsWithTheOthers) {
  MatchTime time;
  time.At(60, true);
  time.At(100, false).AnnouncePlay(9.5, 0);
  time.HearReport(2.3);
  EXPECT_FALSE(time.At(109.5, false).IsPlayOverdue());
  time.At(120, false).AnnouncePlay(3.5, 0);
  time.At(121, true).HearReport(2.3);
  EXPECT_FALSE(time.At(123.5, false).IsPlayOverdue()) << "it slept for a moment after the announcement";
  EXPECT_TRUE(time.At(130, true).IsPlayOverdue());
}

TEST(MatchTime, NewsAreAsOldAsTheReportsBetweenThem) {
  MatchTime time;
  time.At(100, false).HearReport(3);
  EXPECT_EQ(time.AgeOfNews(), 0) << "only the sender is slow";
  EXPECT_EQ(time.At(103.5, true).AgeOfNews(), 3.5) << "before any report, as when the phone fell asleep";
  // The report's age of 3 replaces the 3.5 s that were measured since the last call of At.
  time.At(103.5, true).HearReport(3);
  EXPECT_EQ(time.At(103.501, true).AgeOfNews(), 3) << "time goes on within the frame in which the phone woke up";
  EXPECT_EQ(time.At(105, false).AgeOfNews(), 0) << "what was missed arrives at once";
  time.At(115, false).HearReport(2.3);
  EXPECT_EQ(time.AgeOfNews(), 0) << "only the sender is slow, long after this phone woke up";
  time.HearReport(0.2);
  EXPECT_TRUE(time.IsLate()) << "the clocks may still be wrong";
  time.AnnouncePlay(3.5, 0);
  time.HearReport(0.2);
  EXPECT_FALSE(time.IsLate());
}
