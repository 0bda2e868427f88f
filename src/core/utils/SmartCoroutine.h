#pragma once
#include "engine/base/event.h"
#include "engine/world/routine.h"

// Work over several frames that needs no host of its own, with more work to do one after the other when it has ended.
// Keep it in a shared pointer while it runs.
class SmartCoroutine : public Mortal, public std::enable_shared_from_this<SmartCoroutine> {
 public:
  Event<bool> onEnded;  // whether it was killed

  static std::shared_ptr<SmartCoroutine> Make(Routine main) {
    return std::make_shared<SmartCoroutine>(std::move(main));
  }
  explicit SmartCoroutine(Routine main) : main_(std::move(main)) {}
  virtual ~SmartCoroutine() = default;

  virtual void Start();
  virtual Routine StartAsCoroutine();  // ends when all of it has ended
  virtual void Kill();                 // what follows the main work still runs to its end, if it has begun
  std::shared_ptr<SmartCoroutine> CreateAndAddSubCoroutine(Routine routine);
  void AddSubCoroutine(std::shared_ptr<SmartCoroutine> sub) { subs_.push_back(std::move(sub)); }
  void RemoveSubCoroutine(const std::shared_ptr<SmartCoroutine>& sub) { std::erase(subs_, sub); }
  bool IsRunning() const { return isRunning_; }
  static Routine GetDefaultCoroutine() { co_return; }

 private:
  Routine Drive(std::shared_ptr<SmartCoroutine> self);
  Routine main_;
  std::vector<std::shared_ptr<SmartCoroutine>> subs_;
  RoutineHandle running_;
  bool isRunning_ = false;
  bool isKilled_ = false;
};
