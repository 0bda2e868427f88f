/*
 * Plays a script in which the program is killed between opening a letter's gift and claiming it;
 * afterwards the letter offers nothing more, and the present waits under "Gifts".
 */
#include "support/script_run.h"

namespace {
class MessagesTest : public ScriptRunTest {};

TEST_F(MessagesTest, ALetterBringsItsPresentOnceThoughTheProgramIsKilled) {
  ASSERT_EQ(Play(R"(until "Missions" 60s
wait 2s
clock +1h
restart
until "Mail" 60s
press "Mail"
see "Time left 29d"
press "Open the gift"
until "Tap to open" 10s
kill
restart
until "Gifts" 60s
press xBtn
wait 1s
press "Mail"
gone "Open the gift"
press "close"
press "Gifts"
until "Tap to open" 10s
press 640,300
until "Claim" 20s
press "Claim"
until "Missions" 20s
see "70"
gone "Gifts"
)"),
            0)
      << words;
}
}  // namespace
