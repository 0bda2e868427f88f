#pragma once
#include "rules/city/buildings/ActionBuilding.h"

struct FighterData;

// Where gladiators heal, so many at once. They come out by themselves.
class Infirmary : public ActionBuilding {
 public:
  std::string healParticles;
  DESCRIBED_CLASS(Infirmary)

  int GetMaxGladiatorsHealing(int row) const override;
  using ActionBuilding::GetMaxGladiatorsHealing;
  float GetTimeFactor(int row) const;  // of the time that a wound takes; rows count from 0, the first level
  float GetTimeFactor() const { return GetTimeFactor(std::max(GetLevel(), 1) - 1); }
  float GetHealingTime(const FighterData& fighter) const;
  // In the player's own, which has that record, while he is elsewhere.
  static float GetHealingTime(const FighterData& fighter, std::shared_ptr<::BuildingData> infirmary);
  QevResourcesCollection GetHealingCost(const FighterData& fighter) const;

  Action GetAction(const CityFighter& gladiator, const std::string& context) const override;
  float GetTimeOf(TaskTypes type, const CityFighter& gladiator) const override;
  ActionError CanDoAction(const CityFighter& gladiator, const std::string& context, bool showErrors) const override;
  bool DoAction(CityFighter& gladiator, const std::string& context) override;
  bool GetBonus(BonusTypes type, bool includeDonations, bool additive, float& value) const override;

 protected:
  void HandleTask(Task& task) override;
};
