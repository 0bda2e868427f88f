/*
 * Checks how total experience is turned into levels and back, by a table, by a curve and in the
 * game's own modules. The table test writes its files into a folder that becomes the root of the
 * assets before the module is loaded, and puts the old root back afterwards.
 */
#include "core/experience/CurveExperienceModule.h"
#include "core/experience/TableExperienceModule.h"
#include "engine/files/files.h"

namespace {
class TableExperienceTest : public testing::Test {
 protected:
  TableExperienceTest() {
    Files::MakeFolder(folder);
    Files::Write(folder + "/Levels.csv", "levelKey,experienceKey\n0,0\n1,100\n2,300\n3,600\n");
    // "Levels" names the table written above, which lies beside this definition.
    Files::Write(folder + "/Levels.json", R"({"type": "TableExperienceModule", "table": "Levels"})");
    Assets::SetRoot(folder);
    module = Assets::Load<TableExperienceModule>("Levels");
  }
  ~TableExperienceTest() override { Assets::SetRoot(before); }
  std::string before = Assets::Root(), folder = Files::DataFolder() + "/experience";
  TableExperienceModule* module;
};

TEST_F(TableExperienceTest, TotalsBecomeLevelsAndBack) {
  // Totals outside the table are held at its ends. 150 lies 50 into the 200 between levels 1 and
  // 2, so the progress is 0.25.
  struct {
    float total;
    int level;
    float progress;
  } cases[] = {{-5, 0, 0},           {50, 0, 0.5f}, {100, 1, 0}, {150, 1, 0.25f},
               {299.9f, 1, 0.9995f}, {600, 3, 1},   {9999, 3, 1}};
  for (auto& c : cases) {
    EXPECT_EQ(module->GetLevel(c.total, false), c.level) << c.total;
    EXPECT_NEAR(module->GetLevelProgress(c.total), c.progress, 1e-4) << c.total;
  }
  // With true, a level that has been begun counts: 50 gives 1 instead of 0.
  EXPECT_EQ(module->GetLevel(50, true), 1);
  EXPECT_EQ(module->GetLevelTotalExp(10), 600);
  // The argument is the level to be reached: 100 leads from 0 to 1, and nothing leads to 0.
  EXPECT_EQ(module->GetNeededExpToLevelUp(1), 100);
  EXPECT_EQ(module->GetNeededExpToLevelUp(0), 0);
  EXPECT_EQ(module->GetCurrentLevelExp(350), 50);
  // This is the number of rows, while GetLevel ends at 3.
  EXPECT_EQ(module->GetMaxLevel(), 4);
}

TEST(CurveExperienceTest, LevelsFollowTheCurveAndItsInverse) {
  CurveExperienceModule module;
  module.topLevel = 50;
  module.maxExperienceToMaxLevel = 1000;
  module.experienceCurve = Curve::Through({{0, 0}, {0.25f, 0.5f}, {1, 1}});
  // The inverse is worked out from the curve, so the curve must be set first.
  module.CalculateInverseCurve();
  // 125 of 1000 is 0.125, the curve gives 0.25, and a quarter of 50 levels is 12.5, cut to 12.
  // Backwards, level 25 is 0.5, which the inverse turns into 0.25, or 250.
  EXPECT_EQ(module.GetLevel(125, false), 12);
  EXPECT_EQ(module.GetLevel(9999, false), 50);
  EXPECT_NEAR(module.GetLevelTotalExp(25), 250, 0.01);
  // At the full total the curve answers -1, where the table gives 1.
  EXPECT_EQ(module.GetLevelProgress(1000), -1);
}

TEST(ExperienceModulesTest, EveryCurveOfTheGameIsThere) {
  for (auto* module :
       {ExperienceModuleGeneric::City(), ExperienceModuleGeneric::Fighter(), ExperienceModuleGeneric::FighterOld(),
        ExperienceModuleGeneric::Hero(), ExperienceModuleGeneric::Clan()}) {
    ASSERT_TRUE(module);
    EXPECT_GE(module->GetMaxLevel(), 15);
    EXPECT_GT(module->GetLevelTotalExp(14), module->GetLevelTotalExp(13));
  }
}
}  // namespace
