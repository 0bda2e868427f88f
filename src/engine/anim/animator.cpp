/*
 * Plays the states of a controller on one object and makes a pose from their clips. At most two
 * runs exist, the current one and the one being blended in: Enter starts a run, Arrive makes the
 * second the current one, and Leave tells that the old one is over. OnClips cuts the time into
 * short steps; each looks for a transition, moves the runs on while calling the clips' events, and
 * then sets the animated fields. Handlers called on the way may change the state or destroy the
 * object, so runs are found again by id after each call. Poses are made only when asked for.
 */
#include "engine/anim/animator.h"

#include "engine/anim/controller.h"
#include "engine/anim/field_track.h"
#include "engine/base/log.h"

DESCRIBE(Animator) {
  type.Base<Component>();
  FIELDS(controller, speed, appliesRootMotion);
}

namespace {
// A share of the clip's length: a clip of 2 s tells its near end once it is past 1.8 s.
constexpr float NEAR_END = 0.9f;
constexpr float LONGEST_STEP = 1.0f / 30;  // a long picture is played in parts, so that no state is skipped

// A state that plays.
struct Run {
  uint64_t id = 0;  // 0: none
  const Controller::State* state = nullptr;
  const Clip* clip = nullptr;
  float at = 0;  // seconds in the clip; those of a looping one begin anew
  int laps = 0;
  bool endTold = false;
  std::vector<std::pair<const FieldTrack*, FieldTrack::Target>> fields;

  // Counts the finished laps too: two laps of a 1.5 s clip and 0.3 s into the third make 3.3.
  float Seconds() const { return float(laps) * clip->length + at; }
  AnimatorState Tell() const {
    if (!id) return {};
    return {state->name, state->tag, state->group, Seconds(), clip->length, float(laps) + at / clip->length,
            clip->loops, clip};
  }
};
}  // namespace

class Animator::Player {
 public:
  explicit Player(Animator& animator) : me_(animator) {}

  const Controller* machine = nullptr;
  // Parallel to the controller's parameters: the same index means the same parameter, and triggers
  // and bools are numbers here as well.
  std::vector<float> values;
  std::map<std::string, float, std::less<>> others;  // parameters that the controller does not know
  std::map<std::string, const Clip*, std::less<>> overrides;
  Run now, next;
  std::pair<vec3, float> look{vec3(0), 0};

  // Drops both runs without telling that they ended. Parameters return to the controller's own
  // values, while overrides, unknown parameters and the look stay. The ids go on counting, so a
  // run from before is never mistaken for a new one.
  void Begin(const Controller* controller) {
    machine = controller;
    now = next = {};
    values.clear();
    frozen_.reset();
    staysUntil_ = 0;
    if (!machine) return;
    for (auto& p : machine->parameters) values.push_back(p.value);
    const Clip* guard = machine->guard.empty() ? nullptr : Clip::Load(machine->guard);
    // Must be ready before the first state is entered, since every pose is sampled on top of it
    // and a handler may ask for one at once.
    guard_ = guard ? guard->PoseAt(0, Pose()) : Pose();
    Enter(machine->states.front(), 0, 0);
  }

  void Set(std::string_view name, float value) { Approach(name, value, 1); }
  // By that share of the way.
  void Approach(std::string_view name, float value, float share) {
    // A name the controller doesn't know gets a place of its own, beginning at 0, so that it can
    // be read back. From 0 towards 10 with a share of 0.25 gives 2.5; from a share of 1 on, the
    // value is taken exactly.
    int known = machine ? machine->FindParameter(name) : -1;
    float& now = known >= 0 ? values[size_t(known)] : others.try_emplace(std::string(name)).first->second;
    float before = std::exchange(now, share >= 1 ? value : now + (value - now) * share);
    // Wakes the search for transitions, which otherwise sleeps until staysUntil_. Setting the same
    // value again wakes nothing.
    if (now != before && known >= 0 && machine->parameters[size_t(known)].isAsked) staysUntil_ = 0;
  }
  float Get(std::string_view name) const {
    int known = machine ? machine->FindParameter(name) : -1;
    if (known >= 0) return values[size_t(known)];
    auto other = others.find(name);
    return other == others.end() ? 0 : other->second;
  }

  // An override wins, even without a controller; then the controller's table is asked, and a name
  // missing there is itself taken as the file.
  const Clip* ClipNamed(std::string_view name) const {
    if (auto own = overrides.find(name); own != overrides.end()) return own->second;
    if (!machine || name.empty()) return nullptr;
    auto file = machine->clips.find(name);
    return Clip::Load(file == machine->clips.end() ? name : file->second);
  }

  void Enter(const Controller::State& state, float normalized, float blend) {
    // Takes the place of a clip that is missing, so a run that plays can use its clip without a
    // check.
    static const Clip nothing;
    staysUntil_ = 0;
    // A blend under way is closed first, which keeps the runs down to two.
    if (next.id) Arrive();
    Run entered{++lastId_, &state, ClipNamed(state.clip)};
    if (!entered.clip) entered.clip = &nothing;
    // A looping clip of 2 s entered at 2.25 has two laps behind it and stands at 0.5 s. One that
    // doesn't loop keeps 0 laps.
    entered.laps = entered.clip->loops ? int(normalized) : 0;
    entered.at = (normalized - float(entered.laps)) * entered.clip->length;
    for (const FieldTrack& track : entered.clip->Tracks()) entered.fields.emplace_back(&track, track.Bind(*me_.object));
    // Taken now, because the run is moved away before the event is raised.
    AnimatorState told = entered.Tell();
    if (!now.id || blend <= 0) {
      frozen_.reset();
      // The new run is in place and its fields are set before the old one is reported, so handlers
      // already see the new state. With a blend the old one is reported later, by Arrive.
      Run left = std::exchange(now, std::move(entered));
      SetFields(now, 1);
      Leave(left);
    } else {
      next = std::move(entered);
      blended_ = 0;
      blendLength_ = blend;
    }
    me_.onStateEntered.Raise(told);
  }

  void Advance(float step) {
    if (!now.id) return;
    // A blend begun in this very step doesn't advance in it.
    if (!TakeTransition() && next.id) {
      blended_ += step;
      if (blended_ >= blendLength_) Arrive();
    }
    // The ids are noted before anything plays, so a state entered by a handler isn't played for
    // the same step; if the second has become the current run meanwhile, it is still found.
    uint64_t first = now.id, second = next.id;
    Play(first, step);
    if (second) Play(second, step);
    if (!me_.IsAlive()) return;
    // The order matters: the current run sets its fields fully, then the next one is mixed over
    // them by its share.
    SetFields(now, 1);
    if (next.id) SetFields(next, Share());
  }

  // The three factors multiply; a negative index means that no parameter governs the speed.
  float PaceOf(const Run& r) const {
    return me_.speed * r.state->speed * (r.state->speedBy < 0 ? 1 : values[size_t(r.state->speedBy)]);
  }
  float Share() const { return next.id ? std::min(blended_ / blendLength_, 1.0f) : 0; }

  Pose PoseOf(const Run& r) const { return r.id ? r.clip->PoseAt(r.at, guard_) : guard_; }
  const Pose& MakePose() {
    wasSeen_ = true;
    pose_ = frozen_ ? *frozen_ : PoseOf(now);
    if (next.id) {
      float share = Share();
      // Eases the blend in and out: a quarter of the time gives 0.16 of the way, half of it 0.5.
      pose_ = Blend(pose_, PoseOf(next), share * share * (3 - 2 * share));
    }
    if (look.second > 0) TurnHead();
    return pose_;
  }

 private:
  // The id must not be 0, or an empty run would be found.
  Run* Find(uint64_t id) { return now.id == id ? &now : next.id == id ? &next : nullptr; }

  void Leave(const Run& left) {
    if (!left.id) return;
    AnimatorState told = left.Tell();
    // Whoever waits for a state's end must not wait in vain when it is cut short.
    if (!left.endTold) me_.onStateNearEnd.Raise(told);
    me_.onStateExited.Raise(told);
  }
  // A blend that is cut short goes on from the pose that was seen.
  void Arrive() {
    staysUntil_ = 0;
    std::optional<Pose> seen;
    // Must come before the runs are exchanged, as the pose is made from both. It is skipped as
    // long as nobody has ever asked for a pose.
    if (wasSeen_ && blended_ < blendLength_) seen = MakePose();
    frozen_ = std::move(seen);
    Run left = std::exchange(now, std::exchange(next, {}));
    Leave(left);
  }

  bool Holds(const Controller::Condition& c) const {
    float v = values[size_t(c.parameter)];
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
  void ForgetTriggers() {
    for (size_t i = 0; i < values.size(); ++i)
      if (machine->parameters[i].isTrigger) values[i] = 0;
  }
  // A blend is cut short only by what may come from anywhere.
  bool TakeTransition() {
    float seconds = now.Seconds();
    // Spares the search while nothing can have changed. With exits at 0.5 and 0.9 of a 2 s clip,
    // the first look sets 1.0 s; if the conditions fail then, the next look is at 1.8 s, unless a
    // parameter that is asked about changes before.
    if (seconds < staysUntil_) return false;
    staysUntil_ = std::numeric_limits<float>::infinity();
    const Controller::State& state = *(next.id ? next : now).state;
    // The ways from anywhere stand first in the list, so they go before the state's own; during a
    // blend the search ends with them.
    for (size_t i = 0, n = next.id ? state.fromAnywhere : state.ways.size(); i < n; ++i) {
      const Controller::Transition& t = machine->transitions[size_t(state.ways[i])];
      if (t.exit >= 0 && seconds < t.exit * now.clip->length) {
        staysUntil_ = std::min(staysUntil_, t.exit * now.clip->length);
        continue;
      }
      if (!std::all_of(t.conditions.begin(), t.conditions.end(), [this](auto& c) { return Holds(c); })) continue;
      for (auto& c : t.conditions)
        if (machine->parameters[size_t(c.parameter)].isTrigger) values[size_t(c.parameter)] = 0;
      if (i < state.fromAnywhere) ForgetTriggers();  // what else was to begin now would cut it short
      Enter(machine->states[size_t(t.target)], 0, t.blend);
      return true;
    }
    return false;
  }

  // Calls every event on the way, in order, until a handler ends the run.
  void Play(uint64_t id, float step) {
    Run* run = Find(id);
    if (!run) return;
    const Clip& clip = *run->clip;
    // A clip that doesn't loop runs on past its length, so its normalized time can exceed 1.
    float to = run->at + step * PaceOf(*run);
    for (;;) {
      bool wraps = clip.loops && to >= clip.length;
      float from = std::exchange(run->at, wraps ? clip.length : to);
      for (const ClipEvent& event : clip.events) {
        // The start counts and the end doesn't, so an event on the border of two steps is called
        // once. From 0.9 to 1.2 in a looping 1 s clip, first come the events from 0.9 to the end,
        // then, after the wrap, those from 0 to 0.2.
        if (event.time < from || (event.time >= to && !wraps)) continue;
        Call(event);
        if (!(run = Find(id))) return;
      }
      // Told once for a run, not once for each lap.
      if (!run->endTold && run->Seconds() > NEAR_END * clip.length) {
        run->endTold = true;
        me_.onStateNearEnd.Raise(run->Tell());
        if (!(run = Find(id))) return;
      }
      if (!wraps) return;
      to -= clip.length;
      run->at = 0;
      ++run->laps;
    }
  }

  void Call(const ClipEvent& event) {
    auto& components = me_.object->Components();
    // Goes by index, because an operation may add components while the list is walked.
    for (size_t i = 0; i < components.size(); ++i) {
      Component& c = *components[i];
      auto* operation = c.IsAlive() ? c.GetType().FindOperation(event.name) : nullptr;
      if (!operation) continue;
      try {
        operation->call(c, event.number, event.text);
      } catch (const std::exception& e) {
        Log::Error("[ERROR] {0} of {1} failed: {2}", event.name, c.GetType().name, e.what());
      }
    }
    me_.onClipEvent.Raise(event);
    // Emptying both runs makes the search by id fail, which stops Play after the object is gone.
    if (!me_.IsAlive()) now = next = {};
  }

  static void SetFields(const Run& run, float share) {
    for (auto& [track, target] : run.fields) target.Set(track->At(run.at), share);
  }

  void TurnHead() {
    vec3 to = me_.object->PointToLocal(look.first) - vec3(0, 2.9f, 0);
    // The hips and the spine have already turned part of the way, so the head takes the rest: 50
    // degrees with 10 from the hips and 5 from the spine leave 35.
    float yaw = glm::degrees(std::atan2(to.x, to.z)) - pose_.hipTurn.y - pose_.spine.y;
    float pitch = -glm::degrees(std::atan2(to.y, std::hypot(to.x, to.z))) - pose_.hipTurn.x - pose_.spine.x;
    // Brings the angle to the short way round: 350 becomes -10. It has to come before the test and
    // the clamp.
    yaw = std::remainder(yaw, 360.0f);
    if (std::abs(yaw) > 120) return;  // what is behind is not looked at
    vec3 turned(std::clamp(pitch, -35.0f, 35.0f), std::clamp(yaw, -70.0f, 70.0f), pose_.head.z);
    pose_.head = glm::mix(pose_.head, turned, std::min(look.second, 1.0f));
  }

  Animator& me_;
  uint64_t lastId_ = 0;
  float blended_ = 0, blendLength_ = 0;  // seconds
  float staysUntil_ = 0;  // seconds in the state before which no transition can be taken, unless a value changes
  Pose guard_, pose_;
  std::optional<Pose> frozen_;  // in place of the current state's
  bool wasSeen_ = false;
};

Animator::Animator() : player_(std::make_unique<Player>(*this)) {}
Animator::~Animator() = default;

void Animator::OnCreate() {
  // A controller that was set before creation is kept, not begun a second time.
  if (!controller.empty() && !player_->machine) SetController(controller);
}

void Animator::SetController(std::string path) {
  controller = std::move(path);
  player_->Begin(Controller::Load(controller));
}
void Animator::Restart() { player_->Begin(player_->machine); }

void Animator::OnClips() {
  float step = Step();
  // Moves the object once for the whole step, by the states as they are before it is played in
  // parts.
  if (appliesRootMotion) object->SetPosition(object->Position() + RootVelocity() * step);
  // 0.08 s is played as two parts of a thirtieth and a rest of about 0.013. Life is checked before
  // each part, as a handler may have ended it.
  for (; step > 0 && IsAlive(); step -= LONGEST_STEP) player_->Advance(std::min(step, LONGEST_STEP));
}

void Animator::SetInteger(std::string_view p, int value) { player_->Set(p, float(value)); }
void Animator::SetFloat(std::string_view p, float value) { player_->Set(p, value); }
void Animator::SetFloat(std::string_view p, float value, float dampSeconds, float step) {
  // With 0.02 s of a damping of 0.1 s it goes a fifth of the way; without damping it jumps there.
  player_->Approach(p, value, dampSeconds <= 0 ? 1 : step / dampSeconds);
}
void Animator::SetBool(std::string_view p, bool value) { player_->Set(p, value); }
void Animator::SetTrigger(std::string_view p) { player_->Set(p, 1); }
void Animator::ResetTrigger(std::string_view p) { player_->Set(p, 0); }
float Animator::GetFloat(std::string_view p) const { return player_->Get(p); }
bool Animator::GetBool(std::string_view p) const { return player_->Get(p) != 0; }

void Animator::Play(std::string_view state, float normalizedTime) {
  const Controller::State* found = player_->machine ? player_->machine->Find(state) : nullptr;
  if (!found) return Log::Error("[ERROR] {0} has no state {1}", controller, state);
  player_->Enter(*found, normalizedTime, 0);
}
void Animator::CrossFade(std::string_view state, float seconds) {
  const Controller::State* found = player_->machine ? player_->machine->Find(state) : nullptr;
  if (!found) return Log::Error("[ERROR] {0} has no state {1}", controller, state);
  player_->Enter(*found, 0, seconds);
}

AnimatorState Animator::Current() const { return player_->now.Tell(); }
AnimatorState Animator::Next() const { return player_->next.Tell(); }
bool Animator::IsBlending() const { return player_->next.id; }
bool Animator::HasState(std::string_view state) const { return player_->machine && player_->machine->Find(state); }

std::vector<const Clip*> Animator::Clips() const {
  std::vector<const Clip*> clips;
  if (player_->machine)
    for (auto& state : player_->machine->states)
      if (const Clip* clip = player_->ClipNamed(state.clip);
          clip && std::find(clips.begin(), clips.end(), clip) == clips.end())
        clips.push_back(clip);
  return clips;
}
float Animator::CurveAt(std::string_view curve) const {
  // The state being blended in is asked first, and its value is taken as it is, not mixed with the
  // current one's.
  for (const Run* r : {&player_->next, &player_->now})
    if (r->id && r->clip->HasCurve(curve)) return r->clip->CurveAt(curve, r->at);
  return 0;
}

// No clip removes the override. A run keeps the clip it was entered with, so a change shows only
// when the state is entered again.
void Animator::OverrideClip(std::string_view name, const Clip* clip) {
  if (clip)
    player_->overrides.insert_or_assign(std::string(name), clip);
  else if (auto known = player_->overrides.find(name); known != player_->overrides.end())
    player_->overrides.erase(known);
}
const Clip* Animator::GetClip(std::string_view name) const { return player_->ClipNamed(name); }

vec3 Animator::RootVelocity() const {
  const Player& p = *player_;
  vec3 velocity = p.now.id ? p.now.clip->rootVelocity * p.PaceOf(p.now) : vec3(0);
  // Mixed by the plain share, not the eased one of the pose, and then turned from the object's
  // space by its rotation.
  if (p.next.id) velocity = glm::mix(velocity, p.next.clip->rootVelocity * p.PaceOf(p.next), p.Share());
  return object->Rotation() * velocity;
}

void Animator::LookAt(vec3 point, float weight) { player_->look = {point, weight}; }
std::pair<vec3, float> Animator::GetLookAt() const { return player_->look; }

// The reference leads to a pose the player keeps and overwrites at the next call, so copy it to
// hold on to it.
const Pose& Animator::GetPose() const { return player_->MakePose(); }
