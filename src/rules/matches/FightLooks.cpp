/*
 * Judges whether a fighter looks as his state demands and names a fault only when it has lasted.
 * FaultOf picks the check: the dead must lie and have no conditions, the resting must keep their
 * outfit and pass FaultOfResting, and whoever is busy counts as faultless. What was seen of each
 * fighter is kept between calls under his address, so the calls must come at a steady pace for the
 * patience to mean a span of time.
 */
#include "rules/matches/FightLooks.h"

#include "engine/render/figure_view.h"

namespace {
constexpr int PATIENCE = 12;                  // looks; much comes right by itself
constexpr float BESIDE = 0.3f, APART = 1.9f;  // from the middle of his cell, from anybody else
constexpr float UPRIGHT = 0.996f;             // within five degrees

bool Rests(const AbstractFighter& f) { return f.IsIn(f.idleState) && !f.IsHeld(); }

std::string OutfitOf(const AbstractFighter& f) {
  auto* figure = f.object->GetInChildren<FigureView>(true);
  return figure ? figure->right + "|" + figure->left + "|" + figure->helmet : "";
}

// Stun goes before blindness: whoever has both is expected in the stunned pose.
std::string_view PoseOf(const AbstractFighter& f) {
  if (f.IsConditionActive(DamageTypes::STUN)) return "IdleStunned";
  return f.IsConditionActive(DamageTypes::BLIND) ? "IdleBlind" : "IdleNormal";
}

std::string FaultOfDead(const AbstractFighter& f) {
  std::string_view clip = f.MyAnimator->Current().name;
  if (!clip.starts_with("Die") && clip != "MemorableDeath" && clip != "Surrender") return "is dead and does not lie";
  return f.Conditions.IsSomeConditionActive() ? "is dead and has conditions" : "";
}

// The checks run in a fixed order and the first that fails gives the answer, so a later fault
// shows only when the earlier ones are gone.
std::string FaultOfResting(const AbstractFighter& f, const Arena::Fighters& all) {
  vec3 at = f.object->Position();
  if (glm::distance(at, QevGrid::GetPosition(f.GetPoint())) > BESIDE) return "stands beside the middle of his cell";
  // The height of the unit up vector is the cosine of the tilt: 1 when upright, about 0.996 at
  // five degrees.
  if (f.object->Up().y < UPRIGHT) return "does not stand upright";
  AnimatorState clip = f.MyAnimator->Current();
  // A clip that is still in its first run may be a passing one; the pose is judged when an idle
  // clip plays or the clip has run through once.
  bool isOver = f.IsInIdleAnimation() || clip.normalized > 1;
  if (isOver && clip.name != PoseOf(f) && !f.IsGrounded())  // who lies gets up in his next step
    return "is posed as " + std::string(clip.name) + " in place of " + std::string(PoseOf(f));
  for (AbstractFighter* other : all)
    if (other != &f && !other->IsDead() && Rests(*other) && glm::distance(at, other->object->Position()) < APART)
      return "stands inside " + other->object->name;
  bool isConfused = f.IsConditionActive(DamageTypes::CONFUSION);
  // Attacking allies and the confusion condition must come and go together; either one alone is a
  // fault.
  if (f.m_canAttackAllies != isConfused) return isConfused ? "is confused for nothing" : "is still confused";
  if (f.MyLifeModule->invulnerable) return "is still invulnerable";
  return f.AvoidTraps ? "still avoids traps" : "";
}
}  // namespace

std::string FightLooks::FaultOf(const AbstractFighter& who, const Arena::Fighters& all) {
  Sight& seen = sights_[&who];
  std::string fault;
  if (who.IsDead()) {
    fault = FaultOfDead(who);
  } else if (Rests(who)) {
    std::string outfit = OutfitOf(who);
    // The first outfit seen at rest becomes the measure. An empty one is not kept as such, so a
    // figure that appears later still sets it.
    if (seen.outfit.empty()) seen.outfit = outfit;
    fault = outfit == seen.outfit ? FaultOfResting(who, all) : "wears " + outfit + " and came in " + seen.outfit;
  }
  // Counts how often the same fault was seen in a row. A new text starts at 0, so with a patience
  // of 12 it is answered at the 14th equal look, when the count is 13. One look without the fault,
  // or with another, starts the count again.
  seen.looks = std::exchange(seen.fault, fault) == fault ? seen.looks + 1 : 0;
  return seen.looks > PATIENCE ? fault : "";
}
