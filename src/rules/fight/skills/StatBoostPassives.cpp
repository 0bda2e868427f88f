/*
 * Ties passive effects to the state of the fight: who stands near, how many stand on a side, how
 * much life is left, or an attack that gives life back. PassiveAreaActionHelper sits on the owner
 * and asks the SkillsManager to apply the skill to a fighter in range. AreaBoostAction ranks
 * itself among its copies on the same target and ends once owner and target are too far apart.
 * Stat changes go through an AppliedFactor, so a recomputed factor replaces the old one instead of
 * piling up.
 */
#include "rules/fight/skills/StatBoostPassives.h"

#include "engine/base/log.h"
#include "rules/fight/Arena.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/SkillFeedback.h"
#include "rules/fight/skills/SkillsManager.h"

DESCRIBE(PassiveAreaActionHelper) { type.Base<Component>(); }
DESCRIBE(AreaBoostAction) {
  type.Base<PassiveActionController>();
  FIELDS(statTypeToModify, stackMultiplicator);
}
DESCRIBE(CompanayBoostAction) {
  type.Base<PassiveActionController>();
  FIELDS(stat, alliesIncreaseEffect);
}
DESCRIBE(IAmAloneBoostAction) { type.Base<CompanayBoostAction>(); }
DESCRIBE(StatModifyWithHealthAction) {
  type.Base<PassiveActionController>();
  FIELDS(stat, inverseMultiplierForHealth);
}
DESCRIBE(GetHealthOnAttackAction) {
  type.Base<PassiveActionController>();
  FIELDS(m_attackTypes, m_delayToLabel, m_percentageOfTrigger);
}

void PassiveAreaActionHelper::CreatePassiveAreaActionHelper(AbstractFighter& executer, PassiveSkillSO& skill) {
  CreatePassiveAreaActionHelper(executer, skill, SkillsManager::GetLevel(executer, skill));
}
void PassiveAreaActionHelper::CreatePassiveAreaActionHelper(AbstractFighter& executer, PassiveSkillSO& skill,
                                                            int level) {
  auto& helper = executer.object->Add<PassiveAreaActionHelper>();
  helper.executer_ = executer;
  helper.skill_ = &skill;
  helper.skillLevel_ = level;
  helper.skillArea_ = skill.GetArea(level);
  // Check reads the fields set above, so it has to come after them. In an arena that is not yet
  // initialized this first look is left out.
  if (executer.MyArena->Initialized) helper.Check(true);
  executer.MyArena->OnFighterAdded.Add(&helper, &PassiveAreaActionHelper::FighterAdded);
}

bool PassiveAreaActionHelper::IsInside(const AbstractFighter& other) const {
  // The border counts: an area of 2 reaches a distance of 2, but not 3.
  return !other.IsDead() && float(HexCoord::Distance(other.GetPoint(), executer_->GetPoint())) <= skillArea_;
}
bool PassiveAreaActionHelper::Reaches(const AbstractFighter& other) const {
  // Any other kind of target means the opposing side. The owner stands on his own side at distance
  // 0, so he can match too.
  bool forAllies = skill_->skillTarget == SkillTarget::SOME_ALLY || skill_->skillTarget == SkillTarget::MYSELF;
  return (other.IsPlayer() == executer_->IsPlayer()) == forAllies && IsInside(other);
}

void PassiveAreaActionHelper::Apply(AbstractFighter& to) {
  executer_->MyArena->SkillsManager->ApplyPassiveSkill(*skill_, *executer_, skillLevel_, &to, true, false);
}

// Whoever acts is watched; when that is the owner, or nobody acts, everybody near it is looked for.
void PassiveAreaActionHelper::Check(bool force) {
  if (!executer_ || !executer_->MyArena || executer_->IsDead() || !executer_->MyGrid) return;
  Arena* arena = executer_->MyArena;
  ITurnTarget* acts = arena->TurnsManager ? arena->TurnsManager->StepTarget : nullptr;
  auto* watched = acts ? dynamic_cast<AbstractFighter*>(acts) : executer_.Get();
  if (!watched || !watched->MyGrid) return;
  HexCoord cell = watched->GetPoint();
  // One remembered cell serves whoever is watched, so a turn that passes to a fighter on another
  // cell counts as a move. A forced look stores the cell as well.
  if (std::exchange(cachedPosition_, cell) == cell && !force) return;
  if (!force && watched != executer_) {
    if (IsInside(*watched)) Apply(*watched);  // whoever he has shoved in is noticed with him
    return;
  }
  auto fighters = arena->GetFighters();
  auto first = std::ranges::find_if(fighters, [&](auto* f) { return f->MyGrid && !f->m_isBanner && Reaches(*f); });
  if (first != fighters.end()) Apply(**first);
}

void AreaBoostAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  Executer->MyLifeModule->OnKill.Add(this, &AreaBoostAction::OwnerKilled);
  Target->MyLifeModule->OnKill.Add(this, [this](Object*) { RemoveAction(true, true); });
  MyArena->OnFighterRemoved.Add(this, &AreaBoostAction::FighterRemoved);
  SetFactors();
}

std::vector<AreaBoostAction*> AreaBoostAction::Copies() const {
  std::vector<AreaBoostAction*> copies;
  if (auto* skill = GetSkill())
    for (ActionController* a : MyArena->SkillsManager->GetAllPassiveSkills(*Target, *skill))
      if (auto* copy = dynamic_cast<AreaBoostAction*>(a)) copies.push_back(copy);
  // Sorted by size without the sign, so -0.3 ranks before 0.2. The stable sort keeps equal copies
  // in the order of the list, so their ranks do not swap from call to call.
  std::ranges::stable_sort(copies, std::greater(), [](auto* c) { return std::abs(c->GetValue()); });
  return copies;
}

// With multiplicators of 1 and 0.5 for the first two ranks, copies worth 0.2 and 0.1 give the
// factors 1.2 and 1.05. Without a stackMultiplicator each copy counts in full.
float AreaBoostAction::FactorAtRank(size_t rank) const {
  return (stackMultiplicator ? stackMultiplicator->GetMultiplicator(int(rank)) : 1) * GetValue() + 1;
}

void AreaBoostAction::SetFactors() const {
  auto copies = Copies();
  for (size_t i = 0; i < copies.size(); ++i)
    copies[i]->applied_.Set(*Target, statTypeToModify, copies[i]->FactorAtRank(i));
}

float AreaBoostAction::GetEffect(bool positive) const {
  float effect = 1;
  auto copies = Copies();
  // The factors multiply: 1.2 and 1.05 read 0.26 together. When positive is false this copy is
  // left out, so the stronger one reads 0.05.
  for (size_t i = 0; i < copies.size(); ++i)
    if (positive || copies[i] != this) effect *= copies[i]->FactorAtRank(i);
  // A copy that is not in the list yet is added at its full value.
  if (positive && !std::ranges::count(copies, this)) effect *= 1 + GetValue();
  return effect - 1;
}
std::string AreaBoostAction::GetReadableEffect(bool positive) const { return Log::ToText(GetEffect(positive)); }

void AreaBoostAction::StepAction() {
  if (!Executer) return EndAction();
  ITurnTarget* acts = MyArena->TurnsManager->StepTarget;
  if (acts != Executer.Get() && acts != Target.Get()) return;
  auto* skill = GetSkill();
  if (skill && float(HexCoord::Distance(Executer->GetPoint(), Target->GetPoint())) > skill->GetArea(Level)) EndAction();
}

void AreaBoostAction::RemoveAction(bool manual, bool destroyAuto) {
  if (!IsAlive()) return;
  hasFinished_ = true;  // the copies that stay take its rank
  if (Target && Target->MyStats && MyArena) {
    // Its own factor goes back to 1, then the others move up: when the 1.2 copy leaves, the one
    // worth 0.1 rises from 1.05 to 1.1.
    applied_.Set(*Target, statTypeToModify, 1);
    SetFactors();
  }
  PassiveActionController::RemoveAction(manual, destroyAuto);
}

void AreaBoostAction::OwnerKilled(Object*) {
  if (!hasFinished_) EndAction();
}
void AreaBoostAction::FighterRemoved(AbstractFighter& who, bool) {
  if (&who == Executer || &who == Target) RemoveAction(false, true);
}

void CompanayBoostAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  Arena& arena = *MyArena;
  arena.OnFighterAdded.Add(this, &CompanayBoostAction::FighterAdded);
  arena.OnFighterRemoved.Add(this, &CompanayBoostAction::FighterRemoved);
  AbstractFighter::OnKilled.Add(this, &CompanayBoostAction::FighterKilled);
  CalculateBoostBasedOnAllues();
}
// The factor is worked out afresh from the present count and not stepped up or down, so an event
// heard twice does no harm to the stat.
void CompanayBoostAction::CalculateBoostBasedOnAllues() {
  if (Executer && !hasFinished_) applied_.Set(*Executer, stat->statType, GetFinalValue());
}
void CompanayBoostAction::FighterAdded(AbstractFighter& who, bool) {
  if (&who == Executer) return;
  CalculateBoostBasedOnAllues();
  Refresh(alliesIncreaseEffect);
}
void CompanayBoostAction::FighterRemoved(AbstractFighter& who, bool) {
  if (!Executer || &who == Executer || who.m_isBanner) return;
  CalculateBoostBasedOnAllues();
  // With alliesIncreaseEffect the loss of an ally passes false and the loss of an opponent true;
  // without it, the other way round.
  Refresh((who.IsPlayer() == Executer->IsPlayer()) != alliesIncreaseEffect);
}
float CompanayBoostAction::GetFinalValue() const {
  auto allies = MyArena->GetFighters(Executer->IsPlayer(), Executer, false, false);
  return Action->value * float(allies.size()) + 1;
}
void CompanayBoostAction::RemoveAction(bool manual, bool destroyAuto) {
  if (IsAlive() && Executer && Executer->MyStats) applied_.Set(*Executer, stat->statType, 1);
  PassiveActionController::RemoveAction(manual, destroyAuto);
}
std::string CompanayBoostAction::GetReadableEffect(bool) const { return Log::ToText(applied_.Get() - 1); }

float IAmAloneBoostAction::GetFinalValue() const {
  Arena& arena = *MyArena;
  // The sizes are unsigned, so they become int before the subtraction, which may fall below zero.
  // With a value of 0.2, five opponents against three give 1.4; equal numbers give 1.
  int more = int(arena.GetFighters(!Executer->IsPlayer()).size()) - int(arena.GetFighters(Executer->IsPlayer()).size());
  return Action->value * float(std::max(0, more)) + 1;
}

void StatModifyWithHealthAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  LifeModule& life = *Executer->MyLifeModule;
  life.OnLifeChange.Add(this, &StatModifyWithHealthAction::LifeChanged);
  // A refreshed effect leaves the stat alone here; its factor is set by the next life change that
  // alters the value.
  if (!refreshed) applied_.Set(*Executer, stat->statType, ValueAt(life.GetCurrentLife()));
}
float StatModifyWithHealthAction::ValueAt(float life) const {
  // The curve is read at the share of life lost: 25 of 100 asks for 0.75. If it answers 0.5, a
  // value of 0.4 gives 1.2.
  return inverseMultiplierForHealth.At(1 - life / Executer->MyLifeModule->GetMaxLife()) * Action->value + 1;
}
void StatModifyWithHealthAction::LifeChanged(LifeModule&, float now, float before, float) {
  if (hasFinished_ || !Executer) return;
  if (now <= 0) return EndAction();
  // On a flat stretch of the curve the factor stays the same, so no refresh is needed.
  if (ValueAt(now) == ValueAt(before)) return;
  applied_.Set(*Executer, stat->statType, ValueAt(now));
  Refresh(now < before);
}
std::string StatModifyWithHealthAction::GetReadableEffect(bool) const {
  return Log::ToText(ValueAt(Executer->MyLifeModule->GetCurrentLife()) - 1);
}

void GetHealthOnAttackAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  Executer->OnAttack.Add(this, &GetHealthOnAttackAction::OnAttack);
}
AttackResultPtr GetHealthOnAttackAction::OnAttack(AttackResultPtr result) {
  if (hasFinished_ || !MyArena->IsInCombat() || !std::ranges::count(m_attackTypes, result->attackType)) return result;
  // Drawn after the filters, so attacks that cannot heal use up no random number. The threshold is
  // a share: 0.25 heals about one time in four.
  if (CombatRandom::Range(SEED_ID, 0.0f, 1.0f, "[GetHealthOnAttackAction] Point") > m_percentageOfTrigger)
    return result;
  if (std::abs(m_delayToLabel) < 0.1f)
    Heal();
  else
    After(0.3f, [this] { Heal(); });
  return result;
}
void GetHealthOnAttackAction::Heal() {
  // Owner or target may be gone or dead by the time a delayed call arrives.
  if (!Executer || !Target || Target->IsDead()) return;
  MarkNextLabel(*this, *Executer, CombatFeedback::NextImage::LIFE);
  // The amount is a share of the owner's maximum, even when the target is somebody else: 0.05 of
  // 200 gives 10.
  Target->MyLifeModule->AddLife(Action->value * Executer->MyLifeModule->GetMaxLife());
}
