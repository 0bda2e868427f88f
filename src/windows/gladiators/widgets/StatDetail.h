#pragma once
#include "data/enums/StatType.h"
#include "engine/base/ordered_map.h"
#include "engine/ui/rows.h"

class FighterStats;
class GeneralTitleAndDescriptionTooltipButton;
class Image;
class Text;
struct EquipableItemDefinition;

// One stat: icon, name, value, and what a city adds to it. In layouts a StatCard.
class StatDetail : public Component {
 public:
  using StatBonus = OrderedMap<StatType, float>;  // 0.1: a tenth more
  DESCRIBED_CLASS(StatDetail)

  void Initialize(const std::string& sprite, StatType type, float newValue, bool showPercentage);
  void Initialize(const EquipableItemDefinition& item);  // its main stat
  void InitializeNullMainStat();
  void SetBonusIfAvailable(const StatBonus* statBonus);
  void MarkBonus(bool hasBonus);  // by the value's colour alone
  // A figure that rises or falls from the value and fades.
  void ShowChange(int difference, const char* decimals = ".0", float seconds = 1.3f);
  // The six main stats, those with a bonus marked. Answers what they show.
  static std::vector<int> ShowMain(RowList<StatDetail>& rows, FighterStats& stats, const StatBonus& bonus);
  static bool IsMain(StatType type);
  static int Shown(float value, bool showPercentage);  // whole points, or whole percents that a factor adds
  static std::string NameKey(StatType type) { return "STAT_" + EnumName(type); }

 private:
  Ref<Image> statImg;
  Ref<Text> statTxt, valueTxt, bonusText, change;
  Ref<GeneralTitleAndDescriptionTooltipButton> what;
  StatType statType = StatType::ATTACK;
  float value = 0;
};

// The figure of a change, for labels that are no stats.
void FloatChange(Text& label, int difference, const char* decimals = ".0", float seconds = 1.3f);
