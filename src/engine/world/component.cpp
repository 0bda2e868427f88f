/*
 * Runs the hooks of a component as its state changes. Refresh works out whether it is in effect
 * and calls OnEnable or OnDisable only when that differs from before; RunEnd closes its life once.
 * Failures in these hooks are logged by Guard.
 */
#include "engine/world/component.h"

#include "engine/base/error_reports.h"
#include "engine/world/world.h"

DESCRIBE(Component) { type.Add("enabled", &Component::enabled_); }

void Component::OnFrame() { frames_ = false; }  // not overridden: never asked again
void Component::OnClips() { clips_ = false; }
void Component::OnLateFrame() { lateFrames_ = false; }

const Clock& Component::GetClock() const { return object->onScreenClock_ ? World::Get().screen : World::Get().stage; }

void Component::LogFailure(const char* hook, const std::exception& error) const {
  LogException(Log::Fill("[ERROR] {0} of {1} on {2}: {3}", {hook, GetType().name, object->name, error.what()}));
}

void Component::SetEnabled(bool on) {
  enabled_ = on;
  Refresh();
}

void Component::Refresh() {
  bool now = enabled_ && created_ && !ended_ && IsAlive() && object->IsActive();
  if (now == on_) return;
  // Stored before the hook, so that a hook which switches the component again compares with the
  // new state.
  on_ = now;
  if (now) {
    if (!started_) World::Get().toStart_.push_back(this);
    Guard("OnEnable", [this] { OnEnable(); });
  } else {
    Guard("OnDisable", [this] { OnDisable(); });
  }
}

void Component::RunEnd() {
  if (ended_) return;
  // Set before the hooks, so that none can run the end twice or enable the component again.
  ended_ = true;
  World::Get().StopRoutinesOf(*this, true);
  if (on_) {
    on_ = false;
    Guard("OnDisable", [this] { OnDisable(); });
  }
  if (created_) Guard("OnDestroy", [this] { OnDestroy(); });
}

void Component::Remove() {
  if (!IsAlive()) return;
  World::Get().removed_.push_back(this);
  // No longer alive from here on, so a second Remove does not queue it again.
  EndLife();
}

RoutineHandle Component::After(float seconds, std::function<void()> action) {
  struct Delayed {
    // Takes its arguments as parameters because a coroutine keeps those in its frame; the captures
    // of a lambda would die with the lambda.
    static Routine Run(float seconds, std::function<void()> action) {
      co_await Seconds(seconds);
      action();
    }
  };
  return StartRoutine(Delayed::Run(seconds, std::move(action)));
}

RoutineHandle Component::Every(float seconds, std::function<void()> action) {
  struct Repeated {
    static Routine Run(float seconds, std::function<void()> action) {
      for (;;) {
        action();
        co_await Seconds(seconds);
      }
    }
  };
  return StartRoutine(Repeated::Run(seconds, std::move(action)));
}
