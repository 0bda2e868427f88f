/*
 * Carries an action from its template to its removal. A SerializableAction names the template,
 * which is instantiated below the target's object, given its executer, target and level, and then
 * started by whoever made it. Ending merely sets hasFinished_; the frame handler sees the flag
 * later, reports to the callback and the listeners and destroys the object. Interrupting sets the
 * same flag by a shorter way, and the removal of the target skips the reports.
 */
#include "rules/fight/skills/ActionController.h"

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/world/world.h"
#include "rules/fight/Arena.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/skills/SkillScriptableObject.h"

DESCRIBE(SerializableAction) { FIELDS(actionController, actionControllerResourcesPath, value); }
DESCRIBE(SerializableMovementAction) {
  type.Base<SerializableAction>();
  FIELDS(affectedByEnemyRange, consumeMovementPoints, jumpAttack);
}
DESCRIBE(ActionController) {
  type.Base<Component>();
  FIELDS(animationSelectorParameter, triggerName, actionSound);
}
DESCRIBE(PassiveActionController) { type.Base<ActionController>(); }

// actionControllerResourcesPath wins when it is filled, else actionController is the path. With
// both empty, or with nothing found there, the result is null and the log says why.
const ActionController* SerializableAction::LoadAction() const {
  const std::string& path = actionControllerResourcesPath.empty() ? actionController : actionControllerResourcesPath;
  if (path.empty()) {
    Log::Error("Invalid action. There isn't defined path neither assigned action");
    return nullptr;
  }
  const ActionController* action = Assets::Template<ActionController>(path);
  if (!action) Log::Error("[ERROR] Action not found in path: {0}", path);
  return action;
}

void ActionController::ReportMissing(const SerializableAction* action) {
  Log::Error("[ERROR] No action of the asked kind: {0}", action ? action->actionController : "none given");
}

ActionController* ActionController::Create(const ActionController& original, std::shared_ptr<SerializableAction> action,
                                           int level, AbstractFighter& executer, AbstractFighter* target, vec3 position,
                                           const Context& context) {
  // Without a target the object hangs below the executer.
  Object& parent = *(target ? *target : executer).object;
  ActionController& made = World::Get().Instantiate(original, &parent);
  made.object->SetLocalPosition(vec3(0));
  // The context comes before InitializeAction, so that an override can already ask for GetSkill()
  // there.
  made.context = context;
  made.InitializeAction(std::move(action), level, executer, target, position);
  return &made;
}

// A missing target becomes the executer, so ApplyToMyself() then holds.
void ActionController::InitializeAction(std::shared_ptr<SerializableAction> action, int level,
                                        AbstractFighter& executer, AbstractFighter* target, vec3 targetPosition) {
  Executer = executer;
  MyArena = executer.MyArena;
  Target = target ? *target : executer;
  TargetPosition = targetPosition;
  Action = std::move(action);
  Level = level;
}

// The flag is tested first: an action that ends inside StepAction is removed in a later frame and
// not stepped again. One interrupted before its start is removed here too.
void ActionController::OnFrame() {
  if (hasFinished_)
    RemoveAction(false, true);
  else if (AlreadyStarted)
    StepAction();
}

// A second start is refused and its callback dropped; the first callback stays.
void ActionController::StartExecutingAction(Callback callback) {
  if (AlreadyStarted) {
    Log::Warning("You are triying to start an action that is already running: {0}", object->name);
    return;
  }
  // Set before the event below, so that a listener who starts the action again runs into the check
  // above.
  AlreadyStarted = true;
  endCallback_ = std::move(callback);
  if (!actionSound.empty()) CombatFeedback::PlaySound.Raise(actionSound);
  OnActionStarts.Raise(*this);
  MyArena->OnFighterRemoved.Add(this, &ActionController::FighterRemoved);
}

void ActionController::EndAction() {
  if (hasFinished_) {
    Log::Warning(
        "[WARNING] Action being finished twice. This can occur in rare cases where an attack is involved. You can "
        "ignore this warning if you have checked HasFinished in your EndAction override method.");
    return;
  }
  hasFinished_ = true;
  ReplayClock::IncrementTickCount("EndAction");
}

// A manual removal tells neither the callback nor the listeners. Without destroyAuto the object
// and its subscription stay.
void ActionController::RemoveAction(bool manual, bool destroyAuto) {
  if (!IsAlive()) return;
  if (!manual) {
    // The callback is taken out before it is called, so a removal from inside it can't call it
    // twice.
    if (Callback ended = std::exchange(endCallback_, nullptr)) ended();
    OnActionFinishes.Raise(*this);
  }
  if (destroyAuto) {
    if (MyArena) MyArena->OnFighterRemoved.Remove(this, &ActionController::FighterRemoved);
    object->Destroy();
  }
}

// Sets the flag without EndAction, so clean-up in an EndAction override doesn't run from here. The
// callback is still called on removal in OnFrame.
void ActionController::Interrupt() {
  Interrupted = true;
  if (!triggerName.empty() && Executer && Executer->MyAnimator) Executer->MyAnimator->ResetTrigger(triggerName);
  hasFinished_ = true;
}

void ActionController::PlayActionAnim(bool playDefault) {
  Animator& animator = *Executer->MyAnimator;
  animator.SetInteger(animationSelectorParameter, playDefault ? DEFAULT_ANIM_INDEX : animationSelectionIndex);
  animator.SetTrigger(triggerName);
  animator.SetInteger(Executer->animationSelectionIdleParamater, int(Executer->GetIdleAnimation(true)));
}

// Action, level, context and position stay its own.
void ActionController::MergeWith(ActionController& other) {
  Executer = other.Executer;
  Target = other.Target;
}

vec3 ActionController::GetAISkillPositionForFloorSkills(const ConsideredUse& use, std::string&) const {
  ReportMissingFloorPosition(use.skill);
  return vec3(0);
}

void ActionController::ReportMissingFloorPosition(const ActiveSkillSO& skill) const {
  if (skill.skillTarget == SkillTarget::FLOOR)
    Log::Error("[ERROR] Action {0} with target FLOOR have to implement GetAISkillPositionForFloorSkills()",
               GetType().name);
}

// EndAction goes first because overrides unsubscribe only while hasFinished_ is unset, and
// Interrupt sets it.
void ActionController::CancelAction() {
  if (AlreadyStarted) EndAction();
  Interrupt();
}

void ActionController::TryPlayAnimHelper(ActionController& action, bool playDefault) {
  AbstractFighter& who = *action.Executer;
  // No block and no counter is cut short for it.
  bool isFree = who.IsIn(who.idleState) && !who.IsMyTurn() && !who.AnimationNotifier->IsAwaited();
  // Whoever is executing a skill plays it even when not idle.
  if (isFree || who.IsExecutingASkill()) action.PlayActionAnim(playDefault);
}

// Expects to have been subscribed at the target, while the next one listens at the executer.
void ActionController::HandleOnAttackReceived(AbstractFighter*, AttackTypes, float) {
  Target->OnAttackReceived.Remove(this, &ActionController::HandleOnAttackReceived);
  StartExecutingAction(nullptr);
}

AttackResultPtr ActionController::HandleOnAttackReceivedInEnemies(AttackResultPtr result) {
  Executer->OnAttack.Remove(this, &ActionController::HandleOnAttackReceivedInEnemies);
  StartExecutingAction(nullptr);
  return result;
}

// Ends first, so that overrides can clean up, then removes the object at once without calling the
// callback.
void ActionController::FighterRemoved(AbstractFighter& fighter, bool) {
  if (!Target || fighter.GetFighterId() != Target->GetFighterId()) return;
  if (!hasFinished_) EndAction();
  RemoveAction(true, true);
}
