/*
 * Places a rectangle of the canvas over an object of the scene, anew on enabling and in each late
 * frame. Now projects the target's position, adds the shifts, holds the result inside the free
 * part of the screen if asked to, and writes it to the rectangle. Those that keep apart read each
 * other's at_, size_ and isAtEdge_ through their common parent. A shared record of recent
 * departures lets the places of those who went stay reserved for a moment.
 */
#include "engine/ui/follow.h"

#include "engine/render/collider.h"
#include "engine/ui/ui.h"
#include "engine/ui/words.h"
#include "engine/world/world.h"

DESCRIBE(Follow) {
  type.Base<Component>();
  FIELDS(target, camera, offset, shift, staysInside, leaves, lingers, taken, keepsApart, beside);
}

namespace {
constexpr float FAR_AWAY = -1e5f;  // from the screen, where nobody sees it

// Of what lies behind the camera: far out, on the side where it would come into sight.
vec2 OnEdgeTowards(const CameraView& camera, vec3 world) {
  // Only the direction counts, as the caller clamps the result to the screen. A point 2 to the
  // right and 1 up in the camera's space lands 200000 right of and 100000 above the middle; y is
  // negated because the canvas counts downwards.
  vec3 seen = vec3(camera.FromWorld() * glm::vec4(world, 1));
  return Ui::Get().Screen().size / 2.0f + vec2(seen.x, -seen.y) * -FAR_AWAY;
}
bool IsOutside(std::optional<vec2> at, vec2 screen) {
  return !at || at->x < 0 || at->y < 0 || at->x > screen.x || at->y > screen.y;
}
// Whether it can still be pressed somewhere.
bool IsBodySeen(const Object& target, const CameraView& camera) {
  const Collider* body = target.Get<Collider>();
  if (!body) return false;
  Collider::Shape shape = body->GetShape();
  // The box is built in the collider's own space, with its radius added on every side, and the
  // matrix below carries it to its place in the world.
  Bounds space{-shape.half - shape.radius, shape.half + shape.radius};
  mat4 place = glm::translate(mat4(1), shape.at) * glm::mat4_cast(shape.turn);
  return space.IsSeenBy(camera.ToClip() * camera.FromWorld() * place);
}
}  // namespace

std::optional<vec2> Follow::OnCanvas(const CameraView& camera, vec3 world) {
  vec3 seen = camera.WorldToViewport(world);
  // Behind the camera a projected point would come out mirrored, so there is none. In front, y is
  // turned over: 0.25 of the viewport becomes 0.75 of the canvas height.
  if (seen.z <= 0) return std::nullopt;
  return vec2(seen.x, 1 - seen.y) * Ui::Get().Screen().size;
}

namespace {
struct Leaving {
  static constexpr double MOMENT = 1;
  int group = 0;
  // One whole moment before zero, so that at time 0 no departure seems to be going on.
  double lastTime = -MOMENT;
  bool GoesOn() const {
    double since = World::Get().screen.time - lastTime;
    return since >= 0 && since < MOMENT;
  }
} leaving;
}  // namespace

// Each departure prolongs the moment for its group: those that go at 10.0, 10.6 and 11.3 share one
// number, though the first and last are more than a second apart. One at 12.4 starts a new group,
// and the places of the old one are free.
void Follow::OnDisable() {
  if (!keepsApart || !isAtEdge_) return;
  if (!leaving.GoesOn()) ++leaving.group;
  leaving.lastTime = World::Get().screen.time;
  leftWith_ = leaving.group;
}
bool Follow::KeepsPlace() const {
  return keepsApart && (object->IsActiveSelf() || (leftWith_ == leaving.group && leaving.GoesOn()));
}

// One after the other towards the middle of the screen. Who stands where he belongs stays there; of those at the edge
// the first keeps his place.
vec2 Follow::BesideOthers(vec2 at, vec2 size) const {
  const Object* parent = object->Parent();
  if (!parent) return at;
  struct Place {
    vec2 at, apart;  // how far away from there others begin
  };
  std::vector<Place> taken;
  bool isBefore = true;
  for (Object* child : parent->Children()) {
    if (child == object) {
      isBefore = false;
      continue;
    }
    const Follow* other = child->Get<Follow>();
    if (!other || !other->KeepsPlace() || !(isBefore || !other->isAtEdge_)) continue;
    // Half of both sizes together is the distance between middles at which the two just touch.
    taken.push_back({other->at_, (size + other->size_) / 2.0f});
  }
  float step = at.x < Ui::Get().Screen().size.x / 2 ? 1 : -1;
  // Each pass steps past one that blocks, and the number of passes is bounded, so it ends. With
  // two neighbours 100 wide at 50 and 150, one of the same width wanted at 50 goes to 150, then to
  // 250.
  for (size_t i = 0; i < taken.size(); ++i) {
    auto blocks = [&](const Place& other) {
      vec2 far = glm::abs(other.at - at);
      return far.x < other.apart.x && far.y < other.apart.y;
    };
    auto other = std::ranges::find_if(taken, blocks);
    if (other == taken.end()) break;
    at.x = other->at.x + step * other->apart.x;
  }
  return at;
}

void Follow::Now() {
  Rect* rect = Get<Rect>();
  if (!rect || !target) return;
  if (!camera) camera = CameraView::Main();
  if (!camera) return;
  isAtEdge_ = false;
  if (!target->IsActive()) {
    rect->at = at_ = vec2(FAR_AWAY);
    return;
  }
  size_ = rect->Size() + vec2(beside, 0);
  // With something hanging at its end, the middle of the whole lies half of that width further on.
  // It is added for clamping and comparing, and taken off again before the rectangle is placed.
  vec2 aside{Language::IsRightToLeft() ? -beside / 2 : beside / 2, 0};
  vec3 place = target->Position() + offset;
  vec2 screen = Ui::Get().Screen().size, at = vec2(FAR_AWAY);
  if (auto seen = OnCanvas(*camera, place))
    at = *seen + shift;
  else if (staysInside && !leaves)
    at = OnEdgeTowards(*camera, place);
  at += aside;
  if (staysInside) {
    bool turned = Language::IsRightToLeft();
    // Positions here count from the left of the screen, so the start margin belongs to the right
    // side where the language runs that way.
    vec2 half = size_ / 2.0f, low = half + vec2(turned ? taken.end : taken.start, taken.top);
    vec2 high = screen - half - vec2(turned ? taken.start : taken.end, taken.bottom);
    // clamp needs low not above high. Where the free part is smaller than the rectangle, max makes
    // both the same and it stays at low.
    vec2 inside = glm::clamp(at, low, glm::max(high, low));
    bool goes = inside != at && leaves && IsOutside(OnCanvas(*camera, target->Position()), screen) &&
                !(lingers && IsBodySeen(*target, *camera));
    isAtEdge_ = inside != at && !goes;
    at = goes ? vec2(FAR_AWAY) : isAtEdge_ && keepsApart ? BesideOthers(inside, size_) : inside;
  }
  at_ = at;
  at -= aside;
  // The scene is not mirrored, so what hangs on it is not either.
  if (Rect* parent = rect->Parent(); Language::IsRightToLeft() && parent && !parent->fixedSides) at.x = screen.x - at.x;
  // Both anchors at zero make at count from the parent's corner; the pivot stays as the layout set
  // it.
  rect->anchor = {vec2(0), vec2(0), rect->anchor.pivot};
  rect->at = at;
}
