/*
 * Keeps the list of enabled colliders, answers casts against it and tells objects when a sensor
 * begins or ceases to touch something. Each collider gives its shape as a point, line or box with
 * a radius around it, so casts and touch tests need just the nearest point of that inner shape.
 * Enabling adds a collider to the list; disabling takes it out and ends its contacts. Contacts are
 * found anew on the world's onContacts event and compared with those of the time before.
 */
#include "engine/render/collider.h"

#include "engine/world/world.h"

DESCRIBE(Collider) {
  type.Base<Component>();
  FIELDS(middle, isSensor);
}
DESCRIBE(BoxCollider) {
  type.Base<Collider>();
  FIELDS(size);
}
DESCRIBE(SphereCollider) {
  type.Base<Collider>();
  FIELDS(radius);
}
DESCRIBE(CapsuleCollider) {
  type.Base<Collider>();
  FIELDS(radius, height);
}

namespace {
// Stepping closes in on a surface without quite reaching it, so this much distance already counts
// as contact.
constexpr float TOUCHING = 1e-4f;

// The colliders of a run, and who touches whom.
class Colliders : public Mortal {
 public:
  explicit Colliders(World& world) { world.onContacts.Add(this, &Colliders::FindContacts); }
  static Colliders& Get() { return World::Get().System<Colliders>(); }

  // In the order in which they were enabled; the pointers are not owned, and OnDisable has to take
  // each out again.
  std::vector<Collider*> all;

  void Remove(Collider& gone) {
    std::erase(all, &gone);
    for (size_t i = 0; i < contacts_.size(); ++i)
      if (contacts_[i].sensor == &gone || contacts_[i].other == &gone) {
        // Copied and erased before anyone is told, as a hook may change the list. At index 0 the
        // i-- wraps round and the loop's ++i brings it back to 0.
        Contact ended = contacts_[i];
        contacts_.erase(contacts_.begin() + std::ptrdiff_t(i--));
        Tell(ended, false);
      }
  }

 private:
  struct Contact {
    Collider *sensor, *other;
    bool operator==(const Contact&) const = default;
  };

  static void Tell(const Contact& c, bool entered) {
    c.sensor->object->TellContact(*c.other->object, entered);
    c.other->object->TellContact(*c.sensor->object, entered);
  }

  void FindContacts() {
    std::vector<Contact> now;
    for (size_t i = 0; i < all.size(); ++i)
      for (size_t j = 0; all[i]->isSensor && j < all.size(); ++j) {
        // Two sensors would be found twice, so the pair counts from the lower index: those at 2
        // and 5 are noted when i is 2. Removing others keeps their order, so the pair compares
        // equal next time.
        bool toldByOther = all[j]->isSensor && j < i;
        if (all[i]->object != all[j]->object && !toldByOther && Casts::Touch(*all[i], *all[j]))
          now.push_back({all[i], all[j]});
      }
    // The new contacts are in place before any hook runs, so that a Remove from within a hook
    // works on them; the loops below go over local copies.
    std::vector<Contact> before = std::exchange(contacts_, now);
    auto has = [](const auto& list, const auto& item) {
      return std::find(list.begin(), list.end(), item) != list.end();
    };
    // A hook may switch colliders off, which ends their contacts by itself.
    for (const Contact& c : before)
      if (!has(now, c) && has(all, c.sensor) && has(all, c.other)) Tell(c, false);
    for (const Contact& c : now)
      if (!has(before, c) && has(contacts_, c)) Tell(c, true);
  }

  std::vector<Contact> contacts_;
};

// Steps along the ray by the distance that is surely free, until the shape is touched.
std::optional<float> Reach(const Collider::Shape& shape, const Ray& ray, float radius, float distance) {
  // The shape grows by the radius of the cast, and a thin ray is followed instead. A sphere of
  // radius 1 with its middle 10 ahead, met by a cast of radius 0.5, is reached after one step of
  // 8.5.
  float around = shape.radius + radius;
  auto free = [&](float t) {
    vec3 p = ray.At(t);
    return glm::distance(p, shape.Nearest(p)) - around;
  };
  if (free(0) <= TOUCHING) return std::nullopt;
  float t = 0;
  // A ray that is still under way after 400 steps counts as a miss.
  for (int i = 0; i < 400 && t <= distance; ++i) {
    float step = free(t);
    if (step <= TOUCHING) return t;
    t += step;
  }
  return std::nullopt;
}

CastHit MakeHit(Collider& collider, const Collider::Shape& shape, const Ray& ray, float distance) {
  CastHit hit{&collider};
  hit.distance = distance;
  // From a little further off, the direction away from the shape is certain.
  vec3 before = ray.At(distance - 0.01f);
  vec3 away = before - shape.Nearest(before);
  float length = glm::length(away);
  // Where even that point lies on the inner shape, the normal simply faces the ray.
  hit.normal = length > 1e-6f ? away / length : -ray.direction;
  vec3 at = ray.At(distance);
  hit.point = shape.Nearest(at) + hit.normal * shape.radius;
  return hit;
}
}  // namespace

vec3 Collider::Shape::Nearest(vec3 point) const {
  // The point is turned into the shape's own frame, held within the box and turned back. With half
  // zero this gives the middle, with only y set a point on a line.
  vec3 inside = glm::clamp(glm::conjugate(turn) * (point - at), -half, half);
  return at + turn * inside;
}

void Collider::OnEnable() { Colliders::Get().all.push_back(this); }
void Collider::OnDisable() { Colliders::Get().Remove(*this); }

Collider::Shape BoxCollider::GetShape() const {
  // A mirrored object has a negative scale; without abs the lower limit of the clamp in Nearest
  // would lie above the upper.
  return {GetMiddle(), object->Rotation(), glm::abs(size * object->Scale()) * 0.5f, 0};
}

Collider::Shape SphereCollider::GetShape() const {
  vec3 scale = glm::abs(object->Scale());
  // A sphere stays round under uneven scale and takes the largest: radius 0.5 at scale 1, 3, 2
  // becomes 1.5.
  return {GetMiddle(), quat(1, 0, 0, 0), vec3(0), radius * std::max({scale.x, scale.y, scale.z})};
}

Collider::Shape CapsuleCollider::GetShape() const {
  vec3 scale = glm::abs(object->Scale());
  float around = radius * std::max(scale.x, scale.z);
  // The line is what remains of the height without the round ends: height 2 and radius 0.5 leave
  // 0.5 to each side. A capsule lower than it is wide becomes a sphere.
  return {GetMiddle(), object->Rotation(), vec3(0, std::max(0.0f, height * scale.y * 0.5f - around), 0), around};
}

std::vector<CastHit> Casts::All(const Ray& ray, float radius, float distance, int layers) {
  std::vector<CastHit> hits;
  for (Collider* c : Colliders::Get().all) {
    if (c->isSensor || !(layers & 1 << c->object->layer)) continue;
    Collider::Shape shape = c->GetShape();
    if (auto t = Reach(shape, ray, radius, distance)) hits.push_back(MakeHit(*c, shape, ray, *t));
  }
  // Hits at equal distance stay in the order in which their colliders were enabled.
  std::stable_sort(hits.begin(), hits.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
  return hits;
}

std::optional<CastHit> Casts::WithSphere(const Ray& ray, float radius, float distance, int layers) {
  auto hits = All(ray, radius, distance, layers);
  return hits.empty() ? std::nullopt : std::optional(hits.front());
}

std::optional<CastHit> Casts::Along(const Ray& ray, float distance, int layers) {
  return WithSphere(ray, 0, distance, layers);
}

bool Casts::Touch(const Collider& a, const Collider& b) {
  Collider::Shape first = a.GetShape(), second = b.GetShape();
  float around = first.radius + second.radius + TOUCHING;
  // From shape to shape and back, always to the nearest point, ends where they are closest.
  vec3 p = first.Nearest(second.at);
  for (int i = 0; i < 64; ++i) {
    vec3 q = second.Nearest(p);
    if (glm::distance(p, q) <= around) return true;
    vec3 next = first.Nearest(q);
    // Once the point no longer moves, the gap cannot close any further.
    if (glm::distance(p, next) < 1e-6f) return false;
    p = next;
  }
  return false;
}
