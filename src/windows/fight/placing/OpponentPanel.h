#pragma once
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "windows/common/displays/UIClanBanner.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/common/prices/QevResourceIconPair.h"

class MultiplayerEvent;
struct MatchSnapshot;

// The player who is about to be attacked, what a victory brings, and the way to somebody else.
class OpponentPanel : public Component {
 public:
  Ref<QevMultiResourceButton> nextButton;
  Ref<Badge> searches;  // of those that are allowed
  DESCRIBED_CLASS(OpponentPanel)
  void Show(const MatchSnapshot& match, const MultiplayerEvent* event);
  void ShowPowers(int player, int enemy);  // of those who stand in the arena

 private:
  void ShowFame(const MatchSnapshot& match, const MultiplayerEvent& event);
  Ref<Image> playerDivision, divisionIcon;
  Ref<Text> playerNameLabel, playerPower, enemyNameLabel, enemyPower, enemyClanName, chestReward, fameGain, fameLoss;
  Ref<UIClanBanner> playerBanner, enemyBanner;
  Ref<Object> fameParent;
  RowList<QevResourceIconPair> victoryRewards;
};
