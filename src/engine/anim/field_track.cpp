/*
 * Moves one field of an object or component along timed keys. Read parses the keys, Bind looks up
 * the field once and keeps its address and type in a Target, At gives the value for a time, and
 * Target::Set mixes that value into the field. Values travel as a vec4 whatever the type of the
 * field, and Set converts them.
 */
#include "engine/anim/field_track.h"

#include "engine/base/colour.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/plain_text.h"
#include "engine/files/xml.h"

namespace {
// The letters are what Target::Set switches on; 0 there means a field of a component.
constexpr std::pair<const char*, char> OWN[] = {{"position", 'p'}, {"rotation", 'r'}, {"scale", 's'}, {"active", 'a'}};

std::optional<vec4> ReadValue(std::string_view text) {
  vec4 value(0);
  if (text.starts_with('#')) {
    Colour colour;
    if (!ValueFromText(colour, text)) return std::nullopt;
    return colour.Vec();
  }
  auto numbers = ReadNumbers(text);
  if (!numbers || numbers->empty() || numbers->size() > 4) return std::nullopt;
  // Numbers that are not given stay 0, so a scale written as "2" becomes 2 0 0.
  for (size_t i = 0; i < numbers->size(); ++i) value[int(i)] = (*numbers)[i];
  return value;
}

// Must agree with the branches at the end of Target::Set, which write raw memory according to the
// type.
bool CanMove(const Type& type) {
  return type.kind == Kind::Float || type.kind == Kind::Vector || type.kind == Kind::Bool ||
         type.kind == Kind::Integer || &type == &TypeOf<Colour>();
}
}  // namespace

FieldTrack FieldTrack::Read(const XmlElement& e) {
  FieldTrack track;
  track.of_ = e.Text("of");
  track.field_ = e.Text("field");
  track.where_ = e.Where();
  const KeyEase* ease = KeyEase::Find(e.Text("ease"));
  if (!ease) e.Fail("ease is in, out or line");
  track.ease_ = ease->shape;
  // Kept in a local because the views below point into it.
  std::string all = e.Text("keys");
  for (std::string_view rest = all; !Trim(rest).empty();) {
    size_t end = std::min(rest.find(';'), rest.size());
    std::string_view key = Trim(rest.substr(0, end));
    // For "0 0; .3 1" the first round takes "0 0" and leaves " .3 1". The last key has no
    // semicolon, and min keeps the cut inside the text.
    rest.remove_prefix(std::min(end + 1, rest.size()));
    size_t blank = std::min(key.find(' '), key.size());
    Key made{};
    auto value = ReadValue(Trim(key.substr(blank)));
    if (!value || !ReadNumber(key.substr(0, blank), made.time)) e.Fail(std::string(key) + " is no time with a value");
    if (!track.keys_.empty() && made.time < track.keys_.back().time) e.Fail("keys stand in order of time");
    made.value = *value;
    track.keys_.push_back(made);
  }
  if (track.field_.empty() || track.keys_.empty()) e.Fail("needs a field and keys");
  return track;
}

vec4 FieldTrack::At(float time) const {
  // Relies on Read having refused a track without keys.
  if (time <= keys_.front().time) return keys_.front().value;
  for (size_t i = 1; i < keys_.size(); ++i) {
    const Key &a = keys_[i - 1], &b = keys_[i];
    // Between keys at 0 and 0.3, a time of 0.15 hands 0.5 to the ease. Two keys at one time make a
    // jump and never divide by zero, since a time below b's but not below a's needs a gap between
    // them.
    if (time < b.time) return glm::mix(a.value, b.value, ease_((time - a.time) / (b.time - a.time)));
  }
  return keys_.back().value;
}

FieldTrack::Target FieldTrack::Bind(Object& player) const {
  Target target;
  target.object_ = of_.empty() ? &player : player.Find(of_);
  if (target.object_) {
    for (auto& c : target.object_->Components()) {
      const Field* field = c->IsAlive() ? c->GetType().FindField(field_) : nullptr;
      // A field that cannot be moved does not end the search; a later component may have one of
      // the same name that can.
      if (!field || !CanMove(field->type())) continue;
      target.component_ = c.get();
      target.type_ = &field->type();
      target.field_ = field->In(c->Start());
      return target;
    }
    // Components come first, so a component's own "position" wins over that of the object.
    for (auto [name, own] : OWN)
      if (field_ == name) return target.own_ = own, target;
  }
  Log::Error("{0}: {1} has no {2} {3}", where_, player.name, of_, field_);
  return {};
}

// Mixing starts from the present value, so repeated calls with a share below 1 come closer step by
// step. Flags and integers ignore the share and take the value at once.
void FieldTrack::Target::Set(vec4 value, float share) const {
  if (!*this) return;
  Object& o = *object_;
  switch (own_) {
    case 'p':
      return o.SetLocalPosition(glm::mix(o.LocalPosition(), vec3(value), share));
    case 'r':
      return o.SetLocalRotation(glm::slerp(o.LocalRotation(), FromEuler(vec3(value)), share));
    case 's':
      return o.SetLocalScale(glm::mix(o.LocalScale(), vec3(value), share));
    case 'a':
      if (o.IsActiveSelf() != (value.x >= 0.5f)) o.SetActive(value.x >= 0.5f);
      return;
    default:
      break;
  }
  auto* numbers = static_cast<float*>(field_);
  if (type_->kind == Kind::Bool) {
    *static_cast<bool*>(field_) = value.x >= 0.5f;
  } else if (type_->kind == Kind::Integer) {
    type_->SetInteger(field_, std::lround(value.x));
  } else if (type_->kind == Kind::Float && type_->size == 8) {
    auto& number = *static_cast<double*>(field_);
    number += (double(value.x) - number) * double(share);
  } else {
    // Colour is the one type left here that is neither Float nor Vector, and it is written as four
    // floats. A number at 2 with value 6 and share 0.25 becomes 3.
    int count = type_->kind == Kind::Float ? 1 : type_->kind == Kind::Vector ? type_->count : 4;
    for (int i = 0; i < count; ++i) numbers[i] += (value[i] - numbers[i]) * share;
  }
}
