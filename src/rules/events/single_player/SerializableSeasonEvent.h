#pragma once
#include "rules/events/SerializableLiveMatches.h"
#include "rules/events/carnival/SpinConfigurator.h"
#include "rules/events/single_player/AnnouncedEvent.h"

class Object;

ENUM(SeasonTheme, int32_t, None, Halloween, Christmas, ValentinsDay, HolyWeek)
ENUM(CustomPrefabType, int32_t, None, CityPrefab, CityButtonPrefab, WorldMapPrefab, CombatPrefab, SpinConfiguratorSO)

// An event with a theme: other fights every day, chests and a wheel, and a dress for city, map and arenas.
struct SerializableSeasonEvent : AnnouncedEvent {
  using Theme = SeasonTheme;
  using Cost = std::vector<QevResourcesCollection>;
  std::string singlePlayerEventWindowItemsNameKey;
  std::string itemsIconWindowPath, shielIconWindowPath;
  Theme theme = Theme::None;
  std::string scenario;
  Cost extraFixedRewardsAllMatches, extraFixedRewardsSeasonEventMatches;
  int dailyCombats = 1;
  int hoursToResetDaylyCombats = 24;
  ChestReward::ChestRewardInfo smallChestContent, specialChestContent;
  Cost smallChestOpenCost, smallChestResourcesToBuy, specialChestOpenCost, specialChestResourcesToBuy;
  std::vector<std::string> themeWeaponsPaths;
  std::vector<std::string> fighterNames;
  std::string seasonCombatCollectionPath;
  std::string fighterSkinsPath, fighterPresetsPath;  // folders, with their last "/"
  std::string themeCityPrefabPath, themeCityButtonPrefabPath, themeCombatPrefabPath, themeWorldMapPrefabPath;
  std::string startTablePath, smallChestPrefabPath, specialChestPrefabPath, spinConfiguratorPath;
  DESCRIBED(SerializableSeasonEvent)

  SerializableLiveMatchesRandom DailyMatches;  // from which a day's fights are drawn
  AssetRef<SpinConfigurator> SpinConfiguratorSO;
  bool ConfigureAssets();
  int GetCurrentDayIndex() const;                               // from 0; -1 when the event does not run
  double GetCurrentTimeLeftToResetDailyCombats() const;         // in seconds, counted back from the end
  Object* LoadSeasonCustomPrefab(CustomPrefabType type) const;  // a template; none for other types
  // What doesn't load is added to the text.
  bool ConfigureChest(std::string& error) const;
  bool ConfigureThemePrefabs(std::string& error) const;
};
