// The player's side of SkillsManager: after a card was chosen, whom the finger means, and what its release does.
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/space.h"
#include "rules/fight/Arena.h"
#include "rules/fight/BodyUnderFinger.h"
#include "rules/fight/CombatInput.h"
#include "rules/fight/skills/SkillsManager.h"

// Starts the drag with no executer or target, so OnFrame picks both afresh. A deselection ends it
// just when the card's button is the one being dragged: if card B is selected before A's
// deselection arrives, B's drag goes on.
void SkillsManager::SkillStatusModified(const Card& card, bool selected) {
  if (selected) {
    draggingSkillCombatInfo_ = card;
    draggingButton_ = card.button;
    SelectedExecuter = nullptr;
    SelectedSkillTarget = nullptr;
    ToggleSkillsClickAndDrag(true);
  } else if (draggingButton_.GetEvenIfEnded() == card.button) {
    ToggleSkillsClickAndDrag(false);
  }
}

void SkillsManager::ForgetAim(bool) {
  SelectedExecuter = nullptr;
  SelectedSkillTarget = nullptr;
  SkillExecuterCandidates.clear();
  SkillTargetCandidates.clear();
}

void SkillsManager::OnFrame() {
  if (!skillClickDragUpdate_) return;
  if (!draggingButton_) return ToggleSkillsClickAndDrag(false);
  ActiveSkillSO& skill = *draggingSkillCombatInfo_.Skill;
  // The card's fighter becomes the executer in a frame of its own; targets are looked for from the
  // next frame on, after OnExecuterSelected was raised.
  if (!SelectedExecuter) {
    AbstractFighter* executer = draggingSkillCombatInfo_.Fighter;
    if (!executer) return;
    SkillExecuterCandidates = {executer};
    SelectedExecuter = executer;
    OnExecuterSelected.Raise(*SelectedExecuter);
    return;
  }
  // A floor skill lists its candidates by its secondary kind; with NONE there the list stays empty
  // and nobody is snapped to.
  SkillTarget kind = skill.skillTarget == SkillTarget::FLOOR ? skill.secondarySkillTarget : skill.skillTarget;
  SkillTargetCandidates = GetAvailableTargets(skill, *SelectedExecuter, kind);
  // While an order is dragged the candidates stay up to date, but the finger neither changes the
  // target nor launches the skill.
  if (CombatInput::draggingOrder) return;
  Input& input = Input::Get();
  bool released = input.WasReleased(GetClock());
  if (input.IsHeld(GetClock()) || input.HasMouse() || released) {
    AbstractFighter* meant = WhoIsMeant(skill);
    AbstractFighter* before = SelectedSkillTarget;
    SelectedSkillTarget = meant;
    if (meant != before) OnSkillTargetChange.Raise(meant, before);
  }
  // Letting go over the interface, or with a stunned executer, launches nothing.
  bool isOverInterface = released && CombatInput::isOverInterface && CombatInput::isOverInterface();
  if (released && !isOverInterface && !SelectedExecuter->IsConditionActive(DamageTypes::STUN))
    DragSkillEnds(&skill, false);
}

// Whoever is under the finger comes before those who stand near the sand behind him.
AbstractFighter* SkillsManager::WhoIsMeant(const ActiveSkillSO& skill) const {
  if (skill.skillTarget != SkillTarget::FLOOR)
    if (AbstractFighter* target = BodyUnderFinger(SkillTargetCandidates)) return target;
  if (skill.skillTarget == SkillTarget::ENEMY || skill.skillTarget == SkillTarget::SOME_ALLY) {
    // Touching a body on the chosen side that is no candidate, say one out of reach, means nobody;
    // otherwise the floor test below could snap to a neighbour.
    bool isOwnSide = SelectedExecuter->IsPlayer() == (skill.skillTarget == SkillTarget::SOME_ALLY);
    if (BodyUnderFinger(MyArena->GetFighters(isOwnSide))) return nullptr;  // one who can't be chosen
  }
  auto floor = GetSkillHit(SkillTarget::FLOOR, false);
  return floor ? SelectTargetIfAny(*floor, SkillTargetCandidates) : nullptr;
}

SkillsManager::Fighters SkillsManager::GetAvailableTargets(const ActiveSkillSO& skill, AbstractFighter& executer,
                                                           SkillTarget kind) const {
  using Staged = AbstractFighter::MEMORABLE_DEATHS;
  // Skills on oneself don't accept a grounded fighter, whatever canTargetGrounded says.
  bool groundedToo = skill.canTargetGrounded && kind != SkillTarget::MYSELF;
  auto available = [&](AbstractFighter* f) {
    return f->MemorableDeathExecuter == Staged::None && f->MemorableDeathReceiver == Staged::None &&
           (groundedToo || !f->IsGrounded());
  };
  Arena& arena = *MyArena;
  Fighters found;
  int reach = 0;
  switch (kind) {
    case SkillTarget::MYSELF:
      if (executer.IsPlayer()) found = {&executer};
      break;
    case SkillTarget::ENEMY:
    case SkillTarget::SOME_ALLY:
      found = arena.GetFighters(executer.IsPlayer() == (kind == SkillTarget::SOME_ALLY));
      // Reaches of 0 and -1 fail the reach > 0 test below and so set no limit; a reach of 2 drops
      // those 3 cells away.
      reach = int(std::nearbyint(skill.GetArea(GetLevel(executer, skill))));
      break;
    case SkillTarget::FLOOR:
      found = arena.GetFighters(true);
      break;
    case SkillTarget::NONE:
      break;
  }
  std::erase_if(found, [&](AbstractFighter* f) {
    return !available(f) || (reach > 0 && HexCoord::Distance(f->GetPoint(), executer.GetPoint()) > reach);
  });
  return found;
}

// Gives a body's own position, not the point touched on it, and for the floor the place where the
// finger's ray meets height 0.
std::optional<vec3> SkillsManager::GetSkillHit(SkillTarget kind, bool hitExecuter) const {
  CameraView* camera = CameraView::Main();
  if (!camera || kind == SkillTarget::NONE) return std::nullopt;
  if (kind != SkillTarget::FLOOR) {
    auto* body = BodyUnderFinger(MyArena->GetFighters(kind != SkillTarget::ENEMY || hitExecuter));
    return body ? std::optional(body->object->Position()) : std::nullopt;
  }
  constexpr float FARTHEST = 99;
  Ray ray = camera->RayThrough(Input::Get().Position());
  auto hit = ray.AtHeight(0);
  // A nearly level ray meets the ground very far off; from 99 units on it counts as a miss.
  return hit && glm::distance(*hit, ray.from) < FARTHEST ? hit : std::nullopt;
}

// Picks the nearest by cell, then measures the real distance: when that one is farther than
// snapUmbral, no other candidate is tried.
AbstractFighter* SkillsManager::SelectTargetIfAny(vec3 position, const Fighters& candidates) const {
  AbstractFighter* nearest = QevGrid::GetNearestFighter(QevGrid::GetPoint(position), candidates);
  return nearest && glm::distance(nearest->object->Position(), position) <= snapUmbral ? nearest : nullptr;
}

void SkillsManager::DragSkillEnds(ActiveSkillSO* skill, bool forceEnd) {
  if (!skill || forceEnd || !SelectedExecuter) return;
  auto hit = GetSkillHit(skill->skillTarget, false);
  vec3 position(0);
  // The place follows the kind: a floor skill keeps the touched point even when a fighter near it
  // was snapped to, and passes him along as the target.
  if (skill->skillTarget == SkillTarget::MYSELF)
    position = SelectedExecuter->object->Position();
  else if (SelectedSkillTarget && skill->skillTarget != SkillTarget::FLOOR)
    position = SelectedSkillTarget->object->Position();
  else if (hit)
    position = *hit;
  // An empty answer means nothing forbids the skill; otherwise just the refusal sound plays.
  if (CanApplySkill(*skill, position, nullptr, nullptr, true).empty())
    ApplyActiveSkill(*skill, *SelectedExecuter, SelectedSkillTarget, position, false, false);
  else
    CombatFeedback::PlaySound.Raise(cantApplySkill);
}
