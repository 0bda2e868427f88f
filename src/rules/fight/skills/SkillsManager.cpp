/*
 * Checks, pays for and launches the skills of both sides. An active skill goes through
 * ApplyActiveSkill: targets are found, an action is made and checked for each, the price is paid
 * once, and Launch starts the actions or merges them into running ones. Passive skills are tied to
 * events by RegisterPassive and arrive at ApplyPassiveSkill. Two lists of running actions, keyed
 * by executer, target and skill, serve to find duplicates. Enter has to come first, since the
 * other steps rely on the arena and the two stores of points.
 */
#include "rules/fight/skills/SkillsManager.h"

#include "engine/base/log.h"
#include "rules/fight/Arena.h"
#include "rules/fight/AttackRules.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/TargetBanner.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/IDebuffable.h"
#include "rules/fight/skills/ModifyConsumablePointsAction.h"
#include "rules/fight/skills/StatBoostPassives.h"

Event<const SkillsManager::Card&, bool> SkillsManager::OnCardStatusChanged;

DESCRIBE(SkillsManager) {
  type.Base<Component>();
  FIELDS(skillCostModifierByUses, cantApplySkill, snapUmbral);
}

namespace {
// A living fighter whose death is already being staged holds up skills on both sides; only silent
// ones pass in ApplyActiveSkill.
bool IsDeathStaged(const Arena& arena) {
  auto& all = arena.GetFighters();
  return std::any_of(all.begin(), all.end(),
                     [](AbstractFighter* f) { return f->IsAlive() && AttackRules::IsInStagedDeath(*f); });
}
}  // namespace

void SkillsManager::Enter(Arena& arena, SkillPointsManager& playerPoints, SkillPointsManager& enemyPoints) {
  MyArena = arena;
  playerPoints_ = playerPoints;
  enemyPoints_ = enemyPoints;
  // Reads the member that was set above, so the arena has to be stored before it is handed to the
  // points.
  playerPoints.MyArena = enemyPoints.MyArena = MyArena;
  arena.OnFighterAdded.Add(this, &SkillsManager::FighterAdded);
  arena.OnLastDeathState.Add(this, [this](bool, bool, bool) { ToggleSkillsClickAndDrag(false); });
  arena.OnNextRoundConfigured.Add(this, &SkillsManager::ForgetAim);
}

void SkillsManager::OnCreate() {
  // A planted banner spreads its area skill at the level that comes with the event. Banners
  // without such a skill, or whose asset does not load, are passed over.
  TargetBanner::Planted.Add(this, [](TargetBanner& banner, int level) {
    if (banner.m_areaSkillForAllies.empty()) return;
    if (auto* skill = Assets::Load<PassiveSkillSO>(banner.m_areaSkillForAllies))
      PassiveAreaActionHelper::CreatePassiveAreaActionHelper(banner.Fighter(), *skill, level);
  });
  OnCardStatusChanged.Add(this, &SkillsManager::SkillStatusModified);
}

// The player's points of the rounds before are kept; the enemies of each round bring their own.
void SkillsManager::SetPoints(bool isRoundRetry) {
  RestAction::ClearStepCont();  // steps are counted anew
  Arena& arena = *MyArena;
  auto mine = arena.GetFighters(true), theirs = arena.GetFighters(false);
  // The third argument is true for a retry or the first round: round index 2 passes false when it
  // is reached normally and true when it is tried again.
  GetPoints(true).Initialize(mine, theirs, isRoundRetry || arena.RoundIndex == 0, arena.RoundIndex);
  // In a retry the enemies' points are not initialised a second time.
  if (!isRoundRetry) GetPoints(false).Initialize(theirs, mine, true, arena.RoundIndex);
}

void SkillsManager::AddPointsForNewRound(int roundIndex) {
  GetPoints(true).IncreasePointsForNewRound(roundIndex);
  GetPoints(false).ResetSkillPoints();
}

void SkillsManager::RegisterSkills(AbstractFighter& fighter, bool) {
  for (auto& skill : fighter.passiveSkills)
    if (skill) RegisterPassive(*skill, fighter);
  // Creates the fighter's entry even if he has no active skill. Costs and uses are later looked up
  // here by fighter id, and a skill missing from it counts no uses.
  auto& known = playerSkills_[fighter.GetFighterId()];
  for (auto& skill : fighter.activeSkills)
    if (skill) known.push_back({skill.Get()});
}

void SkillsManager::RegisterPassive(PassiveSkillSO& skill, AbstractFighter& fighter) {
  // Holds the fighter by Ref, so a handler that outlives him does nothing. The skill is held by
  // plain reference and has to outlive the handlers.
  auto apply = [this, &skill, f = Ref(fighter)](AbstractFighter* target) {
    if (f) ApplyPassiveSkill(skill, *f, target, true, false);
  };
  switch (skill.applyEvent) {
    case APPLY_EVENT::OnCity:  // gladiators of a city come with what it adds
      return;
    case APPLY_EVENT::OnCombatStart:
      return apply(nullptr);
    case APPLY_EVENT::OnAttackHit:
      // Attack handlers pass the result along, so it has to be returned even though this one
      // changes nothing. With no target given, a skill of short reach falls on the fighter
      // himself.
      return fighter.OnAttack.Add(this, [apply](AttackResultPtr result) {
        apply(nullptr);
        return result;
      });
    case APPLY_EVENT::OnAttackReceived:
      // Hands the attacker on as the target, so a passive not meant for its owner can strike back
      // at him.
      return fighter.OnAttackReceived.Add(this,
                                          [apply](AbstractFighter* attacker, AttackTypes, float) { apply(attacker); });
    case APPLY_EVENT::OnEndStep:
      // This event is raised for the steps of all fighters, so the handler picks out its own
      // fighter's.
      return TurnsManager::OnTurnStepEnds.Add(&fighter, [apply, f = &fighter](ITurnTarget* who) {
        if (who == f) apply(nullptr);
      });
    case APPLY_EVENT::OnCombatEnds:
      return MyArena->OnShowingResults.Add(&fighter, [apply] { apply(nullptr); });
    case APPLY_EVENT::OnDie:
      return fighter.MyLifeModule->OnKill.Add(this, [apply](Object*) { apply(nullptr); });
    case APPLY_EVENT::Area:
      return PassiveAreaActionHelper::CreatePassiveAreaActionHelper(fighter, skill);
    default:
      Log::Error("[ERROR] There isn't any case for this type of passive skill event: {0}", EnumName(skill.applyEvent));
  }
}

std::string SkillsManager::CanApplySkill(const ActiveSkillSO& skill, vec3 position, AbstractFighter* executer,
                                         AbstractFighter* target, bool showErrors) const {
  // Missing arguments are replaced by the current selection, so passing null does not mean a check
  // without an executer or target. An empty text means that the skill may be used.
  if (!executer) executer = SelectedExecuter;
  if (!target) target = SelectedSkillTarget;
  std::string error = WhyNot(skill, position, executer, target);
  if (showErrors && !error.empty()) CombatFeedback::ShowError.Raise(error);
  return error;
}

std::string SkillsManager::WhyNot(const ActiveSkillSO& skill, vec3 position, AbstractFighter* executer,
                                  AbstractFighter* target) const {
  constexpr const char *TARGET = "SKILL_TARGET_ERROR", *POSITION = "SKILL_POSITION_ERROR";
  // These obstacles come first because they hold for each kind of skill, even one that needs no
  // target.
  if ((executer && (executer->IsHeld() || !executer->IsReadyToExecuteSkill())) || IsDeathStaged(*MyArena))
    return "CANT_EXECUTE_SKILL";
  if (skill.skillTarget == SkillTarget::NONE) return "";
  if (!executer) return TARGET;
  if (skill.skillTarget != SkillTarget::FLOOR) {
    if (!target) return TARGET;
    if (skill.skillTarget == SkillTarget::ENEMY && !target->CanBeInterrupted()) return "TARGET_EXECUTING_SKILL_ERROR";
    // Refuses the wrong side in one comparison. An enemy skill on a fighter of one's own side
    // gives true == true, an error; an ally skill on him gives true == false and passes.
    if ((target->IsPlayer() == executer->IsPlayer()) == (skill.skillTarget == SkillTarget::ENEMY)) return TARGET;
    // A skill on oneself needs no place, so the position is not looked at.
    if (skill.skillTarget == SkillTarget::MYSELF) return "";
  }
  return CheckSkillValidPosition(skill, position, *executer, false) ? "" : POSITION;
}

bool SkillsManager::CheckSkillValidPosition(const ActiveSkillSO& skill, vec3 position, const AbstractFighter& executer,
                                            bool) const {
  HexCoord point = QevGrid::GetPoint(position);
  float reach = skill.GetArea(GetLevel(executer, skill));
  // A reach of 0 or less sets no limit here. A reach of 2.5 allows distance 2 and refuses 3.
  if (reach > 0 && reach < float(HexCoord::Distance(executer.GetPoint(), point))) return false;
  QevGridCell* cell = MyArena->Grid->GetCell(point);
  // The point has to lie on the grid; only floor skills also demand a cell where somebody can
  // stay.
  return cell && (skill.skillTarget != SkillTarget::FLOOR || cell->CanStay);
}

SkillsManager::Fighters SkillsManager::TargetsOf(const ActiveSkillSO& skill, float reach, AbstractFighter& executer,
                                                 AbstractFighter* target) const {
  bool ownSide = skill.skillTarget == SkillTarget::MYSELF || skill.skillTarget == SkillTarget::SOME_ALLY;
  // True stands for the player's side. A player's fighter with an enemy skill gives true == false,
  // so the enemies; an enemy with the same kind of skill gives false == false, so the player's
  // fighters.
  bool side = executer.IsPlayer() == ownSide;
  // A reach of -1 means the whole side without regard to distance, so it has to be caught before
  // the comparisons below.
  if (reach == -1) return MyArena->GetFighters(side, &executer, false, false);
  if (reach == 0 && (skill.skillTarget == SkillTarget::MYSELF || skill.skillTarget == SkillTarget::FLOOR))
    return {&executer};
  // Without the area flag, even a skill of long reach strikes just the chosen target; its reach
  // then only limits how far away that may be.
  if (reach < 1 || !skill.applySkillToAllTargetsInsideArea) return {target};
  // The grid asks whose enemies are meant.
  Fighters inside = executer.MyGrid->GetFightersForSkillInArea(executer, int(std::ceil(reach)), !side, false);
  // The executer of a skill for his own side is included, and at the front, so his action becomes
  // the first, which Launch treats differently.
  if (ownSide) inside.insert(inside.begin(), &executer);
  return inside;
}

std::vector<ActionController*> SkillsManager::CreateActions(ActiveSkillSO& skill, int level, AbstractFighter& executer,
                                                            const Fighters& targets, vec3 position, bool showsError) {
  std::vector<ActionController*> kept;
  std::optional<std::string> first;
  bool allAlike = true;
  // The place is moved to the centre of its cell, so the actions do not depend on where within the
  // cell it was chosen.
  vec3 centre = QevGrid::GetPosition(QevGrid::GetPoint(position));
  for (AbstractFighter* target : targets) {
    auto* action = ActionController::CreateNewActionController(skill.GetAcion(level), level, executer, target, centre,
                                                               {.skill = &skill});
    if (!action) continue;
    std::string error = action->DoErrorsCheckBeforeApply();
    if (!first) first = error;
    // The error is shown only if no action is left and all were refused for the same reason; with
    // two different reasons nothing is shown, as neither speaks for all targets.
    allAlike &= error == *first;
    if (error.empty())
      kept.push_back(action);
    else
      action->object->Destroy();  // it never began: what its executer does goes on
  }
  if (kept.empty() && first && allAlike && showsError) CombatFeedback::ShowError.Raise(*first);
  return kept;
}

bool SkillsManager::ApplyActiveSkill(ActiveSkillSO& skill, AbstractFighter& executer, AbstractFighter* target,
                                     vec3 position, bool automatic, bool silentSkill) {
  // A blow may still land after the counter to it has killed.
  if (executer.IsDead() || executer.IsIn(executer.deathState)) return false;
  if (executer.IsExecutingASkill()) {
    CombatFeedback::ShowError.Raise(SKILL_IN_USE_ERROR);
    return false;
  }
  // Silent skills go on during a staged death. They also use level 0, cost nothing and raise no
  // OnSkillUsed.
  if (!silentSkill && IsDeathStaged(*MyArena)) return false;
  int level = silentSkill ? 0 : GetLevel(executer, skill);
  auto actions = CreateActions(skill, level, executer, TargetsOf(skill, skill.GetArea(level), executer, target),
                               position, !automatic);
  // Nothing has been paid or announced up to here, so a refusal for all targets leaves points and
  // uses as they were.
  if (actions.empty()) return false;
  SkillApplied = true;
  if (executer.Fx) executer.Fx->OnSkill();
  if (!silentSkill) {
    // Paid once, however many targets there are, and before the event, so its listeners see the
    // reduced points and the raised number of uses.
    Pay(skill, executer);
    OnSkillUsed.Raise(skill, executer, target, position);
  }
  // Launching one action can end others. The Refs let the loop skip those that are gone by their
  // turn.
  std::vector<Ref<ActionController>> launched(actions.begin(), actions.end());
  for (size_t i = 0; i < launched.size(); ++i)
    if (launched[i]) Launch(skill, executer, *launched[i], i == 0, automatic, silentSkill);
  SkillApplied = false;
  return true;
}

void SkillsManager::Pay(const ActiveSkillSO& skill, AbstractFighter& executer) {
  // The cost has to be read before the use is counted, as otherwise this very use would raise its
  // own price.
  int cost = GetSkillFinalCost(executer, skill);
  IncreaseSkillUsesAndLastCost(executer, skill, cost);
  // A negative cost is recorded as it is but takes 0 points, so a use never adds any.
  GetPoints(executer.IsPlayer()).SubstractSkillPoints(std::max(0, cost));
}

void SkillsManager::Launch(ActiveSkillSO& skill, AbstractFighter& executer, ActionController& created, bool first,
                           bool automatic, bool silent) {
  ActionController* action = &created;
  std::string id = GetActionId(executer, action->Target, skill);
  ActionController* running = Find(activeSkillsDuplicateList_, id);
  // A running action with the same executer, target and skill takes in the new one, but only if
  // the skill allows merging; otherwise both run side by side.
  bool isDuplicated = running && skill.canBeMerged;
  if (isDuplicated) {
    // The new action gives its values to the running one before it is destroyed, and from here on
    // the running one is meant.
    running->MergeWith(created);
    created.object->Destroy();
    action = running;
  } else {
    // If an unmerged twin is still running, it keeps its entry in the list and the new action goes
    // untracked.
    if (!running) Track(activeSkillsDuplicateList_, id, *action);
    Ref<AbstractFighter> modified = action->Target, caster(executer);
    // Modifiers are put on once for each action that is not merged and taken off when it finishes.
    // A merge adds none, so the two calls stay in balance.
    RegisterOrUnregisterSkillStats(skill, executer, *modified, true);
    if (!silent) action->animationSelectionIndex = executer.GetActiveSkillIndex(skill);
    OnActiveSkillActionCreated.Raise(*action);
    // Both fighters are held by Ref because either may be gone when the action finishes; the
    // modifiers are then left alone.
    action->OnActionFinishes.Add(this, [&skill, modified, caster](ActionController&) {
      if (modified && caster) RegisterOrUnregisterSkillStats(skill, *caster, *modified, false);
    });
  }
  // The action may end during its own start, so it is watched by a Ref and the events below are
  // skipped if it is gone.
  Ref<ActionController> started(*action);
  bool interrupted = false, immediate = true;
  // Only the first action may interrupt what the executer is doing; the others start directly, so
  // that several targets do not make him interrupt himself again.
  if (first && (automatic || (skill.interrupt && !silent) || action->ShouldInterrupt())) {
    interrupted = executer.InterruptAndExecuteSkill(skill, *action, isDuplicated);
    // An action handed over for interruption counts as immediate only when it was merged into a
    // running one.
    immediate = isDuplicated;
  } else if (!isDuplicated) {
    action->StartExecutingAction(nullptr);
  }
  if (!started) return;
  OnSkillApplied.Raise(skill, *started, isDuplicated, interrupted, immediate);
  ReplayClock::IncrementTickCount("SkillApplied");
}

void SkillsManager::ApplyPassiveSkill(PassiveSkillSO& skill, AbstractFighter& executer, AbstractFighter* optionalTarget,
                                      bool positive, bool refreshed) {
  ApplyPassiveSkill(skill, executer, GetLevel(executer, skill), optionalTarget, positive, refreshed);
}

void SkillsManager::ApplyPassiveSkill(PassiveSkillSO& skill, AbstractFighter& executer, int level,
                                      AbstractFighter* optionalTarget, bool positive, bool refreshed) {
  if (executer.IsDead() || executer.IsIn(executer.deathState)) return;
  bool ownSide = skill.skillTarget == SkillTarget::MYSELF || skill.skillTarget == SkillTarget::SOME_ALLY;
  bool side = executer.IsPlayer() == ownSide;
  float reach = skill.GetArea(level);
  Fighters targets;
  // A reach of 1 or less means a single fighter; beyond that it is rounded up, so 1.5 searches 2
  // cells.
  if (reach == -1)
    targets = MyArena->GetFighters(side, &executer, false, false);
  else if (reach > 1)
    targets = executer.MyGrid->GetFightersForSkillInArea(executer, int(std::ceil(reach)), !side, false);
  else
    targets = {skill.skillTarget == SkillTarget::MYSELF || !optionalTarget ? &executer : optionalTarget};

  // All actions are made and judged before the first one starts, so the effect on one target
  // cannot change whether the next is accepted.
  std::vector<PassiveActionController*> accepted;
  for (AbstractFighter* target : targets) {
    auto* action = ActionController::CreateNewActionController<PassiveActionController>(
        skill.GetAcion(level), level, executer, target, executer.object->Position(), {.skill = &skill});
    if (!action) continue;
    action->PassiveSkill = &skill;
    std::string id;
    // The duplicate check also fills in the id. It is skipped if the action is not applicable or
    // duplicates are allowed, and in neither case is the id used below.
    bool applicable = action->CanApplyActionForCombat(*target) &&
                      !(skill.avoidDuplicates && IsPassiveSkillAlreadyApplied(executer, target, skill, id));
    if (!applicable) {
      action->object->Destroy();
      continue;
    }
    // Tracked already in this pass, so a fighter who stands twice in the list is refused the
    // second time.
    if (skill.avoidDuplicates) Track(passiveSkillsDuplicateList_, id, *action);
    accepted.push_back(action);
  }
  // Hears of the whole list of targets, including those whose action was refused, but only if at
  // least one was accepted.
  if (!accepted.empty()) OnPassiveSkillEvaluated.Raise(skill, executer, targets);
  for (PassiveActionController* action : accepted) {
    AbstractFighter& target = *action->Target;
    // The readable text is built only when somebody listens.
    if (OnPassiveSkillApplied.HasHandlers())
      OnPassiveSkillApplied.Raise(skill, *action, executer, target, positive, action->GetReadableEffect(positive));
    // The modifiers are in place before the action starts, and the callback given to it takes them
    // off again.
    RegisterOrUnregisterSkillStats(skill, executer, target, true);
    if (refreshed) action->SetAsRefreshed();
    action->StartExecutingAction([&skill, caster = Ref(executer), modified = Ref(target)] {
      if (caster && modified) RegisterOrUnregisterSkillStats(skill, *caster, *modified, false);
    });
  }
}

int SkillsManager::GetLevel(const AbstractFighter& who, const SkillScriptableObject& skill) {
  // Fighters without data have level 0. Passive and active skills are told apart by the second
  // argument.
  return who.Data ? who.Data->GetSkillLevel(skill.ID(), !skill.IsActive(), false) : 0;
}

// Stat modifiers go to the target, damage conditions to the executer. The level is asked anew in
// each call, so it has to be the same when the modifiers come off as when they went on.
void SkillsManager::RegisterOrUnregisterSkillStats(const SkillScriptableObject& skill, AbstractFighter& executer,
                                                   AbstractFighter& target, bool registers) {
  int level = GetLevel(executer, skill);
  for (auto& modifier : skill.GetStatsModifiers(level)) {
    if (!modifier.statModifier) continue;
    if (registers)
      target.MyStats->RegisterStatModifier(modifier, 0);
    else
      target.MyStats->UnregisterStatModifier(modifier, 0);
    // Maximum life is worked out after the modifier has been added or removed, so it follows the
    // change in both directions.
    if (modifier.GetStatType() == StatType::HEALTH)
      target.MyLifeModule->ChangeMaxLife(target.GetStatValue(StatType::HEALTH));
  }
  for (auto& entry : skill.GetDamageModifiers(level)) {
    if (!entry.damageCondition) continue;
    if (registers)
      executer.Conditions.RegisterDamageCondition(entry);
    else
      executer.Conditions.UnregisterDamageCondition(entry);
  }
}

int SkillsManager::GetSkillFinalCost(const AbstractFighter& who, const ActiveSkillSO& skill) const {
  int base = skill.GetSkillPoints(GetLevel(who, skill));
  int uses = GetSkillUses(who, skill);
  // Both a first use (0) and an unknown skill (-1) cost the base price.
  if (uses <= 0) return base;
  // The surcharge is rounded down. With base 4, 2 earlier uses and a curve value of 0.3 it is
  // floor(2.4) = 2, so the cost is 6.
  return base + int(std::floor(skillCostModifierByUses.At(float(uses)) * float(base) * float(uses)));
}

const SkillsManager::SkillRegistry* SkillsManager::GetSkillRegistry(const AbstractFighter& who,
                                                                    const ActiveSkillSO& skill) const {
  auto known = playerSkills_.find(who.GetFighterId());
  if (known == playerSkills_.end()) return nullptr;
  for (auto& registry : known->second)
    if (registry.skill == &skill) return &registry;
  return nullptr;
}

int SkillsManager::GetSkillUses(const AbstractFighter& who, const ActiveSkillSO& skill) const {
  auto* registry = GetSkillRegistry(who, skill);
  // -1 tells an unregistered skill from one that has 0 uses.
  return registry ? registry->uses : -1;
}

void SkillsManager::IncreaseSkillUsesAndLastCost(const AbstractFighter& who, const ActiveSkillSO& skill, int lastCost) {
  // The cast is sound because this method is not const and the entry belongs to a member map; it
  // saves a second search.
  auto* registry = const_cast<SkillRegistry*>(GetSkillRegistry(who, skill));
  if (!registry) return;
  ++registry->uses;
  registry->lastCost = lastCost;
}

std::string SkillsManager::GetActionId(const AbstractFighter& executer, const AbstractFighter* target,
                                       const SkillScriptableObject& skill) {
  // Without a target the executer's id stands in both places, so such a use shares its key with
  // one aimed at himself.
  return executer.GetFighterId() + (target ? *target : executer).GetFighterId() + skill.ID();
}

ActionController* SkillsManager::Find(const Running& list, const std::string& id) {
  auto found = list.find(id);
  ActionController* action = found == list.end() ? nullptr : found->second.Get();
  // An action that has finished but is still listed counts as absent, so nothing is merged into
  // it.
  return action && !action->HasFinished() ? action : nullptr;
}

void SkillsManager::Track(Running& list, const std::string& id, ActionController& action) {
  // Replaces an older entry of the same id, whose action may still report its end later.
  list[id] = action;
  action.OnActionFinishes.Add(this, [&list, id](ActionController& ended) {
    auto found = list.find(id);
    // Erases the entry only if it still belongs to the action that ended; otherwise a late end
    // would remove a newer one. GetEvenIfEnded is needed because the action is already ending when
    // this runs.
    if (found != list.end() && found->second.GetEvenIfEnded() == &ended) list.erase(found);
  });
}

ActionController* SkillsManager::GetActiveSkillIfExist(const AbstractFighter& executer, const AbstractFighter* target,
                                                       const SkillScriptableObject& skill) const {
  return Find(activeSkillsDuplicateList_, GetActionId(executer, target, skill));
}

bool SkillsManager::IsPassiveSkillAlreadyApplied(const AbstractFighter& executer, const AbstractFighter* target,
                                                 const SkillScriptableObject& skill, std::string& actionId) const {
  // The id is handed back even when nothing is found, because the caller tracks the new action
  // under it.
  actionId = GetActionId(executer, target, skill);
  return Find(passiveSkillsDuplicateList_, actionId);
}

// Compares target and skill but not the executer, so the same skill from several casters gives
// several results. It has to walk the whole list, since the key begins with the executer.
std::vector<ActionController*> SkillsManager::On(const Running& list, const AbstractFighter& target,
                                                 const SkillScriptableObject& skill) {
  std::vector<ActionController*> found;
  for (auto& [id, action] : list)
    if (action && !action->HasFinished() && action->Target == &target && action->GetSkill() == &skill)
      found.push_back(action);
  return found;
}
std::vector<ActionController*> SkillsManager::GetAllActiveSkills(const AbstractFighter& target,
                                                                 const SkillScriptableObject& skill) const {
  return On(activeSkillsDuplicateList_, target, skill);
}
std::vector<ActionController*> SkillsManager::GetAllPassiveSkills(const AbstractFighter& target,
                                                                  const SkillScriptableObject& skill) const {
  return On(passiveSkillsDuplicateList_, target, skill);
}

std::vector<ActionController*> SkillsManager::GetAllDebuffableActionSkills(const AbstractFighter& target) const {
  std::vector<ActionController*> found;
  // Looks at active skills only, whichever skill they belong to; the action's class decides
  // whether it is included.
  for (auto& [id, action] : activeSkillsDuplicateList_)
    if (action && !action->HasFinished() && action->Target == &target && dynamic_cast<IDebuffable*>(action.Get()))
      found.push_back(action);
  return found;
}
