/*
 * Checks that the game's building data is complete and readable. The first test takes each
 * building template through its byte code, a save and its return, its task, its models and its
 * name in the available languages, and its messages say which asset to extend. The second reads
 * the level sheets and the allowances as plain CSV and looks at every cell. Neither knows a
 * building by name, so a new one is covered as soon as its template or sheet exists.
 */
#include "core/texts/LocalizationManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/serialization/ByteCodes.h"
#include "data/serialization/CompactSave.h"
#include "engine/base/plain_text.h"
#include "engine/files/csv.h"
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
    bool isDecoration = category == BuildingCategories::DECORATION;
    // The level 3 and the rotation 1 go through a save and back. A building without a byte code is
    // missing from the copy, so the checks on copies are skipped then and the code check above
    // reports it.
    GameData sent, arrived;
    auto data = std::make_shared<BuildingData>(1.0f, 0.0f, 1.0f, 3, name);
    data->rotation = 1;
    sent.AddBuilding(data->id, data);
    ASSERT_TRUE(CompactSave::Deserialize(CompactSave::Serialize(sent), arrived));
    const auto copies = arrived.GetBuildingsByName(name);  // none as long as it has no code
    if (isDecoration && !copies.empty())
      EXPECT_EQ(copies[0]->rotation, 1) << "its name begins otherwise than that of a decoration";
    if (isDecoration || category == BuildingCategories::SCULPTOR_STATUE) continue;
    if (!copies.empty()) EXPECT_EQ(copies[0]->level, 3);
    BuildingTaskProperty* task = building->GetBuildTaskProperty();
    ASSERT_TRUE(task) << "it has no task in assets/Tasks";
    EXPECT_FALSE(task->levels.empty()) << "add its sheet to assets/Buildings/Levels";
    EXPECT_FALSE(task->maxAllowedForHQLevel.empty()) << "add its column to assets/Buildings/Allowances.csv";
    // Models are numbered from 1 and counted up to the first gap: with _1, _2 and _4 the count is
    // 2.
    size_t models = 0;
    while (Assets::Exists("models/buildings/" + name + "_" + std::to_string(models + 1))) ++models;
    EXPECT_EQ(building->levels.size(), models) << "a level of assets/Buildings/Logic for each of its models";
  }
  // Runs last, since it changes the loaded language. A text that is missing comes back as its own
  // key, which is how it is noticed.
  for (const std::string& language : languages) {
    LocalizationManager::getInstance().LoadLanguageV2(language);
    for (Building* building : all)
      EXPECT_NE(VeltrinLocalization::GetRaw(building->nameKey), building->nameKey)
          << "add its name to assets/texts/buildings.csv in " << language;
  }
}

// A slip in a price would make it nothing.
TEST(BuildingSheetsTest, EveryLevelStandsOnceAndEveryCellIsANumber) {
  std::vector<std::string> sheets = Assets::List("Buildings/Levels", "csv");
  ASSERT_GT(sheets.size(), 20u);
  // Added at the end, because the loop recognises this sheet by its being the last.
  sheets.push_back("Buildings/Allowances");
  for (const std::string& path : sheets) {
    std::vector<CsvRow> rows = SplitCsv(*Assets::ReadText(path + ".csv"));
    // Level sheets begin at 1 and the allowances at 0, so the row after the header must read "1"
    // or "0", and each later row one more.
    int first = path == sheets.back() ? 0 : 1;
    for (size_t row = 1; row < rows.size(); ++row) {
      std::string where = path + ".csv, row " + std::to_string(row + 1);
      ASSERT_EQ(rows[row][0], std::to_string(int(row) - 1 + first)) << where;
      // A row of another length has to stop the test here, as the message below uses the header
      // cell at the same index.
      ASSERT_EQ(rows[row].size(), rows[0].size()) << where;
      for (size_t i = 0; i < rows[row].size(); ++i) {
        const std::string& cell = rows[row][i];
        float number = 0;
        EXPECT_TRUE(ReadNumber(cell, number) || cell == "YES" || cell == "NO") << where << ", " << rows[0][i];
      }
    }
  }
}
}  // namespace
