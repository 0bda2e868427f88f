#pragma once
#include "data/enums/FighterTypes.h"
#include "data/enums/Rarity.h"
#include "data/resources/QevResourcesCollection.h"
#include "rules/gladiators/recruits/StatueContents.h"
#include "rules/rewards/RewardSO.h"

// A statue from which a gladiator is recruited, below "Statues/". As a reward it is owned until it is opened.
class StatueSO : public RewardSO, public StatueContents {
 public:
  struct MinMaxStats {
    int min = std::numeric_limits<int>::max();
    int max = std::numeric_limits<int>::min();
    void Include(int value) { min = std::min(min, value), max = std::max(max, value); }
    bool IsEmpty() const { return min > max; }
  };
  using Ranges = std::map<std::string, MinMaxStats>;

  std::string descriptionKey;
  // By the headquarters' level, from 1; of a special statue, by its gladiator's rank, from 0.
  QevResourcesCollection::List costs;
  Rarity rewardRarity = Rarity::R1;  // of the statue as a reward
  std::vector<FighterTypes> availableTypes;
  std::string gladiatorLevelItemsPath = "LootTables/GladiatorLevel/Items/";  // one for each rank, "1" to "5"

  int ApplyReward(const RewardCollection& reward, bool isPayment, Object* source) override;
  std::string GetSprite() const override { return sprite.empty() ? "statue" : sprite; }
  Rarity GetRarity() const override { return rewardRarity; }
  std::string GetResourcesPath() const override { return "Statues/" + name; }

  static const Object* LoadStatue(const std::string& id);  // its model; none where there is no such statue
  Object* InstantiateModel() const;

  virtual bool IsForSale() const { return true; }  // others are only ever given away
  QevResourcesCollection GetCurrentCost() const;
  QevResourcesCollection GetEquipedGladiatorCost() const;
  std::vector<FighterTypes> GetClassesAvailables() const;  // that it can give now
  // Of the gladiators that it can give at that level: "RANK", from 0, and each stat by its name.
  Ranges CalculateMinMax(int hqLevel) const;
  // One just reached or bought.
  const FighterTypeUnlockSO::Group* GetUnlockGroupContent(int hqLevel) const override;
  DESCRIBED_CLASS(StatueSO)

 private:
  QevResourcesCollection CostAt(int index, const char* error) const;
  MinMaxStats GetRanks(int hqLevel) const;
};
