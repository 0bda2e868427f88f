/*
 * Works out how likely the entries of a loot table are at a given level. Each table lists the
 * entries that pass Fits, and GetChance weighs them by a curve over the distance from the entry's
 * own level. An entry's curve goes before the table's. Hero tokens ignore the limiter and depend
 * on whether the player can take more of them.
 */
#include "rules/gladiators/recruits/DynamicCurveLootTable.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"

DESCRIBE(DynamicCurveLootItem) {
  type.Base<GenericLootInfo>();
  FIELDS(chanceCurve, lvlForCurveCenter, metaLevelLimit, maxChance, limiterLoot, m_fighterUnlockHack,
         m_fighterUnlockGroup1, m_fighterUnlockGroup2);
}
DESCRIBE(DynamicCurveLootTable) {
  type.Base<GenericLootTable>();
  FIELDS(chanceCurve, itemList);
}
DESCRIBE(HeroTokenLootItem) {
  type.Base<DynamicCurveLootItem>();
  FIELDS(tokenType);
}
DESCRIBE(HeroTokenDinamycLootTable) {
  type.Base<GenericLootTable>();
  FIELDS(chanceCurve, itemList);
}

// Needs the flag, a loaded game and at least one of the two groups; without a game nothing counts
// as unlocked.
bool DynamicCurveLootItem::IsUnlocked() const {
  const GameData* game = CurrentGame::gameData.get();
  return m_fighterUnlockHack && game &&
         (game->IsFighterUnlocked(int(m_fighterUnlockGroup1)) || game->IsFighterUnlocked(int(m_fighterUnlockGroup2)));
}

float DynamicCurveLootItem::GetChance(float lootMetaLevel, const Curve& tableCurve, bool limited) const {
  if (lootMetaLevel == -1) Log::Error("Parameter is -1");
  float centre = GetLvlForCurveCenter();
  const Curve& curve = chanceCurve.keys.empty() ? tableCurve : chanceCurve;
  // The limiter lowers the ceiling, not the curve. With maxChance 0.8 and a limiter of 0.25 the
  // ceiling is 0.2, and a curve value of 0.1 passes unchanged.
  float most = maxChance * (limited && limiterLoot ? limiterLoot->GetLimiterChance() : 1);
  // For a centre of 10, level 15 reads the curve at 0.5 and level 20 at 1. A centre of 0 reads it
  // at 0 and avoids the division. The inner max keeps the upper bound from falling below the
  // lower, which std::clamp doesn't allow.
  return std::clamp(curve.At(centre == 0 ? 0 : lootMetaLevel / centre - 1), 0.0f, std::max(most, 0.0f));
}

std::vector<GenericLootTable::Candidate> DynamicCurveLootTable::PrepareItemList(const RandomItemOptions& options,
                                                                                float lootMetaLevel,
                                                                                const Filter& filter) {
  std::vector<Candidate> candidates;
  // Candidates point into itemList, so it must not change while they are in use.
  for (const DynamicCurveLootItem& item : itemList)
    if (Fits(item, options, filter)) candidates.push_back({&item, item.GetChance(lootMetaLevel, chanceCurve)});
  return candidates;
}

std::vector<GenericLootTable::Candidate> HeroTokenDinamycLootTable::PrepareItemList(const RandomItemOptions& options,
                                                                                    float lootMetaLevel,
                                                                                    const Filter& filter) {
  std::vector<Candidate> candidates;
  // A token that the player can't take stays among the candidates with chance 0 instead of being
  // left out.
  for (const HeroTokenLootItem& item : itemList)
    if (Fits(item, options, filter))
      candidates.push_back({&item, item.CanReceibe() ? item.GetChance(lootMetaLevel, chanceCurve, false) : 0});
  return candidates;
}
