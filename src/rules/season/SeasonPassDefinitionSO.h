#pragma once
#include "data/items/ChestReward.h"
#include "data/live_ops/SeasonPassIds.h"

// So many points, counted from the end of the stage before, and what is given for them: to everybody, and to whoever
// has the pass.
struct SeasonPassStage {
  using Recipes = std::vector<ChestReward::ChestRewardInfo>;
  int m_score = 0;
  Recipes m_normalReward, m_premiumReward;
};

// One season. They follow one another by their ids, and after the last comes the first again.
struct SeasonPassDefinitionSO {
  SeasonPassIds m_seasonPassId = SeasonPassIds::None;
  int m_seasonPassIndex = 0;  // as players count them
  std::string m_seasonPassNameKey;
  std::string m_seasonPassPremiumItem;            // the store's product that opens its premium rewards
  std::string seasonPassSpecialWeaponIconPath;    // what waits at its end
  std::string seasonPassSpecialWeaponPrefabPath;  // the item itself
  int m_durationInDays = 30;
  std::vector<SeasonPassStage> m_seasonPassStages;
  DESCRIBED(SeasonPassDefinitionSO)

  int GetStageCount() const { return int(m_seasonPassStages.size()); }
  const SeasonPassStage* GetStage(int index) const;  // none, with an error, where there is no such stage
  int GetTotalScore() const { return GetScoreBefore(GetStageCount()); }
  int GetScoreBefore(int stage) const;  // of all stages before it

  // "Balance/Seasons", with the presents of "Balance/SeasonStages".
  static const std::vector<SeasonPassDefinitionSO>& GetAll();
  static const SeasonPassDefinitionSO* Of(SeasonPassIds season);
};
