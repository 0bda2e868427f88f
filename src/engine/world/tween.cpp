/*
 * Moves values over time and arranges such movements on timelines. Make wraps a getter and a
 * setter into a node and gives it to the world's TweenList; numbers, vectors and rotations all
 * travel as vec4. Begin takes the start value, and Show writes the value for a moment of the loop.
 * A timeline is itself a node that passes its time on to the nodes placed in it. Delay and loops
 * of a tween must be set before it is placed, since Place reads them once.
 */
#include "engine/world/tween.h"

#include "engine/base/numbers.h"
#include "engine/world/tween_node.h"
#include "engine/world/world.h"

namespace {
// A value of up to four numbers on its way from one to another, or, with an offset, around the one held.
struct ValueNode : TweenNode {
  using TweenNode::TweenNode;
  std::function<vec4()> get;
  std::function<void(vec4)> set;
  std::function<vec4(float)> offset;
  vec4 given{0};
  vec4 start{0}, end{0};
  bool relative = false;
  bool held = false;  // start and end are known

  virtual vec4 Target(vec4 from) const { return relative ? from + given : given; }
  virtual vec4 Between(float part) const { return start + (end - start) * part; }

  // The value jumps to the start at once and travels back to where it was. At 10 with 3 given it
  // starts at 3; together with By, in either order, it starts from the held 10 plus 3, at 13.
  void From() override {
    if (!held) end = get();
    held = true;
    start = Target(end);
    set(start);
  }
  void By() override {
    relative = true;
    if (held) From();
  }
  // The start is read here and not in Make, so a tween takes up what others have left by then.
  // After From both ends are held already.
  void Begin() override {
    if (held) return;
    held = true;
    start = get();
    end = Target(start);
  }
  void Show(double inLoop, bool, bool) override {
    // Without a duration the part is 1 at once. For plain values the end itself is then set, so
    // rounding leaves no remainder.
    float t = duration > 0 ? float(inLoop / duration) : 1;
    if (offset)
      set(start + offset(Eased(ease, t)));
    else
      set(t >= 1 ? end : Between(Eased(ease, t)));
  }
};

vec4 Pack(quat q) { return {q.x, q.y, q.z, q.w}; }
// The constructor of glm takes w first, while the vector keeps it last.
quat Unpack(vec4 v) { return quat(v.w, v.x, v.y, v.z); }

// Turns the short way; by angles as far as they say.
struct TurnNode : ValueNode {
  using ValueNode::ValueNode;
  vec4 Target(vec4 from) const override {
    quat turn = FromEuler(vec3(given));
    // The turn stands on the left, so it goes about the axes of the parent or the world, not the
    // object's own.
    return Pack(relative ? turn * Unpack(from) : turn);
  }
  // Halfway through a relative yaw of 360 this gives 180; a slerp would stand still, since start
  // and end are then the same pose.
  vec4 Between(float part) const override {
    if (!relative) return Pack(glm::slerp(Unpack(start), Unpack(end), part));
    return Pack(FromEuler(vec3(given) * part) * Unpack(start));
  }
};

class TimelineNode : public TweenNode {
 public:
  explicit TimelineNode(const Mortal& owner) : TweenNode(owner) { ease = Ease::Linear; }
  double lastStart = 0;

  // An endless tween is cut to one loop, because the timeline's duration is taken from its items.
  // Placed at 2 with a delay of 1, lastStart becomes 3, so a joined tween starts with the movement
  // and not with the delay.
  void Place(double at, const std::shared_ptr<TweenNode>& node) {
    if (!node || node.get() == this) return;
    node->ofTimeline = true;
    if (node->loops < 0) node->loops = 1;
    lastStart = at + node->delay;
    duration = std::max(duration, at + node->Length());
    Add({at, node, nullptr});
  }
  void Place(double at, std::function<void()> call) {
    duration = std::max(duration, at);
    Add({at, nullptr, std::move(call)});
  }

  // Items are sorted by time, so the loop ends at the first that is not due, or when a callback
  // has ended the timeline. A call at 0.1f is about 0.1000000015 as a double, and the tolerance
  // still lets it run at 0.1. The copied pointer keeps a node alive if a callback inserts items.
  void Show(double inLoop, bool calls, bool withInserted) override {
    if (!calls) return Rewind(inLoop);
    for (size_t i = 0; i < items_.size() && items_[i].at <= inLoop + 1e-5 && !HasEnded(); ++i) {
      if (auto node = items_[i].node) {
        node->Advance(inLoop - items_[i].at, withInserted);
      } else if (!items_[i].ran) {
        // Marked before the call, and also when inserted calls are left out, so that it does not
        // run again later.
        items_[i].ran = true;
        if (withInserted) Call(items_[i].call);
      }
    }
  }
  // With a node at 1 whose next moment is 4 and a call at 3, next goes from 5 to 3, and an item at
  // 6 ends the search. Infinity means that nothing is left to happen.
  double NextInLoop() const override {
    double next = INFINITY;
    for (const Item& item : items_) {
      if (item.at >= next) break;
      if (item.node)
        next = std::min(next, item.at + item.node->NextMoment());
      else if (!item.ran)
        next = item.at;
    }
    return next;
  }
  void CallKill() override {
    for (size_t i = 0; i < items_.size(); ++i)
      if (auto node = items_[i].node) node->CallKill();
    TweenNode::CallKill();
  }

 private:
  struct Item {
    double at;
    std::shared_ptr<TweenNode> node;
    std::function<void()> call;
    bool ran = false;
  };
  void Add(Item item) {
    // Goes behind the items of the same time, so equal times keep the order of insertion.
    auto after =
        std::upper_bound(items_.begin(), items_.end(), item.at, [](double at, const Item& i) { return at < i.at; });
    items_.insert(after, std::move(item));
  }
  void Rewind(double inLoop) {
    // From back to front, so where two tweens move the same value the earlier one has the last
    // word. Going back to 2, a call at 3 may run again, while one at 1 stays done.
    for (size_t i = items_.size(); i-- > 0;) {
      if (items_[i].node)
        items_[i].node->Seek(inLoop - items_[i].at);
      else if (items_[i].at >= inLoop)
        items_[i].ran = false;
    }
  }
  std::vector<Item> items_;
};

TweenList& List() { return World::Get().System<TweenList>(); }

template <class Node>
Tween Make(const Mortal& target, std::function<vec4()> get, std::function<void(vec4)> set, vec4 to, float seconds,
           std::function<vec4(float)> offset = nullptr) {
  auto node = std::make_shared<Node>(target);
  node->get = std::move(get);
  node->set = std::move(set);
  node->offset = std::move(offset);
  node->given = to;
  node->duration = std::max(seconds, 0.0f);
  List().Add(node);
  return Tween(node);
}

Tween Turn(Object& o, quat (Object::*get)() const, void (Object::*set)(quat), vec3 to, float seconds) {
  return Make<TurnNode>(
      o, [&o, get] { return Pack((o.*get)()); }, [&o, set](vec4 v) { (o.*set)(Unpack(v)); }, vec4(to, 0), seconds);
}

TimelineNode& AsTimeline(const std::shared_ptr<TweenNode>& node) { return static_cast<TimelineNode&>(*node); }
}  // namespace

// This and the other settings down to OnKill need a node; Pause, Play, Kill and Complete also
// accept an empty Tween.
Tween& Tween::Delay(float seconds) { return node_->delay = std::max(seconds, 0.0f), *this; }
Tween& Tween::Easing(Ease ease) { return node_->ease = ease, *this; }
Tween& Tween::Loops(int count, bool yoyo) {
  // Any negative count becomes -1, which is endless; 0 becomes 1.
  node_->loops = count < 0 ? -1 : std::max(count, 1);
  node_->yoyo = yoyo;
  return *this;
}
Tween& Tween::From() { return node_->From(), *this; }
Tween& Tween::By() { return node_->By(), *this; }
Tween& Tween::Named(std::string id) { return node_->id = std::move(id), *this; }
Tween& Tween::OnStart(std::function<void()> call) { return node_->onStart = std::move(call), *this; }
Tween& Tween::OnLoop(std::function<void()> call) { return node_->onLoop = std::move(call), *this; }
Tween& Tween::OnComplete(std::function<void()> call) { return node_->onComplete = std::move(call), *this; }
Tween& Tween::OnKill(std::function<void()> call) { return node_->onKill = std::move(call), *this; }

bool Tween::IsActive() const { return node_ && !node_->IsOver() && node_->target; }
void Tween::Pause() {
  if (node_) node_->paused = true;
}
void Tween::Play() {
  if (node_) node_->paused = false;
}
void Tween::Kill() {
  // The copy keeps the node alive if a callback replaces or destroys this Tween.
  if (auto node = node_) node->Kill();
}
void Tween::Complete(bool withInserted) {
  if (auto node = node_) node->Complete(withInserted);
}
float Tween::Length() const { return node_ ? float(node_->Length()) : 0; }

Timeline::Timeline(const Mortal& owner) {
  node_ = std::make_shared<TimelineNode>(owner);
  List().Add(node_);
}
Timeline& Timeline::Append(Tween tween) { return Insert(float(node_->duration), std::move(tween)); }
Timeline& Timeline::Join(Tween tween) { return Insert(float(AsTimeline(node_).lastStart), std::move(tween)); }
Timeline& Timeline::Insert(float at, Tween tween) { return AsTimeline(node_).Place(at, tween.Node()), *this; }
Timeline& Timeline::Interval(float seconds) {
  // At a duration of 2, an interval of 1 gives lastStart 2 and duration 3: Append then comes after
  // the pause, Join at its beginning.
  AsTimeline(node_).lastStart = node_->duration;
  node_->duration += std::max(seconds, 0.0f);
  return *this;
}
Timeline& Timeline::Call(std::function<void()> call) { return CallAt(float(node_->duration), std::move(call)); }
Timeline& Timeline::CallAt(float at, std::function<void()> call) {
  return AsTimeline(node_).Place(at, std::move(call)), *this;
}

namespace Tweens {
Tween To(const Mortal& target, std::function<float()> get, std::function<void(float)> set, float to, float seconds) {
  return Make<ValueNode>(
      target, [get = std::move(get)] { return vec4(get()); }, [set = std::move(set)](vec4 v) { set(v.x); }, vec4(to),
      seconds);
}
Tween To(const Mortal& target, std::function<vec2()> get, std::function<void(vec2)> set, vec2 to, float seconds) {
  return Make<ValueNode>(
      target, [get = std::move(get)] { return vec4(get(), 0, 0); }, [set = std::move(set)](vec4 v) { set(vec2(v)); },
      vec4(to, 0, 0), seconds);
}
Tween To(const Mortal& target, std::function<vec3()> get, std::function<void(vec3)> set, vec3 to, float seconds) {
  return Make<ValueNode>(
      target, [get = std::move(get)] { return vec4(get(), 0); }, [set = std::move(set)](vec4 v) { set(vec3(v)); },
      vec4(to, 0), seconds);
}
Tween To(const Mortal& target, std::function<vec4()> get, std::function<void(vec4)> set, vec4 to, float seconds) {
  return Make<ValueNode>(target, std::move(get), std::move(set), to, seconds);
}

Tween Move(Object& o, vec3 to, float seconds) {
  return To(
      o, [&o] { return o.Position(); }, [&o](vec3 v) { o.SetPosition(v); }, to, seconds);
}
Tween MoveLocal(Object& o, vec3 to, float seconds) {
  return To(
      o, [&o] { return o.LocalPosition(); }, [&o](vec3 v) { o.SetLocalPosition(v); }, to, seconds);
}
Tween Rotate(Object& o, vec3 to, float seconds) {
  return Turn(o, &Object::Rotation, &Object::SetRotation, to, seconds);
}
Tween RotateLocal(Object& o, vec3 to, float seconds) {
  return Turn(o, &Object::LocalRotation, &Object::SetLocalRotation, to, seconds);
}
Tween Scale(Object& o, vec3 to, float seconds) {
  return To(
      o, [&o] { return o.LocalScale(); }, [&o](vec3 v) { o.SetLocalScale(v); }, to, seconds);
}

Tween PunchScale(Object& o, vec3 by, float seconds, int vibrations, float elasticity) {
  int n = std::max(vibrations, 1);
  // Half waves that grow smaller; the elasticity is how far they swing to the other side.
  auto offset = [by, n, elasticity](float t) {
    // With 4 vibrations, t 0.125 is the peak of wave 0 and gives by; t 0.375 is the peak of wave 1
    // and gives by times -0.75 times the elasticity. The min keeps t 1 in wave 3, where the sine
    // is back at 0.
    int wave = std::min(int(t * float(n)), n - 1);
    float swing = std::sin(PI * (t * float(n) - float(wave))) * (1 - float(wave) / float(n));
    return vec4(by * (wave % 2 ? -elasticity * swing : swing), 0);
  };
  return Make<ValueNode>(
      o, [&o] { return vec4(o.LocalScale(), 0); }, [&o](vec4 v) { o.SetLocalScale(vec3(v)); }, vec4(0), seconds,
      offset);
}

Tween Shake(Object& o, vec3 strength, float seconds, int vibrations, bool fades) {
  int n = std::max(vibrations, 1) + 1;
  // Each push goes roughly against the one before.
  auto push = [strength, n, fades](int i) {
    // No push at either end, so the shaking starts and stops at the held position; that is why n
    // is one more than the vibrations.
    if (i <= 0 || i >= n) return vec3(0);
    float angle = 2.4f * float(i) + PI * float(i % 2);
    return strength * vec3(std::cos(angle), std::sin(angle), std::cos(1.7f * angle)) *
           (fades ? 1 - float(i - 1) / float(n) : 1.0f);
  };
  auto offset = [push, n](float t) {
    int i = std::min(int(t * float(n)), n - 1);
    // With n at 4, t 0.3 makes 1.2 steps: an eased fifth of the way from push 1 to push 2.
    return vec4(glm::mix(push(i), push(i + 1), Eased(Ease::InOutSine, t * float(n) - float(i))), 0);
  };
  return Make<ValueNode>(
             o, [&o] { return vec4(o.LocalPosition(), 0); }, [&o](vec4 v) { o.SetLocalPosition(vec3(v)); }, vec4(0),
             seconds, offset)
      .Easing(Ease::Linear);
}

// A tween that changes nothing, so a delay can be paused, killed or placed on a timeline like the
// others.
Tween Wait(const Mortal& target, float seconds, std::function<void()> then) {
  return To(
             target, [] { return 0.0f; }, [](float) {}, 0, seconds)
      .OnComplete(std::move(then));
}

namespace {
int End(const std::vector<std::shared_ptr<TweenNode>>& nodes, bool complete) {
  // Completing passes true, so calls inserted in a timeline are run too.
  for (auto& node : nodes) complete ? node->Complete(true) : node->Kill();
  return int(nodes.size());
}
}  // namespace

int Kill(const Mortal& target, bool complete) {
  return End(List().Select([&](const TweenNode& n) { return n.target == &target; }), complete);
}
int Kill(std::string_view id, bool complete) {
  return End(List().Select([&](const TweenNode& n) { return n.id == id; }), complete);
}
void KillAll() {
  End(List().Select([](const TweenNode&) { return true; }), false);
}
bool IsTweening(const Mortal& target) {
  return !List().Select([&](const TweenNode& n) { return n.target == &target; }).empty();
}
}  // namespace Tweens
