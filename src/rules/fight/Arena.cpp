/*
 * Answers who is in the fight, on which side, and who may be struck, and decides whether a killing
 * blow is staged. The answers depend on the state of the match, which Follow has to supply first:
 * without it neither combat nor last death is recognised. Fighters of the running fight, those
 * gathered before it and the fallen have separate lists, and a cache of both sides can take the
 * place of the filtered lookup.
 */
#include "rules/fight/Arena.h"

#include "rules/fight/CombatRandom.h"
#include "rules/fight/CombatSettings.h"
#include "rules/fight/TargetBanner.h"

void Arena::Follow(FSM& match, const FSM::FSMState& combat, const FSM::FSMState& lastDeath) {
  match_ = match;
  combat_ = &combat;
  lastDeath_ = &lastDeath;
}

Arena::Fighters Arena::GetFighters(bool isPlayer, const AbstractFighter* excludeFighter, bool ignoreConditions,
                                   bool includeBanners) const {
  // The cache answers for the side alone: excludeFighter and both flags have no effect while it is
  // on, so a caller who needs somebody left out must see to it himself.
  if (cache_) return (*cache_)[isPlayer];
  Fighters found;
  bool nobody = !ignoreConditions && IsInLastDeath(), livingOnly = !ignoreConditions && IsInCombat();
  if (!nobody)
    for (AbstractFighter* f : GetFighters())
      if (f->IsAlive() && f != excludeFighter && f->IsPlayer() == isPlayer && !(livingOnly && f->IsDead()))
        found.push_back(f);
  // Banners pass none of the tests above, so they are found even after the last death.
  if (includeBanners)
    for (TargetBanner* banner : TargetBanner::GetBanners(isPlayer)) found.push_back(&banner->Fighter());
  return found;
}

void Arena::ToggleCachePlayerAndEnemyFighters(bool on) {
  // Dropped first, or the two lookups below would return the old lists. Enemies are stored before
  // players because the side serves as the index: false is 0, true is 1.
  cache_.reset();
  if (!on) return;
  Fighters enemies = GetFighters(false, nullptr, false, true), players = GetFighters(true, nullptr, false, true);
  cache_ = {enemies, players};
}

int Arena::StepsInTurn() const {
  // Four fighters of whom one is dead make 3 steps; the floor of 1 holds even when nobody lives.
  return std::max(1, int(std::ranges::count(GetFighters(), false, &AbstractFighter::IsDead)));
}

AbstractFighter* Arena::GetFighter(const std::string& id, bool includeDeadFighters) const {
  auto search = [&](const Fighters& list) -> AbstractFighter* {
    for (AbstractFighter* f : list)
      if (f->IsAlive() && f->HasData() && f->Data->id == id) return f;
    return nullptr;
  };
  // The flag only adds the list of the buried: a dead fighter who is still in the current list is
  // found without it.
  AbstractFighter* found = search(GetFighters());
  return found || !includeDeadFighters ? found : search(fallen_);
}

Arena::Fighters Arena::GetFightersThatCanBeAttacked(const AbstractFighter& attacker) const {
  bool side = attacker.IsPlayer();
  Fighters found = GetFighters(side, &attacker, false, true);
  // The attacker is tested again because a cached list still contains him. An ally stays only if
  // one of the two may attack allies.
  std::erase_if(found, [&](AbstractFighter* f) {
    return f == &attacker || (!attacker.m_canAttackAllies && !f->m_canAttackAllies);
  });
  Fighters others = GetFighters(!side, nullptr, false, true);
  found.insert(found.end(), others.begin(), others.end());
  return found;
}

AbstractFighter* Arena::SendAway(const std::string& id) {
  auto found = std::find_if(gathered_.begin(), gathered_.end(),
                            [&](AbstractFighter* f) { return f->HasData() && f->Data->id == id; });
  if (found == gathered_.end()) return nullptr;
  AbstractFighter* fighter = *found;
  gathered_.erase(found);
  return fighter;
}

void Arena::ClearAllFighters() {
  fighters_.clear();
  gathered_.clear();
}

// The draw is spent whether or not the blow is lethal.
bool Arena::CheckMemorableDeath(AttackResult& result) {
  // These cases return before the draw and take nothing from the random sequence.
  if (result.attackType == AttackTypes::SKILL || result.target->IsGrounded() || result.target->m_isBanner ||
      result.target->IsHeld())
    return false;
  float r = CombatRandom::Range("Combat", 0.0f, 1.0f, "CheckMemorableDeath");
  bool isDrawn = EveryDeathIsMemorable || r < CombatSettings::Get().memorableDeathDebugProbability;
  // Whoever is still being pushed may rest where nobody can be put down.
  if (!isDrawn || !result.TargetWillDie() || result.attacker->IsIn(result.attacker->pushedState)) return false;
  AbstractFighter &attacker = *result.attacker, &target = *result.target;
  OnMemorableDeath.Raise(attacker, target);
  attacker.MarkForMemorableDeath(true);
  target.MarkForMemorableDeath(false);
  // He turns before the victim is put on his place: afterwards there would be no direction to look
  // in, and the victim copies this rotation.
  attacker.FighterMovementRotation->LookAtPoint(target.object->Position(), true);
  target.object->SetPosition(attacker.object->Position());
  target.object->SetRotation(attacker.object->Rotation());
  attacker.ToggleSnapToDesiredPosition(false);
  target.ToggleSnapToDesiredPosition(false);
  target.AvoidTraps = true;  // it has not walked there
  target.MyAnimator->SetInteger(target.animationSelectorParameter, int(target.MemorableDeathReceiver));
  target.MyAnimator->SetTrigger(target.animationMemorableDeathParameter);
  return true;
}
