#pragma once
#include "engine/ui/rows.h"
#include "windows/common/displays/FighterQuantityCounter.h"
#include "windows/fight/placing/CombatFighterInfo.h"

class Chip;
class Counter;
class DifficultyBar;
class Notice;

// The widgets of the preparation of a fight.
class PlacementPanel : public Component {
 public:
  using Restrictions = std::vector<std::shared_ptr<FighterClassRestrictionsSV>>;
  RowList<CombatFighterInfo> fighters;
  Ref<Rows> emptySlots;
  Ref<DifficultyBar> difficultybar;
  Ref<VeltrinButton> toCombatButton, saveConfigButton;
  Ref<Notice> hint;
  Ref<Text> title;
  Ref<Object> powers;  // of both sides
  DESCRIBED_CLASS(PlacementPanel)

  // How many of the team's places are taken, in all and of each class that may fight.
  void ShowCounters(const Restrictions& restrictions);
  void ShowPowers(int player, int enemy);
  struct Bonus {
    std::string icon;
    float share;
  };
  void ShowBonuses(const std::vector<Bonus>& bonuses);
  Ref<Chip> clanDonationActive;  // with what the clan has given for the fight
  Ref<Rect> limitsAndBonuses;    // all of these, at the top of the player's side

 private:
  RowList<FighterQuantityCounter> fighterCounters;
  RowList<Chip> statBonuses;
  Ref<Text> playerPower, enemyPower;
};
