/*
 * Keeps the running boosters as records in the saved game, each with a prefab path, a type and an
 * end date on the server's clock. Activation appends a record, and the questions about time and
 * value are worked out from the records on each call. Ended records stay in the list until
 * ForgetEnded removes them, so finding a record does not mean that its booster still runs. Without
 * a loaded game the list reads as empty.
 */
#include "rules/items/consumables/BoosterManager.h"

#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "rules/items/consumables/QevConsumableItemManager.h"

Event<BoosterType> BoosterManager::OnBoosterActive;

namespace {
const std::vector<BelongingsRecords::Booster>& Records() {
  // Static because a reference to it is returned; callers can loop over the result without asking
  // whether a game is loaded.
  static const std::vector<BelongingsRecords::Booster> none;
  return CurrentGame::gameData ? CurrentGame::Belongings().activeBoosters : none;
}
}  // namespace

const ConsumableBoosterPrefab* BoosterManager::GetBoosterPrefab(const std::string& path) {
  return QevConsumableItemManager::Instance().GetConsumablePrefab<ConsumableBoosterPrefab>(path);
}

// An ended record of the same booster would come before the new one and hide its time, hence the
// clearing first. The event comes last, when the record and the fighters' training flags are
// already set.
void BoosterManager::ActivateBooster(const ConsumableBoosterPrefab& booster) {
  if (!CurrentGame::gameData) return;
  ForgetEnded();  // the time that is left is that of the first of its kind
  const ConsumableBooster& kind = booster.GetBoosterItemDefinition();
  auto record = std::make_shared<ActiveBoosterData>();
  record->id = booster.InfoPrefabPath();
  record->type = kind.boosterType;
  // The duration is in hours: 1.5 gives 5400 seconds.
  record->endDate = CurrentGame::ServerTime() + TimeSpan::Seconds(kind.duration * 3600);
  CurrentGame::Belongings().AddActiveBooster(record);
  if (kind.boosterType == BoosterType::TRAINING)
    for (auto& fighter : CurrentGame::Roster().fighters) {
      fighter->RemoveTrainingLostDate();
      fighter->isTrainingBoosterActive = true;
    }
  OnBoosterActive(kind.boosterType);
}

void BoosterManager::DisableBooster(const ConsumableBoosterPrefab& booster) {
  auto& records = Records();
  // Searches from the back, so of several records of this booster the one added last goes and the
  // earlier ones keep running.
  auto last = std::find_if(records.rbegin(), records.rend(),
                           [&](const auto& record) { return record->id == booster.InfoPrefabPath(); });
  // Passes its own copy of the pointer, since the argument would otherwise refer into the very
  // list that is being changed.
  if (last != records.rend()) CurrentGame::Belongings().RemoveActiveBooster(BelongingsRecords::Booster(*last));
}

const ConsumableBoosterPrefab* BoosterManager::GetActiveBooster(BoosterType type) {
  auto& records = Records();
  auto last = std::find_if(records.rbegin(), records.rend(), [&](const auto& record) { return record->type == type; });
  return last == records.rend() ? nullptr : GetBoosterPrefab((*last)->id);
}

float BoosterManager::GetPendingTime(const ActiveBoosterData& record) {
  return float((record.endDate - CurrentGame::ServerTime()).TotalSeconds());
}

// Finds the booster through the newest record of the type, then reads the time of the first record
// with the same path. With 600 and 3600 seconds left on two such records the answer is 600. It can
// be negative for a record that has ended but is not forgotten yet.
float BoosterManager::GetPendingTime(BoosterType type) {
  const ConsumableBoosterPrefab* booster = GetActiveBooster(type);
  for (auto& record : Records())
    if (booster && record->id == booster->InfoPrefabPath()) return GetPendingTime(*record);
  return 0;
}

bool BoosterManager::CheckIfBoostersAreActive(BoosterType type) { return GetPendingTime(type) > 0; }

BoosterManager::Boosters BoosterManager::GetActiveBoosters() {
  Boosters active;
  for (auto& record : Records())
    if (GetPendingTime(*record) > 0)
      if (auto* booster = GetBoosterPrefab(record->id)) active.push_back(booster);
  return active;
}

void BoosterManager::ForgetEnded() {
  // Walks a copy, because removing records changes the list underneath.
  for (auto& record : std::vector(Records()))
    if (GetPendingTime(*record) <= 0) CurrentGame::Belongings().RemoveActiveBooster(record);
}

std::optional<float> BoosterManager::GetValue(BoosterType type) {
  if (!CheckIfBoostersAreActive(type)) return std::nullopt;
  // The check above is what allows this dereference: time above 0 is only reported when the prefab
  // was found.
  return GetActiveBooster(type)->GetBoosterItemDefinition().value;
}
