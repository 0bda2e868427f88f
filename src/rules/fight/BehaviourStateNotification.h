#pragma once
#include "engine/anim/animator.h"

// Tells everybody at once what the animators of all models do, by the name of the state. Models that carry an
// AnimationNotifier take part.
class BehaviourStateNotification {
 public:
  using StateEvent = Event<std::string_view, Animator&>;
  static StateEvent onStateEnter;
  static StateEvent onCustomTime;        // past nine tenths of the state, or when it is left before
  static StateEvent onStateMachineExit;  // left for a state of another group

  static void Follow(Animator& animator);
};

// Told when a model begins to move; the object carries the animator.
struct MovementNotifierBehaviour {
  static Event<Object&> OnStateMachineEnterEvent;
};
