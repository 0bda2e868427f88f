/*
 * Loads the seasons from two tables and answers questions about their stages. LoadSeasons reads
 * the seasons, then hands each present to the seasons it belongs to; GetAll keeps the result, and
 * Of searches it by id.
 */
#include "rules/season/SeasonPassDefinitionSO.h"

#include "engine/files/from_files.h"

DESCRIBE(SeasonPassDefinitionSO) {
  FIELDS(m_seasonPassId, m_seasonPassIndex, m_seasonPassNameKey, m_seasonPassPremiumItem,
         seasonPassSpecialWeaponIconPath, seasonPassSpecialWeaponPrefabPath, m_durationInDays);
}

namespace {
// One present of a stage; the points that the stage asks for stand with each.
struct SeasonPresent : ChestReward::ChestRewardInfo {
  SeasonPassIds m_seasonPassId = SeasonPassIds::None;  // none: all seasons give it
  int stage = 0;
  int m_score = 0;
  bool isPremium = false;
  DESCRIBED(SeasonPresent)
};
DESCRIBE(SeasonPresent) {
  type.Base<ChestReward::ChestRewardInfo>();
  FIELDS(m_seasonPassId, stage, m_score, isPremium);
}

std::vector<SeasonPassDefinitionSO> LoadSeasons() {
  auto seasons = Assets::LoadTable<SeasonPassDefinitionSO>("Balance/Seasons");
  for (const SeasonPresent& present : Assets::LoadTable<SeasonPresent>("Balance/SeasonStages"))
    for (SeasonPassDefinitionSO& season : seasons) {
      // A present without a season is copied into every one.
      bool gives = present.m_seasonPassId == SeasonPassIds::None || present.m_seasonPassId == season.m_seasonPassId;
      if (!gives || present.stage < 0) continue;
      auto& stages = season.m_seasonPassStages;
      // Rows may come in any order, so the list grows to the highest stage met so far. It may move
      // in memory, so the reference is taken afterwards.
      stages.resize(std::max(stages.size(), size_t(present.stage) + 1));
      SeasonPassStage& stage = stages[size_t(present.stage)];
      // At least 1, as the progress of a stage is divided by it. Of several presents for one
      // stage, the row read last decides.
      stage.m_score = std::max(1, present.m_score);
      (present.isPremium ? stage.m_premiumReward : stage.m_normalReward).push_back(present);
    }
  return seasons;
}
}  // namespace

const std::vector<SeasonPassDefinitionSO>& SeasonPassDefinitionSO::GetAll() {
  static FromFiles<std::vector<SeasonPassDefinitionSO>> seasons(LoadSeasons);
  return *seasons;
}
const SeasonPassDefinitionSO* SeasonPassDefinitionSO::Of(SeasonPassIds id) {
  for (const SeasonPassDefinitionSO& season : GetAll())
    if (season.m_seasonPassId == id) return &season;
  // Also for None, unless a season in the table has that id.
  return nullptr;
}

const SeasonPassStage* SeasonPassDefinitionSO::GetStage(int index) const {
  if (index >= 0 && index < GetStageCount()) return &m_seasonPassStages[size_t(index)];
  Log::Error("[ERROR] The season has stages up to {0}, and none with the index {1}", GetStageCount() - 1, index);
  return nullptr;
}

// With stages of 10, 20 and 30 points, 2 gives 30. Any number past the end gives the whole 60, and
// a negative one 0.
int SeasonPassDefinitionSO::GetScoreBefore(int stage) const {
  int score = 0;
  for (int i = 0; i < std::min(stage, GetStageCount()); ++i) score += m_seasonPassStages[size_t(i)].m_score;
  return score;
}
