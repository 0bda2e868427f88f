#pragma once
#include "items/loot/GenericLootInfo.h"
#include "items/loot/RandomItemOptions.h"

// Draws one of its entries by weight. What came up less often than the others becomes more likely; the saved game
// remembers, by the table's name.
class GenericLootTable : public DataAsset {
 public:
  static constexpr float MAX_LOOT_METALEVEL = 50;
  using Filter = std::function<bool(const GenericLootInfo&)>;
  std::string itemsTag;  // for draws that bring none
  bool tagOnly = false;
  std::vector<float> rarityChances;  // of R1 to R5, where the table decides the rarity

  // None when nothing fits. The entry is valid until the table draws again. Only with reduceChance is it counted.
  virtual const GenericLootInfo* RandomItem(RandomItemOptions& options, float lootMetaLevel, const Filter& filter,
                                            bool reduceChance);
  const GenericLootInfo* RandomItem(const Filter& filter, bool reduceChance);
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
  const GenericLootInfo* OpenRandom(const std::vector<Candidate>& candidates) const;
  Rarity DrawRarity() const;
};
