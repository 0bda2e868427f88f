#pragma once
#include "engine/ui/rows.h"
#include "ui/tooltips/QevTooltip.h"

class Image;
class Text;
class Chip;
class Thumbnail;

// A title and some words about the control that was held.
class GeneralDescriptionTooltip : public QevTooltip {
 public:
  Ref<Text> title, descr;
  DESCRIBED_CLASS(GeneralDescriptionTooltip)
  bool Fill(Object& target) override;

 protected:
  void Tell(const std::string& heading, const std::string& words);  // what is empty is not there
};

// What a resource or a token is for.
class SpecialResouerceTooltip : public GeneralDescriptionTooltip {
 public:
  DESCRIBED_CLASS(SpecialResouerceTooltip)
  bool Fill(Object& target) override;
};

class SkillTooltip : public GeneralDescriptionTooltip {
 public:
  DESCRIBED_CLASS(SkillTooltip)
  bool Fill(Object& target) override;
};

// An icon with a word or a number.
class TooltipFact : public Component {
 public:
  Ref<Image> icon;
  Ref<Text> value;
  DESCRIBED_CLASS(TooltipFact)
};

// A gladiator's card: what it can do, its skills and what it wears.
class FighterTooltip : public QevTooltip {
 public:
  Ref<Image> classIcon;
  Ref<Text> nameLabel, rankAndLevel;
  Ref<Chip> powerLabel;
  RowList<TooltipFact> stats, skills;
  RowList<Thumbnail> equipment;
  DESCRIBED_CLASS(FighterTooltip)
  bool Fill(Object& target) override;
};
