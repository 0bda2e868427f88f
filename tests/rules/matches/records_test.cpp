#include <gtest/gtest.h>

#include <filesystem>

#include "engine/world/world.h"
#include "rules/matches/ArenaFight.h"

namespace {
// Fights recorded with `--record`. A change of rules or numbers that alters a fight shows here; record them again when
// it is meant.
TEST(RecordsTest, EveryRecordedFightGoesAsItWent) {
  int count = 0;
  for (auto& file : std::filesystem::directory_iterator("tests/rules/matches/records")) {
    World world;
    auto record = ArenaFight::ReadRecord(file.path());
    ArenaFight fight(record);
    EXPECT_TRUE(fight.Run()) << file.path();
    EXPECT_TRUE(fight.WentAsRecorded()) << file.path();
    EXPECT_EQ(fight.HasWon(), record->winner && record->winner->id == record->matchSnapshot->playerInfo->id)
        << file.path();
    ++count;
  }
  EXPECT_GT(count, 0);
}

TEST(RecordsTest, AFileThatIsNoneIsExplained) {
  EXPECT_THROW(ArenaFight::ReadRecord("README.md"), std::runtime_error);
  EXPECT_THROW(ArenaFight::ReadRecord("nowhere.json"), std::runtime_error);
}
}  // namespace
