/*
 * Declares a tooltip card that can be filled again for another gladiator: Fill overwrites the
 * single parts, while ShowStats and ShowSkills clear and rebuild their rows.
 */
#pragma once
#include "windows/common/tooltips/WordsTooltip.h"

class Chip;
class FighterDetailSlot;
class FighterTooltipButton;
struct FighterData;

// A gladiator's card: what it can do, its skills and its equipment.
class FighterTooltip : public QevTooltip {
 public:
  DESCRIBED_CLASS(FighterTooltip)
  bool Fill(Object& target) override;

 private:
  void ShowStats(const FighterTooltipButton& about);
  void ShowSkills(const FighterData& data);
  Ref<Image> classIcon;
  Ref<Text> nameLabel, rankAndLevel, ascensionLevel;
  Ref<Chip> powerLabel;
  // The number of rows varies, as stats of 0 and silent passive skills are left out.
  RowList<TooltipFact> mainStats, skills;
  Ref<Object> skillsContent, equipementContent;
  Ref<FighterDetailSlot> rightSlot, leftSlot, helmetSlot, util1Slot, util2Slot;
};
