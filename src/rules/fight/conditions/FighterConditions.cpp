/*
 * Keeps two tables by damage type: the registered damage entries, and the controllers of the
 * conditions now active on the fighter. Equal entries are merged on registration, and the
 * strongest of a type is picked when asked for. A controller that enters or leaves updates the
 * count, then the idle pose, and then the owner's event is raised.
 */
#include "rules/fight/conditions/FighterConditions.h"

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"

namespace {
// The time is left out on purpose of the comparison: entries that differ only in it are merged,
// and the longer time wins.
auto IsLike(const DamageConditionEntry& entry) {
  return [&entry](const DamageConditionEntry& other) {
    return other.damageCondition.Get() == entry.damageCondition.Get() && other.chance == entry.chance &&
           other.uses == entry.uses;
  };
}
}  // namespace

void FighterConditions::RegisterDamageCondition(const DamageConditionEntry& entry) {
  if (!entry.damageCondition) {
    Log::Warning("[WARNING] Null damageCondition in {0}", owner_.object->name);
    return;
  }
  auto& list = damageModifiers_.Make(entry.damageCondition->damageType);
  auto same = std::find_if(list.begin(), list.end(), IsLike(entry));
  if (same == list.end())
    list.push_back(entry);
  else
    same->MergeWith(entry);
}

void FighterConditions::UnregisterDamageCondition(const DamageConditionEntry& entry) {
  DamageTypes type = entry.damageCondition->damageType;
  auto* list = damageModifiers_.Find(type);
  if (!list) return;
  std::erase_if(*list, IsLike(entry));
  // An empty list isn't kept, since GetAccumulatedDamageModifier takes the largest element without
  // checking for one.
  if (list->empty()) damageModifiers_.Clear(type);
}

// Nothing is summed: of entries with chances 0.2 and 0.5 the second is returned. The pointer leads
// into the list, so don't hold it across a registration or removal.
DamageConditionEntry* FighterConditions::GetAccumulatedDamageModifier(DamageTypes type) {
  auto* list = damageModifiers_.Find(type);
  if (!list) return nullptr;
  return &*std::max_element(list->begin(), list->end(), [](auto& a, auto& b) { return a.chance < b.chance; });
}

std::vector<DamageConditionEntry*> FighterConditions::GetAllDamageModifiers() {
  std::vector<DamageConditionEntry*> all;
  for (auto& slot : damageModifiers_.slots)
    if (slot.used) all.push_back(GetAccumulatedDamageModifier(slot.type));
  return all;
}

// The count and the pose are up to date before the listeners hear of the new controller.
void FighterConditions::RegisterConditionController(ConditionController& controller) {
  DamageTypes type = controller.GetDamageType();
  auto& list = controllers_.Make(type);
  list.push_back(controller);
  counts_[size_t(type)] = int(list.size());
  Show();
  owner_.OnConditionAdded.Raise(controller, int(list.size()));
}

void FighterConditions::UnregisterConditionControllers(ConditionController& controller) {
  DamageTypes type = controller.GetDamageType();
  auto* list = controllers_.Find(type);
  if (!list) return;
  // The controller may already have ended, so it is compared by the address that its reference
  // still keeps.
  std::erase_if(*list, [&](auto& c) { return c.GetEvenIfEnded() == &controller; });
  int left = int(list->size());
  // Written before the list is cleared, and left is passed on, because the list can't be asked
  // afterwards.
  counts_[size_t(type)] = left;
  if (left == 0) controllers_.Clear(type);
  Show();
  owner_.OnConditionRemoved.Raise(controller, left);
}

// Also in the middle of another clip: he takes the pose after it.
void FighterConditions::Show() {
  Animator* animator = owner_.MyAnimator;
  const std::string& pose = owner_.animationSelectionIdleParamater;
  // Without an animator the value is -1, which leaves by the same way out as a pose below zero.
  float last = animator ? animator->GetFloat(pose) : -1;
  if (last < 0 || last > float(AbstractFighter::IDLE_ANIMATIONS::Blind)) return;  // lies there, or the fight is over
  animator->SetInteger(pose, int(owner_.GetIdleAnimation(true)));
  std::string_view seen = animator->Current().name;
  // The clip may still show a stun or blindness that no longer exists. Only then is the normal
  // idle clip started, and not for someone on the ground.
  bool isOver = seen == "IdleStunned" ? !IsConditionActive(DamageTypes::STUN)
                                      : seen == "IdleBlind" && !IsConditionActive(DamageTypes::BLIND);
  if (isOver && !owner_.IsGrounded()) animator->Play("IdleNormal");
}

// References whose controller has ended are passed over, so the pointers returned are not null.
std::vector<ConditionController*> FighterConditions::GetAllDamageConditionControllers() const {
  std::vector<ConditionController*> all;
  for (auto& slot : controllers_.slots)
    for (auto& c : slot.list)
      if (c) all.push_back(c);
  return all;
}

// NewCondition merges conditions of one type, so the first of the list stands for the type.
ConditionController* FighterConditions::GetActiveConditionController(DamageTypes type) const {
  for (auto& slot : controllers_.slots)
    if (slot.used && slot.type == type && !slot.list.empty()) return slot.list.front();
  return nullptr;
}

bool FighterConditions::IsSomeConditionActive() const { return !GetAllDamageConditionControllers().empty(); }
