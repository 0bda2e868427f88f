/*
 * Connects the gladiators' rules with the fight code and offers a few operations on fighter data.
 * OnCreate puts functions into static hooks of the stats, hero rent, arena and fighter classes,
 * which can then call them without knowing this manager. For a fight, BuildForCombat makes the
 * object and ArmForCombat adds what the held items bring. RefreshPower turns a fighter's data into
 * stats and stores the power that follows from them.
 */
#include "rules/gladiators/FighterManager.h"

#include "core/Singleton.h"
#include "data/player/CurrentGame.h"
#include "data/player/HeroRentController.h"
#include "data/player/RosterRecords.h"
#include "rules/fight/Arena.h"
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "rules/gladiators/stats/GladiatorStats.h"
#include "rules/items/QevEquipableItemManager.h"

DESCRIBE(FighterManager) { type.Base<Component>(); }

FighterManager& FighterManager::Instance() {
  static Ref<FighterManager> instance;
  return *FindOrMake(instance, "FighterManager");
}

namespace {
// A hero that is lent for a fight.
std::shared_ptr<FighterData> MakeLentHero(const std::string& preset, int metaLevel) {
  auto hero = FighterManager::Instance().bots.GenerateAIFighterData(
      FighterTypes::HERO, 0, {.value = metaLevel, .isMetaLevel = true}, Assets::Load<FighterPresetSO>(preset), false);
  // The stored power has to match the generated data before the hero is handed out.
  FighterManager::RefreshPower(*hero);
  return hero;
}

// What a fighter holds adds to its hits and skills.
void ArmForCombat(AbstractFighter& fighter) {
  if (!fighter.Data) return;
  for (SlotType slot : {SlotType::RightWeapon, SlotType::LeftWeapon}) {
    auto worn = fighter.Data->GetItem(slot);
    auto* item = worn ? QevEquipableItemManager::Instance().GetItemPrefabObjectData(worn->objPath) : nullptr;
    // The left hand counts only with a shield, so a second weapon there adds no conditions or
    // skills. The right hand counts whatever it holds, and an empty slot is passed over.
    if (!item || (slot == SlotType::LeftWeapon && item->equipmentInfo.type != EquipableType::SHIELD)) continue;
    for (auto& condition : item->equipmentInfo.damageModifiers) fighter.Conditions.RegisterDamageCondition(condition);
    for (auto& skill : item->equipmentInfo.m_passiveSkills)
      if (skill) fighter.AddSkill(*skill, true);
  }
}

AbstractFighter* BuildForCombat(const Arena::FighterOrigin& origin) {
  // The fighter gets a copy, so the fight doesn't work on origin.data itself.
  Object& made =
      FighterModels::InstantiateFighter(origin.data->CreateCopy(), true, origin.statBonus,
                                        {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::STATS, FIGHTER_PREFABS::COMBAT});
  auto* fighter = made.Get<AbstractFighter>();
  // The caller receives only null in this case and couldn't reach the object, so it is destroyed
  // here.
  if (!fighter) made.Destroy();
  return fighter;
}
}  // namespace

// Has to run before fighters are built or compared. Until eloStatWeight is set, for example,
// GetPowerFloat takes each weight as 0 and the Elo factor stays in the shown power.
void FighterManager::OnCreate() {
  QevEquipableItemManager::Instance();
  FighterStats::eloStatWeight = &FighterStatsSetUp::GetEloStatWeight;
  HeroRentController::makeHero = MakeLentHero;
  Arena::BuildFighter = BuildForCombat;
  AbstractFighter::OnEquip.Add(this, ArmForCombat);
}

int FighterManager::GetFighterHqUnlockLevel(FighterTypes type) {
  return FighterTypeUnlockSO::Get().GetFirstHqLevelForFighterType(type);
}

void FighterManager::UnlockGladiatorTypeByInApp(UnlockGroup group) { FighterTypeUnlockSO::Get().UnlockByInApp(group); }

const FighterStats* FighterManager::GetHeroStats(const std::string& heroName) {
  return HeroFightersUnlocks::Get().GetHeroStats(heroName);
}

void FighterManager::HeroAscensionLevelUp(FighterData& fighter, FighterStats& stats) {
  // Only heroes ascend; for other types neither the data nor the stats change.
  if (fighter.type != FighterTypes::HERO) return;
  fighter.ModifyHeroAscensionLevel(fighter.heroAscensionLevel + 1);
  // The level is raised before the set-up, which gets the fighter's data, and the bonus is taken
  // from the stats before they are set up again with it.
  FighterStatsSetUp::StatBonus bonus = FighterStatsSetUp::GetGlobalBonus(stats);
  FighterStatsSetUp::InitializeFighterStats(stats, fighter, &bonus);
}

void FighterManager::RefreshPower(FighterData& fighter, bool withBonus) {
  auto stats = GladiatorStats::Original(fighter);
  // Without stats the fighter keeps the power he had.
  if (!stats) return;
  FighterStatsSetUp::StatBonus bonus =
      withBonus ? FighterStatsSetUp::GetGlobalBonus(*stats) : FighterStatsSetUp::StatBonus();
  // Where no bonus is wanted the set-up gets a null pointer, not an empty bonus.
  FighterStatsSetUp::InitializeFighterStats(*stats, fighter, withBonus ? &bonus : nullptr);
  // Stores the shown power, with the class and Elo factors divided out, so that fighters of
  // different classes compare on one scale.
  fighter.power = stats->GetPower(false);
}

void FighterManager::SetFighterName(FighterData& fighter, const std::string& name) {
  fighter.name = name;
  // With no game loaded there is no roster to update, and only the name in the data changes.
  if (CurrentGame::gameData) CurrentGame::Roster().SetFightersName();
}
