#include "core/trade/NoRoom.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/gladiators/FighterManager.h"
#include "support/in_city.h"
#include "windows/gladiators/GladiatorCity.h"

namespace {
class WaitingTest : public InCity {
 protected:
  std::shared_ptr<FighterData> Own(FighterTypes type) {
    auto fighter = FighterManager::Instance().bots.GenerateAIFighterData(type, 0, {.value = 0, .isMetaLevel = true},
                                                                         nullptr, false);
    city->gladiators.AddGladiator(fighter, true);
    return fighter;
  }
};

TEST_F(WaitingTest, WhatIsBeingBuiltIsWaitedForAndNotAskedFor) {
  Rich();
  RaiseHeadquarters(9);
  auto& home = GladiatorCity::Get();
  auto pupil = Own(FighterTypes::DUAL_WEAPON), other = Own(FighterTypes::DUAL_WEAPON);
  const struct {
    const char *kind, *name;
    std::function<std::string()> answer;
  } CASES[] = {
      {"TrainingDual", "Twin Blade Yard", [&] { return home.OpenTraining(pupil); }},
      {"TrainingDual", "Twin Blade Yard", [&] { return home.WhyNotTaught(*pupil); }},
      {"TrainingDual", "Twin Blade Yard", [&] { return home.GetLevelingUp(*pupil).refusal.Text(); }},
      {"Infirmary", "Infirmary", [&] { return home.OpenInfirmary(pupil); }},
      {"GladiatorResidence", "Barracks", [&] { return home.WhyNoBed().Text(); }},
      {"StoneWarehouse", "Marble Store", [] { return NoRoomFor(R::STONE).Text(); }},
  };
  for (auto& c : CASES) {
    const std::string missing = c.answer();
    EXPECT_NE(missing, "") << c.kind;
    Building* building = Place(c.kind);
    ASSERT_TRUE(building) << c.kind;
    auto work = building->GetActiveTask(TaskTypes::UPGRADE).front();
    work->ChangeLength(7200);
    Pass(600);
    const std::string waiting = c.answer();
    EXPECT_NE(waiting.find(std::string(c.name) + " (1h50m)"), std::string::npos) << c.kind << ": " << waiting;
    Pass(7200);
    const std::string done = c.answer();
    EXPECT_NE(done.find(c.name), std::string::npos) << c.kind << ": " << done;
    EXPECT_EQ(done.find('('), std::string::npos) << c.kind << ": " << done;
    city->construction.DeleteBuilding(*building, true);
    world.Frame(STAGE_STEP);
    EXPECT_EQ(c.answer(), missing) << c.kind;
  }
}
}  // namespace
