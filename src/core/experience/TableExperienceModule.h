#pragma once
#include "core/experience/ExperienceModuleGeneric.h"

// Levels from a table: row 0 is level 0. Totals increase from row to row.
class TableExperienceModule : public ExperienceModuleGeneric {
 public:
  struct ExperienceRowKey {
    float levelKey = 0;
    float experienceKey = 0;  // the total at which the level begins
    DESCRIBED(ExperienceRowKey)
  };
  std::string table;            // the rows, as a path: "Balance/CityExperience"
  bool maxExpLevelsUp = false;  // a total exactly at a level's start shows as a full bar

  const std::vector<ExperienceRowKey>& Rows() const { return rows_; }
  float GetLevelTotalExp(int level) const override;
  int GetLevel(float totalExp, bool minLevelReturnsOne) const override;
  float GetLevelProgress(float experience) const override;
  int GetMaxLevel() const override { return int(rows_.size()); }  // one above the highest that can be reached
  DESCRIBED_CLASS(TableExperienceModule)

 protected:
  void OnLoaded() override;

 private:
  std::vector<ExperienceRowKey> rows_{{}};
};
