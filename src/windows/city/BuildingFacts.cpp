/*
 * Turns a building's level tables into the texts of its window: the facts with their change at the
 * next level, the upgrade offer, the notes on its cost, and the kinds that the next headquarters
 * level unlocks. FactsOf passes one Facts object through the Add functions, each of which tests
 * the building's type and appends its rows, so their order of calls is the order on screen. The
 * difference between levels, which start at 1 once built, and table rows, which start at 0, runs
 * through all of it.
 */
#include "windows/city/BuildingFacts.h"

#include "core/texts/VeltrinLocalization.h"
#include "core/trade/NoRoom.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/figures.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/Alchemist.h"
#include "rules/city/buildings/Caravan.h"
#include "rules/city/buildings/CityResidence.h"
#include "rules/city/buildings/ClanBuilding.h"
#include "rules/city/buildings/Forge.h"
#include "rules/city/buildings/GladiatorResidence.h"
#include "rules/city/buildings/Infirmary.h"
#include "rules/city/buildings/ItemStores.h"
#include "rules/city/buildings/ProductionBuilding.h"
#include "rules/city/buildings/Sculptor.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/city/buildings/Warehouse.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "windows/common/prices/ResourceFollower.h"

namespace {
// Rounds to a whole number, 1249.6 to 1250, and turns any comma that Grouped writes into a dot.
std::string Whole(float number) {
  std::string text = Grouped(std::lround(number));
  std::replace(text.begin(), text.end(), ',', '.');
  return text;
}

// Adds the rows of one building. Rows of the tables count from 0, which is the first level.
class Facts {
 public:
  // At level 3 of 10 row_ is 2, next_ is 3 and last_ is 9. At level 0 row_ and next_ are both 0,
  // so an unbuilt building shows the figures of its first level. At the top next_ stays on row_,
  // which keeps every lookup inside the table; without a table last_ does too.
  explicit Facts(const Building& building) : building_(building), row_(std::max(building.GetLevel() - 1, 0)) {
    isLast_ = building.IsAtMaxLevel();
    next_ = isLast_ ? row_ : building.GetLevel();
    const BuildingTaskProperty* table = building.GetBuildTaskProperty();
    last_ = table && !table->levels.empty() ? int(table->levels.size()) - 1 : row_;
  }
  const Building& building_;
  int row_, next_, last_;
  bool isLast_ = false;
  std::vector<BuildingFact> all;

  // The reference holds only until the next Add, which may move the vector's contents. Callers
  // must set bonus and isProduction before they add another row.
  BuildingFact& Add(const char* message, const char* tooltip, const std::string& icon, std::string value,
                    std::string next) {
    all.push_back({message, tooltip, icon, std::move(value), isLast_ ? "" : std::move(next)});
    return all.back();
  }
  // Shows the current figure and the signed change, such as 10 and +2 for 10 followed by 12. The
  // change is left out once the figure equals that of the last level. If only a later level raises
  // it, as with 10, 10 and 14, a 0 is shown.
  template <class Get>
  BuildingFact& Number(const char* message, const char* tooltip, const std::string& icon, Get get) {
    float now = float(get(row_)), change = float(get(next_)) - now;
    return Add(message, tooltip, icon, Whole(now),
               now == float(get(last_)) ? "" : (change > 0 ? "+" : "") + Whole(change));
  }
  // What a figure leaves of the whole: a factor of 0.9 saves a tenth.
  template <class Get>
  BuildingFact& Share(const char* message, const char* tooltip, const std::string& icon, Get get) {
    // The next value is the whole share and not the difference: factors of 0.9 and then 0.85 give
    // 10 and 15 percent.
    return Add(message, tooltip, icon, Percent(1 - get(row_)), get(row_) == get(last_) ? "" : Percent(1 - get(next_)));
  }
  // Levels from the tables count from 1 and the readable rank from 0, hence the subtraction. The
  // next rank is set after Add and so is filled at the top level too, where it repeats the current
  // one.
  template <class Get>
  BuildingFact& Level(const char* message, const char* tooltip, const std::string& icon, Get get) {
    BuildingFact& fact = Add(message, tooltip, icon, FighterLevels::GetReadableRankAndMetaLevel(get(row_) - 1), "");
    fact.next = FighterLevels::GetReadableRankAndMetaLevel(get(next_) - 1);
    return fact;
  }
};

void AddStores(Facts& facts) {
  const Building& building = facts.building_;
  // GetLevelTotalCapacity takes a level and not a row, so 1 is added.
  if (auto* store = dynamic_cast<const ItemStore*>(&building)) {
    bool isArmory = dynamic_cast<const Armory*>(&building);
    facts.Number(isArmory ? "WEAPONS_CAPACITY" : "STOREHOUSE_CAPACITY",
                 isArmory ? "TOOLTIP_WEAPONS_CAPACITY" : "TOOLTIP_CAPACITY", isArmory ? "sword" : "potion",
                 [&](int row) { return store->GetLevelTotalCapacity(row + 1); });
  }
  // A resource gets a row only if the warehouse holds at least one unit of it at the current
  // level.
  if (auto* store = dynamic_cast<const Warehouse*>(&building))
    for (ResourceTypes type : {ResourceTypes::GOLD, ResourceTypes::WOOD, ResourceTypes::STONE, ResourceTypes::IRON})
      if (store->GetCapacity(type, facts.row_) >= 1)
        facts.Number("WAREHOUSE_CAPACITY", "TOOLTIP_CAPACITY", ResourceFollower::IconOf(type),
                     [&](int row) { return store->GetCapacity(type, row); });
}

void AddProduction(Facts& facts) {
  auto* works = dynamic_cast<const ProductionBuilding*>(&facts.building_);
  if (!works) return;
  std::string icon = ResourceFollower::IconOf(works->resource);
  // The starting value is what remains if no bonus applies: 0 for this sum, but 1 for the healing
  // factor in AddGladiators.
  float bonus = 0;
  works->GetBonus(BonusTypes::PRODUCTION, true, true, bonus);
  // The bonus is stored at once, because the next call to Number can make this reference invalid.
  facts.Number("MAX_CAPACITY", "TOOLTIP_CAPACITY", icon, [&](int row) { return works->GetCapacity(row); }).bonus =
      bonus;
  BuildingFact& perHour = facts.Number("RESOURCES_PER_HOUR", "TOOLTIP_PRODUCTION", icon,
                                       [&](int row) { return works->GetProductionRatioInHours(row); });
  perHour.bonus = bonus;
  perHour.isProduction = true;
}

void AddGladiators(Facts& facts) {
  const Building& building = facts.building_;
  if (auto* home = dynamic_cast<const GladiatorResidence*>(&building))
    facts.Number("MAX_GLADIATORS", "TOOLTIP_MAX_GLADIATORS", "helmet",
                 [&](int row) { return home->GetMaxGladiatorsAllowed(row); });
  if (auto* infirmary = dynamic_cast<const Infirmary*>(&building)) {
    facts.Number("MAX_GLADIATORS_HEALING", "TOOLTIP_MAX_GLADIATORS_HEALING", "bandage",
                 [&](int row) { return infirmary->GetMaxGladiatorsHealing(row); });
    float factor = 1;
    infirmary->GetBonus(BonusTypes::HEALING_TRAINING_TIME, true, false, factor);
    BuildingFact& saved = facts.Share("INFIRMARY_TIME_FACTOR", "TOOLTIP_INFIRMARY_TIME_FACTOR", "clock",
                                      [&](int row) { return infirmary->GetTimeFactor(row); });
    // A factor is turned into a saving, like the row itself: 0.8 becomes a bonus of 0.2.
    saved.bonus = 1 - factor;
    saved.isProduction = true;
  }
  if (auto* training = dynamic_cast<const TrainingBuilding*>(&building))
    facts.Level("MAX_GLADIATOR_LEVEL", "TOOLTIP_MAX_GLADIATOR_LEVEL", "training",
                [&](int row) { return training->GetMaxGladiatorLevel(row); });
}

void AddOthers(Facts& facts) {
  const Building& building = facts.building_;
  if (auto* caravan = dynamic_cast<const Caravan*>(&building))
    facts.Number("TRAVEL_DISTANCE", "TOOLTIP_TRAVEL_DISTANCE", "map",
                 [&](int row) { return caravan->GetTravelDistance(row); });
  if (auto* forge = dynamic_cast<const Forge*>(&building))
    facts.Level("WEAPON_MAX_LEVEL", "TOOLTIP_WEAPON_MAX_LEVEL", "anvil",
                [&](int row) { return forge->GetMaxWeaponLevel(row); });
  if (auto* hall = dynamic_cast<const ClanBuilding*>(&building))
    facts.Number("MAX_CLANBUILDING_CAPACITY", "TOOLTIP_MAX_CLANBUILDING_CAPACITY", "orb",
                 [&](int row) { return hall->GetMaxCapacity(row); });
  // The table holds a factor on building time, so Share shows what it saves.
  if (auto* residence = dynamic_cast<const CityResidence*>(&building))
    facts.Share("RESIDENCE_TIME_MODIFIER", "TOOLTIP_RESIDENCE_TIME_MODIFIER", "hammer",
                [&](int row) { return residence->GetBuildTimeMod(row); });
  if (auto* sculptor = dynamic_cast<const Sculptor*>(&building))
    facts.Number("MAX_ORNAMENTS", "TOOLTIP_MAX_ORNAMENTS", "statue",
                 [&](int row) { return sculptor->GetMaxStatues(row); });
  if (auto* alchemist = dynamic_cast<const Alchemist*>(&building))
    for (ResourceTypes type : {ResourceTypes::WOOD, ResourceTypes::STONE, ResourceTypes::IRON})
      facts.Number("ALCHEMIST_DISCOUNT", "ALCHEMIST_DISCOUNT_TOOLTIP", ResourceFollower::IconOf(type),
                   [&](int row) { return alchemist->GetReadableConversionRatio(type, row); });
}

void AddExperience(Facts& facts) {
  const Building& building = facts.building_;
  if (!building.GivesExperience()) return;
  const BuildingTaskProperty* table = building.GetBuildTaskProperty();
  // The current level, used as an index, is the row of the next one: at level 3, levels[3] belongs
  // to level 4. At the top that would lie past the end, so it isn't read.
  std::string gain = facts.isLast_ ? "" : "+" + Grouped(table->levels[size_t(building.GetLevel())].GetLevelExp());
  facts.Add("XP_POINTS", "TOOLTIP_EXPERIENCE", "xp", facts.isLast_ ? VeltrinLocalization::Get("_MAX") : "", gain);
}
}  // namespace

std::vector<BuildingFact> FactsOf(const Building& building) {
  Facts facts(building);
  AddStores(facts);
  AddProduction(facts);
  AddGladiators(facts);
  AddOthers(facts);
  AddExperience(facts);
  // Moved explicitly, since a member of a local object would otherwise be copied on return.
  return std::move(facts.all);
}

// Tells how far the building has come and whether it can be upgraded now. The current level serves
// as the row of the next one for cost and time. When the upgrade isn't allowed, both keep their
// defaults and only the progress and the refusal are filled.
UpgradeOffer OfferUpgrade(Building& building) {
  UpgradeOffer offer;
  offer.level = building.GetLevel();
  BuildingTaskProperty* table = building.GetBuildTaskProperty();
  if (!table) {  // it never grows
    offer.reached = offer.reachedNext = 1;
    return offer;
  }
  std::string reason;
  // CanCreateTask stands first so that it runs even during an upgrade and can fill in the reason.
  offer.allowed = table->CanCreateTask(building, offer.level, reason) && !building.IsUpgradeActive();
  // At least 1, so that an empty table doesn't divide by zero. Level 3 of 10 gives 0.3 reached and
  // 0.4 next.
  float all = float(std::max<size_t>(table->levels.size(), 1));
  offer.reached = float(offer.level) / all;
  offer.reachedNext = building.IsAtMaxLevel() ? offer.reached : float(offer.level + 1) / all;
  offer.refusal = {reason};
  if (!offer.allowed) return offer;
  offer.cost = building.GetLevelCosts(offer.level);
  offer.seconds = building.GetTimeCostInSeconds(offer.level);
  return offer;
}

// Gathers up to three notes: one on the cost, one on stored goods that would be lost, and one on
// another building's task in the way.
std::vector<std::string> NotesOn(const Building& building) {
  std::vector<std::string> notes;
  const QevResourcesManager& resources = *QevResourcesManager::Instance;
  const Building::Costs costs = building.GetLevelCosts(building.GetLevel());
  auto icon = [](ResourceTypes type) { return "<icon=" + ResourceFollower::IconOf(type) + "> "; };
  // He would save up in vain for what no store can hold; else what he is most short of.
  auto differences = resources.GetResourcesDiff(costs);
  // The smallest difference is the greatest shortage: with wood at -200 and stone at -50, wood is
  // named with 200. If nothing is negative, he can pay and no note is added.
  auto least = std::ranges::min_element(differences, {}, &QevResourcesCollection::quantity);
  if (auto tooMuch = BeyondRoom(costs))
    notes.push_back(icon(*tooMuch) + NoRoomFor(*tooMuch).Text());
  else if (least != differences.end() && least->quantity < 0)
    notes.push_back(icon(least->type) + VeltrinLocalization::Get("IS_SHORT", {Grouped(-least->quantity)}));
  // What full stores can't take is gone once the builders come.
  const ProductionBuilding* works = building.GetProduction();
  // Asking with one unit finds a store that can't take even a single one more.
  if (int lost = works ? works->GetStoredResources() : 0; lost > 0 && resources.GetCapacityDiff(works->resource, 1) < 0)
    notes.push_back(VeltrinLocalization::Get("WAITING_IS_LOST", {Grouped(lost)}));
  // The amethysts end it, too.
  auto inTheWay = CityManager::Instance->construction.FindTaskInTheWay();
  // A task whose target isn't a building leaves no note.
  if (auto* other = inTheWay ? dynamic_cast<Building*>(inTheWay->target.Get()) : nullptr)
    notes.push_back("<color=cream>" + VeltrinLocalization::Get("ALSO_FINISHED", {other->GetLocalizedName()}) +
                    "</color>");
  return notes;
}

// Compares the limits at the next level with those at the current one. A kind that goes from 2 to
// 3 is listed with 1 more and false, one that goes from 0 to 1 with 1 more and true. At the top
// level the list is empty.
std::vector<UnlockedKind> UnlockedByNextHeadquarters(const Building& headquarters) {
  std::vector<UnlockedKind> found;
  if (headquarters.IsAtMaxLevel()) return found;
  int next = headquarters.GetLevel() + 1;
  for (const Building* kind : CityConstruction::GetUnlockedBuildings(next)) {
    int allowed = kind->GetMaxBuildings(next);
    found.push_back({kind, allowed - kind->GetMaxBuildings(next - 1), allowed == 1});
  }
  return found;
}
