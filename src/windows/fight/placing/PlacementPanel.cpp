#include "windows/fight/placing/PlacementPanel.h"

#include "data/gladiators/FighterData.h"
#include "engine/base/figures.h"
#include "windows/common/VeltrinButton.h"
#include "windows/fight/placing/DifficultyBar.h"

DESCRIBE(PlacementPanel) {
  type.Base<Component>();
  FIELDS(fighters, emptySlots, difficultybar, toCombatButton, saveConfigButton, hint, title, round, fighterCounters,
         statBonuses, clanDonationActive, limitsAndBonuses);
}

bool PlacementPanel::HasFighter(FighterTypes type) const {
  for (int i = 0; i < fighters.Count(); ++i)
    if (fighters[i].GetFighter()->type == type) return true;
  return false;
}

void PlacementPanel::ShowCounters(const Restrictions& restrictions) {
  auto general = std::find_if(restrictions.begin(), restrictions.end(),
                              [](auto& r) { return r->fighterType == FighterTypes::ALL; });
  int most = general == restrictions.end() ? std::numeric_limits<int>::max() : (*general)->quantity;
  fighterCounters.Clear();
  for (auto& restriction : restrictions) {
    bool isGeneral = restriction->fighterType == FighterTypes::ALL;
    bool limits = restriction->quantity > 0 && restriction->quantity < most && HasFighter(restriction->fighterType);
    if (!isGeneral && !limits) continue;
    FighterQuantityCounter& counter = fighterCounters.Add();
    counter.Initialize(*restriction);
    counter.Refresh();
  }
}

void PlacementPanel::ShowBonuses(const std::vector<Bonus>& bonuses) {
  statBonuses.Show(bonuses, [](Chip& chip, const Bonus& bonus) {
    chip.icon = bonus.icon;
    chip.text = SignedPercent(bonus.share);
  });
}
