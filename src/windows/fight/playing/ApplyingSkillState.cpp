/*
 * Drives the markers, camera and time while a skill is aimed. Enter stores the skill and
 * subscribes to SkillsManager, which supplies executer, target and candidates; OnFrame reads these
 * anew and redraws the markers from them. Nothing is drawn until an executer is known, since the
 * area depends on his level. A finger held long enough slows the fight, and Exit has to undo all
 * of it: subscriptions, markers, slow motion and a running drag.
 */
#include "windows/fight/playing/ApplyingSkillState.h"

#include "engine/base/log.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/matches/CombatManager.h"
#include "windows/fight/playing/ArenaPointer.h"
#include "windows/fight/playing/DragToGiveOrderController.h"
#include "windows/fight/stage/camera/CombatDebugCamera.h"

void ApplyingSkillState::Init() {
  recursiveState = true;  // another skill may be chosen while one is aimed
  fingerMarker_ = FighterWidgets::Instance()->CreateFreeMarker("Finger Marker");
  lineController_ = FighterWidgets::Instance()->CreateLine();
}

ApplyingSkillState::ColorScheme ApplyingSkillState::GetColorScheme() const {
  switch (skill_->skillTarget) {
    case SkillTarget::MYSELF:
    case SkillTarget::SOME_ALLY:
      return ColorScheme::Friend;
    case SkillTarget::ENEMY:
      return ColorScheme::Enemy;
    case SkillTarget::FLOOR:
      return ColorScheme::Neutral;
    default:
      return ColorScheme::NoChange;
  }
}

void ApplyingSkillState::Enter(const FSMParameters& parameters) {
  FSMState::Enter(parameters);
  auto [skill, button] = parameters.Get<Entry>();
  skill_ = skill;
  skillCombatInfo_ = button;
  executerSelected_ = false;
  // Nothing has been subscribed or switched on at this point, and Exit makes the same test on
  // skill_, so it has nothing to undo after this way out.
  if (!skill_) {
    Log::Error("[ERROR] This state requires a parameter 'skill' with an SkillScriptableObject");
    return ChangeState(combatState);
  }
  FighterWidgets::Instance()->somebodyAims = true;
  // MayGoAnywhere reads skill_, so it may only be asked after the null check above.
  if (auto* camera = CombatDebugCamera::Main(); camera && MayGoAnywhere()) camera->GoToApplySkill();
  skillsManager_ = CombatManager::Instance->Arena.SkillsManager;
  skillsManager_->OnExecuterSelected.Add(this, &ApplyingSkillState::HandleOnExecuterSelected);
  skillsManager_->OnSkillTargetChange.Add(this, &ApplyingSkillState::HandleOnSkillTargetChange);
  SkillCombatInfo::OnSkillStatusChanged.Add(this, &ApplyingSkillState::HandleOnSkillStatusChanged);
  AbstractFighter::OnKilled.Add(this, &ApplyingSkillState::HandleOnKilled);
}

void ApplyingSkillState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  if (!skill_) return;
  CombatManager* combat = CombatManager::Instance;
  // The camera goes back only while the combat is still running; this state may also be left
  // because the fight is over.
  if (auto* camera = CombatDebugCamera::Main(); camera && MayGoAnywhere() && combat && combat->IsInCombat())
    camera->GoToCombat();
  SkillCombatInfo::OnSkillStatusChanged.RemoveAll(this);
  AbstractFighter::OnKilled.RemoveAll(this);
  if (skillsManager_) {
    skillsManager_->OnExecuterSelected.RemoveAll(this);
    skillsManager_->OnSkillTargetChange.RemoveAll(this);
  }
  fingerMarker_->object->SetActive(false);
  FighterWidgets::Instance()->somebodyAims = false;
  ResetMarkers();
  Reset();
  owner->Get<DragToGiveOrderController>()->StopDrag();
}

// Reached through the event or from OnFrame. The area is taken for the level of this fighter, so
// another executer needs a new call.
void ApplyingSkillState::HandleOnExecuterSelected(AbstractFighter& fighter) {
  executerSelected_ = true;
  area_ = skill_->GetArea(SkillsManager::GetLevel(fighter, *skill_));
  fingerMarker_->object->SetActive(true);
  fingerMarker_->Initialize(GetColorScheme(), nullptr);
  if (area_ > 0)
    fingerMarker_->SetArea(area_, GetColorScheme());
  else
    fingerMarker_->DefaultMarker(skill_->skillTarget == SkillTarget::FLOOR ? 1 : 0.5f);
  CombatFeedback::Effect.Raise(executerSelectedParticles, fighter.object->Position() + vec3(0, 0.1f, 0));
}

void ApplyingSkillState::OnFrame() {
  auto& drags = *owner->Get<DragToGiveOrderController>();
  if (AbstractFighter* fighter = drags.CheckDragFromFighter()) drags.StartDraggingToGiveOrder(*fighter);
  if (!executerSelected_) {
    // An executer chosen before Enter subscribed raises no event here, so he is picked up from the
    // manager instead.
    if (!skillsManager_->SelectedExecuter) return;
    HandleOnExecuterSelected(*skillsManager_->SelectedExecuter);
  }
  for (AbstractFighter* f : CombatManager::Instance->GetFighters()) {
    auto& candidates = skillsManager_->SkillTargetCandidates;
    // Whoever is neither executer, target nor candidate loses his marker. This comes before the
    // marking below, so that markers of former candidates don't stay behind.
    bool isMeant = f == skillsManager_->SelectedExecuter || f == skillsManager_->SelectedSkillTarget ||
                   std::find(candidates.begin(), candidates.end(), f) != candidates.end();
    if (f->IsAlive() && !f->IsDead() && !isMeant) FighterWidgets::Instance()->ResetMarker(*f);
  }
  // A skill for the floor needs no candidates, so its executer isn't shown as disabled when the
  // list is empty.
  bool thereAreTargets = !skillsManager_->SkillTargetCandidates.empty() || skill_->skillTarget == SkillTarget::FLOOR;
  if (skill_->skillTarget != SkillTarget::SOME_ALLY) UpdateExecuterMarker(thereAreTargets);
  MarkCandidates();
  // During a drag the finger gives an order and DragToGiveOrderState shows a marker of its own, so
  // this one steps aside and no time is counted towards slow motion.
  if (DragToGiveOrderController::Dragging) return fingerMarker_->ToggleOff();
  MarkFinger();
  HoldFinger();
}

void ApplyingSkillState::UpdateExecuterMarker(bool thereAreTargets) {
  AbstractFighter* executer = skillsManager_->SelectedExecuter;
  FighterWorldMarker* marker = FighterWidgets::Instance()->GetFighterMarker(executer, false);
  if (!marker || executer->IsDead()) return;
  if (area_ > 0) {
    marker->SetArea(area_, ColorScheme::NoChange);
    // With an area, the executer's marker also tells whether anybody can be hit: it turns to
    // Disabled when there is no target.
    marker->SetScheme(thereAreTargets ? GetColorScheme() : ColorScheme::Disabled);
  } else {
    marker->SelectedMarker(0);
    marker->SetScheme(ColorScheme::Friend);
  }
}

void ApplyingSkillState::MarkCandidates() {
  for (AbstractFighter* f : skillsManager_->SkillTargetCandidates) {
    // The executer may be a candidate himself. UpdateExecuterMarker has marked him already, except
    // for SOME_ALLY, where it isn't called and he is marked here like the others.
    bool hasOwnMarker = f == skillsManager_->SelectedExecuter && skill_->skillTarget != SkillTarget::SOME_ALLY;
    FighterWorldMarker* marker = f && f->IsAlive() && !f->IsDead() && !hasOwnMarker
                                     ? FighterWidgets::Instance()->GetFighterMarker(f, false)
                                     : nullptr;
    bool showsArea = skill_->showAreaInExecuter && f == skillsManager_->SelectedExecuter;
    if (marker) marker->CanBeSelectedMarker(showsArea ? area_ : 0);
  }
}

void ApplyingSkillState::MarkFinger() {
  AbstractFighter* target = skillsManager_->SelectedSkillTarget;
  if (target && target->IsDead()) return;
  // With a target chosen, the marker snaps to his position instead of following the finger.
  if (target && skill_->skillTarget != SkillTarget::FLOOR) {
    fingerMarker_->ToggleOff();
    fingerMarker_->SelectedMarker(0);
    return fingerMarker_->UpdatePosition(target->object->Position());
  }
  auto hit = ArenaPointer::IsOverInterface() ? std::nullopt : skillsManager_->GetSkillHit(SkillTarget::FLOOR, false);
  if (!hit) return fingerMarker_->ToggleOff();
  bool isFloor = skill_->skillTarget == SkillTarget::FLOOR;
  // For the floor the whole check has to come back empty, as an empty answer means that nothing
  // stands against it. Other skills are only checked for the position in relation to the executer.
  bool fits = isFloor
                  ? skillsManager_->CanApplySkill(*skill_, *hit, nullptr, nullptr, false).empty()
                  : skillsManager_->CheckSkillValidPosition(*skill_, *hit, *skillsManager_->SelectedExecuter, false);
  if (!fits) {
    fingerMarker_->NegativeMarker();
  } else if (isFloor) {
    fingerMarker_->ToggleOff();
    fingerMarker_->SelectedMarker(0);
  } else {
    fingerMarker_->DefaultMarker(0.5f);
  }
  fingerMarker_->UpdatePosition(*hit);
}

// Time counts only while the finger stays down, and lifting it starts again from 0. With steps of
// 0.125 seconds the fourth reaches 0.5 and slows the fight; after that slowMotion_ keeps it from
// being triggered again during the same hold.
void ApplyingSkillState::HoldFinger() {
  if (!Input::Get().IsHeld(owner->GetClock())) {
    timeTouchingCounter_ = 0;
    return Reset();
  }
  if (slowMotion_) return;
  timeTouchingCounter_ += owner->Step();
  if (timeTouchingCounter_ >= timeTouchingUmbral) Slowmotion();
}

void ApplyingSkillState::Slowmotion() {
  slowMotion_ = true;
  CombatFeedback::PlaySound.Raise(slomotionEnterSound);
  FighterWorldMarker* marker = FighterWidgets::Instance()->GetFighterMarker(skillsManager_->SelectedExecuter, true);
  // A skill for oneself has nowhere to draw a line to.
  if (skill_->skillTarget != SkillTarget::MYSELF && marker) lineController_->Enable(*marker, *fingerMarker_, 0);
  CombatManager::Instance->CombatTimeController->ChangeToState(CombatTimeControllerStates::TACTIC_VIEW, false);
}

void ApplyingSkillState::Reset() {
  // Called on each frame without a touch, so the flag is cleared as it is read: time is restored
  // once, and only if this state slowed it.
  if (std::exchange(slowMotion_, false)) CombatManager::Instance->CombatTimeController->Restore(false);
  lineController_->Disable();
}

void ApplyingSkillState::ResetMarkers() {
  for (FighterWorldMarker* marker : FighterWidgets::Instance()->GetMarkers())
    FighterWidgets::Instance()->ResetMarker(*marker->Fighter());
}

// Another skill enters this same state again with new parameters, which is what recursiveState
// allows. A button that goes off ends the aiming only if it is the current one, so the old button
// can't end the aim of a newly chosen skill.
void ApplyingSkillState::HandleOnSkillStatusChanged(SkillCombatInfo& button, ActiveSkillSO& skill, bool selected) {
  if (selected)
    ChangeState(this, {.skill = &skill, .skillCombatInfo = &button});
  else if (skillCombatInfo_ && button.GetId() == skillCombatInfo_->GetId())
    ChangeState(combatState);
}
// Without its executer the skill can't be aimed any further.
void ApplyingSkillState::HandleOnKilled(AbstractFighter& fighter) {
  if (&fighter == skillsManager_->SelectedExecuter) ChangeState(combatState);
}
// The former target is cleared here at once; if he is still a candidate, MarkCandidates marks him
// again on the next frame.
void ApplyingSkillState::HandleOnSkillTargetChange(AbstractFighter* now, AbstractFighter* before) {
  if (now) CombatFeedback::PlaySound.Raise("button");
  if (before) FighterWidgets::Instance()->ResetMarker(*before);
}
