#pragma once
#include "data/gladiators/FighterData.h"
#include "data/resources/QevResourcesCollection.h"
#include "engine/base/event.h"

// What the gladiators' windows ask of the city and its houses. The city gives them one of its own; until then there are
// beds for a few, gladiators learn at once and for nothing, and wounds heal by themselves.
class GladiatorCity {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  // A step up, in the house that teaches it.
  struct Lesson {
    QevResourcesCollection::List cost;
    float seconds = 0;
    std::string refusal;  // why it can't begin now, in the player's language
  };
  virtual ~GladiatorCity() = default;
  static GladiatorCity& Get();
  static void Use(std::unique_ptr<GladiatorCity> city);  // none: this one again

  virtual std::string CanHireFighter() const;  // the key of what stands against it, or nothing
  virtual int GetMaxGladiatorsAllowed() const;
  virtual int GetMaxCapacity() const { return GetMaxGladiatorsAllowed(); }  // of the largest residence
  // The residence that has so many beds, counted from 1; 0 where there is none.
  virtual int GetMinLevelForCapacity(int capacity) const { return 0; }

  virtual Lesson GetLevelingUp(FighterData& fighter) const;
  // Pays and begins, all or nothing. Whoever finishes it raises OnLeveledUp.
  virtual bool StartLevelingUp(const Gladiator& fighter);
  static inline Event<const Gladiator&> OnLeveledUp;

  // The windows of the infirmary and of the house that trains it; or why not, in the player's language.
  virtual std::string OpenInfirmary(const Gladiator& fighter);
  virtual std::string OpenTraining(const Gladiator& fighter);

  virtual void AddGladiator(const Gladiator& fighter);   // and saves
  virtual void SellGladiator(const Gladiator& fighter);  // likewise; the price is the buyer's affair
};
