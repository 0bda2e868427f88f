/*
 * Turns the restrictions, powers and bonuses it is handed into counters, texts and chips for the
 * preparation of a fight.
 */
#include "windows/fight/placing/PlacementPanel.h"

#include <ranges>

#include "data/gladiators/FighterData.h"
#include "engine/base/figures.h"
#include "windows/common/VeltrinButton.h"
#include "windows/fight/placing/DifficultyBar.h"

DESCRIBE(PlacementPanel) {
  type.Base<Component>();
  FIELDS(fighters, emptySlots, difficultybar, toCombatButton, saveConfigButton, hint, title, fighterCounters,
         statBonuses, clanDonationActive, limitsAndBonuses, powers, playerPower, enemyPower);
}

void PlacementPanel::ShowCounters(const Restrictions& restrictions) {
  fighterCounters.Clear();
  // Two passes put the counter of the whole team before those of the classes, each pass from back
  // to front: sword, bow, ALL becomes ALL, bow, sword.
  for (bool ofTeam : {true, false})
    for (auto& restriction : restrictions | std::views::reverse) {
      bool isOfTeam = restriction->fighterType == FighterTypes::ALL;
      // A class with a quantity of 0 gets no counter, while the one for ALL appears whatever its
      // quantity.
      if (isOfTeam != ofTeam || (!isOfTeam && restriction->quantity <= 0)) continue;
      FighterQuantityCounter& counter = fighterCounters.Add();
      counter.Initialize(*restriction);
      counter.Refresh();
    }
}

void PlacementPanel::ShowPowers(int player, int enemy) {
  playerPower->text = Words::Key("YOUR_POWER", {Grouped(player)});
  enemyPower->text = Words::Key("ENEMY_POWER", {Grouped(enemy)});
}

void PlacementPanel::ShowBonuses(const std::vector<Bonus>& bonuses) {
  statBonuses.Show(bonuses | std::views::reverse, [](Chip& chip, const Bonus& bonus) {
    chip.icon = bonus.icon;
    chip.text = SignedPercent(bonus.share);
  });
}
