/*
 * Forwards each followed animator's signals to shared static events, so that a listener subscribes
 * once for all models and learns from the arguments which one it was.
 */
#include "rules/fight/BehaviourStateNotification.h"

BehaviourStateNotification::StateEvent BehaviourStateNotification::onStateEnter;
BehaviourStateNotification::StateEvent BehaviourStateNotification::onCustomTime;
BehaviourStateNotification::StateEvent BehaviourStateNotification::onStateMachineExit;
Event<Object&> MovementNotifierBehaviour::OnStateMachineEnterEvent;

void BehaviourStateNotification::Follow(Animator& animator) {
  Animator* a = &animator;  // the handlers end with it
  animator.onStateEntered.Add(a, [a](const AnimatorState& s) {
    onStateEnter.Raise(s.name, *a);
    if (s.tag == "MovementTag") MovementNotifierBehaviour::OnStateMachineEnterEvent.Raise(*a->object);
  });
  animator.onStateNearEnd.Add(a, [a](const AnimatorState& s) { onCustomTime.Raise(s.name, *a); });
  animator.onStateExited.Add(a, [a](const AnimatorState& s) {
    // A state without a group raises nothing, and neither does a change between two states of the
    // same group.
    if (!s.group.empty() && s.group != a->Current().group) onStateMachineExit.Raise(s.name, *a);
  });
}
