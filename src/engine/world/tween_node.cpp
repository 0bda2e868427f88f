/*
 * Carries each tween from one moment to the next, so that a long step still runs its callbacks in
 * order. TweenList steps the nodes of one clock when the world raises onTweens. Step hands the new
 * time to Advance, which asks NextMoment how far it may go and lets GoTo show the value there and
 * close a finished loop. Seek sets the same state without callbacks.
 */
#include "engine/world/tween_node.h"

#include "engine/world/world.h"

namespace {
// Sums of steps meet the moments of a tween only nearly.
constexpr double NEAR = 1e-5;

void Guarded(const std::function<void()>& call) {
  try {
    call();
  } catch (const std::exception& e) {
    LogHandlerFailure(e);
  }
}
}  // namespace

TweenNode::TweenNode(const Mortal& target) : target(target) {
  if (auto* component = dynamic_cast<const Component*>(&target))
    object_ = component->object;
  else
    object_ = dynamic_cast<const Object*>(&target);
  bornStage_ = World::Get().stage.steps;
  bornScreen_ = World::Get().screen.steps;
}

// The delay counts once, not for each loop: delay 1, duration 2 and 3 loops make 7.
double TweenNode::Length() const { return loops < 0 ? INFINITY : delay + loops * duration; }

bool TweenNode::LivesOnScreen() const { return object_ && target && object_->LivesOnScreen(); }

bool TweenNode::HasEnded() {
  if (!target) killed_ = true;
  return killed_;
}

void TweenNode::Call(const std::function<void()>& callback) {
  if (!callback || HasEnded()) return;
  auto kept = callback;  // it may be replaced while it runs
  Guarded(kept);
}

double TweenNode::NextMoment() const {
  if (done_ || killed_ || !target) return INFINITY;
  if (!begun_) return delay;
  // On the way back only the loop's end is a moment, since Show is told to call nothing then.
  return LoopStart() + (GoesBack() ? duration : std::min(duration, NextInLoop()));
}

void TweenNode::Step(const Clock& clock) {
  if (paused) return;
  // One made in this very step has its first moment now.
  bool isNew = clock.steps == (LivesOnScreen() ? bornScreen_ : bornStage_);
  Advance(time_ + (isNew ? 0 : clock.step), true);
}

void TweenNode::Advance(double to, bool withInserted) {
  while (!done_ && !HasEnded()) {
    double next = NextMoment();
    if (next > to + NEAR) {
      // A moment reached up to NEAR too early leaves time_ past the goal, and time must not run
      // back.
      if (to > time_) GoTo(to, withInserted);
      return;
    }
    GoTo(next, withInserted);
  }
}

void TweenNode::GoTo(double time, bool withInserted) {
  time_ = time;
  if (time_ < delay) return;
  if (!begun_) {
    begun_ = true;
    // Loops without length would all end at the same moment, and an endless tween would never let
    // Advance return.
    if (duration <= 0) loops = 1;
    Begin();
    Call(onStart);
    if (HasEnded()) return;
  }
  Show(Place(std::min(time_ - LoopStart(), duration)), !GoesBack(), withInserted);
  if (time_ - LoopStart() >= duration - NEAR && !HasEnded()) FinishLoop();
}

void TweenNode::FinishLoop() {
  ++passed_;
  done_ = passed_ == loops;
  Call(onLoop);
  if (done_) {
    Call(onComplete);
    CallKill();
  } else if (!yoyo && !HasEnded()) {
    Show(0, false, false);
  }
}

void TweenNode::Seek(double time) {
  if (killed_ || !begun_) return;
  time_ = std::clamp(time, 0.0, Length());
  // With delay 1, duration 2 and 3 loops, time 5 gives 2 loops passed. Time 7 would give 3, so it
  // is held at 2 and shows the end of the last loop.
  passed_ = duration > 0 ? int(std::max(0.0, time_ - delay) / duration) : 0;
  if (loops > 0) passed_ = std::min(passed_, loops - 1);
  done_ = false;
  begun_ = time_ > delay;
  if (!HasEnded()) Show(Place(std::clamp(time_ - LoopStart(), 0.0, duration)), false, false);
}

void TweenNode::Complete(bool withInserted) {
  if (loops < 0) loops = passed_ + 1;
  Advance(Length(), withInserted);
}

void TweenNode::Kill() {
  if (IsOver() || HasEnded()) return;
  killed_ = true;
  CallKill();
}

void TweenNode::CallKill() {
  // Call refuses once killed_ is set, hence Guarded directly. The callback is taken out before it
  // runs, so it cannot run twice.
  if (target && onKill) Guarded(std::exchange(onKill, nullptr));
}

TweenList::TweenList(World& world) { world.onTweens.Add(this, &TweenList::Step); }

void TweenList::Step(Clock& clock) {
  bool isScreen = &clock == &World::Get().screen;
  // Tweens added by a callback lie beyond n and wait for the next step.
  for (size_t i = 0, n = nodes_.size(); i < n && i < nodes_.size(); ++i) {
    auto node = nodes_[i];  // the list may grow meanwhile
    if (!node->ofTimeline && node->LivesOnScreen() == isScreen) node->Step(clock);
  }
  std::erase_if(nodes_, [](auto& n) { return n->ofTimeline || n->IsOver() || !n->target; });
}

std::vector<std::shared_ptr<TweenNode>> TweenList::Select(const std::function<bool(const TweenNode&)>& test) const {
  std::vector<std::shared_ptr<TweenNode>> chosen;
  for (auto& n : nodes_)
    if (!n->ofTimeline && !n->IsOver() && n->target && test(*n)) chosen.push_back(n);
  return chosen;
}
