#pragma once
#include "data/items/ActiveBoosterData.h"
#include "engine/base/event.h"

class ConsumableBoosterPrefab;

// The boosters that run: records in the saved game that end by the server's clock.
class BoosterManager {
 public:
  using Boosters = std::vector<const ConsumableBoosterPrefab*>;
  static Event<BoosterType> OnBoosterActive;

  // Beside those that run already.
  static void ActivateBooster(const ConsumableBoosterPrefab& booster);
  static void DisableBooster(const ConsumableBoosterPrefab& booster);
  // The latest of that type, run out or not.
  static const ConsumableBoosterPrefab* GetActiveBooster(BoosterType type);
  static bool CheckIfBoosterTypeIsActive(BoosterType type) { return GetActiveBooster(type) != nullptr; }
  static bool CheckIfBoostersAreActive(BoosterType type);  // and has time left
  static float GetPendingTime(BoosterType type);           // in seconds; 0 when there is none
  static float GetPendingTime(const ActiveBoosterData& record);
  static Boosters GetActiveBoosters();  // with time left
  static void ForgetEnded();
  static const ConsumableBoosterPrefab* GetBoosterPrefab(const std::string& path);
  // What a running one is worth in a match.
  static std::optional<float> GetValue(BoosterType type);
};
