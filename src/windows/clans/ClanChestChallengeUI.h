#pragma once
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "rules/clans/ClanChestChallengeController.h"
#include "windows/common/VeltrinButton.h"

// One of the three goals: ticked once it is reached, else how many points it asks for.
class ClanChestTier : public Component {
 public:
  DESCRIBED_CLASS(ClanChestTier)
  void Initialize(int goal, int score, bool isNext);

 private:
  Ref<Text> goalText;
  Ref<Object> check;
};

// The clan's goal of the week beside the fights that bring points for it, and its chest when the week is over.
class ClanChestChallengeUI : public Component {
 public:
  DESCRIBED_CLASS(ClanChestChallengeUI)
  // The three goals take 33, 33 and 34 hundredths.
  static float CalculatePercentageOfBar(int score, const ClanChestChallengeController::Goals& goals);

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void Refresh();
  void OnGetRewardButtonClicked(Object&);
  RowList<ClanChestTier> tiers;
  Ref<Bar> m_bar;
  Ref<Text> message;
  Ref<Object> plate, barContainer;
  Ref<VeltrinButton> m_getRewardButton, m_noRewardButton;
};
