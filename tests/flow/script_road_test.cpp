#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SavedGame.h"
#include "engine/files/files.h"
#include "support/script_run.h"

namespace {
// The program itself: whatever ends it, the player finds the city again and in it what was there before.
class ScriptRoadTest : public ScriptRunTest {
 protected:
  std::string SavedGladiators() const {
    std::string before = Files::DataFolder();
    Files::SetDataFolder(folder + "/data");
    SavedGame saved = SavedGame::Load();
    Files::SetDataFolder(before);
    std::string names = saved.isNew ? "nobody saved" : "";
    for (auto& fighter : saved.gameData->fighters) names += fighter->id + " " + fighter->name + ";";
    return names;
  }
};

TEST_F(ScriptRoadTest, TheCityIsTheSameAfterTheProgramWasKilled) {
  ASSERT_EQ(Play("until Missions 20s\nwait 1s\nkill"), 0) << words;
  std::string gladiators = SavedGladiators();
  EXPECT_EQ(std::count(gladiators.begin(), gladiators.end(), ';'), 1) << gladiators;
  ASSERT_EQ(Play("until Missions 20s\nkill\nclock +8h\nrestart\nuntil Missions 20s\npause\nkill\nrestart\n"
                 "wait 0.2s\nkill\nrestart\nuntil Missions 20s\nwait 1s\nrestart\nuntil Missions 20s"),
            0)
      << words;
  EXPECT_EQ(SavedGladiators(), gladiators);
}

TEST_F(ScriptRoadTest, APersonBuildsASawmillCollectsItsWoodAndFindsItAgain) {
  ASSERT_EQ(Play("until Missions 20s\nwait 1s\npress buildButton\nwait 1s\nsee Sawmill\npress 430,590\nwait 1s\n"
                 "press OK\nwait 12s\npress \"ManualTaskIcon(Clone)\"\nwait 1s\nclock +1h\nwait 2s\n"
                 "press \"HarvestIcon(Clone)\"\nwait 1s\npress Sawmill\nwait 1s\nsee \"Level 1\"\nkill\n"
                 "restart\nuntil Missions 20s\nwait 1s\npress Sawmill\nwait 1s\nsee \"Level 1\""),
            0)
      << words;
}

TEST_F(ScriptRoadTest, TheWayLeadsOverTheMapToAMissionAndBack) {
  ASSERT_EQ(
      Play("until Missions 20s\nwait 1s\npress Missions\nuntil \"1 The Yard\" 20s\nwait 3s\npress \"1 The Yard\"\n"
           "wait 1s\nsee \"1. The Yard\"\npress Attack\nuntil Leave 20s\nwait 2s\npress surrenderButton\nwait "
           "0.5s\npress surrenderButton\nuntil \"1 The Yard\" "
           "20s\n"
           "wait 3s\nsee \"500\"\nkill\nrestart\nuntil Missions 20s\nsee \"500\""),
      0)
      << words;
}
}  // namespace
