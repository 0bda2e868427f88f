/*
 * Makes the gladiator that comes out of a statue. The group is forced by the statue or drawn among
 * those open at the given level; group and a drawn rarity then lead to a look, which gives the new
 * record its type and prefabs. Rank, level, fixed skills and equipment follow in that order, since
 * later steps read what earlier ones wrote. Game data is updated and the event raised only once
 * the gladiator is complete.
 */
#include "rules/gladiators/recruits/FighterRecruits.h"

#include "core/experience/ExperienceModuleGeneric.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/gladiators/recruits/StatueContents.h"
#include "rules/gladiators/skills/FighterSkills.h"

namespace {
const GenericLootInfo* Draw(const char* table, const GenericLootTable::Filter& filter) {
  auto* loot = Assets::Load<GenericLootTable>(table);
  return loot ? loot->RandomItem(filter, true) : nullptr;
}

// The lowest of its looks at or above the wanted one, else the highest.
Rarity NearestRarity(const CharacterInfo& look, Rarity wanted) {
  // NONE means nothing found yet, which works because it sorts above the real rarities: with looks
  // R1, R4 and R5 and R3 wanted, min gives R4. With only R1 and R2, nearest stays NONE and R2 is
  // returned.
  Rarity nearest = Rarity::NONE, highest = Rarity::R1;
  for (auto& [rarity, config] : look.raritySkinConfigs) {
    highest = std::max(highest, rarity);
    if (rarity >= wanted) nearest = std::min(nearest, rarity);
  }
  return nearest == Rarity::NONE ? highest : nearest;
}
}  // namespace

std::shared_ptr<FighterData> FighterRecruits::GetRandomStatueFighter(const StatueContents& statue, int hqLevel) {
  const FighterTypeUnlockSO::Group* forced = statue.GetUnlockGroupContent(hqLevel);
  UnlockGroup group = forced ? forced->unlockGroup : DrawGroup(hqLevel);
  Rarity rarity = DrawRarity(statue);
  // A forced group may need a higher level than the one given, so the higher of the two is used.
  // DrawLook may also change rarity, which is why the record takes it only afterwards.
  const CharacterInfo* look = DrawLook(group, forced ? std::max(hqLevel, forced->hqLevel) : hqLevel, rarity);
  if (!look) {
    Log::Error("No fighter generated");
    return nullptr;
  }
  auto fighter = std::make_shared<FighterData>();
  fighter->InitializeInventory();
  fighter->rarity = rarity;
  fighter->type = look->gladiatorType;
  fighter->initialRank = GetFighterRankForNewFighters(statue.equipedStatue);
  fighter->lvlData = FighterLevels::GetLevelData(fighter->initialRank, 0);
  fighter->totalExperience = int(std::floor(FighterLevels::ExpModule()->GetLevelTotalExp(fighter->lvlData.metaLvl)));
  fighter->visualPrefab = look->visualPrefab;
  fighter->cityPrefab = look->cityPrefab;
  fighter->combatPrefab = look->combatPrefab;
  // Needs type and prefabs in place, because the skill draw finds the fighter's look by them.
  skills_.GenerateFighterFixedSkills(*fighter);
  customization_.RandomCustomizationForFighterData(*fighter, {.forceDefaultWeapons = !statue.equipedStatue,
                                                              .removeVisualPrefabsBecauseOfRarity = true,
                                                              .options = statue.equipmentOptions});
  // Only now, so that nobody loses a group that was paid for.
  if (GameData* game = forced ? CurrentGame::gameData.get() : nullptr) {
    if (game->IsThisFigtherUnlockByInApp(int(group)))
      game->RemoveFigtherUnlockedByInApp(int(group));
    else
      game->RegisterNewFighterUnlocked(int(group));
  }
  OnStatueOpened(statue);
  return fighter;
}

// Entry IDs have to equal the enum names of the groups. Groups marked comingSoon are left out, and
// NONE comes back when nothing matches.
UnlockGroup FighterRecruits::DrawGroup(int hqLevel) {
  auto groups = FighterTypeUnlockSO::Get().GetUnlocksGroups(hqLevel);
  auto* drawn = Draw("LootTables/InitialTable/FighterClassTable", [&](const GenericLootInfo& info) {
    return std::any_of(groups.begin(), groups.end(),
                       [&](auto* group) { return !group->comingSoon && EnumName(group->unlockGroup) == info.ID; });
  });
  return drawn ? EnumValue<UnlockGroup>(drawn->ID).value_or(UnlockGroup::NONE) : UnlockGroup::NONE;
}

// Both bounds are included. IDs count from 1 and the enum value is one less, so the ID 3 becomes
// value 2. Without a match the statue's minimum is used; during StatueTutorial the bounds are
// ignored.
Rarity FighterRecruits::DrawRarity(const StatueContents& statue) {
  if (FighterSurroundings::ActiveTutorialStage() == "StatueTutorial") return Rarity::R2;
  auto rarityOf = [](const GenericLootInfo& info) { return Rarity(std::atoi(info.ID.c_str()) - 1); };
  auto* drawn = Draw("LootTables/Rarity/GladiatorRarityLootTable", [&](const GenericLootInfo& info) {
    return rarityOf(info) >= statue.minRarity && rarityOf(info) <= statue.maxRarity;
  });
  return drawn ? rarityOf(*drawn) : statue.minRarity;
}

const CharacterInfo* FighterRecruits::DrawLook(UnlockGroup group, int hqLevel, Rarity& rarity) {
  const FighterTypeUnlockSO& table = FighterTypeUnlockSO::Get();
  const FighterTypeUnlockSO::Group* content = table.SearchUnlockGroup(group);
  if (!content) return nullptr;
  // Kept because the loop below overwrites rarity, while the last resort has to measure from the
  // original wish.
  Rarity wanted = rarity;
  auto looks = table.GetUnlockedFighters(hqLevel, content->fighterType, rarity, group);
  // Goes up one rarity at a time and ends with R4: after R2 come R3 and R4. R5 is searched here
  // only if it was drawn in the first place.
  while (looks.empty() && rarity < Rarity::R4) {
    rarity = Rarity(int(rarity) + 1);
    looks = table.GetUnlockedFighters(hqLevel, content->fighterType, rarity, group);
  }
  bool anyRarity = looks.empty();
  if (anyRarity) {
    Log::Error(
        "[ERROR] No unlocked fighters found for HQ Level: {0} Fighter Type: {1} after triying all rarities. We will "
        "try "
        "with Rarity.NONE",
        hqLevel, EnumName(content->fighterType));
    looks = table.GetUnlockedFighters(hqLevel, content->fighterType, Rarity::NONE, group);
    if (looks.empty())
      Log::Error("[ERROR] Error trying to recover from the previous error. No fighters found, get ready for crash");
  }
  auto* drawn = Draw("LootTables/AutoLootTableGladiators", [&](const GenericLootInfo& info) {
    return std::any_of(looks.begin(), looks.end(), [&](auto* look) { return look->name == info.ID; });
  });
  if (!drawn) return nullptr;
  auto look = std::find_if(looks.begin(), looks.end(), [&](auto* l) { return l->name == drawn->ID; });
  // The search without a rarity leaves open which one the gladiator gets, so the look's own list
  // settles it.
  if (anyRarity) rarity = NearestRarity(**look, wanted);
  return *look;
}

int FighterRecruits::GetFighterRankForNewFighters(bool isSpecialStatue) {
  auto gladiators = FighterSurroundings::GladiatorsInCity();
  // An empty city gives rank 0 and must leave here, as the mean would divide by zero.
  if (gladiators.empty()) return 0;
  float sum = 0;
  for (auto& gladiator : gladiators) sum += float(gladiator->lvlData.metaLvl);
  float average = sum / float(gladiators.size());
  int rank = int(std::floor(average / FighterLevels::LEVELS_PER_RANK));
  float units = average - float(FighterLevels::LEVELS_PER_RANK * rank);
  if (isSpecialStatue) {
    rank += units >= MIN_UNIT_FOR_INCREASE_RANK_SPECIAL;
  } else {
    // Between 3 and 7 levels into the rank the chance to go up grows evenly: 5 gives (5 - 3) / (7
    // - 3) = 0.5. Up to 3 the rank stays, from 7 it rises without a draw.
    float share =
        (units - MAX_UNIT_FOR_NOT_INCREASE_RANK) / (MIN_UNIT_FOR_INCREASE_RANK - MAX_UNIT_FOR_NOT_INCREASE_RANK);
    if (share > 0) rank += share >= 1 || share > Random::General().Value();
  }
  // A mean within the top rank could otherwise be raised one beyond it.
  return std::clamp(rank, 0, FighterLevels::MAX_RANKS_PLAYER - 1);
}
