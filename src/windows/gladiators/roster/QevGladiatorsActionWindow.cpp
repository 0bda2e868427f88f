/*
 * Gives the listing windows their start at the top and their sorted lists. The two getters build
 * on each other: the one without heroes filters what GetSortedGladiators returns, which in turn is
 * ordered by SortGladiatorCollection. The lists are copies, so sorting or filtering leaves the
 * game's own order alone, though the gladiators in them are shared.
 */
#include "windows/gladiators/roster/QevGladiatorsActionWindow.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/ui/scroll_view.h"
#include "rules/gladiators/levels/FighterLevels.h"

DESCRIBE(QevGladiatorsActionWindow) { type.Base<QevWindow>(); }

void QevGladiatorsActionWindow::Open() {
  QevWindow::Open();
  object->GetInChildren<ScrollView>(true)->SetOffset(0);
}

QevGladiatorsActionWindow::Gladiators QevGladiatorsActionWindow::SortGladiatorCollection(Gladiators gladiators,
                                                                                         SORTING sorting,
                                                                                         bool reversed) {
  // Smaller keys come first. Power is negated, so 900 goes before 400 as -900 before -400. NONE
  // gives everyone 0, and the stable sort then changes nothing.
  auto key = [sorting](const Gladiator& fighter) {
    return sorting == SORTING::HEALTH  ? fighter->normalizedHealth
           : sorting == SORTING::POWER ? float(-fighter->power)
           : sorting == SORTING::XP    ? FighterLevels::GetExpProgress(*fighter)
                                       : 0;
  };
  std::stable_sort(gladiators.begin(), gladiators.end(), [&](const Gladiator& a, const Gladiator& b) {
    return sorting == SORTING::NAME ? a->name < b->name : key(a) < key(b);
  });
  // Turning the finished list round also turns equals round: with NONE, A, B, C becomes C, B, A.
  if (reversed) std::reverse(gladiators.begin(), gladiators.end());
  return gladiators;
}

QevGladiatorsActionWindow::Gladiators QevGladiatorsActionWindow::GetSortedGladiators(SORTING sorting, bool reversed) {
  // With no game to show the list is empty, not an error.
  const auto& game = CurrentGame::ShownGame();
  return game ? SortGladiatorCollection(game->fighters, sorting, reversed) : Gladiators();
}
QevGladiatorsActionWindow::Gladiators QevGladiatorsActionWindow::GetSortedGladiatorsWithoutHeroes(SORTING sorting,
                                                                                                  bool reversed) {
  Gladiators all = GetSortedGladiators(sorting, reversed);
  std::erase_if(all, [](const Gladiator& fighter) { return fighter->type == FighterTypes::HERO; });
  return all;
}
