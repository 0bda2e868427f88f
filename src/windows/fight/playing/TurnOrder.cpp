/*
 * Keeps a row of portraits in the order in which the fighters will act. Show builds one for each
 * fighter that is not a banner; after that, each turn step and each death calls Refresh, which
 * hides, resizes and reorders them by the list from Coming.
 */
#include "windows/fight/playing/TurnOrder.h"

#include "engine/ui/fight.h"
#include "rules/fight/TurnsManager.h"
#include "rules/matches/CombatManager.h"
#include "windows/common/thumbnails/Thumbnail.h"

DESCRIBE(TurnPortrait) {
  type.Base<Component>();
  FIELDS(face);
}
DESCRIBE(TurnOrder) {
  type.Base<Component>();
  FIELDS(portraits);
}

namespace {
constexpr float SIDE = 66, ACTING_SIDE = 84;
}

void TurnPortrait::Initialize(AbstractFighter& fighter) {
  Fighter = fighter;
  Get<Portrait>()->enemy = !fighter.IsPlayer();
  if (fighter.Data) FighterThumbnailsDrawerHelper::DrawThumbnail(*face, fighter.Data, "turn " + fighter.GetFighterId());
}

void TurnPortrait::SetActing(bool acting) {
  Portrait& frame = *Get<Portrait>();
  frame.acting = acting;
  frame.size = vec2(acting ? ACTING_SIDE : SIDE);
}

void TurnOrder::OnCreate() {
  TurnsManager::OnTurnStepStarts.Add(this, [this](ITurnTarget*) { Refresh(); });
  AbstractFighter::OnKilled.Add(this, [this](AbstractFighter&) { Refresh(); });
}

void TurnOrder::Show() {
  portraits.Clear();
  for (AbstractFighter* fighter : CombatManager::Instance->GetFighters())
    if (!fighter->m_isBanner) portraits.Add().Initialize(*fighter);
  Refresh();
}

// From the one whose turn it is. Whoever breaks in with a skill does not take it from him.
std::vector<AbstractFighter*> TurnOrder::Coming() const {
  const TurnsManager& turns = *CombatManager::Instance->Arena.TurnsManager;
  auto targets = turns.GetListOfTurnTargets();
  auto first = std::ranges::find(targets, turns.StepTarget);
  // During an interruption the place comes from StepIndex instead of StepTarget, capped so that it
  // cannot pass the end of the list.
  if (turns.Interrupted) first = targets.begin() + std::min(turns.StepIndex, int(targets.size()));
  // With A, B, C, D and C's turn this gives C, D, A, B. The dead are dropped only afterwards,
  // since StepIndex counts in the full list.
  if (first != targets.end()) std::rotate(targets.begin(), first, targets.end());
  std::vector<AbstractFighter*> coming;
  for (ITurnTarget* target : targets)
    if (auto* fighter = dynamic_cast<AbstractFighter*>(target); fighter && !fighter->IsDead())
      coming.push_back(fighter);
  return coming;
}

void TurnOrder::Refresh() {
  // Coming uses both pointers unchecked, so they are tested here first.
  if (!CombatManager::Instance || !CombatManager::Instance->Arena.TurnsManager) return;
  const TurnsManager& turns = *CombatManager::Instance->Arena.TurnsManager;
  auto coming = Coming();
  for (int i = 0; i < portraits.Count(); ++i) {
    TurnPortrait& portrait = portraits[i];
    auto found = std::find(coming.begin(), coming.end(), portrait.Fighter.Get());
    size_t place = size_t(found - coming.begin());
    portrait.object->SetActive(found != coming.end() && place < MOST);
    if (found == coming.end()) continue;
    // Being first is not enough: if the step's target has died, the next living fighter moves to
    // the front, but it is not his turn yet.
    portrait.SetActing(place == 0 && (turns.Interrupted || turns.StepTarget == *found));
  }
  // Behind the hidden template, in their order.
  for (AbstractFighter* fighter : coming)
    for (int i = 0; i < portraits.Count(); ++i)
      if (portraits[i].Fighter == fighter) portraits[i].object->SetSiblingIndex(int(1e6));
}
