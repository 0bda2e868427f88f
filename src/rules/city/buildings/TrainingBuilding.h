#pragma once
#include "data/enums/FighterTypes.h"
#include "rules/city/buildings/ActionBuilding.h"

class TrainingLevelUpTraskProperty;
class TrainingTaskProperty;

// Where gladiators of one class train and rise in level. Rows count from 0, which is the first level.
class TrainingBuilding : public ActionBuilding {
 public:
  FighterTypes type = FighterTypes::SWORD_SHIELD;
  AssetRef<QevTaskProperty> trainingLevelUpTaskPropertyDefault, trainingLevelUpTaskPropertyTestB;
  DESCRIBED_CLASS(TrainingBuilding)

  bool IsFree() const { return GetOriginalPrefabName().ends_with("Free"); }  // came as a present
  bool GivesExperience() const override { return !IsFree(); }
  int GetMaxGladiatorLevel(int row) const;  // that is trained here, counted from 1
  int GetMaxGladiatorLevel() const { return GetLevel() > 0 ? GetMaxGladiatorLevel(GetLevel() - 1) : 0; }
  int GetMaxGladiatorsHealing(int row) const override { return row >= 0 ? 1 : 0; }
  using ActionBuilding::GetMaxGladiatorsHealing;

  QevResourcesCollection GetTrainingCost(const CityFighter& gladiator) const;
  float GetTrainingTime(const CityFighter& gladiator) const;
  QevResourcesCollection GetLevelingUpCost(const CityFighter& gladiator, int levelOffset) const;
  float GetLevelingUpTime(const CityFighter& gladiator, int levelOffset) const;

  Action GetAction(const CityFighter& gladiator, const std::string& context) const override;
  float GetTimeOf(TaskTypes type, const CityFighter& gladiator) const override;
  ActionError CanDoAction(const CityFighter& gladiator, const std::string& context, bool showErrors) const override;
  // A new level is worth breaking off training or healing, and whoever has earned it waits for nobody.
  ActionError CanLevelUp(const CityFighter& gladiator) const;
  bool DoAction(CityFighter& gladiator, const std::string& context) override;
  bool GetBonus(BonusTypes type, bool includeDonations, bool additive, float& value) const override;

 protected:
  bool StartAction(CityFighter& gladiator, const Action& action) override;

 private:
  static bool IsPromotion(const CityFighter& gladiator, const std::string& context);
  TrainingTaskProperty& Training() const;
  TrainingLevelUpTraskProperty& LevelingUp() const;
};

// Where heroes live; for the city it is one more place to train.
class HeroResidence : public TrainingBuilding {
 public:
  DESCRIBED_CLASS(HeroResidence)
};
