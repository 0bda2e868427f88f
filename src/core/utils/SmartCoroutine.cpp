/*
 * Runs a main routine and then its sub-coroutines in turn, on a shared component that it finds or
 * makes. Start and StartAsCoroutine both lead to Drive, which does the waiting and raises onEnded
 * at the end.
 */
#include "core/utils/SmartCoroutine.h"

#include "core/Singleton.h"

namespace {
// On which all of them run; it ends with its scene, and they with it.
class CoroutineManager : public Component {
 public:
  static CoroutineManager& Instance() {
    static Ref<CoroutineManager> instance;
    return *FindOrMake(instance, "Coroutine Manager");
  }
  DESCRIBED_CLASS(CoroutineManager)
};
DESCRIBE(CoroutineManager) { type.Base<Component>(); }
}  // namespace

void SmartCoroutine::Start() {
  isRunning_ = true;
  // The driver gets a shared pointer to this, so the object must already be held by one.
  CoroutineManager::Instance().StartRoutine(Drive(shared_from_this()));
}
Routine SmartCoroutine::StartAsCoroutine() {
  isRunning_ = true;
  return Drive(shared_from_this());
}
// Doesn't raise onEnded itself: Drive notices the cleared flag when it next goes on, and reports
// the kill.
void SmartCoroutine::Kill() {
  isRunning_ = false;
  isKilled_ = true;
  running_.Stop();
}
std::shared_ptr<SmartCoroutine> SmartCoroutine::CreateAndAddSubCoroutine(Routine routine) {
  auto sub = Make(std::move(routine));
  AddSubCoroutine(sub);
  return sub;
}

Routine SmartCoroutine::Drive(std::shared_ptr<SmartCoroutine> self) {
  // The first frame passes before any work, so a Kill in that time keeps the main routine from
  // starting.
  co_await NextFrame();
  if (isRunning_) {
    running_ = CoroutineManager::Instance().StartRoutine(std::move(main_));
    while (running_.IsRunning()) co_await NextFrame();
  }
  while (isRunning_ && !subs_.empty()) {
    auto next = subs_.front();
    // Taken off the list before it runs, so that work may add or remove others meanwhile.
    subs_.erase(subs_.begin());
    Routine work = next->StartAsCoroutine();
    co_await work;
  }
  isRunning_ = false;
  onEnded.Raise(isKilled_);
}
