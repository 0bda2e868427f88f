/*
 * Feeds a fighter's life into the LifeLine drawn over its head. LifeChanged sets the new share at
 * once and remembers the old one, which OnFrame holds for a moment and then shrinks down to the
 * present life.
 */
#include "windows/fight/playing/LifeBar.h"

#include "engine/ui/fight.h"
#include "rules/fight/AttackRules.h"
#include "rules/matches/CombatManager.h"

DESCRIBE(LifeBar) {
  type.Base<Component>();
  FIELDS(anchorOffset);
}

namespace {
constexpr float LOSS_STAYS = 0.45f, LOSS_SHRINKS = 1.1f;  // seconds; shares of the bar a second
}

LifeLine& LifeBar::Line() const { return *Get<LifeLine>(); }

void LifeBar::Initialize(AbstractFighter& fighter) {
  Fighter = fighter;
  fighter.MyLifeModule->OnLifeChange.Add(this, &LifeBar::LifeChanged);
  object->GetOrAdd<FighterFloatingWidget>().Init(fighter, anchorOffset);
  Line().enemy = !fighter.IsPlayer();
  Line().before = 0;
  UpdateLife(fighter.MyLifeModule->GetPercentage());
  SetupMaxLife();
  if (CombatManager* combat = CombatManager::Instance)
    combat->Arena.OnShowingResults.Add(this, &LifeBar::ShowingResults);
}

void LifeBar::SetupMaxLife() { Line().reachable = Fighter->MyLifeModule->GetMaxLifeClamp(); }
void LifeBar::UpdateLife(float share) { Line().life = share; }

void LifeBar::LifeChanged(LifeModule& life, float now, float before, float share) {
  if (now < before) {
    // A second blow must not shorten the trail: after falls from 0.8 to 0.6 and on to 0.5 it still
    // starts at 0.8, and the wait begins anew.
    Line().before = std::max(Line().before, before / life.GetMaxLife());
    waits_ = LOSS_STAYS;
  }
  UpdateLife(share);
  SetupMaxLife();
  if (now < 0) object->SetActive(false);
}

void LifeBar::OnFrame() {
  LifeLine& line = Line();
  // Seen from near by, on one spot, nobody could tell whose it is.
  line.alpha = Fighter && AttackRules::IsInStagedDeath(*Fighter) ? 0 : opacity_;
  // Zero means that no trail is shown.
  if (line.before <= 0) return;
  waits_ -= Step();
  // After 0.45 seconds of waiting, a loss of 0.55 is gone in half a second.
  if (waits_ <= 0) line.before -= LOSS_SHRINKS * Step();
  if (line.before <= line.life) line.before = 0;
}

void LifeBar::ShowingResults() {
  if (!CombatManager::Instance->showingResultsState.HasWon()) object->SetActive(false);
}
