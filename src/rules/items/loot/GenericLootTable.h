#pragma once
#include "rules/items/loot/GenericLootInfo.h"
#include "rules/items/loot/RandomItemOptions.h"

// Draws one of its entries by weight. What came up less often than the others becomes more likely; the saved game
// remembers, by the table's name.
class GenericLootTable : public DataAsset {
 public:
  static constexpr float MAX_LOOT_METALEVEL = 50;
  using Filter = std::function<bool(const GenericLootInfo&)>;
  std::string itemsTag;  // for draws that bring none
  bool tagOnly = false;
  bool useLiveEventTag = false;      // the tag of the live event that runs, instead
  std::vector<float> rarityChances;  // of R1 to R5, where the table decides the rarity

  // None when nothing fits. The entry is valid until the table draws again. Only with reduceChance is it counted.
  virtual const GenericLootInfo* RandomItem(RandomItemOptions& options, float lootMetaLevel, const Filter& filter,
                                            bool reduceChance);
  const GenericLootInfo* RandomItem(const Filter& filter, bool reduceChance);
  // Draws for a lower level don't take this entry: see RandomReward.
  virtual float GetMetaLevelLimit(const GenericLootInfo& entry) const { return 0; }

  // The first whose running sum reaches a random share of the total; -1 when there is nothing to pick from.
  static int GetChanceIndex(const std::vector<float>& weights);
  static inline std::function<std::string()> liveEventTag;  // whoever runs live events plugs in
  static inline bool logLootTablesResults = false;          // for developers
  static const Type& StaticType();
  static void Describe(TypeBuilder<GenericLootTable>& type);

 protected:
  struct Candidate {
    const GenericLootInfo* info;
    float chance;
  };
  virtual std::vector<Candidate> PrepareItemList(const RandomItemOptions& options, float lootMetaLevel,
                                                 const Filter& filter) = 0;
  virtual void ReduceChance(const GenericLootInfo& picked) const;
  static bool Fits(const GenericLootInfo& info, const RandomItemOptions& options, const Filter& filter);

 private:
  std::string GetTag() const;
  const GenericLootInfo* OpenRandom(const std::vector<Candidate>& candidates) const;
  Rarity DrawRarity() const;
};
