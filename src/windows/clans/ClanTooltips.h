#pragma once
#include "engine/ui/display.h"
#include "engine/ui/text.h"
#include "windows/common/tooltips/QevTooltip.h"

// Small boxes about the clan that the window shows: how far its level is, and where its fame comes from.

class ClanLevelTooltip : public QevTooltip {
 public:
  DESCRIBED_CLASS(ClanLevelTooltip)
  bool Fill(Object& target) override;

 private:
  Ref<Text> level, nextLevelExp;
  Ref<Bar> currentExp;
};

class ClanFameTooltip : public QevTooltip {
 public:
  DESCRIBED_CLASS(ClanFameTooltip)
  bool Fill(Object& target) override;

 private:
  Ref<Text> totalFame, BaseFame, clanWarFame;
};
