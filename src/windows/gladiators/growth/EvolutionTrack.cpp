/*
 * Walks the levels from the start of the fighter's initial rank to below the highest one,
 * collecting unlocks as items and armour parts also as stages. A second pass measures the items
 * against the present level, which needs the finished list because each item looks at its
 * successor.
 */
#include "windows/gladiators/growth/EvolutionTrack.h"

#include "rules/gladiators/levels/FighterLevels.h"

EvolutionTrack EvolutionTrack::Of(const FighterData& fighter) {
  EvolutionTrack track;
  bool isHero = fighter.type == FighterTypes::HERO;
  int first = fighter.initialRank * FighterData::LEVELS_PER_RANK, level = fighter.lvlData.metaLvl;
  track.stages.push_back({first, 0});
  for (int at = first; at < FighterLevels::GetMaxMetalevel(true); ++at) {
    auto entries = FighterLevels::GetUnlocks(fighter.initialRank, at, isHero);
    // Stable, so the other unlocks of a level keep their order behind the rank.
    std::stable_partition(entries.begin(), entries.end(),
                          [](auto& entry) { return entry.unlockType == UnlockTypes::RankUp; });
    for (auto& entry : entries) {
      if (entry.unlockType == UnlockTypes::ArmorPart) track.stages.push_back({at, entry.value});
      // The rank it began with is no gain and is left out.
      bool isFirstRank = at == first && entry.unlockType == UnlockTypes::RankUp;
      if (!isFirstRank) track.items.push_back({at, entry, at <= level});
    }
  }
  for (size_t i = 0; i < track.items.size(); ++i) {
    Item& item = track.items[i];
    int next = i + 1 < track.items.size() ? track.items[i + 1].metaLevel : item.metaLevel;
    constexpr int LAST = FighterData::LEVELS_PER_RANK * FighterData::MAX_RANKS_PLAYER - 1;
    if (item.metaLevel == LAST) item.progress = float(level) / float(LAST);  // how much of the way is done
    if (!item.isReached) continue;
    // Of several items on one level just the last can be current, since for the others the next
    // level is their own.
    item.isCurrent = level < next || i + 1 == track.items.size();
    item.progress = level >= next ? 1 : level > item.metaLevel ? float(level) / float(next) : 0;
  }
  // One armour a stage: what it began with may already be more than none.
  if (track.stages.size() > 1 && track.stages[1].metaLevel == first) track.stages.erase(track.stages.begin());
  return track;
}
