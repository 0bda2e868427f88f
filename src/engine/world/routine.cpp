/*
 * Runs coroutines over many frames. Starting one puts a run in the world's list and resumes it at
 * once, up to its first wait. Wait::await_suspend notes in the run where it sleeps and until when,
 * and World::RunRoutines resumes it once its clock has got there. Finished runs stay in the list
 * until RunRoutines sweeps them out.
 */
#include "engine/world/routine.h"

#include "engine/base/error_reports.h"
#include "engine/world/routine_run.h"
#include "engine/world/world.h"

void RoutineRun::Resume() {
  wait = nullptr;
  running = true;
  leaf.resume();
  running = false;
  auto& promise = routine.handle_.promise();
  if (routine.handle_.done()) {
    if (promise.error) try {
        std::rethrow_exception(promise.error);
      } catch (const std::exception& e) {
        LogException(Log::Fill("[ERROR] A routine of {0} failed: {1}", {owner->GetType().name, e.what()}));
      }
    finished = true;
  }
  if (finished || stopped) Stop();
}

// A coroutine frame must not be destroyed while it runs, so a stop from inside only sets the flag,
// and Resume calls again after the next suspension. Otherwise the frame is moved out first, so
// destructors in it already see a finished run.
void RoutineRun::Stop() {
  stopped = true;
  if (running) return;
  finished = true;
  wait = nullptr;
  Routine gone = std::move(routine);
}

void Wait::await_suspend(std::coroutine_handle<Routine::promise_type> waiting) {
  RoutineRun& run = *waiting.promise().run;
  World& world = World::Get();
  const Clock& clock = what == For::Screen ? world.screen : run.owner->GetClock();
  run.leaf = waiting;
  run.wait = this;
  // With steps at 41, NextFrame goes on at 42 although its due time is reached already; EndOfFrame
  // may still go on at 41, unless it begins in that clock's own end pass.
  run.earliest = clock.steps + (what == For::EndOfFrame && world.endPass_ != &clock ? 0 : 1);
  due = clock.time + seconds;
}

bool RoutineHandle::IsRunning() const { return run_ && !run_->finished && !run_->stopped; }
void RoutineHandle::Stop() {
  if (run_ && !run_->finished) run_->Stop();
}

RoutineHandle Component::StartRoutine(Routine routine) {
  if (!object->IsActive()) {
    Log::Error("[ERROR] {0} on {1} is inactive and starts no routine", GetType().name, object->name);
    return {};
  }
  hasRoutines_ = true;
  auto run = std::make_shared<RoutineRun>(this, false, std::move(routine));
  World::Get().routines_.push_back(run);
  run->Resume();
  return RoutineHandle(run);
}

RoutineHandle Component::StartTask(Routine task) {
  hasRoutines_ = true;
  auto run = std::make_shared<RoutineRun>(this, true, std::move(task));
  World::Get().routines_.push_back(run);
  run->Resume();
  return RoutineHandle(run);
}

void Component::StopRoutines() { World::Get().StopRoutinesOf(*this, true); }

void World::StopRoutinesOf(const Component& owner, bool tasksToo) {
  if (!owner.hasRoutines_) return;
  // Index and copied pointer hold even if destructors in a stopped frame make the list grow.
  for (size_t i = 0; i < routines_.size(); ++i)
    if (auto run = routines_[i]; run->owner == &owner && !run->finished && (tasksToo || !run->isTask)) run->Stop();
}

void World::RunRoutines(bool isStage, bool endOfFrame) {
  const Clock& mine = isStage ? stage : screen;
  bool ended = false;
  // The count is taken first, so runs added by a resumed routine wait for a later pass.
  for (size_t i = 0, n = routines_.size(); i < n; ++i) {
    RoutineRun& run = *routines_[i];
    ended |= run.finished;
    if (run.finished || !run.wait) continue;
    Wait& wait = *run.wait;
    if ((wait.what == Wait::For::EndOfFrame) != endOfFrame) continue;
    bool ofStage = wait.what != Wait::For::Screen && &run.owner->GetClock() == &stage;
    if (ofStage != isStage || mine.steps < run.earliest) continue;
    if (wait.what == Wait::For::Condition) {
      wait.met = wait.condition();
      if (run.finished || (!wait.met && mine.time < wait.due)) continue;
    } else if (mine.time + 1e-6 < wait.due) {
      continue;
    }
    auto keep = routines_[i];  // the list may grow meanwhile
    keep->Resume();
    ended |= keep->finished;
  }
  if (ended) std::erase_if(routines_, [](auto& run) { return run->finished && !run->running; });
}
