/*
 * Runs jobs one after another, on a thread started by the first Run or, when not threaded, inside
 * RunAnswers and WaitForAll. A finished job moves its answer to a second queue, which RunAnswers
 * empties on the calling thread. One mutex guards both queues and the flags, and it is released
 * while work or answers run, since these may order more. One condition variable tells the thread
 * of new jobs and the waiting callers of finished ones.
 */
#include "engine/files/background.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/error_reports.h"

namespace {
using Call = std::function<void()>;

void RunGuarded(const Call& call, const char* what) {
  // An exception leaving the thread's function would end the program. Logging it here lets the
  // next job run and the failed job's answer still be queued.
  try {
    if (call) call();
  } catch (const std::exception& e) {
    LogException(Log::Fill("{0} failed: {1}", {what, e.what()}));
  }
}

class Worker {
 public:
  Worker() { Log::Capture first; }  // the log outlives the last work
  // What was ordered is still done when the program ends.
  ~Worker() { Stop(); }

  void Run(Call work, Call answer) {
    std::unique_lock guard(lock_);
    jobs_.push_back({std::move(work), std::move(answer)});
    if (isThreaded_ && !thread_.joinable()) thread_ = std::thread([this] { Work(); });
    changed_.notify_all();
  }

  void Answer(Call call) {
    std::lock_guard guard(lock_);
    answers_.push_back(std::move(call));
  }

  // Calls added meanwhile wait for the next frame.
  void RunAnswers() {
    std::unique_lock guard(lock_);
    if (!isThreaded_) DoAll(guard);
    if (answers_.empty()) return;
    // Takes the whole queue and then unlocks: an answer may call Run or OnMainThread, which need
    // the same lock.
    std::deque<Call> answers = std::exchange(answers_, {});
    guard.unlock();
    for (const Call& answer : answers) RunGuarded(answer, "An answer");
  }

  void Forget() {
    std::unique_lock guard(lock_);
    // Waits for the running job, whose answer is then in the queue and is dropped too. Must not be
    // called from work, which would wait for itself.
    changed_.wait(guard, [this] { return !isBusy_; });
    auto jobs = std::exchange(jobs_, {});
    auto answers = std::exchange(answers_, {});
    // Both queues are declared after guard and so end before it. Without the unlock, a destructor
    // that orders more would wait for a lock its own thread holds.
    guard.unlock();  // what they held may order more as it ends
  }

  void WaitForAll() {
    std::unique_lock guard(lock_);
    if (!isThreaded_) return DoAll(guard);
    // An empty queue is not enough, as DoOne takes a job out before running it.
    changed_.wait(guard, [this] { return jobs_.empty() && !isBusy_; });
  }

  void SetThreaded(bool threaded) {
    // Stop lets the thread finish its queue before the mode changes; the next Run starts a new one
    // if needed.
    if (isThreaded_) Stop();
    std::lock_guard guard(lock_);
    isThreaded_ = threaded;
    isStopping_ = false;
  }

 private:
  struct Job {
    Call work, answer;
  };

  // Expects the lock held and a job waiting, and returns with the lock held again. The answer is
  // queued before isBusy_ falls, so whoever waits for that flag also finds the answer.
  void DoOne(std::unique_lock<std::mutex>& guard) {
    Job job = std::move(jobs_.front());
    jobs_.pop_front();
    isBusy_ = true;
    guard.unlock();
    RunGuarded(job.work, "Work in the background");
    job.work = nullptr;  // what it held ends here, not on the main thread
    guard.lock();
    if (job.answer) answers_.push_back(std::move(job.answer));
    isBusy_ = false;
  }
  void DoAll(std::unique_lock<std::mutex>& guard) {
    // The count is fixed at the start, so work that orders more work cannot keep this going
    // forever. The queue is tested as well because a job may empty it through WaitForAll.
    for (size_t left = jobs_.size(); left > 0 && !jobs_.empty(); --left) DoOne(guard);
  }
  void Work() {
    std::unique_lock guard(lock_);
    for (;;) {
      changed_.wait(guard, [this] { return !jobs_.empty() || isStopping_; });
      // Reached with no jobs only when stopping, so everything queued is done first.
      if (jobs_.empty()) return;
      DoOne(guard);
      changed_.notify_all();
    }
  }
  void Stop() {
    {
      std::lock_guard guard(lock_);
      isStopping_ = true;
      changed_.notify_all();
    }
    // The lock is released before the join, because the thread needs it to finish.
    if (thread_.joinable()) thread_.join();
  }

  std::mutex lock_;
  std::condition_variable changed_;
  std::deque<Job> jobs_;
  std::deque<Call> answers_;
  std::thread thread_;
  bool isThreaded_ = true;
  bool isStopping_ = false;
  bool isBusy_ = false;
};

Worker& TheWorker() {
  static Worker worker;
  return worker;
}
}  // namespace

void Background::Run(std::function<void()> work, std::function<void()> answer) {
  TheWorker().Run(std::move(work), std::move(answer));
}
void Background::OnMainThread(std::function<void()> call) { TheWorker().Answer(std::move(call)); }
void Background::RunAnswers() { TheWorker().RunAnswers(); }
void Background::Forget() { TheWorker().Forget(); }
void Background::WaitForAll() { TheWorker().WaitForAll(); }
void Background::SetThreaded(bool threaded) { TheWorker().SetThreaded(threaded); }
