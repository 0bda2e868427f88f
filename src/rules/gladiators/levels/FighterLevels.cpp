/*
 * Carries a gladiator from gained experience to a new level and what comes with it. AddExp bounds
 * the gain and hands the new total to SetTotalExp, which may call ForceLevelUp as long as a level
 * is due; promotion to the next rank happens only through ForcePromoteFighter. Both write the new
 * level into the fighter first, then heal him and grant unlocks from that level, and raise the
 * events last, so listeners see the finished state. The rest converts between rank, level and the
 * single scale, sets the date of training loss, and counts the player's free gladiators by health.
 */
#include "rules/gladiators/levels/FighterLevels.h"

#include "core/experience/ExperienceModuleGeneric.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/levels/TrainingLossTimes.h"

namespace {
// A booster counts only while its end date lies ahead of server time, so one that has run out but
// is still listed protects nothing.
bool IsTrainingBoosterActive() {
  auto& boosters = CurrentGame::Belongings().activeBoosters;
  return std::any_of(boosters.begin(), boosters.end(), [](const auto& booster) {
    return booster->type == BoosterType::TRAINING && booster->endDate > CurrentGame::ServerTime();
  });
}

// Without a loaded game the count is 0. A health that is not a number fails every comparison the
// callers pass in, so such a gladiator is not counted.
int CountFree(const std::function<bool(float)>& health) {
  if (!CurrentGame::gameData) return 0;
  auto& all = CurrentGame::Roster().fighters;
  return int(std::count_if(all.begin(), all.end(), [&](const auto& fighter) {
    return CurrentGame::Roster().IsFreeToFight(*fighter) && health(fighter->normalizedHealth);
  }));
}
}  // namespace

// A negative gain counts as nothing. With clampExp the total stops at what the next level asks
// for, so at 90 of 100 a gain of 50 ends at 100; consumables may go beyond.
void FighterLevels::AddExp(FighterData& fighter, int experience, bool consumable) {
  if (IsLastLevel(fighter)) return;
  int total = fighter.totalExperience + std::max(0, experience);
  if (FighterSettings::Get().clampExp && !consumable) total = std::clamp(total, 0, GetTotalExpToNextLevel(fighter));
  SetTotalExp(fighter, total);
  OnAddExpHandler(fighter, experience);
}

void FighterLevels::SetTotalExp(FighterData& fighter, int total) {
  if (IsLastLevel(fighter)) return;
  fighter.ModifyXp(total);
  // One large gain can pass several levels, so the check is repeated after each. ForceLevelUp
  // cannot leave the rank, so the loop relies on CanLevelUp to say no at its end.
  if (FighterSettings::Get().autoLevelUp)
    while (CanLevelUp(fighter)) ForceLevelUp(fighter);
}

bool FighterLevels::IsLastLevel(const FighterData& fighter) {
  return fighter.lvlData.rank == MAX_RANKS_PLAYER - 1 && fighter.lvlData.lvl == LEVELS_PER_RANK - 1;
}

// The level is clamped to the rank: from level 9 of rank 1 it asks for 10 and stays at 9. The new
// level must be stored first, because the training date, the unlocks and the experience below are
// worked out from it.
void FighterLevels::ForceLevelUp(FighterData& fighter) {
  fighter.lvlData = GetLevelData(fighter.lvlData.rank, fighter.lvlData.lvl + 1);
  ModifyHealth(fighter, 1);
  fighter.heroNumberOfPackagesPayed = 0;
  ResetTrainingLost(fighter);
  AddUnocksAndUpgradeSkills(fighter);
  if (IsLastLevel(fighter)) {
    // From here on AddExp and SetTotalExp change nothing, so the total is left at its final value.
    fighter.totalExperience = GetTotalExpToNextLevel(fighter);
  } else {
    auto* module = fighter.type == FighterTypes::HERO ? ExpModuleHero() : ExpModule();
    // A level given without the experience for it lifts the total to where that level starts; a
    // surplus already gathered is kept.
    fighter.totalExperience = std::max(fighter.totalExperience, int(module->GetLevelTotalExp(fighter.lvlData.metaLvl)));
  }
  onLevelUp(fighter.lvlData, fighter.totalExperience, false);
  OnGladiatorLevelUp(fighter);
}

// Steps over the border of the rank, for instance from 9 to 10, which is level 0 of rank 1.
// Experience and the date of training loss stay as they are.
void FighterLevels::ForcePromoteFighter(FighterData& fighter) {
  fighter.lvlData = GetPromotedLevel(fighter.lvlData);
  ModifyHealth(fighter, 1);
  fighter.heroNumberOfPackagesPayed = 0;
  AddUnocksAndUpgradeSkills(fighter);
  onLevelUp(fighter.lvlData, fighter.totalExperience, true);
}

// Out of range values are pulled to the nearest valid one. Rank 1 with level 3 gives 13 on the
// single scale.
FighterData::LevelData FighterLevels::GetLevelData(int rank, int level) {
  rank = std::clamp(rank, 0, MAX_RANKS_PLAYER - 1);
  level = std::clamp(level, 0, LEVELS_PER_RANK - 1);
  return {rank * LEVELS_PER_RANK + level, level, rank};
}

// Nothing is clamped, so levels above the player's ranks keep their true rank: 23 becomes level 3
// of rank 2.
FighterData::LevelData FighterLevels::GetLevelDataFromMetaLevel(int metaLevel) {
  return {metaLevel, metaLevel % LEVELS_PER_RANK, metaLevel / LEVELS_PER_RANK};
}

// A count, not the highest level: with the offset it is 60, while the last level is 59.
int FighterLevels::GetMaxMetalevel(bool playerAchievable) {
  return LEVELS_PER_RANK * (playerAchievable ? MAX_RANKS_PLAYER : MAX_RANKS_WITH_OFFSET);
}

void FighterLevels::AddUnocksAndUpgradeSkills(FighterData& fighter) {
  fighter.ClearNewUnlocksList();
  for (auto [type, value] :
       GetUnlocks(fighter.initialRank, fighter.lvlData.metaLvl, fighter.type == FighterTypes::HERO)) {
    // Must be asked before the unlock is added, otherwise a slot opened just now would raise its
    // skill as well.
    bool wasOpen = fighter.HasUnlock(type);
    fighter.AddOrUpgradeUnlock(type, value);
    if (!wasOpen || !IsSkill(type)) continue;
    bool passive = type >= UnlockTypes::PassiveSkill1;
    // The index counts from the first skill of its kind, so PassiveSkill1 gives 0. This needs the
    // skills of a kind to stay next to each other in the enum.
    fighter.LevelUpSkillByIndex(int(type) - int(passive ? UnlockTypes::PassiveSkill1 : UnlockTypes::ActiveSkill1),
                                passive);
  }
}

void FighterLevels::ModifyHealth(FighterData& fighter, float normalizedHealth) {
  // Clamping would let a value that is not a number through, so that is turned into 0 first.
  fighter.normalizedHealth = std::isnan(normalizedHealth) ? 0 : std::clamp(normalizedHealth, 0.0f, 1.0f);
  OnHealthModified(fighter, fighter.normalizedHealth);
}

void FighterLevels::SetTrainingLost(FighterData& fighter, float seconds) {
  SetTrainingLost(fighter, CurrentGame::ServerTime().AddSeconds(seconds));
}

void FighterLevels::SetTrainingLost(FighterData& fighter, DateTime date) {
  if (!CurrentGame::gameData || fighter.training <= 0 || IsTrainingBoosterActive()) return;
  fighter.DisableTrainingBoosterIfAny();
  fighter.SetTrainingLostDate(date);
}

void FighterLevels::ResetTrainingLost(FighterData& fighter) {
  if (fighter.type != FighterTypes::HERO)
    SetTrainingLost(fighter, TrainingLossTimes::GetLossTime(fighter.lvlData.metaLvl, fighter.training));
}

TaskTypes FighterLevels::GetFighterCurrentTask(const FighterData& fighter) {
  return CurrentGame::gameData ? CurrentGame::Roster().GetFighterCurrentTask(fighter) : TaskTypes::NONE;
}

int FighterLevels::GetNumberOfAvailableFighters() {
  return CountFree([](float health) { return health > 0; });
}

int FighterLevels::GetNumberOfFitGladiators() {
  return CountFree([](float health) { return health >= FIT; });
}

int FighterLevels::GetNumberOfHurtGladiators(float healthThreshold) {
  return CountFree([&](float health) { return health < healthThreshold; });
}

std::string FighterLevels::GetUnlockTypeIcon(UnlockTypes type) {
  auto& icons = FighterSettings::Get().unlockIcons;
  auto found = icons.find(type);
  return found == icons.end() ? "" : found->second;
}

// Shown from 1 and capped at the player's highest rank, so stronger enemies read as that rank.
// Level 13 is shown as rank 2, and by GetReadableMetaLevel as level 4.
std::string FighterLevels::GetReadableRank(int metaLevel) {
  return VeltrinLocalization::Get("RANK_SHORT",
                                  {std::to_string(std::min(metaLevel / LEVELS_PER_RANK + 1, MAX_RANKS_PLAYER))});
}
std::string FighterLevels::GetReadableMetaLevel(int metaLevel) {
  return VeltrinLocalization::Get("LEVEL_SHORT", {std::to_string(metaLevel % LEVELS_PER_RANK + 1)});
}
std::string FighterLevels::GetReadableRankAndMetaLevel(int metaLevel) {
  return GetReadableRank(metaLevel) + " " + GetReadableMetaLevel(metaLevel);
}
std::string FighterLevels::GetReadableAscension(int ascensionLevel) {
  return VeltrinLocalization::Get("ASCENSION_SHORT", {std::to_string(ascensionLevel)});
}
