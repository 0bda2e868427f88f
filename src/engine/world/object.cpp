/*
 * Keeps the tree of objects with its order, active states, poses and ends of life. children_ owns
 * the objects, while the sibling lists give the order for searches and lose an object as soon as
 * it is destroyed. Active states are pushed down at once by RefreshActive; poses are only marked
 * by Moved and computed when ToWorld is asked. Destruction first takes the whole subtree out of
 * life and runs its hooks afterwards.
 */
#include "engine/world/object.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/log.h"
#include "engine/world/world.h"

Object::Object(std::string name) : name(std::move(name)) {}
Object::~Object() = default;

Object& Object::MakeChild(std::string childName) {
  Object& child = *children_.emplace_back(std::make_unique<Object>(std::move(childName)));
  // Before SiblingList, which chooses the list by the parent.
  child.parent_ = this;
  child.SiblingList().push_back(&child);
  return child;
}

Object& Object::Root() {
  Object* o = this;
  while (o->parent_) o = o->parent_;
  return *o;
}

void* Object::First(Cast cast) const {
  for (auto& c : components_)
    if (void* found = c->IsAlive() ? cast(*c) : nullptr) return found;
  return nullptr;
}
void* Object::FirstInParents(Cast cast) const {
  for (const Object* o = this; o; o = o->parent_)
    if (void* found = o->First(cast)) return found;
  return nullptr;
}
// Depth first: its own components, then each child's whole branch in sibling order. Unless
// inactive ones count, an inactive object closes its branch.
void* Object::FirstInChildren(Cast cast, bool inactiveToo) const {
  if (!inactiveToo && !active_) return nullptr;
  if (void* found = First(cast)) return found;
  for (Object* child : childList_)
    if (void* found = child->FirstInChildren(cast, inactiveToo)) return found;
  return nullptr;
}
void Object::Collect(Cast cast, bool inactiveToo, void* list, void (*add)(void* list, void* part)) const {
  if (!inactiveToo && !active_) return;
  for (auto& c : components_)
    if (void* part = c->IsAlive() ? cast(*c) : nullptr) add(list, part);
  for (Object* child : childList_) child->Collect(cast, inactiveToo, list, add);
}

void Object::SetParent(Object* parent, bool keepWorldPose) {
  // Hanging an object below itself or its own descendant would make a ring that no root owns.
  if (parent == parent_ || ended_ || (parent && parent->IsChildOf(*this))) return;
  // Taken while the old parent still applies.
  mat4 pose = ToWorld();
  auto& from = parent_ ? parent_->children_ : World::Get().roots_;
  auto mine = std::find_if(from.begin(), from.end(), [&](auto& o) { return o.get() == this; });
  // Moved out before the erase, which would otherwise destroy this object.
  std::unique_ptr<Object> self = std::move(*mine);
  from.erase(mine);
  // SiblingList follows parent_, so this call must stand before the change of parent and the one
  // that adds must stand after it.
  std::erase(SiblingList(), this);
  parent_ = parent;
  (parent ? parent->children_ : World::Get().roots_).push_back(std::move(self));
  SiblingList().push_back(this);
  // An object that becomes a root keeps the clock it had.
  if (parent) SetClock(parent->onScreenClock_);
  if (keepWorldPose) {
    mat4 local = parent ? glm::inverse(parent->ToWorld()) * pose : pose;
    // The columns of the matrix are the turned axes, and their lengths are the scale.
    scale_ = vec3(glm::length(vec3(local[0])), glm::length(vec3(local[1])), glm::length(vec3(local[2])));
    // Lengths have no sign. A mirrored pose shows in the negative determinant, and x takes the
    // minus, whichever axis was mirrored before.
    if (glm::determinant(glm::mat3(local)) < 0) scale_.x = -scale_.x;
    // Puts 1 in place of a scale of 0, only for the division below.
    vec3 safe = glm::mix(scale_, vec3(1), glm::equal(scale_, vec3(0)));
    rotation_ = glm::quat_cast(glm::mat3(vec3(local[0]) / safe.x, vec3(local[1]) / safe.y, vec3(local[2]) / safe.z));
    position_ = vec3(local[3]);
  }
  moved_ = false;
  Moved();
  // The new parent may be inactive where the old one was not, or the reverse.
  RefreshActive();
}

int Object::SiblingIndex() const {
  auto& list = parent_ ? parent_->childList_ : World::Get().rootList_;
  return int(std::find(list.begin(), list.end(), this) - list.begin());
}

// Meant for callers that change the list: each call counts up the parent's version. SiblingIndex
// only reads and therefore takes the list directly.
std::vector<Object*>& Object::SiblingList() {
  if (!parent_) return World::Get().rootList_;
  ++parent_->childrenVersion_;
  return parent_->childList_;
}

void Object::SetSiblingIndex(int index) {
  auto& list = SiblingList();
  // An object that has left the list is not put back.
  if (std::erase(list, this) == 0) return;
  // The index counts without the object itself: in A B C, moving A to 2 leaves B C and gives B C
  // A.
  list.insert(list.begin() + std::clamp(index, 0, int(list.size())), this);
}

void Object::SetClock(bool screen) {
  onScreenClock_ = screen;
  for (auto& child : children_) child->SetClock(screen);
}

bool Object::IsChildOf(const Object& other) const {
  for (const Object* o = this; o; o = o->parent_)
    if (o == &other) return true;
  return false;
}

void Object::SetActive(bool on) {
  activeSelf_ = on;
  RefreshActive();
}

void Object::RefreshActive() {
  // Needs its own switch, a place in the world, a life that goes on and an active parent.
  bool now = activeSelf_ && inWorld_ && !ended_ && (!parent_ || parent_->active_);
  if (now == active_) return;
  active_ = now;
  // A hook may turn the object back: the inner call has then done all that is left to do.
  for (size_t i = 0; i < components_.size(); ++i) {
    // Fetched by index, since a hook may add components and move the list's storage.
    Component& c = *components_[i];
    // Ends the routines before OnDisable runs; false spares the tasks, which last until the object
    // is destroyed.
    if (!now && c.hasRoutines_) World::Get().StopRoutinesOf(c, false);
    c.Refresh();
    if (active_ != now) return;
  }
  // A copy, because hooks may change the list; a child that has gone to another parent meanwhile
  // is passed over.
  for (Object* child : std::vector<Object*>(childList_)) {
    if (child->parent_ == this) child->RefreshActive();
    if (active_ != now) return;
  }
}

void Object::Destroy(float afterSeconds) {
  if (ended_) return;
  if (!inWorld_) {
    Log::Error("[ERROR] The template {0} is not destroyed", name);
    return;
  }
  World& world = World::Get();
  if (afterSeconds > 0) {
    // Counted on the object's own clock, so on the stage a pause delays it. Until then the object
    // lives on as usual.
    world.later_.push_back({(onScreenClock_ ? world.screen : world.stage).time + afterSeconds, this});
    return;
  }
  // Searches through the parent miss it from now on, while its end hooks wait for the world to go
  // through ended_.
  Leave();
  world.ended_.push_back(this);
}

void Object::DestroyNow() {
  if (ended_) return;
  Leave();
  World::Get().ended_.push_back(this);
  // The hooks run within this call, but the object still belongs to its owner's children_. Should
  // RunEnd come again, the components' own flags keep the hooks from running twice.
  RunEnd();
}

void Object::Leave() {
  std::erase(SiblingList(), this);
  EndLives();
}

// Marks the whole subtree before any end hook runs, so that a hook finds none of it alive, in
// whatever order they come.
void Object::EndLives() {
  ended_ = true;
  EndLife();
  for (auto& c : components_) c->EndLife();
  for (auto& child : children_) child->EndLives();
}

void Object::RunEnd() {
  // Set directly, without RefreshActive: each component calls its OnDisable in its own RunEnd.
  // Parents end before their children.
  active_ = false;
  for (size_t i = 0; i < components_.size(); ++i) components_[i]->RunEnd();
  for (size_t i = 0; i < children_.size(); ++i) children_[i]->RunEnd();
}

Component& Object::AddComponent(std::unique_ptr<Component> made) {
  Component& c = *made;
  c.object = this;
  components_.push_back(std::move(made));
  // In a template the component is only stored, and no hook runs.
  if (inWorld_ && !ended_) {
    World::Get().Follow({&c});
    c.Guard("OnCreate", [&] { c.OnCreate(); });
    // Set after OnCreate: a SetEnabled inside that hook only stores the switch, and the Refresh
    // below acts on it. OnEnable thus cannot come before OnCreate has finished.
    c.created_ = true;
    c.Refresh();
  }
  return c;
}

void Object::TellContact(Object& other, bool entered) {
  for (size_t i = 0; i < components_.size(); ++i)
    if (Component& c = *components_[i]; c.on_ && c.IsAlive())
      c.Guard("OnContact", [&] { c.OnContact(other, entered); });
}

// Looks at all direct children before going deeper, so that a near object wins over one of the
// same name inside an earlier sibling.
Object* Object::FindByName(std::string_view wanted, bool inactiveToo) const {
  for (Object* child : childList_)
    if (child->name == wanted && (inactiveToo || child->active_)) return child;
  for (Object* child : childList_)
    if (inactiveToo || child->active_)
      if (Object* found = child->FindByName(wanted, inactiveToo)) return found;
  return nullptr;
}

// A plain name is searched at any depth, but a path goes step by step: "a/b/c" needs b directly in
// a and c directly in b. The first child that fits a step decides; a later one of the same name is
// not tried.
Object* Object::Find(std::string_view path, bool inactiveToo) const {
  size_t slash = path.find('/');
  if (slash == std::string_view::npos) return FindByName(path, inactiveToo);
  std::string_view first = path.substr(0, slash);
  for (Object* child : childList_)
    if (child->name == first && (inactiveToo || child->active_)) {
      std::string_view rest = path.substr(slash + 1);
      if (rest.find('/') != std::string_view::npos) return child->Find(rest, inactiveToo);
      for (Object* last : child->childList_)
        if (last->name == rest && (inactiveToo || last->active_)) return last;
      return nullptr;
    }
  return nullptr;
}

void Object::Moved() {
  // Whatever lies below a marked object is marked already, because ToWorld clears the parents
  // before the child. Stopping here makes repeated changes cheap.
  if (moved_) return;
  moved_ = true;
  for (auto& child : children_) child->Moved();
}

const mat4& Object::ToWorld() const {
  if (moved_) {
    mat4 local = glm::mat4_cast(rotation_);
    // Scaling the columns of the rotation means that a point is scaled first, then turned, then
    // moved.
    local[0] *= scale_.x;
    local[1] *= scale_.y;
    local[2] *= scale_.z;
    local[3] = vec4(position_, 1);
    toWorld_ = parent_ ? parent_->ToWorld() * local : local;
    moved_ = false;
  }
  return toWorld_;
}

void Object::SetLocalPosition(vec3 v) {
  position_ = v;
  Moved();
}
void Object::SetLocalRotation(quat q) {
  rotation_ = q;
  Moved();
}
void Object::SetLocalScale(vec3 v) {
  scale_ = v;
  Moved();
}
vec3 Object::LocalEuler() const { return ToEuler(rotation_); }
void Object::SetLocalEuler(vec3 degrees) { SetLocalRotation(FromEuler(degrees)); }

// Multiplied from the rotations alone, so that scales in the matrix cannot distort it.
quat Object::Rotation() const { return parent_ ? parent_->Rotation() * rotation_ : rotation_; }
vec3 Object::Scale() const { return parent_ ? parent_->Scale() * scale_ : scale_; }
vec3 Object::Euler() const { return ToEuler(Rotation()); }
void Object::SetPosition(vec3 v) { SetLocalPosition(parent_ ? parent_->PointToLocal(v) : v); }
void Object::SetRotation(quat q) { SetLocalRotation(parent_ ? glm::inverse(parent_->Rotation()) * q : q); }
void Object::SetEuler(vec3 degrees) { SetRotation(FromEuler(degrees)); }
vec3 Object::PointToWorld(vec3 local) const { return vec3(ToWorld() * vec4(local, 1)); }
vec3 Object::PointToLocal(vec3 world) const { return vec3(glm::inverse(ToWorld()) * vec4(world, 1)); }

quat FromEuler(vec3 degrees) {
  vec3 r = glm::radians(degrees);
  // Read from the right: the roll about z comes first, then the pitch about x, then the yaw about
  // y. ToEuler relies on this order.
  return glm::angleAxis(r.y, vec3(0, 1, 0)) * glm::angleAxis(r.x, vec3(1, 0, 0)) * glm::angleAxis(r.z, vec3(0, 0, 1));
}

vec3 ToEuler(quat q) {
  vec3 forward = q * vec3(0, 0, 1);
  // Rounding may push the value slightly past 1, for which asin has no result.
  float pitch = std::asin(std::clamp(-forward.y, -1.0f, 1.0f));
  float yaw, roll;
  if (std::abs(forward.y) > 0.99999f) {  // straight up or down: all turning counts as yaw
    vec3 right = q * vec3(1, 0, 0);
    yaw = std::atan2(-right.z, right.x);
    roll = 0;
  } else {
    yaw = std::atan2(forward.x, forward.z);
    vec3 right = q * vec3(1, 0, 0), up = q * vec3(0, 1, 0);
    // Both heights carry the same factor, the cosine of the pitch, which drops out. The pitch
    // stays within 90 degrees either way, so a pitch of 120 comes back as 60 with yaw and roll at
    // 180.
    roll = std::atan2(right.y, up.y);
  }
  vec3 degrees = glm::degrees(vec3(pitch, yaw, roll));
  for (int i = 0; i < 3; ++i) {
    // Brings the angles into 0 up to, but without, 360: -90 becomes 270.
    if (degrees[i] < 0) degrees[i] += 360;
    if (degrees[i] >= 360) degrees[i] = 0;  // a tiny negative angle rounds up to the full turn
  }
  return degrees;
}

quat LookAlong(vec3 forward, vec3 up) {
  // Without a direction there is nothing to normalize; the result is no rotation.
  if (glm::dot(forward, forward) < 1e-12f) return quat(1, 0, 0, 0);
  vec3 z = glm::normalize(forward);
  vec3 x = glm::cross(up, z);
  // When up is parallel to forward the product vanishes, and the x axis stands in for it.
  x = glm::dot(x, x) < 1e-12f ? vec3(1, 0, 0) : glm::normalize(x);
  // The second axis is computed anew, so up need not be at a right angle to forward.
  return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}
