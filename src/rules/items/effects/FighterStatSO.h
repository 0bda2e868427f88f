#pragma once
#include "data/enums/StatType.h"
#include "engine/files/assets.h"

// What one stat is worth at each meta level. Below "Fighter Stats/".
class FighterStatSO : public DataAsset {
 public:
  struct Level {
    float minValue = 0;  // untrained
    float maxValue = 0;  // fully trained
    float GetValue(float progress) const;
    DESCRIBED(Level)
  };
  StatType statType = StatType::ATTACK;
  float powerWeight = 1;
  std::string table;  // the levels' rows, "Balance/FighterStats", in columns "NAME minValue" and "NAME maxValue"
  std::vector<Level> levels;
  std::string sprite;

  // Between this level's row and the next by the tweak; -1 without rows.
  float GetValue(int level, float progress, float metalevelTweak) const;
  int GetIntValue(int level, float progress) const;
  static FighterStatSO* LoadStat(const std::string& name);

  // A stat that a gladiator has, as its class's template lists it.
  struct SerializableFighterStat {
    AssetRef<FighterStatSO> stat;
    float defaultValue = 1;
    bool forceDebug = false;
    float modiferByClass = 1;
    float GetValue(int level, float progress, float tweak) const;
    float GetDebugValue() const { return defaultValue; }
    DESCRIBED(SerializableFighterStat)
  };
  DESCRIBED_CLASS(FighterStatSO)

 protected:
  void OnLoaded() override;
};

namespace type_detail {
// "AttackStat 100 x1.15": the value that holds where the stat has no levels, and the class's factor.
template <>
struct TextForm<FighterStatSO::SerializableFighterStat> {
  static bool From(FighterStatSO::SerializableFighterStat& stat, std::string_view text);
};
}  // namespace type_detail
