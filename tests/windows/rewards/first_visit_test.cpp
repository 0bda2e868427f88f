/*
 * Plays a script in which the like button, pressed offline, works again online; once its present
 * has come, a kill and a restart keep the present and leave the button gone.
 */
#include "support/script_run.h"

namespace {
class FirstVisitTest : public ScriptRunTest {};

TEST_F(FirstVisitTest, TheGamesPageBringsOnePresentWhateverHappensThen) {
  ASSERT_EQ(Play(R"(
until Missions 40s
press xBtn
wait 1s
cheat "Window" "LikeFacebookWindow"
offline
wait 30s
press facebookLikeVeltrinButton
wait 1s
gone facebookLikeVeltrinButton
online
wait 30s
cheat "Window" "LikeFacebookWindow"
press facebookLikeVeltrinButton
until "Tap to open" 10s
kill
restart
until Gifts 40s
press xBtn
wait 1s
cheat "Window" "LikeFacebookWindow"
see noBtn
gone facebookLikeVeltrinButton
)"),
            0)
      << words;
}
}  // namespace
