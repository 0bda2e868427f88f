/*
 * Dispatches the moments of clips: a clip calls an operation by its registered name, the operation
 * empties the queue of one-time callbacks for that moment and then raises the event for the
 * lasting listeners. A plain hit first looks at the clip that comes next, and may leave its queue
 * alone. The remaining methods ask about the queues or the current clip, and cope with an object
 * that has no animator.
 */
#include "rules/fight/AnimationNotifier.h"

#include "engine/base/log.h"
#include "rules/fight/BehaviourStateNotification.h"

DESCRIBE(AnimationNotifier) {
  type.Base<Component>();
// The method's own name becomes the operation's name, so renaming a method also changes what clips
// have to call.
#define MOMENT(name) type.Operation(#name, &AnimationNotifier::name)
  MOMENT(AttackHitAnimationEvent);
  MOMENT(AttackDummyHitAnimationEvent);
  MOMENT(SkillHitAnimationEvent);
  MOMENT(BlockAnimationEvent);
  MOMENT(DummyBlockAnimationEvent);
  MOMENT(HitGroundEvent);
  MOMENT(MovementStartEvent);
  MOMENT(MovementEndEvent);
  MOMENT(StandUpEvent);
  MOMENT(SkillTickIncreaseEvent);
  MOMENT(PresentationFinish);
  MOMENT(WeaponFxAnimationEvent);
  MOMENT(HeavyHitFloorEvent);
  MOMENT(AttackStartEvent);
  MOMENT(ShoutEvent);
  MOMENT(SkillFxEvent);
  MOMENT(SkillScreamEvent);
  MOMENT(JumpEvent);
  MOMENT(TauntEvent);
  MOMENT(DodgeEvent);
#undef MOMENT
}

void AnimationNotifier::OnCreate() {
  animator_ = Get<Animator>();
  if (animator_) BehaviourStateNotification::Follow(*animator_);
}

// A callback registered during the walk runs in the same walk. Each is taken off before it runs, so that a failing one
// never runs again.
void AnimationNotifier::Run(Moment moment, Event<>& event) {
  auto& list = callbacks_[moment];
  for (int guard = 0; !list.empty() && guard < 100; ++guard) {
    // Moved out before the call, because the callback may register another one and make the vector
    // reallocate. A callback that keeps registering itself stops after 100 turns, and what is left
    // waits for the next such moment.
    Registered next = std::move(list.front());
    list.erase(list.begin());
    if (!next.receiver) {
      Log::Warning("DETECTED NULL TARGET IN HIT CALLBACK");
      continue;
    }
    try {
      next.call();
    } catch (const std::exception& e) {
      Log::Error("[ERROR] Iterating over callbacks: {0}", e.what());
    }
  }
  event.Raise();
}

// A clip that is left for another blow strikes nobody any more: the next one has its own moment.
void AnimationNotifier::AttackHitAnimationEvent() {
  const Clip* next = animator_ ? animator_->Next().clip : nullptr;
  bool isLeft = next && std::ranges::any_of(next->events, [](auto& e) { return e.name == "AttackHitAnimationEvent"; });
  isLeft ? OnHit.Raise() : Run(HIT, OnHit);
}

bool AnimationNotifier::IsAwaited() const {
  return std::ranges::any_of(callbacks_, [](auto& list) {
    return std::ranges::any_of(list, [](const Registered& r) { return bool(r.receiver); });
  });
}

void AnimationNotifier::RemoveAllCallbacks() {
  for (auto& list : callbacks_) list.clear();
}

float AnimationNotifier::MeasureTimeBetweenTwoEventsInCurrentState(const std::string& event1,
                                                                   const std::string& event2) const {
  const Clip* clip = animator_ ? animator_->Current().clip : nullptr;
  auto timeOf = [&](const std::string& name) {
    // A missing event counts as -1, and the last of several with one name wins. With event1 at 0.4
    // and event2 missing the result is -1.4, so a negative result can mean a missing name as well
    // as a reversed order.
    float time = -1;
    if (clip)
      for (const ClipEvent& e : clip->events)
        if (e.name == name) time = e.time;
    if (time < 0) Log::Error("[ERROR] {0} event not found in the current clip: {1} ", name, clip ? clip->name : "");
    return time;
  };
  float t1 = timeOf(event1), t2 = timeOf(event2);
  return t2 - t1;
}
