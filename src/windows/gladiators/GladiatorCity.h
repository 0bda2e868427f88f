#pragma once
#include "data/gladiators/FighterData.h"
#include "data/resources/QevResourcesCollection.h"

class CityFighter;

// What the gladiators' windows ask of the city and its houses.
class GladiatorCity {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  // A step up, in the house that teaches it.
  struct Lesson {
    QevResourcesCollection::List cost;
    float seconds = 0;
    std::string refusal;  // why it can't begin now, in the player's language
  };
  static GladiatorCity& Get();

  std::string CanHireFighter() const;  // the key of what stands against it, or nothing
  int GetMaxGladiatorsAllowed() const;
  int GetMaxCapacity() const;                           // of the largest residence
  int GetMinLevelForCapacity(int capacity) const;       // of the residence, counted from 1; 0: none has so many beds
  CityFighter* Find(const FighterData& fighter) const;  // at home; none while no city is shown

  Lesson GetLevelingUp(const FighterData& fighter) const;
  bool StartLevelingUp(const Gladiator& fighter);  // pays and begins, all or nothing

  // The windows of the infirmary and of the house that trains it; or why not, in the player's language.
  std::string OpenInfirmary(const Gladiator& fighter);
  std::string OpenTraining(const Gladiator& fighter);

  void AddGladiator(const Gladiator& fighter);   // and saves
  void SellGladiator(const Gladiator& fighter);  // likewise; the price is the buyer's affair
};
