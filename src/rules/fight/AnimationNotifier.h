/*
 * Keeps a queue of one-time callbacks for each moment of an enum, beside events whose listeners
 * stay. The registering methods append to a queue, the operation of the same moment empties it
 * through Run, and the removing methods drop what has not run yet without touching the events.
 * Operations without a queue only pass their value on to an event. A receiver is not called
 * itself: it only decides whether its callback may still run.
 */
#pragma once
#include "engine/anim/animator.h"

// Turns the moments of a fighter's clips into what the rules wait for: callbacks that run once, then events that stay.
// Who registers again from a callback is called at once, not at the clip's next such moment: that takes the event.
// Clips call the operations by name.
class AnimationNotifier : public Component {
 public:
  using Callback = std::function<void()>;
  DESCRIBED_CLASS(AnimationNotifier)

  Event<> OnHit, OnDummyHit, OnSkillHit, OnDummyBlock, OnBlock, OnHitGround, OnMovementStart, OnMovementEnd,
      OnSkillScream, OnDodge, OnTaunt, OnJump, OnStandUp, OnSkillTickIncrease, OnPresentationFinishes, OnWeaponFX;
  Event<float> OnHeavyHitFloor, OnAttackStart;
  Event<const std::string&> OnShout, OnSkillFx;

  // The receiver must be alive when the moment comes.
  void RegistreHitCallback(const Mortal& receiver, Callback call) { Register(HIT, receiver, std::move(call)); }
  void RegistreDummyHitCallback(const Mortal& receiver, Callback call) {
    Register(DUMMY_HIT, receiver, std::move(call));
  }
  void RegistreSkillHitCallback(const Mortal& receiver, Callback call) {
    Register(SKILL_HIT, receiver, std::move(call));
  }
  void RegistreBlockCallback(const Mortal& receiver, Callback call) { Register(BLOCK, receiver, std::move(call)); }
  void RegistreDummyBlockCallback(const Mortal& receiver, Callback call) {
    Register(DUMMY_BLOCK, receiver, std::move(call));
  }
  void RegistreHitGroundCallback(const Mortal& receiver, Callback call) {
    Register(HIT_GROUND, receiver, std::move(call));
  }
  void RegisterMovementStartCallback(const Mortal& receiver, Callback call) {
    Register(MOVEMENT_START, receiver, std::move(call));
  }
  void RegisterMovementEndCallback(const Mortal& receiver, Callback call) {
    Register(MOVEMENT_END, receiver, std::move(call));
  }
  void RegisterStandUpCallback(const Mortal& receiver, Callback call) { Register(STAND_UP, receiver, std::move(call)); }
  void RegisterSkillTickIncrease(const Mortal& receiver, Callback call) {
    Register(SKILL_TICK, receiver, std::move(call));
  }
  void RegisterPresentationFinishesCallback(const Mortal& receiver, Callback call) {
    Register(PRESENTATION, receiver, std::move(call));
  }
  // Entries whose receiver is gone do not count, so a queue can hold something and still nobody is
  // awaited.
  bool IsAwaited() const;  // some moment of the present clip, or of the one that comes
  // A callback may call this while Run is at work: its own entry has already left the queue, and
  // the walk ends because the queue is empty.
  void RemoveAllCallbacks();
  void RemoveHitCallbacks() { callbacks_[HIT].clear(); }
  void RemoveHitGroundCallbacks() { callbacks_[HIT_GROUND].clear(); }
  void RemoveSkillHitCallbacks() { callbacks_[SKILL_HIT].clear(); }
  float MeasureTimeBetweenTwoEventsInCurrentState(const std::string& event1, const std::string& event2) const;

  void AttackHitAnimationEvent();
  void AttackDummyHitAnimationEvent() { Run(DUMMY_HIT, OnDummyHit); }
  void SkillHitAnimationEvent() { Run(SKILL_HIT, OnSkillHit); }
  void BlockAnimationEvent() { Run(BLOCK, OnBlock); }
  void DummyBlockAnimationEvent() { Run(DUMMY_BLOCK, OnDummyBlock); }
  void HitGroundEvent() { Run(HIT_GROUND, OnHitGround); }
  void MovementStartEvent() { Run(MOVEMENT_START, OnMovementStart); }
  void MovementEndEvent() { Run(MOVEMENT_END, OnMovementEnd); }
  void StandUpEvent() { Run(STAND_UP, OnStandUp); }
  void SkillTickIncreaseEvent() { Run(SKILL_TICK, OnSkillTickIncrease); }
  void PresentationFinish() { Run(PRESENTATION, OnPresentationFinishes); }
  // From here on the operations only raise an event; there is no queue in which to wait for them
  // once.
  void WeaponFxAnimationEvent() { OnWeaponFX.Raise(); }
  void HeavyHitFloorEvent(float value) { OnHeavyHitFloor.Raise(value); }
  void AttackStartEvent(float value) { OnAttackStart.Raise(value); }
  void ShoutEvent(const std::string& clip) { OnShout.Raise(clip); }
  void SkillFxEvent(const std::string& clip) { OnSkillFx.Raise(clip); }
  void SkillScreamEvent() { OnSkillScream.Raise(); }
  void JumpEvent() { OnJump.Raise(); }
  void TauntEvent() { OnTaunt.Raise(); }
  void DodgeEvent() { OnDodge.Raise(); }

 protected:
  void OnCreate() override;

 private:
  enum Moment {
    HIT,
    DUMMY_HIT,
    SKILL_HIT,
    BLOCK,
    DUMMY_BLOCK,
    HIT_GROUND,
    MOVEMENT_START,
    MOVEMENT_END,
    STAND_UP,
    SKILL_TICK,
    PRESENTATION,
    // Not a moment but their number, which sizes callbacks_; a new moment has to go above it.
    MOMENTS
  };
  struct Registered {
    // Looked at just before the call: when it is empty, Run drops the callback with a warning.
    Ref<const Mortal> receiver;
    Callback call;
  };
  void Register(Moment moment, const Mortal& receiver, Callback call) {
    callbacks_[moment].push_back({Ref<const Mortal>(&receiver), std::move(call)});
  }
  void Run(Moment moment, Event<>& event);

  // Empty when the object has no Animator; a hit then empties its queue without looking ahead, and
  // measuring finds no clip.
  Ref<Animator> animator_;
  std::array<std::vector<Registered>, MOMENTS> callbacks_;
};
