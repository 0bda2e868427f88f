#pragma once
#include "engine/world/tween.h"

class World;
struct Clock;

// What stands behind a Tween: a line of time that begins with the delay and goes on with the loops.
class TweenNode {
 public:
  explicit TweenNode(const Mortal& target);
  virtual ~TweenNode() = default;

  Ref<const Mortal> target;
  std::string id;
  double delay = 0;
  double duration = 0;  // of one loop
  int loops = 1;
  bool yoyo = false;
  Ease ease = Ease::OutQuad;
  bool paused = false;
  bool ofTimeline = false;
  std::function<void()> onStart, onLoop, onComplete, onKill;

  bool IsOver() const { return killed_ || (done_ && !ofTimeline); }
  double Length() const;  // infinite without end
  bool LivesOnScreen() const;

  // One step of its clock.
  void Step(const Clock& clock);
  void Complete(bool withInserted);
  void Kill();

  // For the timeline that it is part of. The next time at which something may have to be called:
  double NextMoment() const;
  // Forwards, stopping at every such moment.
  void Advance(double to, bool withInserted);
  // In either direction, calling nothing.
  void Seek(double time);
  virtual void CallKill();

  virtual void From() {}
  virtual void By() {}

 protected:
  virtual void Begin() {}  // the values held now are where it starts
  virtual void Show(double inLoop, bool calls, bool withInserted) = 0;
  virtual double NextInLoop() const { return INFINITY; }
  bool HasEnded();  // killed, or its target has gone
  void Call(const std::function<void()>& callback);

 private:
  double LoopStart() const { return delay + passed_ * duration; }
  bool GoesBack() const { return yoyo && passed_ % 2; }
  double Place(double inLoop) const { return GoesBack() ? duration - inLoop : inLoop; }
  void GoTo(double time, bool withInserted);
  void FinishLoop();

  const Object* object_ = nullptr;  // the target's, to know its clock
  uint64_t bornStage_ = 0, bornScreen_ = 0;
  double time_ = 0;
  int passed_ = 0;  // loops
  bool begun_ = false;
  bool done_ = false;
  bool killed_ = false;
};

// Every tween of a run.
class TweenList : public Mortal {
 public:
  explicit TweenList(World& world);
  void Add(std::shared_ptr<TweenNode> node) { nodes_.push_back(std::move(node)); }
  // Those that run and pass the test.
  std::vector<std::shared_ptr<TweenNode>> Select(const std::function<bool(const TweenNode&)>& test) const;

 private:
  void Step(Clock& clock);
  std::vector<std::shared_ptr<TweenNode>> nodes_;
};
