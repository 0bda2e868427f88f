#pragma once
#include <coroutine>
#include <exception>

#include "engine/base/ref.h"
#include "engine/world/clock.h"

// Work that goes on over several frames. Written as a coroutine, started with Component::StartRoutine:
//
//   Routine Door::Open() {
//     co_await Seconds(0.5f);
//     bool free = co_await Until([this] { return !IsBlocked(); }, 10);
//   }
//
// Parameters are taken by value; a lambda that captures must not be a coroutine; co_await stands in a statement of its
// own, never in a condition or among arguments. A condition that captures more than pointers and numbers gets a name
// first:
//
//   Wait loaded = Until([load] { return load->isDone; }, 60);
//   co_await loaded;

struct RoutineRun;

class [[nodiscard]] Routine {
 public:
  struct promise_type {
    RoutineRun* run = nullptr;
    std::coroutine_handle<> continuation;
    std::exception_ptr error;

    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    struct Finish {
      bool await_ready() noexcept { return false; }
      std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> done) noexcept {
        auto next = done.promise().continuation;
        return next ? next : std::noop_coroutine();
      }
      void await_resume() noexcept {}
    };
    Finish final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }
  };

  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~Routine() {
    if (handle_) handle_.destroy();
  }

  // Awaiting a routine runs it to its end as part of the one that waits.
  bool await_ready() const { return !handle_ || handle_.done(); }
  std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> parent) {
    handle_.promise().run = parent.promise().run;
    handle_.promise().continuation = parent;
    return handle_;
  }
  void await_resume() {
    if (handle_ && handle_.promise().error) std::rethrow_exception(handle_.promise().error);
  }

 private:
  friend struct RoutineRun;
  explicit Routine(std::coroutine_handle<promise_type> handle) : handle_(handle) {}
  std::coroutine_handle<promise_type> handle_;
};

// What a routine waits for.
class Wait {
 public:
  enum class For { NextFrame, EndOfFrame, OwnClock, Screen, Condition };
  Wait(For what, double seconds = 0, std::function<bool()> condition = nullptr)
      : what(what), seconds(seconds), condition(std::move(condition)) {}

  bool await_ready() const { return false; }
  void await_suspend(std::coroutine_handle<Routine::promise_type> waiting);
  // For conditions: whether it was met within its limit.
  bool await_resume() const { return met; }

  For what;
  double seconds;
  std::function<bool()> condition;
  double due = 0;
  bool met = true;
};

inline Wait NextFrame() { return {Wait::For::NextFrame}; }
inline Wait EndOfFrame() { return {Wait::For::EndOfFrame}; }  // after layout and drawing
inline Wait Seconds(double s) { return {Wait::For::OwnClock, s}; }
inline Wait ScreenSeconds(double s) { return {Wait::For::Screen, s}; }
// Awaited at once, what its condition holds would be destroyed twice (by GCC 12).
class WaitThatNeedsAName : public Wait {
 public:
  using Wait::Wait;
  bool await_ready() const = delete;
};
// Asked once a frame; the limit is in seconds of the owner's clock.
template <class Condition>
auto Until(Condition condition, double limit) {
  using Made = std::conditional_t<std::is_trivially_destructible_v<Condition>, Wait, WaitThatNeedsAName>;
  return Made(Wait::For::Condition, limit, std::move(condition));
}

// A started routine. Stopping one from inside itself lets it run on to its next wait.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  explicit RoutineHandle(std::shared_ptr<RoutineRun> run) : run_(std::move(run)) {}
  bool IsRunning() const;
  void Stop();
  explicit operator bool() const { return IsRunning(); }

 private:
  std::shared_ptr<RoutineRun> run_;
};
