#pragma once
#include "core/trade/Offer.h"
#include "rules/city/Building.h"
#include "rules/city/CityScreen.h"

class CityFighter;

// Where the player starts timed work on one gladiator: healing, training, levelling up.
class ActionBuilding : public Building {
 public:
  // Where a request comes from.
  static constexpr const char* INFIRMARY_BUILDING = "INFIRMARY_BUILDING";
  static constexpr const char* TRAINING_BUILDING = "TRAINING_BUILDING";
  static constexpr const char* PROMOTE_WINDOW = "PROMOTE_WINDOW";
  struct ActionError {
    bool canDoAction = false;
    std::string errorMsg;  // in the player's language
    std::string errorKey;
  };
  // The work that a request would begin, and what it asks for.
  struct Action {
    TaskTypes type = TaskTypes::NONE;
    QevResourcesCollection cost;
    float seconds = 0;
    bool autoComplete = false;  // nobody has to fetch who is done
    QevTaskProperty* property = nullptr;
    std::string messageKey;  // when something is missing for it
  };

  AssetRef<QevTaskProperty> taskPropertyDefault, taskPropertyTestB;
  DESCRIBED_CLASS(ActionBuilding)

  virtual int GetMaxGladiatorsHealing(int row) const = 0;  // served at once; rows count from 0, the first level
  int GetMaxGladiatorsHealing() const { return GetMaxGladiatorsHealing(GetLevel() - 1); }
  virtual Action GetAction(const CityFighter& gladiator, const std::string& context) const = 0;
  virtual float GetTimeOf(TaskTypes type, const CityFighter& gladiator) const = 0;
  virtual ActionError CanDoAction(const CityFighter& gladiator, const std::string& context, bool showErrors) const = 0;
  // Of the work itself; whether the house would take it is what CanDoAction tells.
  Offer OfferAction(const CityFighter& gladiator, const std::string& context) const;
  // Checks, asks the player for what is missing, pays and begins. True when it has begun at once.
  virtual bool DoAction(CityFighter& gladiator, const std::string& context);
  void QuickCompleteAction(const CityFighter& gladiator);  // whoever asks has paid for it
  int GetActiveActionsInThisBuilding(TaskTypes type) const;

  // Factors of time and cost; 1 without any bonus.
  float GetTimeBonusReduction(BonusTypes type) const;
  static bool GetCostBonus(float& costReduction);
  // Running work takes as long as it would now; how far it is stays.
  void RefreshActions() override;

 protected:
  QevTaskProperty* GetTaskProperty() const { return ChooseProperty(taskPropertyDefault, taskPropertyTestB); }
  static QevTaskProperty* ChooseProperty(const AssetRef<QevTaskProperty>& standard,
                                         const AssetRef<QevTaskProperty>& testB);
  static ActionError Refuse(const Refusal& why, bool showErrors);
  Offer OfferAction(const CityFighter& gladiator, const Action& action) const;
  // Offers the player what is missing, if anything is.
  bool PayAndStart(CityFighter& gladiator, const std::string& context);
  virtual bool StartAction(CityFighter& gladiator, const Action& action);
  Ref<CityFighter> currentGladiator;
};
