#pragma once
#include "data/migrations/CityRepairs.h"
#include "data/migrations/GladiatorRepairs.h"

// Brings the loaded save up to date when an older build wrote it. The steps are a table in the source file.
class DoNewVersionOperations {
 public:
  static bool TestUpdateVersion;  // for developers: as if every start brought a new version

  DoNewVersionOperations(GameData& game, UserInfo& user, MigrationRules& rules);
  // False when there was nothing to do. Once the save carries the new version nothing runs again.
  bool UpdateVersion(const std::string& newVersion, const std::string& oldVersion);

 private:
  struct Step;
  static const std::vector<Step>& Steps();
  void ClearRandomMatches();
  void ResetChallenges();
  void ResetTimers();
  void RecoverTasks();

  GameData& game_;
  UserInfo& user_;
  MigrationRules& rules_;
  GladiatorRepairs gladiators_;
  CityRepairs city_;
};
