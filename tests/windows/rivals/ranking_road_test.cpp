/*
 * Plays two scripts through the running program, written as a player's steps: wait for something,
 * press it, look for a text. Play works through the commands in order and must return 0; otherwise
 * the fixture's words are printed with the failure.
 */
#include "support/script_run.h"

namespace {
// The program itself, as whoever wants to know his place and his rivals plays it.
TEST_F(ScriptRunTest, FromTheRankingTheWayLeadsToARivalsCityAndHomeAgain) {
  // The 500 is looked for both before the kill and after the restart, so it has to outlive a
  // sudden end of the program.
  ASSERT_EQ(
      Play("until Missions 20s\nwait 1s\npress xBtn\nwait 1s\npress rankings\nuntil own 5s\npress \"Your country\"\n"
           "wait 1s\npress World\nwait 1s\npress own\nsee \"Visit the city\"\npress 640,230\nwait 0.5s\n"
           "press \"Visit the city\"\nuntil Home 20s\n"
           "wait 1s\npress viewGladiatorsButton\nwait 1s\nsee \"Gladiators: \"\n"
           "press Close\nwait 1s\npress Home\nuntil Missions 20s\nsee 500\nkill\nrestart\nuntil Missions 20s\n"
           "see 500"),
      0)
      << words;
}

// The connection is cut at three moments: before the rankings open, while they are open, and
// before the clans open.
TEST_F(ScriptRunTest, WithoutAConnectionRankingsAndClansSayWhyAndComeWhenItIsBack) {
  ASSERT_EQ(Play("until Missions 20s\ncheat City 12\nuntil \"Fight of the Day\" 20s\nwait 1s\npress close\nwait 2s\n"
                 "offline\npress rankings\nuntil \"needs a connection\" 10s\npress \"Try again\"\n"
                 "see \"did not answer\"\nonline\nwait 1s\npress \"Try again\"\n"
                 "until own 10s\noffline\npress \"Your country\"\nuntil \"needs a connection\" 10s\nonline\n"
                 "until own 20s\npress Close\nwait 1s\noffline\npress clan\nuntil \"did not answer\" 10s\n"
                 "gone ErrorMessage\npress Search\nsee ErrorMessage\nonline\nuntil Join 20s"),
            0)
      << words;
}
}  // namespace
