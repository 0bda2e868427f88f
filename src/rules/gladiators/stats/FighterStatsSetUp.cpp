/*
 * Computes stats in layers on an object that the caller provides. The base layer starts from level
 * and training, then scales stats by class, rarity and Elo; it comes first because it initializes
 * the object. AI fighters then get their custom modifiers, while others get ascensions or items,
 * the global bonus and the passive skills that work in the city. Comparing equipment runs the same
 * path on copies.
 */
#include "rules/gladiators/stats/FighterStatsSetUp.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/gladiators/skills/FighterSkills.h"
#include "rules/items/QevEquipableItemManager.h"

namespace {
// Adds up the entries below the level reached: level 3 takes 0, 1 and 2, level 0 takes none.
void AddAscensions(FighterStats& stats, int heroAscensionLevel) {
  for (int level = 0; level < heroAscensionLevel; ++level)
    for (auto [type, value] : HeroAscensionStatsTable::GetHeroStatAscensionAtLevel(level))
      stats.ModifyStat(type, value, true, false);
}

void AddItems(FighterStats& stats, const FighterData& fighter) {
  for (auto& worn : fighter.GetAllItems())
    if (auto* item = QevEquipableItemManager::Instance().GetItemPrefabObjectData(worn->objPath))
      stats.RegisterStatsModifiers(item->equipmentInfo.stats, worn->level);
}

void AddBonus(FighterStats& stats, const FighterStatsSetUp::StatBonus& bonus) {
  for (auto& base : stats.baseStats) {
    if (!base.stat) continue;
    auto found = bonus.find(base.stat->statType);
    // The bonus is a share on top, so 0.1 goes in as the factor 1.1.
    if (found != bonus.end() && found->second != 0) stats.ModifyStat(found->first, 1 + found->second, false, false);
  }
}

void AddCitySkills(FighterStats& stats, const FighterData& fighter) {
  for (auto& [id, level] : fighter.passiveSkills) {
    auto* skill = dynamic_cast<PassiveSkillSO*>(FighterSkills::LoadSkill(id, true));
    // Passive skills bound to other events are left out here. For the rest, the action itself
    // decides by the fighter whether it counts.
    if (!skill || skill->applyEvent != APPLY_EVENT::OnCity) continue;
    auto& made = skill->GetAcion(level);
    auto* action = dynamic_cast<const PassiveActionController*>(made ? made->LoadAction() : nullptr);
    if (!action)
      Log::Error("[ERROR] No action found for skill: {0} in fighter: {1}", id, fighter.name);
    else if (action->CanApplyActionForCity(fighter))
      stats.RegisterStatsModifiers(skill->GetStatsModifiers(level), 0);
  }
}
}  // namespace

void FighterStatsSetUp::InitializeFighterStats(FighterStats& stats, const FighterData& fighter, int metaLevel,
                                               int heroAscensionLevel, const StatBonus* bonus, float training) {
  bool isHero = fighter.type == FighterTypes::HERO;
  // Must be set before the base values are made, since ApplyEloModifer reads it from stats.
  stats.EloModifier = fighter.m_eloModifier;
  // Turned into a share of the maximum: 30 of 120 gives 0.25.
  if (training == -1) training = float(fighter.training) / float(FighterSettings::Get().maxTraining);
  InitializeFighterStats(stats, metaLevel, fighter.rarity, training, fighter.isAI, fighter.AImetalevelTweak, isHero);
  // AI fighters end here: items, bonus and passive skills don't count for them.
  if (fighter.isAI) {
    if (fighter.enemyCustomModifiers)
      stats.RegisterStatsModifiers(SerializableFighterStatModifier::FromTexts(*fighter.enemyCustomModifiers), 0);
    return;
  }
  // A hero's items add nothing, and ascension adds nothing to other types.
  isHero ? AddAscensions(stats, heroAscensionLevel) : AddItems(stats, fighter);
  if (bonus) AddBonus(stats, *bonus);
  AddCitySkills(stats, fighter);
}

void FighterStatsSetUp::InitializeFighterStats(FighterStats& stats, int metaLevel, Rarity rarity,
                                               float trainingProgress, bool isAI, float metaLevelTweak, bool isHero) {
  const FighterSettings& settings = FighterSettings::Get();
  // Replaces entries in the object passed in, so hand over a clone, not shared class stats. It has
  // to precede Initialize for the AI tables to take effect.
  if (isAI)
    for (const AssetRef<FighterStatSO>& table : settings.statsForAI)
      for (auto& base : stats.baseStats)
        if (base.stat && table && base.stat->statType == table->statType) base.stat = table;
  stats.Initialize(metaLevel, FighterLevels::GetMaxMetalevel(false), trainingProgress, metaLevelTweak);
  auto modifiers = settings.modifiersByRarity.find(rarity);
  if (modifiers == settings.modifiersByRarity.end())
    return Log::Error("[ERROR] No modifiers for rarity: {0}", EnumName(rarity));
  // A stat that the rarity doesn't list gets neither the class factor nor Elo.
  for (const SerializableFighterStatModifier& modifier : modifiers->second) {
    StatType type = modifier.GetStatType();
    auto* base = stats.GetBaseStat(type);
    auto* entry = stats.GetStat(type);
    if (!base || !entry) continue;
    // The surpluses of class and rarity are added, not multiplied: 1.2 and 1.5 give 0.2 + 1.5 =
    // 1.7, not 1.8. A hero takes the class factor alone.
    float factor = (base->modiferByClass - 1) + (isHero ? 1 : (modifier.GetValue(0) - 1) + 1);
    entry->HackBaseValue(ApplyEloModifer(factor * entry->BaseValue, stats, type));
  }
}

float FighterStatsSetUp::ApplyEloModifer(float finalBaseValue, const FighterStats& stats, StatType type) {
  if (stats.EloModifier == 1) return finalBaseValue;
  // The weight says how much of the Elo change reaches this stat: modifier 1.2 and weight 0.5 turn
  // 200 into 200 * 1.1 = 220. A stat without a weight counts as 0 and keeps its value.
  float modified = finalBaseValue * (1 + (stats.EloModifier - 1) * std::clamp(GetEloStatWeight(type), 0.0f, 1.0f));
  Log::Info("ApplyEloModifer Stat: {2}, stats.EloModifier: {3} finalBaseValue: {0} modifiedValue: {1}", finalBaseValue,
            modified, EnumName(type), stats.EloModifier);
  return modified;
}

float FighterStatsSetUp::GetEloStatWeight(StatType type) {
  auto& weights = FighterSettings::Get().m_eloStatWeights;
  auto found = weights.find(type);
  return found == weights.end() ? 0 : found->second;
}

FighterStatsSetUp::StatBonus FighterStatsSetUp::GetGlobalBonus(const FighterStats& stats) {
  std::vector<std::pair<StatType, std::string>> names;
  for (auto& base : stats.baseStats)
    if (base.stat) names.emplace_back(base.stat->statType, base.stat->name);
  const auto& game = CurrentGame::ShownGame();
  return game ? game->GetGlobalAccumulatedStatsBonus(names) : StatBonus();
}

int FighterStatsSetUp::IsFighterBetterEquipped(const FighterData& fighter, FighterStats& stats,
                                               const EquipableItemDefinition& item,
                                               std::shared_ptr<EquipableItemData> itemData) {
  // The changes go to copies, so fighter and stats stay as they are. Stats must already hold the
  // present values with the global bonus, or the difference would show more than the item.
  auto changed = fighter.CreateCopy();
  if (auto worn = changed->GetItem(item.slotType)) changed->RemoveItem(worn);
  changed->AddItem(std::move(itemData), item.slotType);
  auto after = stats.Clone();
  StatBonus bonus = GetGlobalBonus(*after);
  InitializeFighterStats(*after, *changed, &bonus);
  return after->GetPower(false) - stats.GetPower(false);
}
