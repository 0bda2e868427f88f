#include "core/texts/LocalizationManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/serialization/ByteCodes.h"
#include "rules/city/CityConstruction.h"
#include "support/in_city.h"

namespace {
// What was forgotten about a new building shows here, and not when a player's copy comes back without it.
TEST_F(InCity, EveryBuildingIsComplete) {
  constexpr uint8_t NONE = 255;
  std::vector<Building*> all = CityConstruction::LoadTemplates();
  ASSERT_GT(all.size(), 50u);
  std::vector<std::string> languages = LocalizationManager::GetAllAvailableLanguages();
  for (Building* building : all) {
    const std::string& name = building->object->name;
    SCOPED_TRACE(name);
    EXPECT_NE(ByteCodes::BuildingPrefabToByte(name), NONE) << "add it to assets/ByteCodes/Buildings.csv";
    auto category = building->category;  // these two have no levels
    if (category == BuildingCategories::DECORATION || category == BuildingCategories::SCULPTOR_STATUE) continue;
    BuildingTaskProperty* task = building->GetBuildTaskProperty();
    ASSERT_TRUE(task) << "it has no task in assets/Tasks";
    EXPECT_FALSE(task->levels.empty()) << "add its sheet to assets/Buildings/Levels";
    EXPECT_FALSE(task->maxAllowedForHQLevel.empty()) << "add its column to assets/Buildings/Allowances.csv";
  }
  for (const std::string& language : languages) {
    LocalizationManager::getInstance().LoadLanguageV2(language);
    for (Building* building : all)
      EXPECT_NE(VeltrinLocalization::GetRaw(building->nameKey), building->nameKey)
          << "add its name to assets/texts/buildings.csv in " << language;
  }
}
}  // namespace
