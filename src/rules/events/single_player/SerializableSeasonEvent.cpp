/*
 * Holds what a themed event is made of, and checks that its assets can be loaded. ConfigureAssets
 * hands the season's paths and settings to DailyMatches, from which the fights are drawn, and
 * loads the wheel; the event can't be used before both have worked. The index of the day is worked
 * out from the parsed start date, so the dates must be configured before it is asked. Prefabs are
 * looked up when they are needed, and the two checks at the end gather their faults in one text.
 */
#include "rules/events/single_player/SerializableSeasonEvent.h"

#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "engine/world/object.h"

DESCRIBE(SerializableSeasonEvent) {
  FIELDS(id, developerNotes, previewDateString, startDateString, endDateString, previewDate, expiredDate, titleKey,
         descriptionKey, singlePlayerEventWindowItemsNameKey, fixedSeed, imgUrl, itemsIconWindowPath,
         shielIconWindowPath, theme, scenario, extraFixedRewardsAllMatches, extraFixedRewardsSeasonEventMatches,
         dailyCombats, hoursToResetDaylyCombats, smallChestContent, smallChestOpenCost, smallChestResourcesToBuy);
  FIELDS(specialChestContent, specialChestOpenCost, specialChestResourcesToBuy, themeWeaponsPaths, fighterNames,
         seasonCombatCollectionPath, fighterSkinsPath, fighterPresetsPath, themeCityPrefabPath,
         themeCityButtonPrefabPath, themeCombatPrefabPath, themeWorldMapPrefabPath, startTablePath,
         smallChestPrefabPath, specialChestPrefabPath, spinConfiguratorPath);
}

namespace {
// An empty or unknown path gives null without an attempt to load it, which the checks below count
// as a fault.
Object* SeasonTemplate(const std::string& path) {
  return !path.empty() && Assets::Exists(path) ? Assets::Template(path) : nullptr;
}
// Appends and never clears, so the faults of several checks can be gathered in the same text.
bool AddUnless(bool loads, const char* fault, std::string& error) {
  if (!loads) error += fault;
  return loads;
}
}  // namespace

bool SerializableSeasonEvent::ConfigureAssets() {
  // Starts from an empty one, so that nothing of an earlier call is left when the event is
  // configured again.
  DailyMatches = {};
  DailyMatches.id = id;
  DailyMatches.m_randomCombatCollectionPath = seasonCombatCollectionPath;
  DailyMatches.m_fighterSkinsPath = fighterSkinsPath;
  DailyMatches.m_fighterPresetsPath = fighterPresetsPath;
  DailyMatches.m_startTablePath = startTablePath;
  DailyMatches.m_scenario = scenario;
  DailyMatches.m_dailyCombats = dailyCombats;
  DailyMatches.m_hoursToResetDaylyCombats = hoursToResetDaylyCombats;
  DailyMatches.m_fighterNames = fighterNames;
  DailyMatches.m_extraFixedRewardsRandomMatches = extraFixedRewardsSeasonEventMatches;
  // Only remembered for now: the wheel is tried even when the fights have failed, and the log then
  // names both.
  bool works = DailyMatches.ConfigureAssets();
  SpinConfiguratorSO = {};
  if (Assets::Exists(spinConfiguratorPath)) SpinConfiguratorSO = Assets::Load<SpinConfigurator>(spinConfiguratorPath);
  if (!SpinConfiguratorSO)
    Log::Error("[ERROR] Error loading season event assets. Path: {0} Season Event {1}", spinConfiguratorPath, id);
  if (works && SpinConfiguratorSO) return true;
  Log::Error("[ERROR] All event assents couldn't be configured. See the console too see errors.");
  return false;
}

// A day is a stretch of hoursToResetDaylyCombats counted from the start, not one of the calendar.
// With 24 hours, 50 hours after the start is day 2; with 12 it is day 4.
int SerializableSeasonEvent::GetCurrentDayIndex() const {
  if (!HasStarted() || HasFinished()) return -1;
  double hours = (CurrentGame::ServerTime() - StartDateTime).TotalHours();
  // At least one hour is taken, so that a setting of 0 can't lead to a division by zero.
  return int(std::floor(hours / std::max(1, hoursToResetDaylyCombats)));
}

double SerializableSeasonEvent::GetCurrentTimeLeftToResetDailyCombats() const {
  TimeSpan left = EndDateTime - CurrentGame::ServerTime();
  // With a reset every 24 hours and 53 hours left, two whole days are taken off and 18000 seconds
  // remain, which is five hours.
  return left.TotalSeconds() - double(left.Days()) * hoursToResetDaylyCombats * 3600;
}

Object* SerializableSeasonEvent::LoadSeasonCustomPrefab(CustomPrefabType type) const {
  switch (type) {
    case CustomPrefabType::CityPrefab:
      return SeasonTemplate(themeCityPrefabPath);
    case CustomPrefabType::CityButtonPrefab:
      return SeasonTemplate(themeCityButtonPrefabPath);
    case CustomPrefabType::WorldMapPrefab:
      return SeasonTemplate(themeWorldMapPrefabPath);
    case CustomPrefabType::CombatPrefab:
      return SeasonTemplate(themeCombatPrefabPath);
    // The wheel's type ends here as well: it is no prefab, and ConfigureAssets loads it.
    default:
      return nullptr;
  }
}

bool SerializableSeasonEvent::ConfigureChest(std::string& error) const {
  // Checked in a statement of its own, and the special chest before the && below, so that both are
  // tried and both can be named in the text.
  bool small = AddUnless(SeasonTemplate(smallChestPrefabPath), " The small chest prefab can't load ", error);
  return AddUnless(SeasonTemplate(specialChestPrefabPath), " The special chest prefab can't load ", error) && small;
}

bool SerializableSeasonEvent::ConfigureThemePrefabs(std::string& error) const {
  bool all = true;
  // The &= evaluates its right side even after a failure, where && would stop at the first prefab
  // that is missing. The faults stand in the text in the order of this list.
  for (auto [type, fault] : {std::pair{CustomPrefabType::CityButtonPrefab, " The City Button Prefab can't load "},
                             {CustomPrefabType::CityPrefab, " The City Prefab can't load "},
                             {CustomPrefabType::CombatPrefab, " The Combat Decoration Prefab can't load "},
                             {CustomPrefabType::WorldMapPrefab, " The World Map Building Prefab can't load "}})
    all &= AddUnless(LoadSeasonCustomPrefab(type), fault, error);
  return all;
}
