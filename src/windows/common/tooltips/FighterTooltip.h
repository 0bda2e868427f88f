#pragma once
#include "windows/common/tooltips/WordsTooltip.h"

class Chip;
class Thumbnail;
class FighterTooltipButton;
struct FighterData;

// A gladiator's card: what it can do, its skills and what it wears.
class FighterTooltip : public QevTooltip {
 public:
  DESCRIBED_CLASS(FighterTooltip)
  bool Fill(Object& target) override;

 private:
  void ShowStats(const FighterTooltipButton& about);
  void ShowSkills(const FighterData& data);
  void ShowEquipment(const FighterData& data);
  Ref<Image> classIcon;
  Ref<Text> nameLabel, rankAndLevel, ascensionLevel;
  Ref<Chip> powerLabel;
  RowList<TooltipFact> mainStats, skills;
  RowList<Thumbnail> equipment;
};
