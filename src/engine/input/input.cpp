/*
 * Collects input events and answers, step by step, what is held, pressed, moved or let go. Press,
 * Move, KeyDown and the like only queue; Take, run by world.onInput, offers each event to onEvent
 * and notes the unused ones. Notes are kept twice, for the stage clock and the screen clock,
 * because their steps are counted apart, and are booked on the step that comes next. Questions
 * compare them with the clock's current step, so an event shows only once the clock has moved on.
 */
#include "engine/input/input.h"

#include <set>

namespace {
constexpr uint64_t STILL = ~uint64_t(0);

// Times in which something was held, counted in steps of one clock.
class Holds {
 public:
  void Begin(uint64_t next) {
    // A hold that ends at next stays, because LetGoAt has still to report it.
    std::erase_if(all_, [&](const Hold& h) { return h.to < next; });
    if (!all_.empty() && all_.back().to == STILL) return;
    // Starts no earlier than the last hold ended. Press, release and press before step 10 give
    // [10, 11) and [11, STILL), so both presses are seen.
    all_.push_back({all_.empty() ? next : std::max(next, all_.back().to), STILL});
  }
  void End(uint64_t next, bool isTaken = false) {
    if (all_.empty() || all_.back().to != STILL) return;
    // At least one step long, or a quick tap would fall between two steps: begun and ended before
    // step 10, it is held at 10 and let go at 11.
    all_.back().to = std::max(next, all_.back().from + 1);
    all_.back().isTaken = isTaken;
  }
  bool At(uint64_t step) const {
    return std::any_of(all_.begin(), all_.end(), [&](const Hold& h) { return h.from <= step && step < h.to; });
  }
  bool BeganAt(uint64_t step) const {
    return std::any_of(all_.begin(), all_.end(), [&](const Hold& h) { return h.from == step; });
  }
  bool LetGoAt(uint64_t step) const {
    return std::any_of(all_.begin(), all_.end(), [&](const Hold& h) { return h.to == step && !h.isTaken; });
  }

 private:
  struct Hold {
    uint64_t from, to;
    bool isTaken = false;  // by the system: what the finger was on is not meant
  };
  std::vector<Hold> all_;
};

// A sum that one step of a clock sees, however many pictures it takes until that step comes.
template <class Value>
class Gathered {
 public:
  // Three moves of 2 before step 8 give 6 at step 8 and 0 at others; the first one for a later
  // step starts a new sum.
  void Add(uint64_t next, Value more) {
    if (due_ != next) sum_ = Value(0);
    due_ = next;
    sum_ += more;
  }
  Value At(uint64_t step) const { return due_ == step ? sum_ : Value(0); }

 private:
  uint64_t due_ = 0;
  Value sum_ = Value(0);
};
}  // namespace

struct Input::Inner {
  World& world;
  std::vector<InputEvent> waiting;
  struct Seen {  // by one clock
    std::map<int, Holds> fingers;
    std::map<int, Gathered<vec2>> moved;
    std::map<Key, Holds> keys;
    Gathered<float> wheel;
  } stage, screen;
  std::map<int, vec2> positions;
  // Keys that somebody has claimed through Take since their last KeyDown; common to both clocks.
  std::set<Key> taken;
  bool control = false, shift = false;

  // Goes by address, so a copy of the stage clock would be answered from screen.
  Seen& For(const Clock& clock) { return &clock == &world.stage ? stage : screen; }
  void Note(const InputEvent& e) {
    vec2 moved(0);
    if (e.what == InputEvent::Press || e.what == InputEvent::Move || e.what == InputEvent::Release) {
      auto known = positions.find(e.finger);
      // A press may land far from where the finger was last seen; that jump is no movement.
      if (known != positions.end() && e.what != InputEvent::Press) moved = e.at - known->second;
      positions[e.finger] = e.at;
    }
    if (e.what == InputEvent::KeyDown) taken.erase(e.key);
    Note(e, moved, stage, world.stage.steps + 1, world.stageSpeed > 0);
    Note(e, moved, screen, world.screen.steps + 1, true);
  }
  // A clock that stands still sees what ends, but nothing that began meanwhile.
  static void Note(const InputEvent& e, vec2 moved, Seen& seen, uint64_t next, bool runs) {
    switch (e.what) {
      case InputEvent::Press:
        if (runs) seen.fingers[e.finger].Begin(next);
        break;
      case InputEvent::Move:
        if (runs) seen.moved[e.finger].Add(next, moved);
        break;
      case InputEvent::Release:
        if (runs) seen.moved[e.finger].Add(next, moved);
        // Runs for a standing clock too; otherwise the finger would stay held once it goes on.
        seen.fingers[e.finger].End(next);
        break;
      case InputEvent::Cancel:
        seen.fingers[e.finger].End(next, true);
        break;
      case InputEvent::Wheel:
        if (runs) seen.wheel.Add(next, e.turns);
        break;
      case InputEvent::KeyDown:
        if (runs) seen.keys[e.key].Begin(next);
        break;
      case InputEvent::KeyUp:
        seen.keys[e.key].End(next);
        break;
      case InputEvent::Text:
        break;
    }
  }
};

Input& Input::Get() { return World::Get().System<Input>(); }

Input::Input(World& world) : inner_(new Inner{world}) { world.onInput.Add(this, &Input::Take); }
Input::~Input() = default;

void Input::Take() {
  // The queue is emptied first, so what a handler adds during onEvent waits for the next Take.
  for (InputEvent& e : std::exchange(inner_->waiting, {})) {
    // Set before onEvent, so handlers see the new state, even in the Control key's own event; an
    // event that gets used still counts here.
    if (e.key == Key::Control) inner_->control = e.what == InputEvent::KeyDown;
    if (e.key == Key::Shift) inner_->shift = e.what == InputEvent::KeyDown;
    e.control = inner_->control;
    e.shift = inner_->shift;
    onEvent.Raise(e);
    if (!e.used) inner_->Note(e);
  }
}

namespace {
template <class Key>
const Holds& Find(const std::map<Key, Holds>& all, Key key) {
  static const Holds none;
  auto found = all.find(key);
  return found == all.end() ? none : found->second;
}
}  // namespace

bool Input::IsHeld(const Clock& clock, int finger) const {
  return Find(inner_->For(clock).fingers, finger).At(clock.steps);
}
bool Input::WasPressed(const Clock& clock, int finger) const {
  return Find(inner_->For(clock).fingers, finger).BeganAt(clock.steps);
}
bool Input::WasReleased(const Clock& clock, int finger) const {
  return Find(inner_->For(clock).fingers, finger).LetGoAt(clock.steps);
}
int Input::FingerCount(const Clock& clock) const {
  int count = 0;
  for (auto& [finger, holds] : inner_->For(clock).fingers) count += finger >= 0 && holds.At(clock.steps);
  return count;
}
vec2 Input::Position(int finger) const {
  auto found = inner_->positions.find(finger);
  return found == inner_->positions.end() ? vec2(0) : found->second;
}
vec2 Input::Moved(const Clock& clock, int finger) const {
  auto& moved = inner_->For(clock).moved;
  auto found = moved.find(finger);
  return found == moved.end() ? vec2(0) : found->second.At(clock.steps);
}
float Input::Wheel(const Clock& clock) const { return inner_->For(clock).wheel.At(clock.steps); }

bool Input::IsHeld(const Clock& clock, Key key) const { return Find(inner_->For(clock).keys, key).At(clock.steps); }
bool Input::WasPressed(const Clock& clock, Key key) const {
  return Find(inner_->For(clock).keys, key).BeganAt(clock.steps);
}
// The first to ask at the step of the press gets true, later ones false until the next KeyDown.
// WasPressed stands first, so asking at another step claims nothing.
bool Input::Take(const Clock& clock, Key key) { return WasPressed(clock, key) && inner_->taken.insert(key).second; }

void Input::Press(vec2 at, int finger) { inner_->waiting.push_back({InputEvent::Press, at, finger}); }
void Input::Move(vec2 to, int finger) { inner_->waiting.push_back({InputEvent::Move, to, finger}); }
void Input::Release(vec2 at, int finger) { inner_->waiting.push_back({InputEvent::Release, at, finger}); }
void Input::Cancel(int finger) { inner_->waiting.push_back({InputEvent::Cancel, Position(finger), finger}); }
void Input::Turn(float wheel) { inner_->waiting.push_back({InputEvent::Wheel, Position(), 0, Key::None, wheel}); }
void Input::KeyDown(Key key) { inner_->waiting.push_back({InputEvent::KeyDown, {}, 0, key}); }
void Input::KeyUp(Key key) { inner_->waiting.push_back({InputEvent::KeyUp, {}, 0, key}); }
void Input::Type(std::string text) {
  inner_->waiting.push_back({InputEvent::Text, {}, 0, Key::None, 0, std::move(text)});
}

void Input::ReleaseAll() {
  std::set<int> fingers;
  std::set<Key> keys;
  // The screen clock notes presses even while the stage stands, so its maps cover both. Fingers
  // that are already up may be in them; End ignores those.
  for (auto& [finger, holds] : inner_->screen.fingers) fingers.insert(finger);
  for (auto& [key, holds] : inner_->screen.keys) keys.insert(key);
  for (const InputEvent& e : inner_->waiting) {
    if (e.what == InputEvent::Press) fingers.insert(e.finger);
    if (e.what == InputEvent::KeyDown) keys.insert(e.key);
  }
  // Done after the loop over waiting, to which both calls add. Coming last in the queue, they also
  // end presses that still wait there. Cancel, unlike Release, keeps WasReleased false for the
  // holds it ends.
  for (int finger : fingers) Cancel(finger);
  for (Key key : keys) KeyUp(key);
}
