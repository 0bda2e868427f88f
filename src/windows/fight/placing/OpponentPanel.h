#pragma once
#include "engine/ui/display.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "windows/common/displays/DivisionLogo.h"
#include "windows/common/displays/UIClanBanner.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/common/prices/QevResourceIconPair.h"

class DifficultyBar;
class MultiplayerEvent;
class RewardsRegistry;
struct MatchSnapshot;

// The player who is about to be attacked, what a victory brings, and the way to somebody else.
class OpponentPanel : public Component {
 public:
  Ref<QevMultiResourceButton> nextButton;
  Ref<Badge> searches;               // of those that are allowed
  Ref<DifficultyBar> difficultybar;  // where the button was, once somebody is placed
  DESCRIBED_CLASS(OpponentPanel)
  void Show(const MatchSnapshot& match, const MultiplayerEvent* event);
  void ShowPowers(int player, int enemy);                                           // of those who stand in the arena
  void ShowFame(int gain, int loss);                                                // that is at stake for them
  void StandBelow(float height);                                                    // of what the player's side has
  std::vector<Object*> TakenParts() const { return {sides, gains, ownResources}; }  // of the screen

 private:
  void ShowHeld(const RewardsRegistry& rewards);
  Ref<DivisionLogo> playerDivision, divisionIcon;
  Ref<Text> eventName, playerNameLabel, playerPower, enemyNameLabel, enemyPower, enemyFame, enemyCityLevel,
      enemyClanName, chestReward, fameGain, fameLoss;
  Ref<UIClanBanner> playerBanner, enemyBanner;
  Ref<Object> sides, gains, fameParent;
  RowList<QevResourceIconPair> victoryRewards;
  Ref<Object> ownResources;
  RowList<QevResourceIconPair> held;  // of what there is to win
};
