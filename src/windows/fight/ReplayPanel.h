/*
 * A component that holds the displays for both sides of a stored match and fills them from one
 * result, with a clan block for the enemy alone.
 */
#pragma once
#include "engine/ui/text.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/displays/DivisionLogo.h"
#include "windows/common/displays/UIClanBanner.h"

struct MatchPlayerInfo;
struct MatchResult;

// Who fought whom in a stored match; whoever watches is on the player's side.
class ReplayPanel : public Component {
 public:
  // One side's displays, bundled so that one method fills either. The .cpp builds it by position,
  // so a new order of fields must be followed there.
  struct Side {
    Ref<Text> name, fame, cityLevel;
    Ref<DivisionLogo> division;
    Ref<Object> winnerCup;
  };
  Ref<VeltrinButton> startReplay;
  DESCRIBED_CLASS(ReplayPanel)
  void ConfigurePlayerAndEnemyInfo(const MatchResult& result);

 private:
  void Show(const Side& side, const MatchPlayerInfo& info, const MatchResult& result);
  Ref<Text> eventName;
  Ref<Text> playerNameLabel, playerFame, playerCityLevel;
  Ref<Text> enemyNameLabel, enemyFame, enemyCityLevel;
  Ref<Object> playerWinnerCup, enemyWinnerCup, enemyClanInfo;
  Ref<Text> enemyClanName;
  Ref<DivisionLogo> playerDivisionIcon, enemyDivisionIcon;
  Ref<UIClanBanner> enemyUiClanBanner;
};
