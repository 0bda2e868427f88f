/*
 * Plays the program from outside with short scripts and looks at the folder of saved data it
 * leaves behind. Play runs one script and gives 0 if each step succeeded, and words is printed
 * when it did not. Most scripts end with a kill, so what Saved finds afterwards was written during
 * play and not by an orderly end. Later scripts in a test go on from the data of the earlier ones,
 * which makes their order part of the test.
 */
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SavedGame.h"
#include "engine/files/files.h"
#include "support/script_run.h"

namespace {
// The program itself: whatever ends it, the player finds the city again and in it what was there before.
class ScriptRoadTest : public ScriptRunTest {
 protected:
  SavedGame Saved() const {
    // The data folder is a setting of the whole process. It is turned to the program's folder just
    // for loading and then put back, so the test's own folder is in force again.
    std::string before = Files::DataFolder();
    Files::SetDataFolder(folder + "/data");
    SavedGame saved = SavedGame::Load();
    Files::SetDataFolder(before);
    return saved;
  }
  std::string SavedGladiators() const {
    SavedGame saved = Saved();
    // Without a save the text holds no semicolon, so the count in the test is 0 and not 1.
    std::string names = saved.isNew ? "nobody saved" : "";
    for (auto& fighter : saved.gameData->fighters) names += fighter->id + " " + fighter->name + ";";
    return names;
  }
};

TEST_F(ScriptRoadTest, TheCityIsTheSameAfterTheProgramWasKilled) {
  // Gives the player a second in the city before the kill; the one gladiator found afterwards is
  // the measure for what follows.
  ASSERT_EQ(Play("until Missions 20s\nwait 1s\nkill"), 0) << words;
  std::string gladiators = SavedGladiators();
  EXPECT_EQ(std::count(gladiators.begin(), gladiators.end(), ';'), 1) << gladiators;
  // Dies on arrival, after a pause and 0.2 seconds into a start, with eight hours passing in
  // between, and restarts once without a kill. None of this may change the list of gladiators.
  ASSERT_EQ(Play("until Missions 20s\nkill\nclock +8h\nrestart\nuntil Missions 20s\npause\nkill\nrestart\n"
                 "wait 0.2s\nkill\nrestart\nuntil Missions 20s\nwait 1s\nrestart\nuntil Missions 20s"),
            0)
      << words;
  EXPECT_EQ(SavedGladiators(), gladiators);
}

TEST_F(ScriptRoadTest, APersonBuildsASawmillCollectsItsWoodAndFindsItAgain) {
  // The building is placed by hand, and an hour on the clock gives it something to harvest. Seeing
  // "Level 1" again after the kill shows that the finished building was saved, not just the order
  // to build it.
  ASSERT_EQ(Play("until Missions 20s\nwait 1s\npress buildButton\nwait 1s\nsee Sawmill\npress 430,590\nwait 1s\n"
                 "press OK\nwait 12s\npress \"ManualTaskIcon(Clone)\"\nwait 1s\nclock +1h\nwait 2s\n"
                 "press \"HarvestIcon(Clone)\"\nwait 1s\npress Sawmill\nwait 1s\nsee \"Level 1\"\nkill\n"
                 "restart\nuntil Missions 20s\nwait 1s\npress Sawmill\nwait 1s\nsee \"Level 1\""),
            0)
      << words;
}

TEST_F(ScriptRoadTest, TheWayLeadsOverTheMapToAMissionAndBack) {
  // The surrender comes before the fight begins and is pressed twice. A new player has 500 gold,
  // so seeing 500 on the map and again after the kill means that the attempt cost nothing.
  ASSERT_EQ(Play("until Missions 20s\nwait 1s\npress Missions\nuntil Innkeeper 20s\nwait 1s\npress "
                 "goToLastMissionButton\nwait 1s\npress \"1 The Yard\"\n"
                 "wait 1s\nsee \"1. The Yard\"\npress Attack\nuntil Leave 20s\nwait 2s\npress surrenderButton\nwait "
                 "0.5s\npress surrenderButton\nuntil \"1 The Yard\" "
                 "20s\n"
                 "wait 3s\nsee \"500\"\nkill\nrestart\nuntil Missions 20s\nsee \"500\""),
            0)
      << words;
}

// Whoever doesn't wait for the server gets what he has asked for, and pays for it.
TEST_F(ScriptRoadTest, OnASlowLineTheCityGetsItsNewNameThoughTheWindowWasClosed) {
  // The coins are given in a run of their own, so that their number can be read from the save
  // before the name is paid for.
  ASSERT_EQ(Play("until Missions 20s\nwait 2s\ncheat \"Give\" HardCoins 500\nwait 2s\nkill"), 0) << words;
  const int before = Saved().gameData->resources["HARD_COIN"];
  // The window is closed one second after the order while the server takes four, so the answer
  // finds no window. The eight seconds of waiting leave room for it.
  ASSERT_EQ(Play("until Missions 20s\nwait 2s\npress options\nwait 1s\npress changeCityName\nwait 1s\n"
                 "press m_inputText\ntype \"Slowtown\"\nserver 4s\npress m_hardButton\nwait 1s\npress close\n"
                 "wait 8s\nsee Slowtown\nkill"),
            0)
      << words;
  SavedGame after = Saved();
  EXPECT_EQ(after.userSaveGame->user->GetUserName(), "Slowtown");
  EXPECT_LT(after.gameData->resources["HARD_COIN"], before);
}

// The game dies while the winners cheer, and comes back without a connection: nobody knows then what the stage brings.
TEST_F(ScriptRoadTest, AnEventsFightThatWasWonIsPaidOnceThoughAnotherOneComesBefore) {
  // The kill follows the win at once, so the fight is decided but its reward has not been
  // collected.
  ASSERT_EQ(Play("until Missions 20s\nwait 1s\ncheat \"City\" 15 3\ncheat \"Tutorials\" done\nwait 4s\n"
                 "cheat \"Close windows\"\npress Missions\nuntil \"The Harbour Master\" 40s\nwait 2s\npress \"The "
                 "Harbour Master\"\n"
                 "until \"Fight of the Day\" 5s\nwait 1s\npress \"Fight of the Day\"\nwait 2s\npress combatButton\n"
                 "until Leave 20s\nwait 2s\ncheat \"Win\"\nkill"),
            0)
      << words;
  // Loads the save anew at each call, so it shows what the latest script left on the disk.
  auto experience = [this] { return Saved().gameData->GetBest3Fighters(false)[0]->totalExperience; };
  const int before = experience();
  const std::string data = folder + "/data", evening = folder + "/evening", decided = "/DecidedMatches_main.enc";
  // Keeps the state right after the win. It serves twice: its record of the decided match is put
  // back later, and the whole folder is the start of the second half.
  std::filesystem::copy(data, evening, std::filesystem::copy_options::recursive);
  // Without a connection the event's win can't be settled, and meanwhile another fight is won. The
  // experience noted after it separates what that fight brought from what the event brings.
  ASSERT_EQ(Play("offline\nuntil Missions 20s\nwait 3s\ncheat \"Development match\"\nuntil Leave 20s\nwait 2s\n"
                 "cheat \"Win\"\nwait 5s\ncheat \"Go to city\"\nuntil Missions 20s\nwait 3s\nkill"),
            0)
      << words;
  const int between = experience();
  // With the connection back the win is settled: the experience rises, the rewards wait to be
  // opened and the record of the match is gone.
  ASSERT_EQ(Play("until Missions 20s\nuntil \"You had won it already\" 30s\nwait 1s\nkill"), 0) << words;
  const int after = experience();
  EXPECT_GT(after, between);
  EXPECT_FALSE(Saved().gameData->pendingRewards.empty()) << "what its chests held";
  EXPECT_FALSE(std::filesystem::exists(data + decided));
  // As if the game had died once more, with the reward just saved.
  std::filesystem::copy_file(evening + decided, data + decided);
  ASSERT_EQ(Play("until Missions 20s\nwait 5s\nkill"), 0) << words;
  EXPECT_EQ(experience(), after);
  EXPECT_GE(between, before);

  // The folder has to go first, since the copy is renamed to its name and a folder that still has
  // content can't be replaced that way.
  std::filesystem::remove_all(data);
  std::filesystem::rename(evening, data);
  // Sixteen hours later the event has moved on to another day. The old win is still paid, but it
  // must not count as the win of the new day, so the stage stays at -1.
  ASSERT_EQ(Play("kill\nclock +16h\nrestart\nuntil Missions 20s\nuntil \"You had won it already\" 30s\nwait 1s\nkill"),
            0)
      << words;
  EXPECT_GT(experience(), before);
  EXPECT_EQ(Saved().gameData->liveEventData->stageIndex, -1) << "the next day's fight is still to be won";
}

// As a person plays it, through the windows that lie on the way.
TEST_F(ScriptRoadTest, TheFirstEveningAndTheNextDay) {
  // Where a thing in the scene has no name to press, the script gives its place on the screen, so
  // these numbers depend on the layout of the city and the arena. The two kills fall on moments at
  // which something was just gained: the recruit and the claimed chest.
  ASSERT_EQ(Play(R"(
# The first fight, and its chest.
until Missions 20s
press Missions
# The boss of the road speaks first.
until Innkeeper 20s
wait 2s
press goToLastMissionButton
wait 1s
press "1 The Yard"
press Attack
until Leave 20s
wait 2s
press 105,612
press 400,330
press Fight
until skipBtn 90s
press skipBtn
press "Tap to open"
press "Claim"
# A bed for a recruit. The program dies while he steps down from his statue.
until Gladiators 20s
press Build
press 383,198
press 190,592
press OK
wait 11s
press ManualTaskIcon(Clone)
press GladiatorResidence
press secondButton
press "Open statue"
wait 1s
kill
restart
until Welcome 20s
press Welcome
press OK
press Continue
press "All stats"
press Career
see "Rank 5"
press close
# A place to train and one to heal; the city grows. It dies as soon as the rewards are claimed.
press Build
press 383,198
press 430,592
press OK
wait 11s
press ManualTaskIcon(Clone)
press Build
press 383,198
press 190,592
press OK
wait 11s
press ManualTaskIcon(Clone)
until "Tap the chest" 10s
press 640,360
press "Claim"
kill)"),
            0)
      << words;
  // The city's gift may be a weapon or a shield.
  auto gifts = Saved().gameData->armory.GetAllItems();
  // With more than one item the choice of the hand below could follow the wrong one.
  ASSERT_EQ(gifts.size(), 1u);
  // A path that contains "Shield" gives the left hand; without it the right one is taken.
  std::string hand = gifts[0]->objPath.find("Shield") == std::string::npos ? "rightItem" : "leftItem";
  // A recruit who is stronger than the first gladiator stands before him in the list.
  std::string first = "\"" + Saved().gameData->fighters[0]->name + "\"";

  // The script is put together from fixed text, the hand, the name of the first gladiator and the
  // same fight used twice: once broken off by a pause and a kill, once played to its end. The name
  // stands in quotation marks so that one with a space remains a single argument. The day on the
  // clock finishes the headquarters' upgrade, and the kill after it means that "Level 2" and the
  // gladiator's new level are seen in a game loaded from the disk.
  ASSERT_EQ(Play(R"(
# Experience from a story, and the gift. Who closes the game in a fight has lost it, and heals.
until Gladiators 20s
press Gladiators
press )" + first +
                 R"(
press Supplies
press "Short War Story"
wait 1s
press )" + hand + R"(
press border
see Equipped
press close
press close
press Missions)" +
                 FIGHT_THE_THIEVES +
                 R"(wait 3s
pause
kill
restart
until "You left a fight" 20s
press OK
press Infirmary
press specialButton
press actionButton
press actionButton
see "Beds taken: 2/2"
press close
clock +1m
# The same fight, to its end.
press Missions)" +
                 FIGHT_THE_THIEVES +
                 R"(until skipBtn 120s
press skipBtn
press "Tap to open"
press "Claim"
# A level, a skill, and work for the night.
until Gladiators 20s
wait 1s
press Gladiators
press )" + first +
                 R"(
press "Level up"
press multiResourcesButtonInstance
until "Choose a skill" 30s
press Learn
press Continue
see "Rank 1, level 2"
press close
press Headquarters
press Upgrade
press upgradeButton
clock +1d
kill
restart
# The next day.
until Missions 20s
press ManualTaskIcon(Clone)
press Headquarters
press upgradeButton
see "Level 2"
press close
press Daily
press "Open chest"
press 640,360
press "Claim"
press Feats
press close
press Merchant
press close
press xBtn
wait 1s
press Options
press close
press Gladiators
see "Rank 1, level 2"
)"),
            0)
      << words;
}
}  // namespace
