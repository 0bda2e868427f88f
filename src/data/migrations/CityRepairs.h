#pragma once
#include "data/migrations/MigrationRules.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"

// What migrations put right in an old city.
class CityRepairs {
 public:
  CityRepairs(GameData& game, UserInfo& user, MigrationRules& rules) : game_(game), user_(user), rules_(rules) {}
  void UpdateCityLevelByCurrentBuildingXP();
  void FixBonuses();                  // removes those of buildings that are gone
  void ChangeFameAfterClansUpdate();  // as far through his division as he was
  void DeleteOldSculptures();         // that were never finished; their orbs come back

 private:
  bool HasBuilding(const std::string& id) const;
  void FixGroup(BonusData::Group& group, const char* warning, const std::string& about);
  std::optional<int> XpOf(const BuildingData& building);  // none where the kind is not in use
  GameData& game_;
  UserInfo& user_;
  MigrationRules& rules_;
};
