/*
 * Tries when a player is asked for a rating, by way of Invitation, the last match and the server's
 * time. LastMatchResult and HomeScene are static, so the test sets them step by step and clears
 * them at its end.
 */
#include <gtest/gtest.h>

#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "rules/matches/factory/MatchResults.h"
#include "windows/common/news/RateWindow.h"

namespace {
TEST(InvitationTest, OnlyAWinnerIsAskedAndNotTooOften) {
  auto result = std::make_shared<MatchResult>();
  // Puts the last asking three days back. DaysSince gives no value where he must not be asked at
  // all.
  auto isAsked = [](bool isAccepted, int times) {
    DateTime shown = CurrentGame::ServerTime().AddSeconds(-3 * 86400);
    auto days = Invitation{isAccepted, times, shown}.DaysSince();
    if (days) EXPECT_NEAR(*days, 3, 0.01);
    return days.has_value();
  };
  MatchResults::LastMatchResult = nullptr;
  EXPECT_FALSE(isAsked(false, 0)) << "he has not fought yet";
  MatchResults::LastMatchResult = result;
  result->loser.emplace().id = CurrentGame::UserId();
  EXPECT_FALSE(isAsked(false, 0)) << "he lost";
  // The loser is still set to the same user, so it is the winner's id that decides.
  result->winner.emplace().id = CurrentGame::UserId();
  EXPECT_TRUE(isAsked(false, 0));
  EXPECT_TRUE(isAsked(false, Invitation::MAX_TIMES_TO_SHOW - 1));
  EXPECT_FALSE(isAsked(false, Invitation::MAX_TIMES_TO_SHOW));
  EXPECT_FALSE(isAsked(true, 0));
  int times = 0;
  DateTime shown = CurrentGame::ServerTime().AddSeconds(-3 * 86400);
  // Keeps hold of the variables themselves: the change of times below is seen by the same
  // invitation.
  Invitation invitation{false, times, shown};
  // Three days have passed. The first number holds for the first asking, so 2 is due and 4 is not.
  // Once he has been asked the second one holds, so 8 is too long and 2 is over.
  EXPECT_TRUE(invitation.IsDue(2, 8, false));
  EXPECT_FALSE(invitation.IsDue(4, 2, false));
  times = 1;
  EXPECT_FALSE(invitation.IsDue(2, 8, false)) << "he was asked three days ago";
  EXPECT_TRUE(invitation.IsDue(4, 2, false));
  DeveloperMode::HomeScene() = "DeveloperScene";
  EXPECT_TRUE(invitation.IsDue(2, 8, false)) << "developers don't wait";
  DeveloperMode::HomeScene().clear();
  MatchResults::LastMatchResult = nullptr;
}
}  // namespace
