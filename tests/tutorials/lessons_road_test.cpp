/*
 * Plays the first hours of a new player as scripts: a test joins text into one script, hands it to
 * Play and expects 0, with words printed when it fails. The lines run in the order in which they
 * are joined, so shared pieces such as FIRST_FIGHT and CLAIM stand where the story reaches them.
 * The scripts also close the program, cut the connection and move the clock, to see where the
 * lessons take up again.
 */
#include "support/script_run.h"

namespace {
// The first evening of somebody who knows nothing and presses what the arrow points at.
class LessonsRoadTest : public ScriptRunTest {
 protected:
  // An empty manner is that of a newcomer. The last test puts "--experienced" in its place, and
  // does so before Play.
  LessonsRoadTest() { manner = ""; }
  // He heals his gladiator, and two orders win it.
  const std::string FIRST_FIGHT =
      "follow 90s\nuntil nextButton 60s\nfollow 90s\nuntil \"Tap to go on\" 20s\npress \"Tap to go on\"\nuntil "
      "nextButton 30s\n";
  // Like the other pieces it ends with a line break, because the next piece may begin with a
  // command at once, as "follow 150s" does after it.
  const std::string CLAIM = "until skipBtn 120s\npress skipBtn\npress \"Tap to open\"\npress \"Claim\"\n";
  // Whom he finds in his second statue is his own affair.
  const std::string WELCOME =
      "press hireFighterButton\npress okButton\nwait 2s\npress exitButton\nwait 1s\npress close\n";
};

TEST_F(LessonsRoadTest, TheArrowLeadsThroughTheFirstMissionsAndTheFirstBuildings) {
  // Nearly four minutes without a touch: the arrow must still be there for FIRST_FIGHT to follow.
  const std::string READS_SLOWLY = "until Quintus 30s\nwait 220s\n";
  ASSERT_EQ(Play(READS_SLOWLY + FIRST_FIGHT + "follow 150s\n" + CLAIM + "follow 150s\n" + WELCOME + R"(
cheat "Heal all"
follow 150s
# The first challenge lies open on the map.
press close
# Nobody is held back between the lessons, nor sent away again when he comes home without having fought.
press City
until Daily 20s
wait 5s
press Daily
press close
press missions
until goToLastMissionButton 20s
wait 2s
press goToLastMissionButton
)" + FIGHT_THE_THIEVES +
                 CLAIM + R"(follow 150s
press "Shield Yard"
see "Level 1"
press gladiators
see "Gladiators: 2 of 3"
)"),
            0)
      << words;
}

// Two restarts at different points. After the healing the fight goes on at the choice of whom to
// attack and not at the healing again; after touchToContinue it is over, and Quintus greets him in
// the city. The half hour on the clock passes between hiring and okButton, which must still be
// there to press afterwards.
TEST_F(LessonsRoadTest, WhoeverClosesTheFirstFightOnceHeHasHealedStillLearnsToGiveOrders) {
  ASSERT_EQ(Play(R"(
until "This skill heals" 30s
follow 10s
restart
until "You choose whom they attack" 40s
follow 60s
until touchToContinue 30s
restart
until "I am Quintus" 30s
press nextButton
wait 1s
press nextButton
until hireFighterButton 20s
press hireFighterButton
wait 1s
# While the game finds its server again the lesson waits, and closes nothing behind him.
pause
clock +30m
resume
wait 20s
press okButton
wait 1s
press exitButton
)"),
            0)
      << words;
}

// From "offline" to the late "online" he plays without a connection, through several kills, so
// what he has done must be found again on the device. The words "no free bed" are awaited three
// times: once after naming the city, and once after each of the two ways of giving up the
// building. The name is typed with an exclamation mark and shown without it.
TEST_F(LessonsRoadTest, ALessonGoesOnAfterTheProgramDiedOrTheNetworkFailed) {
  ASSERT_EQ(Play(R"(
until Quintus 30s
kill
restart
until "This skill heals" 30s
kill
restart
# Whom the first fight has lost twice finds the city all the same.
until gladiators 30s
until nextButton 20s
kill
restart
until nextButton 20s
offline
press nextButton
wait 1s
press nextButton
wait 1s
kill
restart
# Who has come out of the statue isn't awaited there again, and comes once.
until nextButton 20s
gone hireFighterButton
press nextButton
wait 1s
gone Quintus
follow 150s
)" + CLAIM + R"(until "your city called" 20s
press nextButton
type "Novaria!"
press okButton
until "no free bed" 20s
see Novaria
gone "Novaria!"
see "50"
# Whoever changes his mind is led back to where he can build.
press buildButton
press "Gladiators 3"
press 190,592
press Cancel
until "no free bed" 20s
press buildButton
press "Gladiators 3"
press 190,592
# He may look for another place, and be wrong.
drag 640,330 to 700,250
wait 5s
gone Quintus
drag 700,250 to 450,400
press okButton
press GladiatorResidence
press Cancel
press Yes
until "no free bed" 20s
press buildButton
press "Gladiators 3"
press 190,592
press okButton
see "The builders are quick. Just a moment…"
# He does not stay in front of them.
gone "The builders are quick. Just a moment…"
kill
restart
# What is being built is not built again.
online
follow 150s
)" + WELCOME + R"(
press gladiators
see "Gladiators: 2 of 3"
)"),
            0)
      << words;
}

// The first kill comes right after the defeat, before the lesson about wounds has begun; the
// second three seconds after the Infirmary was placed. The lesson has to come after the one and go
// on at the doors after the other.
TEST_F(LessonsRoadTest, WhoeverLosesHisFirstMissionIsNotLedBackToItButShownWhereWoundsHeal) {
  ASSERT_EQ(Play(FIRST_FIGHT + R"(
follow 150s
cheat "Lose"
until Next 60s
kill
restart
until "Wounds heal in an Infirmary" 60s
gone clanPopup
press buildButton
press "Gladiators 3"
press 430,604
press okButton
wait 3s
kill
restart
until "Tap it to open the doors" 40s
follow 150s
press Infirmary
press specialButton
see "Beds taken: 1/2"
)"),
            0)
      << words;
}

// Three lessons are opened again while the connection is gone, and for 15 seconds none may speak.
// Once it is back, they are marked as done one after another, so that the next one awaited has no
// rival.
TEST_F(LessonsRoadTest, WithoutAConnectionNobodyIsLedToDoorsThatStayClosed) {
  ASSERT_EQ(Play(R"(
until Quintus 40s
cheat "City" 8 3
wait 3s
until missions 60s
cheat "Tutorials" done
wait 2s
offline
kill
restart
until missions 60s
cheat "Tutorials" again "SeasonPassTutorial"
cheat "Tutorials" again "ClanTutorial"
cheat "Tutorials" again "MultiplayerCity1Tutorial"
wait 15s
gone Quintus
cheat "Tutorials" done "SeasonPassTutorial"
server 3s
online
until "In a clan, players help" 60s
cheat "Tutorials" done "ClanTutorial"
cheat "Go to city"
until "In the Arena you meet" 90s
# Whoever returns is signed in again, and needs no second film.
pause
clock +2m
resume
wait 15s
see "In the Arena you meet"
offline
wait 15s
gone Quintus
online
wait 20s
cheat "Go to city"
until "In the Arena you meet" 120s
)"),
            0)
      << words;
}

// The ten seconds leave time for a lesson that would come late; looking at once would miss it.
TEST_F(LessonsRoadTest, WhoHasPlayedBeforeMeetsNoLesson) {
  manner = "--experienced";
  ASSERT_EQ(Play(R"(
until missions 40s
wait 10s
gone Quintus
)"),
            0)
      << words;
}
}  // namespace
