#pragma once
#include "core/trade/Offer.h"
#include "data/gladiators/FighterData.h"
#include "data/resources/QevResourcesCollection.h"

class CityFighter;

// What the gladiators' windows ask of the city and its houses.
class GladiatorCity {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  static GladiatorCity& Get();

  std::string CanHireFighter() const;  // the key of what stands against it, or nothing
  Refusal WhyNoBed() const;            // the same for the player, who may only have to wait
  int GetMaxGladiatorsAllowed() const;
  int GetMaxCapacity() const;                           // of the largest residence
  int GetMinLevelForCapacity(int capacity) const;       // of the residence, counted from 1; 0: none has so many beds
  CityFighter* Find(const FighterData& fighter) const;  // put there if missing; none without a city

  Offer GetLevelingUp(const FighterData& fighter) const;  // in the house that teaches it
  bool HasEarnedLevel(FighterData& fighter) const;        // or a rank, and does not learn it yet
  bool CanGrow(FighterData& fighter) const;               // has earned one, and a house would teach it
  bool StartLevelingUp(const Gladiator& fighter);         // pays and begins, all or nothing

  // Also of somebody who may come: why no house could teach it more, in the player's language; or nothing.
  std::string WhyNotTaught(const FighterData& fighter) const;

  // The windows of the infirmary and of the house that trains it; or why not, in the player's language.
  std::string OpenInfirmary(const Gladiator& fighter);
  std::string OpenTraining(const Gladiator& fighter);

  void AddGladiator(const Gladiator& fighter);        // and saves
  static bool IsTheLast(const FighterData& fighter);  // after a sale nobody would be left
  static Offer OfferSale(const FighterData& fighter);
  // False when nothing was sold.
  bool SellGladiator(const Gladiator& fighter);
  bool SellRecruit(const Gladiator& recruit);  // who waits at the gate
};
