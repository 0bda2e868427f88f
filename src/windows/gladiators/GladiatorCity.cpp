/*
 * Answers what may be done with a gladiator in the city, and does it: housing, training, healing,
 * hiring and selling. Find turns a record of the roster into the CityFighter that the buildings
 * work with, and most other methods start from it. Refusals travel as strings or inside an Offer,
 * and an empty one means that nothing stands in the way. Without a CityManager the questions get
 * zero, an empty offer or a reason, while adding and selling work on the roster alone.
 */
#include "windows/gladiators/GladiatorCity.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveSoon.h"
#include "rules/analytics/EventTracker.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/GladiatorResidence.h"
#include "rules/city/buildings/Infirmary.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/shop/HardCoinsSavingsController.h"
#include "windows/city/BuildingActions.h"
#include "windows/common/thumbnails/ThumbnailManager.h"
#include "windows/gladiators/fighter/GladiatorPage.h"
#include "windows/gladiators/houses/QevHouseWindow.h"

namespace {
// The beds of a residence, by its level.
std::vector<int> Beds() {
  // Asks the template and not the building in the city, so the table can be read before a
  // residence stands.
  auto* original = dynamic_cast<GladiatorResidence*>(CityConstruction::FindTemplate("GladiatorResidence"));
  std::vector<int> beds;
  const BuildingTaskProperty* table = original ? original->GetBuildTaskProperty() : nullptr;
  for (int row = 0; table && row < int(table->levels.size()); ++row)
    beds.push_back(original->GetMaxGladiatorsAllowed(row));
  return beds;
}

// In an event that goes on.
bool Defends(const FighterData& fighter) {
  const MultiplayerEventsController* events = MultiplayerEventsController::Instance;
  if (!events) return false;
  // A record counts if a known event has its id and CanBePlayed has no objection at the server's
  // time.
  for (auto& record : CurrentGame::gameData->SearchFighterFromMultiplayerEvents(fighter))
    for (const MultiplayerEvent* event : events->GetKnownEvents())
      if (event->GetName() == record->eventId && event->CanBePlayed(CurrentGame::ServerTime()).empty()) return true;
  return false;
}

void OpenHouse(Building& house, const CityFighter& guest) {
  // Closed first, so that the uppermost window afterwards is the one that the house has opened. If
  // that is of another kind, nobody is pointed out.
  QevWindow::CloseAll();
  OpenSpecialBuildingWindow(house);
  if (auto* list = dynamic_cast<QevHouseWindow*>(QevWindow::GetUppermost())) list->PointOut(guest);
}

// What he brings is earned: nobody can buy him back.
void NoteSale(const FighterData& fighter) {
  const auto price = FighterClasses::GetFighterPrice(fighter, true);
  EventTracker::GladiatorSell(fighter, price);
  // Only the first entry of the price goes into the savings, so the price must have at least one.
  if (auto* savings = HardCoinsSavingsController::Instance.Get()) savings->AddHardCoins(price.front().quantity);
}
}  // namespace

GladiatorCity& GladiatorCity::Get() {
  static GladiatorCity city;
  return city;
}

// Not a pure query, although const: an owned fighter who is missing from the city is added to it.
// Null means no city, no game, or a fighter that the roster does not know.
CityFighter* GladiatorCity::Find(const FighterData& fighter) const {
  CityManager* city = CityManager::Instance;
  if (!city || !CurrentGame::gameData) return nullptr;
  if (CityFighter* there = city->gladiators.FindGladiator(fighter.id)) return there;
  auto owned = CurrentGame::Roster().GetFighter(fighter.id);
  return owned ? city->gladiators.AddGladiator(owned, false) : nullptr;
}

int GladiatorCity::GetMaxGladiatorsAllowed() const {
  return CityManager::Instance ? CityManager::Instance->gladiators.GetMaxGladiatorsAllowed() : 0;
}
// Takes the beds of the last level for the maximum, so the table has to grow with the level.
int GladiatorCity::GetMaxCapacity() const {
  std::vector<int> beds = Beds();
  return beds.empty() ? 0 : beds.back();
}
int GladiatorCity::GetMinLevelForCapacity(int capacity) const {
  std::vector<int> beds = Beds();
  // The first level that suffices. With beds of 2, 4 and 6, a capacity of 5 is met at index 2,
  // which is level 3; a capacity of 7 is met by none and gives 0.
  auto enough = std::find_if(beds.begin(), beds.end(), [&](int count) { return count >= capacity; });
  return enough == beds.end() ? 0 : int(enough - beds.begin()) + 1;
}
std::string GladiatorCity::CanHireFighter() const {
  return CityManager::Instance ? CityManager::Instance->gladiators.CanHireFighter() : "NEED_GLADIATOR_RESIDENCE_ERROR";
}
Refusal GladiatorCity::WhyNoBed() const {
  const std::string why = CanHireFighter();
  return why.empty() ? Refusal() : Refusal{why};
}

Offer GladiatorCity::GetLevelingUp(const FighterData& fighter) const {
  CityFighter* pupil = Find(fighter);
  if (!pupil) return {};
  TrainingBuilding* house = nullptr;
  std::string refusal = CityManager::Instance->gladiators.FindTeacher(*pupil, house);
  if (house) return house->OfferAction(*pupil, ActionBuilding::PROMOTE_WINDOW);
  // A missing or too small house is the reason to show first. FindTeacher's own refusal is left
  // for when some house could teach him.
  std::string limit = WhyNotTaught(fighter);
  return {.refusal = {limit.empty() ? refusal : limit}};
}
// False as soon as the task of levelling up exists, even if the experience still suffices, so a
// level is not offered twice.
bool GladiatorCity::HasEarnedLevel(FighterData& fighter) const {
  return FighterLevels::HasEnoughExperience(fighter) && !GladiatorTasks::Find(fighter, TaskTypes::LEVELING_UP);
}
bool GladiatorCity::CanGrow(FighterData& fighter) const {
  return HasEarnedLevel(fighter) && !GetLevelingUp(fighter).refusal;
}
bool GladiatorCity::StartLevelingUp(const Gladiator& fighter) {
  CityFighter* pupil = Find(*fighter);
  // Filled in by FindTeacher. It stays null when the fighter is unknown or nobody can teach him,
  // and the result is then false.
  TrainingBuilding* house = nullptr;
  if (pupil) CityManager::Instance->gladiators.FindTeacher(*pupil, house);
  return house && house->DoAction(*pupil, ActionBuilding::PROMOTE_WINDOW);
}

std::string GladiatorCity::WhyNotTaught(const FighterData& fighter) const {
  CityManager* city = CityManager::Instance;
  auto houses = city ? city->gladiators.GetHousesFor(fighter.type) : std::vector<TrainingBuilding*>();
  // Stands if there are no houses for his type. Each house that is not built or teaches too low a
  // level replaces it, so the last one is named; the first that suffices ends the search with an
  // empty answer.
  std::string reason = CityGladiators::GetMissingHouse(fighter.type);
  for (TrainingBuilding* house : houses) {
    if (house->GetLevel() > 0 && house->GetMaxGladiatorLevel() >= fighter.GetMetaLevel(true)) return "";
    reason = Refusal{"UPGRADE_TRAINING_TO_TRAIN", {house->GetLocalizedName()}}.Text();
  }
  return reason;
}

// Opens the window or tells why not. An empty answer does not prove that it opened, as a fighter
// unknown to Find gets one too.
std::string GladiatorCity::OpenInfirmary(const Gladiator& fighter) {
  CityManager* city = CityManager::Instance;
  auto* infirmary =
      city ? dynamic_cast<Infirmary*>(city->entities.FindBuilding(UniqueBuildingTypes::INFIRMARY)) : nullptr;
  if (!infirmary) return Refusal{"NEED_INFIRMARY_ERROR"}.Text();
  if (infirmary->GetLevel() < 1) return Refusal{"_BUILD_INFIRMARY"}.Text();  // it has no beds that could be taken
  CityFighter* patient = Find(*fighter);
  if (!patient) return "";
  auto answer = infirmary->CanDoAction(*patient, ActionBuilding::INFIRMARY_BUILDING, false);
  if (answer.canDoAction) OpenHouse(*infirmary, *patient);
  return answer.errorMsg;
}
// Like OpenInfirmary, returns an empty string for a fighter unknown to Find.
std::string GladiatorCity::OpenTraining(const Gladiator& fighter) {
  CityFighter* pupil = Find(*fighter);
  if (!pupil) return "";
  TrainingBuilding* house = nullptr;
  std::string refusal = CityManager::Instance->gladiators.FindFreeTrainingBuilding(*pupil, house);
  if (house) OpenHouse(*house, *pupil);
  return refusal;
}

void GladiatorCity::AddGladiator(const Gladiator& fighter) {
  RosterRecords& game = CurrentGame::Roster();
  // A second call for the same fighter changes nothing.
  if (game.GetFighter(fighter->id)) return;
  // The flag is true for a newcomer; Find passes false for one whom the roster already holds.
  if (CityManager::Instance)
    CityManager::Instance->gladiators.AddGladiator(fighter, true);
  else
    game.AddFighter(fighter);
  game.SetFightersName();
  FighterManager::RefreshPower(*fighter);
  SaveAndUploadSoon();
}

bool GladiatorCity::IsTheLast(const FighterData& fighter) {
  // Heroes do not count: a hero and one gladiator make that gladiator the last. Fighters are
  // compared by address, so the roster's own object has to be passed and not a copy.
  return std::ranges::none_of(CurrentGame::Roster().fighters, [&](auto& other) {
    return other->type != FighterTypes::HERO && other.get() != &fighter;
  });
}
// The first reason that applies is the one returned, and only an offer without a refusal carries
// the price.
Offer GladiatorCity::OfferSale(const FighterData& fighter) {
  if (IsTheLast(fighter)) return {.refusal = {"LAST_GLADIATOR"}};
  if (Defends(fighter)) return {.refusal = {"FIGHTER_SELL_ERROR_BECAUSE_MULTIPLAYER"}};
  if (FighterLevels::GetFighterCurrentTask(fighter) != TaskTypes::NONE)
    return {.refusal = {"FIGHTER_SELL_ERROR_BECAUSE_BUSY"}};
  return {.gain = FighterClasses::GetFighterPrice(fighter, true)};
}
bool GladiatorCity::SellGladiator(const Gladiator& fighter) {
  RosterRecords& game = CurrentGame::Roster();
  if (!game.GetFighter(fighter->id)) return false;
  // The offer is made anew at the moment of the sale, so it rests on the fighter's present state
  // and not on what a window showed earlier.
  return OfferSale(*fighter).Take("Sell Gladiator", [&] {
    // Noted while he still has all his items, before the locked ones are taken off.
    NoteSale(*fighter);
    for (auto& item : fighter->GetAllItems())  // what is kept safe stays here
      if (item->locked && CurrentGame::Belongings().AddArmoryItem(item, false)) fighter->RemoveItem(item);
    // Find also brings in an owned fighter whom the city lacked, so the other branch serves when
    // there is no city to sell him from.
    if (CityFighter* leaves = Find(*fighter))
      CityManager::Instance->gladiators.SellGladiator(*leaves, true);
    else
      game.RemoveFighter(fighter);
    game.RemovePendingSkills(fighter->id);
    game.SetFightersName();
    // A slot below 0 means that there is no cached picture to free.
    if (auto& device = CurrentGame::userSaveGame; device && device->GetThumbnailCacheSlotIndex(*fighter) >= 0)
      ThumbnailManager::Instance().CacheSystem().FreeSlotRemoveFromDiskAndFreeMemory(
          device->GetThumbnailCacheSlotIndex(*fighter));
  });
}
// A recruit is still waiting to be hired, so only his pending records go and the roster keeps its
// fighters. OfferSale applies to him as well: if the roster holds nobody but heroes, he counts as
// the last gladiator and is refused.
bool GladiatorCity::SellRecruit(const Gladiator& recruit) {
  return OfferSale(*recruit).Take("Presentation Window Fighter Sold", [&] {
    NoteSale(*recruit);
    CurrentGame::Roster().RemovePendingFighterToHire();
    CurrentGame::Roster().RemovePendingSkills(recruit->id);
  });
}
