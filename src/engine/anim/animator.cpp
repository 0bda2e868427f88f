#include "engine/anim/animator.h"

#include "engine/anim/controller.h"
#include "engine/base/log.h"

DESCRIBE(Animator) {
  type.Base<Component>();
  FIELDS(controller, speed, appliesRootMotion);
}

// A state that plays.
struct Playing {
  const Controller::State* state = nullptr;
  const Clip* clip = nullptr;
  float seconds = 0;
  bool nearEndTold = false;
};

class Animator::Inner {
 public:
  explicit Inner(Animator& animator) : me(animator) {}

  const Controller* machine = nullptr;
  std::map<std::string, float, std::less<>> values;
  std::map<std::string, const Clip*, std::less<>> overrides;
  Playing now, next;
  float blend = 0, blendLength = 0;
  uint64_t changes = 0;  // so that a handler that changes the state is noticed
  Pose guard, pose;
  std::pair<vec3, float> look{vec3(0), 0};

  const Clip* ClipNamed(std::string_view name) const {
    if (auto own = overrides.find(name); own != overrides.end()) return own->second;
    if (!machine) return nullptr;
    auto file = machine->clips.find(name);
    return file == machine->clips.end() ? nullptr : Clip::Load(file->second);
  }

  float Value(std::string_view name) const {
    auto found = values.find(name);
    return found == values.end() ? 0 : found->second;
  }
  void Set(std::string_view name, float value) {
    auto found = values.find(name);
    if (found == values.end())
      values.emplace(name, value);
    else
      found->second = value;
  }

  AnimatorState Tell(const Playing& p) const {
    if (!p.state) return {};
    float length = p.clip ? p.clip->length : 1;
    return {p.state->name, p.state->tag, p.seconds, length, p.seconds / length, p.clip && p.clip->loops, p.clip};
  }

  void Enter(const Controller::State& state, float start, float seconds) {
    Playing entered{&state, ClipNamed(state.clip), 0};
    entered.seconds = start * (entered.clip ? entered.clip->length : 1);
    ++changes;
    if (next.state) Settle();
    if (!now.state || seconds <= 0) {
      Leave(now);
      now = entered;
    } else {
      next = entered;
      blend = 0;
      blendLength = seconds;
    }
    me.onStateEntered.Raise(Tell(entered));
  }

  void Advance(float step) {
    if (!now.state) return;
    if (!TakeTransition() && next.state) {
      blend += step;
      if (blend >= blendLength) Settle();
    }
    uint64_t before = changes;
    if (!Play(now, step, before)) return;
    if (next.state) Play(next, step, before);
  }

  float PaceOf(const Playing& p) const {
    return me.speed * p.state->speed * (p.state->speedBy.empty() ? 1 : Value(p.state->speedBy));
  }

 private:
  void Leave(Playing& left) {
    if (!left.state) return;
    Playing gone = std::exchange(left, {});
    // Whoever waits for a state's end must not wait in vain when it is cut short.
    if (!gone.nearEndTold) me.onStateNearEnd.Raise(Tell(gone));
    me.onStateExited.Raise(Tell(gone));
  }
  void Settle() {
    Playing arrived = std::exchange(next, {});
    Leave(now);
    if (!now.state) now = arrived;
  }

  bool Holds(const Controller::Condition& c) const {
    float v = Value(c.parameter);
    switch (c.compare) {
      case '=':
        return v == c.value;
      case '<':
        return v < c.value;
      case '>':
        return v > c.value;
      case '-':
        return v == 0;
      default:
        return v != 0;
    }
  }
  bool Starts(const Controller::Transition& t) const {
    std::string_view from = t.from;
    return from == now.state->name || (from[0] == '@' && from.substr(1) == now.state->group && t.to != now.state->name);
  }
  bool IsOpen(const Controller::Transition& t) const {
    const Playing& at = next.state ? next : now;
    if (t.from == "*" ? at.state->name == t.to && !t.repeats : next.state || !Starts(t)) return false;
    if (t.exit >= 0 && now.clip && now.seconds < t.exit * now.clip->length) return false;
    return std::all_of(t.conditions.begin(), t.conditions.end(), [this](auto& c) { return Holds(c); });
  }
  bool TakeTransition() {
    for (bool anywhere : {true, false})
      for (const Controller::Transition& t : machine->transitions) {
        if ((t.from == "*") != anywhere || !IsOpen(t)) continue;
        for (auto& c : t.conditions)
          if (machine->triggers.contains(c.parameter)) Set(c.parameter, 0);
        Enter(*machine->Find(t.to), 0, t.blend);
        return true;
      }
    return false;
  }

  // False when a handler has changed the state meanwhile.
  bool Play(Playing& p, float step, uint64_t& before) {
    if (!p.clip) return true;
    const Clip& clip = *p.clip;
    float from = p.seconds, to = from + step * PaceOf(p);
    p.seconds = to;
    int lap = int(from / clip.length), lastLap = clip.loops ? int(to / clip.length) : 0;
    if (!clip.loops) lap = 0;
    for (; lap <= lastLap; ++lap)
      for (const ClipEvent& event : clip.events) {
        float at = event.time + lap * clip.length;
        if (at < from || at >= to || (event.time >= clip.length && clip.loops)) continue;
        Call(event);
        if (!me.IsAlive() || before != changes) return false;
      }
    if (!p.nearEndTold && p.seconds > 0.9f * clip.length) {
      p.nearEndTold = true;
      me.onStateNearEnd.Raise(Tell(p));
      if (!me.IsAlive() || before != changes) return false;
    }
    return true;
  }

  void Call(const ClipEvent& event) {
    auto& components = me.object->Components();
    for (size_t i = 0; i < components.size(); ++i)
      if (auto* operation = components[i]->GetType().FindOperation(event.name))
        operation->call(*components[i], event.number, event.text);
    me.onClipEvent.Raise(event);
  }

  Animator& me;
};

Animator::Animator() : inner_(std::make_unique<Inner>(*this)) {}
Animator::~Animator() = default;

void Animator::OnCreate() {
  if (!controller.empty()) SetController(controller);
}

void Animator::SetController(std::string path) {
  controller = std::move(path);
  inner_->machine = Controller::Load(controller);
  inner_->now = inner_->next = {};
  if (!inner_->machine) return;
  const Clip* guard = inner_->machine->guard.empty() ? nullptr : Clip::Load(inner_->machine->guard);
  inner_->guard = guard ? guard->PoseAt(0, Pose()) : Pose();
  inner_->Enter(inner_->machine->states.front(), 0, 0);
}

void Animator::OnClips() {
  float step = Step();
  if (appliesRootMotion) object->SetPosition(object->Position() + RootVelocity() * step);
  inner_->Advance(step);
}

void Animator::SetInteger(std::string_view p, int value) { inner_->Set(p, float(value)); }
void Animator::SetFloat(std::string_view p, float value) { inner_->Set(p, value); }
void Animator::SetFloat(std::string_view p, float value, float dampSeconds, float step) {
  float now = inner_->Value(p);
  inner_->Set(p, dampSeconds <= 0 ? value : now + (value - now) * std::min(1.0f, step / dampSeconds));
}
void Animator::SetBool(std::string_view p, bool value) { inner_->Set(p, value); }
void Animator::SetTrigger(std::string_view p) { inner_->Set(p, 1); }
void Animator::ResetTrigger(std::string_view p) { inner_->Set(p, 0); }
int Animator::GetInteger(std::string_view p) const { return int(inner_->Value(p)); }
float Animator::GetFloat(std::string_view p) const { return inner_->Value(p); }
bool Animator::GetBool(std::string_view p) const { return inner_->Value(p) != 0; }

void Animator::Play(std::string_view state, float normalizedTime) {
  const Controller::State* found = inner_->machine ? inner_->machine->Find(state) : nullptr;
  if (found)
    inner_->Enter(*found, normalizedTime, 0);
  else
    Log::Error("{0} has no state {1}", controller, state);
}
void Animator::CrossFade(std::string_view state, float seconds) {
  const Controller::State* found = inner_->machine ? inner_->machine->Find(state) : nullptr;
  if (found)
    inner_->Enter(*found, 0, seconds);
  else
    Log::Error("{0} has no state {1}", controller, state);
}

AnimatorState Animator::Current() const { return inner_->Tell(inner_->now); }
AnimatorState Animator::Next() const { return inner_->Tell(inner_->next); }
bool Animator::IsBlending() const { return inner_->next.state; }
bool Animator::HasState(std::string_view state) const { return inner_->machine && inner_->machine->Find(state); }

std::vector<const Clip*> Animator::Clips() const {
  std::vector<const Clip*> clips;
  if (inner_->machine)
    for (auto& [name, file] : inner_->machine->clips)
      if (const Clip* clip = inner_->ClipNamed(name)) clips.push_back(clip);
  return clips;
}
float Animator::CurveAt(std::string_view curve) const {
  const Playing& p = inner_->next.state ? inner_->next : inner_->now;
  return p.clip ? p.clip->CurveAt(curve, p.clip->loops ? std::fmod(p.seconds, p.clip->length) : p.seconds) : 0;
}

void Animator::OverrideClip(std::string_view name, const Clip* clip) {
  if (clip)
    inner_->overrides.insert_or_assign(std::string(name), clip);
  else if (auto known = inner_->overrides.find(name); known != inner_->overrides.end())
    inner_->overrides.erase(known);
}
const Clip* Animator::GetClip(std::string_view name) const { return inner_->ClipNamed(name); }

vec3 Animator::RootVelocity() const {
  auto of = [this](const Playing& p) { return p.clip ? p.clip->rootVelocity * inner_->PaceOf(p) : vec3(0); };
  vec3 velocity = of(inner_->now);
  if (inner_->next.state) velocity = glm::mix(velocity, of(inner_->next), inner_->blend / inner_->blendLength);
  return object->Rotation() * velocity;
}

void Animator::LookAt(vec3 point, float weight) { inner_->look = {point, weight}; }
std::pair<vec3, float> Animator::GetLookAt() const { return inner_->look; }

const Pose& Animator::GetPose() const {
  auto sample = [this](const Playing& p) {
    if (!p.clip) return inner_->guard;
    float at = p.clip->loops ? std::fmod(p.seconds, p.clip->length) : std::min(p.seconds, p.clip->length);
    return p.clip->PoseAt(at, inner_->guard);
  };
  inner_->pose = sample(inner_->now);
  if (inner_->next.state) inner_->pose = Blend(inner_->pose, sample(inner_->next), inner_->blend / inner_->blendLength);
  return inner_->pose;
}
