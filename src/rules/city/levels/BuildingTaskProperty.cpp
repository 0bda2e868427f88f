/*
 * Loads what each step of a building costs and demands, decides whether a step may start, and
 * hands out its gains when an upgrade task acts. Steps come from the building's sheet; how many
 * buildings are allowed comes from a table shared by the kinds, indexed by headquarters level. The
 * headquarters passes the same checks first and then one on the city's level. Gains are looked up
 * by the level before the step, so the building's level may rise only after experience and storage
 * are counted.
 */
#include "rules/city/levels/BuildingTaskProperty.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/DecorationBuilding.h"
#include "rules/city/buildings/Warehouse.h"
#include "rules/city/levels/BuildingSheet.h"

DESCRIBE(BuildingTaskProperty::BuildingTaskPropertyLevels) { FIELDS(resources, hqLevel, xpGain, time); }
DESCRIBE(BuildingTaskProperty) {
  type.Base<QevTaskProperty>();
  FIELDS(sheet, levels, maxAllowedForHQLevel);
}
DESCRIBE(HeadquaterTaskProperty) {
  type.Base<BuildingTaskProperty>();
  FIELDS(neededCityLevels);
}

namespace {
std::string Upper(std::string text) {
  for (char& c : text) c = char(std::toupper(static_cast<unsigned char>(c)));
  return text;
}
}  // namespace

// The row's number is the headquarters level, so the rows must stay in order and without gaps. The
// column is the sheet's name in capitals.
std::vector<int> BuildingTaskProperty::LoadAllowances(const std::string& sheet) {
  CsvTable table = CsvTable::Load("Buildings/Allowances");
  std::vector<int> allowed;
  for (size_t row = 0; row < table.Rows(); ++row) {
    int count = 0;
    ValueFromText(count, table.At(row, Upper(sheet)));
    allowed.push_back(count);
  }
  return allowed;
}

void BuildingTaskProperty::OnLoaded() {
  // Without a sheet the levels stay as they are; with one they are replaced, so loading again
  // doesn't add the rows twice.
  if (sheet.empty()) return;
  const BuildingSheet& rows = BuildingSheet::Of(sheet);
  levels.clear();
  for (int row = 0; row < rows.Rows(); ++row) {
    auto number = [&](const char* column) { return rows.Whole(column, row, column); };
    auto& step = levels.emplace_back();
    step.hqLevel = number("HQ_LVL");
    step.xpGain = number("XP_GAIN");
    step.time = float(number("UPGRADE_TIME"));
    for (ResourceTypes type : {ResourceTypes::WOOD, ResourceTypes::STONE, ResourceTypes::IRON, ResourceTypes::GOLD})
      step.resources.push_back({type, number(("COST_" + EnumName(type)).c_str())});
  }
  maxAllowedForHQLevel = LoadAllowances(sheet);
}

int BuildingTaskProperty::GetMaxAllowed(int hqLevel) const {
  if (maxAllowedForHQLevel.empty()) return 0;
  int last = int(maxAllowedForHQLevel.size()) - 1;
  if (hqLevel > last) Log::Warning("HQ Level {0} out of range for building task property: {1}", last, name);
  // Below 0 the first entry counts. GetMaxDifferenceByHqUpgrade(0) depends on it: it asks for -1
  // too and so gives 0.
  return maxAllowedForHQLevel[size_t(std::clamp(hqLevel, 0, last))];
}

float BuildingTaskProperty::GetTaskTime(int level) const {
  return level >= 0 && level < int(levels.size()) ? levels[size_t(level)].time : 0;
}
float BuildingTaskProperty::GetTaskTime(int level, const Building&) const {
  float residence = CityManager::Instance ? CityManager::Instance->totals.GetResidenceBonification() : 0;
  float statues =
      CurrentGame::gameData ? CurrentGame::City().GetGlobalAccumulatedBonus(BonusTypes::BUILD_TIME, true) : 0;
  // The two reductions multiply instead of adding up: 100 seconds with 0.1 and 0.2 become 100 *
  // 0.9 * 0.8 = 72, not 70.
  return GetTaskTime(level) * ((1 - residence) * (1 - statues));
}

// With allowances 1, 1, 2, 3 and a current level of 0, now is 1 and the first larger entry is at
// 2. This takes the allowances never to fall as the level grows.
int BuildingTaskProperty::GetNextBuildingHQLevel(int currentHqLevel) const {
  int now = GetMaxAllowed(currentHqLevel);
  for (size_t hq = 0; hq < maxAllowedForHQLevel.size(); ++hq)
    if (maxAllowedForHQLevel[hq] > now) return int(hq);
  return 0;
}
int BuildingTaskProperty::GetMinHQLevel() const {
  for (size_t hq = 0; hq < maxAllowedForHQLevel.size(); ++hq)
    if (maxAllowedForHQLevel[hq] > 0) return int(hq);
  return 0;
}

bool BuildingTaskProperty::CanCreateTask(const AbstractEntity&, int level, std::string& errorMsg) const {
  errorMsg.clear();
  // Must come first, as GetNeededHqLevel throws for a level past the table.
  if (level >= int(levels.size())) {
    errorMsg = VeltrinLocalization::Get("MAX_LEVEL_REACHED");
    return false;
  }
  int needed = GetNeededHqLevel(level);
  if (CityTotals::GetHqLevel() >= needed) return true;
  errorMsg = VeltrinLocalization::Get("HQ_LEVEL_REQUIRED", {std::to_string(needed)});
  return false;
}

int HeadquaterTaskProperty::GetNeededCityLevel(int level) const {
  return level >= 0 && level < int(neededCityLevels.size()) ? neededCityLevels[size_t(level)] : 0;
}
bool HeadquaterTaskProperty::CanCreateTask(const AbstractEntity& target, int level, std::string& errorMsg) const {
  if (!BuildingTaskProperty::CanCreateTask(target, level, errorMsg)) return false;
  int needed = GetNeededCityLevel(level);
  // One is added before comparing: a need of 5 is met as soon as GetCityLevel gives 4.
  if (CityTotals::GetCityLevel() + 1 >= needed) return true;
  errorMsg = VeltrinLocalization::Get("CITY_LVL_REQUIRED", {std::to_string(needed)});
  return false;
}
void HeadquaterTaskProperty::OnLoaded() {
  BuildingTaskProperty::OnLoaded();
  if (!sheet.empty()) neededCityLevels = BuildingSheet::Of(sheet).Column("LVL_NEEDED");
}

void BuildingTaskProperty::DoTaskAction(Veltrin::TaskManaging::Task& task) {
  QevTaskProperty::DoTaskAction(task);
  auto* building = dynamic_cast<Building*>(task.target.Get());
  if (task.type != TaskTypes::UPGRADE || !building) return;
  int level = building->GetLevel();
  // ApplyStep indexes the levels unchecked and relies on this test.
  if (level < 0 || level >= int(levels.size()))
    return Log::Error("Level index out of range! {0}, Building: {1}", level, building->GetOriginalPrefabName());
  ApplyStep(*building, level);
}

// What the step gives is counted by the level before it.
void BuildingTaskProperty::ApplyStep(Building& building, int level) {
  if (CityManager::Instance && building.GivesExperience())
    CityManager::Instance->totals.AddXp(levels[size_t(level)].xpGain, building.object);
  // The new capacities go in together with those they replace. The first construction replaces
  // none, so it passes empty entries.
  if (Warehouse* store = building.GetWarehouse(); store && QevResourcesManager::Instance)
    QevResourcesManager::Instance->ModifyMaxCapacities(
        store->GetCapacities(level), level > 0 ? store->GetCapacities(level - 1) : ResourcesManager::Entries());
  building.IncreaseBuildingLevel();
  // After the rise, so that the decoration already has its new level when it registers.
  if (auto* decoration = dynamic_cast<DecorationBuilding*>(&building)) decoration->RegisterDecorationBonusIfNeeded();
}
