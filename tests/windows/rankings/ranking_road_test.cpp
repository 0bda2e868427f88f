/*
 * Plays two scripts that must both end with 0. One leads from the ranking to a rival's city and
 * his gladiators, then home, where the same 500 is seen before and after a kill. The other opens
 * the ranking offline and gets it through "Try again".
 */
#include "support/script_run.h"

namespace {
// The program itself, as whoever wants to know his place and his rivals plays it.
TEST_F(ScriptRunTest, FromTheRankingTheWayLeadsToARivalsCityAndHomeAgain) {
  ASSERT_EQ(Play("until Missions 20s\nwait 1s\npress rankings\nuntil own 5s\npress \"Your country\"\n"
                 "wait 1s\npress World\nwait 1s\npress 640,230\nwait 0.5s\npress \"Visit the city\"\nuntil Home 20s\n"
                 "wait 1s\npress viewGladiatorsButton\nwait 1s\nsee \"Gladiators: \"\ngone \"Hire a gladiator\"\n"
                 "press Close\nwait 1s\npress Home\nuntil Missions 20s\nsee 500\nkill\nrestart\nuntil Missions 20s\n"
                 "see 500"),
            0)
      << words;
}

TEST_F(ScriptRunTest, WithoutAConnectionTheRankingSaysSoAndComesWhenItIsBack) {
  ASSERT_EQ(Play("until Missions 20s\nwait 1s\noffline\npress rankings\nuntil \"needs a connection\" 10s\nonline\n"
                 "wait 3s\npress \"Try again\"\nuntil own 10s"),
            0)
      << words;
}
}  // namespace
