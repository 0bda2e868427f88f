/*
 * Keeps the gladiators of one player: hires, teaches, equips, heals and trains them, and picks who
 * fights. Most steps walk the fighters from the strongest down, so that gold, places and equipment
 * go to the best first. Each order is tried only if its offer can be taken, and the methods that
 * report success tell the caller whether anything was begun. Choosing a team changes nothing; it
 * reads health, task and power as the other steps left them.
 */
#include "School.h"

#include "data/player/GameData.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/Infirmary.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/gladiators/stats/GladiatorStats.h"
#include "rules/items/ArmoryTrade.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "rules/rewards/StatueSO.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/equipment/ConsumableChoice.h"
#include "windows/gladiators/equipment/GladiatorEquipment.h"
#include "windows/gladiators/hiring/StatueOffer.h"
#include "windows/gladiators/skills/GladiatorSkillChoice.h"
#include "windows/items/forge/ForgeChoice.h"

namespace {
// The size of a full team, and also the number of gladiators below which selling does not go.
constexpr size_t TEAM = 3;

bool IsIdle(const FighterData& one) { return Mine().GetFighterCurrentTask(one) == TaskTypes::NONE; }

std::vector<School::Gladiator> Strongest() {
  // A copy is sorted, so the saved order stays as it is and a walk over the result outlasts
  // changes to the list. Equals keep their order.
  std::vector<School::Gladiator> all = Mine().fighters;
  std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a->power > b->power; });
  return all;
}
}  // namespace

void School::ChooseSkills(FighterData& fighter) {
  constexpr int MOST = 10;
  FighterManager::Instance().skills.GenerateRandomSetOfSkillsToSelect(fighter, false);
  // Each round takes one skill at random, and the next choice is looked up anew, since taking one
  // can leave another due. The limit of ten ends the loop in any case.
  for (int i = 0; i < MOST; ++i) {
    auto choice = GladiatorSkillChoice::Find(fighter);
    if (!choice || choice->skills.empty()) return;
    int any = chance_.Range(0, int(choice->skills.size()));
    GladiatorSkillChoice::Take(fighter, *choice->skills[size_t(any)], *choice);
  }
}

bool School::Recruit() {
  // Somebody already waiting is settled before any statue is touched. If no place can be made for
  // him he stays pending, and no statue is opened either.
  if (Mine().ThereIsAPendingFighterToHire()) {
    Gladiator waiting = Mine().GetPendingFighterToHire();
    if (!GladiatorCity::Get().CanHireFighter().empty() && !SendAwayTheWeakest(true)) return false;
    Mine().RemovePendingFighterToHire();
    return Join(waiting);
  }
  const StatueSO *silver = nullptr, *best = nullptr;
  auto look = [&] {
    for (const StatueSO* statue : StatueOffer::GetStatues()) {
      if (statue->id.find("Silver") != std::string::npos && statue->IsForSale()) silver = statue;
      // Later statues overwrite earlier ones, so the last owned one in the list is opened.
      if (Mine().GetOwnedStatues(statue->id) > 0) best = statue;
    }
  };
  look();
  if (!best && !(silver && StatueOffer::OfferOne(*silver).CanBeTaken())) return false;
  // The pointer serves as a yes or no: an owned statue lets anybody sellable go, while one still
  // to be bought lets go only of the weak.
  if (!GladiatorCity::Get().CanHireFighter().empty() && !SendAwayTheWeakest(best)) return false;
  if (!best) diary_.Count("silver statues", [&] { StatueOffer::Buy(*silver); });
  // Looks again because a purchase changes what is owned. If it failed, best is still null and
  // nobody is rolled.
  look();
  Gladiator recruit = best ? StatueOffer::Roll(*best) : nullptr;
  if (!recruit) return false;
  // Used up only after the roll gave somebody, so a failed roll costs no statue.
  Mine().UseStatue(best->id, 1);
  return Join(recruit);
}

bool School::Join(const Gladiator& recruit) {
  ChooseSkills(*recruit);
  GladiatorCity::Get().AddGladiator(recruit);
  diary_.AddRecruit(recruit->GetCurrentRank(true));
  return true;
}

// Whom nobody would send into a fight any more makes room for somebody new; so does anybody for a statue that is there.
bool School::SendAwayTheWeakest(bool isStatueWaiting) {
  constexpr float OF_NO_USE = 0.7f;  // of the best ones' power
  Gladiator weakest;
  for (auto& one : Mine().fighters)
    if (one->type != FighterTypes::HERO && GladiatorCity::Get().OfferSale(*one).CanBeTaken() &&
        (!weakest || one->power < weakest->power))
      weakest = one;
  float best = float(Mine().GetBestFightersPower(true));
  // If the best power is 1000, a weakest of 650 is sold and one of 750 stays, unless a statue
  // waits. With three gladiators or fewer nobody is sold.
  if (!weakest || Mine().fighters.size() <= TEAM || (!isStatueWaiting && float(weakest->power) > OF_NO_USE * best))
    return false;
  bool sold = false;
  diary_.Count("gladiators sold", [&] { sold = GladiatorCity::Get().SellGladiator(weakest); });
  return sold;
}

bool School::Grow() {
  bool grew = false;
  for (auto& one : Strongest()) {
    // Skills are chosen even for those who are busy; only levelling up needs an idle gladiator.
    if (GladiatorSkillChoice::IsDue(*one)) ChooseSkills(*one);
    if ((FighterLevels::CanLevelUp(*one) || FighterLevels::CanPromote(*one)) && IsIdle(*one) &&
        GladiatorCity::Get().GetLevelingUp(*one).CanBeTaken())
      grew |= GladiatorCity::Get().StartLevelingUp(one);
  }
  return grew;
}

bool School::Heal() {
  auto* infirmary =
      dynamic_cast<Infirmary*>(CityManager::Instance->entities.FindBuilding(UniqueBuildingTypes::INFIRMARY));
  // The cast gives null where there is no infirmary, and one below level 1 cannot heal yet.
  if (!infirmary || infirmary->GetLevel() < 1) return false;
  bool began = false;
  for (auto& one : Strongest()) {
    CityFighter* fighter = CityManager::Instance->gladiators.FindGladiator(one->id);
    if (fighter && one->normalizedHealth < SOUND && IsIdle(*one) &&
        infirmary->CanDoAction(*fighter, ActionBuilding::INFIRMARY_BUILDING, false).canDoAction &&
        infirmary->OfferAction(*fighter, ActionBuilding::INFIRMARY_BUILDING).CanBeTaken())
      began |= infirmary->DoAction(*fighter, ActionBuilding::INFIRMARY_BUILDING);
  }
  return began;
}

// Before he leaves, with gold to spare.
void School::Train(double away) {
  constexpr float KEPT = 0.4f;  // of the store
  for (auto& one : Strongest()) {
    CityFighter* fighter = CityManager::Instance->gladiators.FindGladiator(one->id);
    TrainingBuilding* house = nullptr;
    // The lookup can fail, so the fighter is checked first. Those at full training or not fit are
    // passed over, which leaves the houses to others.
    if (!fighter || !IsIdle(*one) || one->training >= FighterSettings::Get().maxTraining ||
        one->normalizedHealth < FighterLevels::FIT)
      continue;
    CityManager::Instance->gladiators.FindFreeTrainingBuilding(*fighter, house);
    if (!house || !house->CanDoAction(*fighter, ActionBuilding::TRAINING_BUILDING, false).canDoAction) continue;
    Offer offer = house->OfferAction(*fighter, ActionBuilding::TRAINING_BUILDING);
    int price = offer.cost.empty() ? 0 : offer.cost.front().quantity;
    // Gold is read anew for each gladiator, so earlier orders count. With room for 10000 and 6000
    // held, a price of 1500 leaves 4500 and is paid; 2500 would leave 3500, below the 4000 kept.
    // Training must also end before he is back: away for 4.5 hours, he does not begin one of five.
    float left = float(Held(ResourceTypes::GOLD) - price);
    if (offer.CanBeTaken() && offer.seconds <= away && left > KEPT * float(RoomFor(ResourceTypes::GOLD)))
      house->DoAction(*fighter, ActionBuilding::TRAINING_BUILDING);
  }
}

void School::Dress() {
  using enum SlotType;
  constexpr int FREE_PLACES = 2;
  for (auto& one : Strongest()) {
    if (one->type == FighterTypes::HERO || !IsIdle(*one)) continue;
    for (SlotType slot : {RightWeapon, LeftWeapon, Head, Utility1, Utility2}) {
      if (slot == LeftWeapon && one->type != FighterTypes::SWORD_SHIELD) continue;  // others have no such place
      // Read again for each slot, because what was just put on changes the stats and what is still
      // free.
      auto stats = GladiatorStats::Of(*one);
      auto choices = GladiatorEquipment::GetChoices(*one, *stats, slot);
      // Takes the first choice that fits, is not worn and adds power; among several, the order of
      // the list decides.
      auto best = std::find_if(choices.begin(), choices.end(), [](auto& choice) {
        return choice.isEquipable && !choice.isEquipped && choice.powerDiff > 0;
      });
      if (best != choices.end() && GladiatorEquipment::Equip(*one, best->item, slot))
        FighterManager::RefreshPower(*one);
    }
    for (auto& choice : ConsumableChoice::GetAll(*one)) {
      auto& kind = choice.kind->GetConsumableItemDefinition();
      // Healing is kept for those below FIT; other kinds are used whenever they are not refused.
      bool isNeeded = kind.type != ConsumableType::HEALING || one->normalizedHealth < FighterLevels::FIT;
      if (choice.refusal.empty() && isNeeded)
        QevConsumableItemManager::Instance().UseConsumable(choice.item, one.get());
    }
  }
  // Forging comes before selling, so that spare pieces can still serve as material.
  ForgeBest();
  // Sells the cheapest piece until two places are free. It stops if nothing can be sold or a sale
  // fails, as the count would then not change.
  while (Mine().armory.GetFreeSlotsCount(SlotType::Generic) < FREE_PLACES) {
    std::shared_ptr<EquipableItemData> cheapest;
    for (auto& item : Mine().armory.GetAllItems(true))
      if (ArmoryTrade::CanSell(item) && (!cheapest || ArmoryTrade::GetPrice(item) < ArmoryTrade::GetPrice(cheapest)))
        cheapest = item;
    if (!cheapest || !ArmoryTrade::Sell(cheapest)) break;
  }
  Mine().ClearArmoryRecoverItems();  // as whoever leaves the armory
}

// What nobody wears makes the best of what is worn better.
void School::ForgeBest() {
  auto forges = CityManager::Instance->entities.GetEntitiesOfType<Forge>();
  if (forges.empty() || forges[0]->GetLevel() < 1) return;
  ForgeChoice anvil(*forges[0]);
  for (auto& worn : anvil.GetMainItems()) {
    if (worn.owner.empty() || worn.status != ItemForgeStatus::CAN_BE_FORGED) continue;
    anvil.SetMain(worn.item);
    for (auto& spare : anvil.GetSecondaryItems())
      if (spare.canBeChosen) anvil.Toggle(spare.item);
    if (anvil.GetOffer().CanBeTaken()) anvil.ForgeNow();
    // Leaves after the first worn piece that can be forged, whether or not the offer could be
    // taken, so one call forges once at most.
    return;
  }
}

School::Team School::FindTeam(const BaseMatch* match, float health, const std::set<std::string>& without) {
  // The limit for a class, or for the whole team when asked for ALL. Without a match or a
  // restriction it is three, which no team exceeds.
  auto admitted = [&](FighterTypes type) {
    auto found = match ? match->GetFighterClassRestriction(type, true) : std::nullopt;
    return found ? size_t(found->quantity) : TEAM;
  };
  std::map<FighterTypes, size_t> taken;
  Team team;
  // Goes down from the strongest and takes whoever still fits. If a class is limited to one, its
  // second gladiator is skipped and a weaker one of another class gets the place. The result can
  // be short or empty.
  for (auto& one : Strongest())
    if (!without.contains(one->id) && one->normalizedHealth >= health && IsIdle(*one) &&
        team.size() < admitted(FighterTypes::ALL) && taken[one->type] < admitted(one->type))
      ++taken[one->type], team.push_back(one);
  return team;
}
School::Team School::FindOtherTeam(const BaseMatch* match, float health, const std::set<Classes>& tried) {
  Team best;
  // If A, B and C are strongest and D is next, it weighs BCD, ACD and ABD and keeps the strongest
  // whose classes were not tried. With none left the result is empty, as an empty team has power 0
  // and does not win.
  for (auto& one : FindTeam(match, health)) {
    Team others = FindTeam(match, health, {one->id});
    if (!tried.contains(ClassesOf(others)) && PowerOf(others) > PowerOf(best)) best = others;
  }
  return best;
}
School::Classes School::ClassesOf(const Team& team) {
  // A multiset keeps duplicates but not the order, so the same classes picked in another order are
  // the same line-up, while two of one class differ from one.
  Classes classes;
  for (auto& one : team) classes.insert(one->type);
  return classes;
}
int School::PowerOf(const Team& team) {
  int sum = 0;
  for (auto& one : team) sum += one->power;
  return sum;
}
