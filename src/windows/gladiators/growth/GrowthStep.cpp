/*
 * Works out what a growth step changes and what the next one costs. Next and Taken only choose the
 * two points that Compare sets side by side. GrowthOffer::Of settles on one action in a fixed
 * order: a running task, an ascension at the last level, a hero's package, then the level itself.
 * The hero purchases ask for that offer again and go on only if it still names their action, so
 * buying follows the same rules as the display.
 */
#include "windows/gladiators/growth/GrowthStep.h"

#include "core/texts/VeltrinLocalization.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "rules/gladiators/stats/GladiatorStats.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/fighter/GladiatorPage.h"

namespace {
constexpr StatType SHOWN[] = {StatType::ATTACK, StatType::DEFENSE, StatType::ARMOR, StatType::HEALTH, StatType::DAMAGE};

std::string Numbered(const char* key, int number) {
  return VeltrinLocalization::Get(key) + " " + std::to_string(number);
}

// Builds the stats for both points without changing the fighter. An ascension names the step
// before a promotion does, and a promotion before a plain level.
GrowthStep Compare(const FighterData& fighter, int fromLevel, int fromAscension, int toLevel, int toAscension) {
  GrowthStep step;
  auto from = FighterLevels::GetLevelDataFromMetaLevel(fromLevel),
       to = FighterLevels::GetLevelDataFromMetaLevel(toLevel);
  step.isAscension = toAscension > fromAscension;
  // With ranks of 10 levels, going from 9 to 10 leads from rank 0 to rank 1 and reads as 1 to 2;
  // going from 3 to 4 stays in the rank and reads as level 4 to 5.
  step.isPromotion = to.rank > from.rank;
  if (step.isAscension)
    step.from = Numbered("ASCENSION_SHORT_LVL_KEY", fromAscension + 1),
    step.to = Numbered("ASCENSION_SHORT_LVL_KEY", toAscension + 1);
  else if (step.isPromotion)
    step.from = Numbered("_RANK", from.rank + 1), step.to = Numbered("_RANK", to.rank + 1);
  else
    step.from = Numbered("_LEVEL", from.lvl + 1), step.to = Numbered("_LEVEL", to.lvl + 1);
  auto before = GladiatorStats::At(fighter, fromLevel, fromAscension),
       after = GladiatorStats::At(fighter, toLevel, toAscension);
  step.fromPower = before->GetPower(false);
  step.toPower = after->GetPower(false);
  for (StatType type : SHOWN)
    if (auto* a = before->GetStat(type), *b = after->GetStat(type); a && b)
      step.stats.push_back({type, a->Stat ? a->Stat->sprite : "", a->GetTotalIntValue(), b->GetTotalIntValue()});
  // An ascension keeps the level, so its unlocks would be those gained long ago.
  if (!step.isAscension)
    step.unlocks = FighterLevels::GetUnlocks(fighter.initialRank, toLevel, fighter.type == FighterTypes::HERO);
  return step;
}
}  // namespace

GrowthStep GrowthStep::Next(const FighterData& fighter) {
  int level = fighter.lvlData.metaLvl, ascension = fighter.heroAscensionLevel;
  // The ascension is capped at the last one: with a maximum of 5, ascension 4 gives min(5, 4), and
  // the fighter is compared with itself.
  if (fighter.IsMaxLevelReached())
    return Compare(fighter, level, ascension, level,
                   std::min(ascension + 1, FighterData::MAX_HERO_ASCENSION_LEVEL - 1));
  return Compare(fighter, level, ascension, level + 1, ascension);
}

GrowthStep GrowthStep::Taken(const FighterData& fighter) {
  int level = fighter.lvlData.metaLvl, ascension = fighter.heroAscensionLevel;
  // At the last level with ascension 0, the step just taken was that level and not an ascension.
  if (fighter.IsMaxLevelReached() && ascension > 0) return Compare(fighter, level, ascension - 1, level, ascension);
  // A fighter at level 0 has nothing below it and is compared with itself.
  return Compare(fighter, std::max(level - 1, 0), ascension, level, ascension);
}

GrowthOffer GrowthOffer::Of(FighterData& fighter) {
  GrowthOffer offer;
  bool isHero = fighter.type == FighterTypes::HERO;
  const HeroFightersUnlocks& heroes = HeroFightersUnlocks::Get();
  int level = fighter.lvlData.metaLvl;
  if (isHero && !fighter.IsMaxLevelReached()) {
    offer.allPackages = heroes.GetCurrentLevelTotalPackages(level);
    // Payments beyond the level's total are not counted: 7 paid of 5 count as 5.
    offer.packages = std::min(fighter.heroNumberOfPackagesPayed, offer.allPackages);
  }
  // Comes before all else, so nothing new is offered while a step is being learnt or waits to be
  // collected.
  if (auto task = GladiatorTasks::Find(fighter, TaskTypes::LEVELING_UP)) {
    offer.action =
        task->status == Veltrin::TaskManaging::Status::WAITING_MANUAL_COMPLETE ? Action::Celebrate : Action::Finish;
    offer.seconds = float(task->GetRemainingSeconds());
    offer.packages = offer.allPackages;  // the last one is being learnt
    return offer;
  }
  if (fighter.IsMaxLevelReached()) {
    if (!isHero || fighter.IsMaxHeroAscensionReached()) return offer;
    auto price = heroes.GetAscensionCost(fighter);
    if (!price) return offer;
    offer.action = Action::Ascend;
    offer.cost = {*price};
    offer.titleKey = "ASCENSION_KEY";
    return offer;
  }
  bool isPromotion = FighterLevels::CanPromote(fighter);
  if (!isPromotion && !FighterLevels::CanLevelUp(fighter)) return offer;
  // The last package is not sold as one but comes with the level itself: of 5, those after 0 to 3
  // payments are packages, and with 4 paid the test 4 < 4 fails and LevelUp follows.
  if (isHero && offer.packages < offer.allPackages - 1) {
    offer.action = Action::Package;
    offer.cost = heroes.GetCurrentPackageCost(level);
    offer.titleKey = "_BUY_STATUE";
    offer.refusal = GladiatorCity::Get().GetLevelingUp(fighter).refusal;
    return offer;
  }
  offer.action = Action::LevelUp;
  // Assigns only the base part, so the action chosen above stays.
  static_cast<Offer&>(offer) = GladiatorCity::Get().GetLevelingUp(fighter);
  offer.titleKey = isPromotion ? "_PROMOTE" : "LEVEL_UP";
  return offer;
}

bool HeroGrowth::BuyPackage(FighterData& hero) {
  GrowthOffer offer = GrowthOffer::Of(hero);
  return offer.action == GrowthOffer::Action::Package &&
         offer.Take("HeroLevelPackagePayed", [&] { ++hero.heroNumberOfPackagesPayed; });
}

bool HeroGrowth::Ascend(FighterData& hero) {
  GrowthOffer offer = GrowthOffer::Of(hero);
  return offer.action == GrowthOffer::Action::Ascend && offer.Take("HeroAscensionPayed", [&] {
    FighterManager::HeroAscensionLevelUp(hero, *GladiatorStats::Of(hero));
    // Follows the ascension, so that the power is refreshed from the new state.
    FighterManager::RefreshPower(hero);
  });
}
