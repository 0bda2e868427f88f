/*
 * Runs team fights in bulk, fails once for each returned fault and wants over 60 skills.
 */
#include <gtest/gtest.h>

#include "matches/TeamFights.h"

namespace {
TEST(TeamFightsTest, WithWhateverSkillsFightsEndInTimeAndWithoutAFault) {
  auto outcome = TeamFights::Run(30, 100);
  for (auto& fault : outcome.faults) ADD_FAILURE() << fault;
  EXPECT_GT(outcome.skills.size(), 60u);
}
}  // namespace
