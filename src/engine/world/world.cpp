/*
 * Keeps the tree of objects and drives it through time. Frame turns the time of a picture into
 * whole stage steps and one screen step; Step runs the hooks of one clock in a fixed order, and
 * EndStep finishes with late routines and delayed destruction. New trees come in through Adopt and
 * wake in Join. The lists hold bare pointers to components, so what has ended stays in memory
 * until Sweep has taken it out of them.
 */
#include "engine/world/world.h"

#include "engine/base/log.h"
#include "engine/files/background.h"
#include "engine/files/download.h"

namespace {
World* current = nullptr;
// After a hitch the stage catches up at most this far and leaves the rest.
constexpr int MOST_STEPS_A_PICTURE = 30;

// Links of a copy that pointed into the original tree point into the copy.
void Relink(const Type& type, void* value, const std::map<const Object*, Object*>& objects,
            const std::map<const void*, Component*>& components) {
  switch (type.kind) {
    case Kind::Link: {
      const void* target = type.target(value);
      if (!target) return;
      if (type.linksObject) {
        // A target outside the copied tree is not in the maps, so such a link goes on pointing to
        // the original.
        if (auto o = objects.find(static_cast<const Object*>(target)); o != objects.end())
          type.link(value, nullptr, o->second);
      } else if (auto c = components.find(type.item().asDescribed(const_cast<void*>(target))->Start());
                 c != components.end()) {
        type.link(value, c->second, nullptr);
      }
      return;
    }
    case Kind::Record:
      for (const Field& f : type.fields) Relink(f.type(), f.In(value), objects, components);
      return;
    case Kind::List:
    case Kind::Optional:
      for (size_t i = 0; i < type.length(value); ++i) Relink(type.item(), type.at(value, i), objects, components);
      return;
    case Kind::Map:
      type.each(value, [&](const void*, void* v) { Relink(type.item(), v, objects, components); });
      return;
    case Kind::Pointer:
      if (void* target = type.target(value)) {
        if (type.make) return Relink(type.item(), target, objects, components);
        Described* d = type.item().asDescribed(target);
        Relink(d->GetType(), d->Start(), objects, components);
      }
      return;
    default:
      return;
  }
}
}  // namespace

// Worlds nest: the newest is the current one and gives the place back when it goes, so they must
// end in reverse order.
World::World() : before_(current) { current = this; }

World::~World() {
  // Comes before current is set back, so that the last hooks still reach this world through Get.
  DestroyEverything();
  current = before_;
}

World& World::Get() { return *current; }
bool World::Exists() { return current; }

bool World::IsFound(const Component& c) { return c.IsAlive() && c.object->IsActive(); }

Object& World::Adopt(std::unique_ptr<Object> made, Object* parent) {
  Object& object = *made;
  object.parent_ = parent;
  object.moved_ = true;  // it stands where its parent does
  // A child takes over its parent's clock, while a root keeps its own.
  if (parent) object.SetClock(parent->onScreenClock_);
  (parent ? parent->children_ : roots_).push_back(std::move(made));
  object.SiblingList().push_back(&object);
  return object;
}

Object& World::Create(std::string name, Object* parent) {
  Object& object = Adopt(std::make_unique<Object>(std::move(name)), parent);
  // Under a template the object stays outside the world, with inWorld_ and active_ left as they
  // were made.
  if (parent && parent->IsTemplate()) return object;
  object.inWorld_ = true;
  object.active_ = !parent || parent->active_;
  return object;
}

// A copy outside the world, with its links turned to its own parts.
std::unique_ptr<Object> World::Copy(const Object& original) {
  std::map<const Object*, Object*> objects;
  std::map<const void*, Component*> components;
  std::function<std::unique_ptr<Object>(const Object&)> copy = [&](const Object& from) {
    auto to = std::make_unique<Object>(from.name);
    to->tag = from.tag;
    to->layer = from.layer;
    to->activeSelf_ = from.activeSelf_;
    to->position_ = from.position_;
    to->rotation_ = from.rotation_;
    to->scale_ = from.scale_;
    to->moved_ = true;
    objects[&from] = to.get();
    for (auto& c : from.components_) {
      if (!c->IsAlive()) continue;
      const Type& type = c->GetType();
      auto made = type.create();
      CopyFields(type, made->Start(), c->Start());
      auto* component = static_cast<Component*>(made.release());
      components[c->Start()] = component;
      to->AddComponent(std::unique_ptr<Component>(component));
    }
    for (Object* child : from.childList_) {
      auto made = copy(*child);
      made->parent_ = to.get();
      to->childList_.push_back(made.get());
      to->children_.push_back(std::move(made));
    }
    return to;
  };
  auto made = copy(original);
  // Links are turned only when the whole tree is copied, since one may point to a part that is
  // copied later.
  for (auto& [from, component] : components) Relink(component->GetType(), component->Start(), objects, components);
  made->name += "(Clone)";
  return made;
}

Object& World::Instantiate(const Object& original, Object* parent, bool keepWorldPose) {
  // Without keepWorldPose the copied local pose counts from the new parent. With plain shifts
  // only, local x 1 under a parent at 5, copied to a parent at 10, ends at 11; with it the copy
  // stays at 6.
  if (keepWorldPose) return Instantiate(original, original.Position(), original.Rotation(), parent);
  Object& object = Adopt(Copy(original), parent);
  if (!parent || !parent->IsTemplate()) Join(object);
  return object;
}

Object& World::Instantiate(const Object& original, vec3 position, quat rotation, Object* parent) {
  auto made = Copy(original);
  made->position_ = parent ? parent->PointToLocal(position) : position;
  // Undoes the parent's turn first, so that parent and local rotation together give the one asked
  // for.
  made->rotation_ = parent ? glm::inverse(parent->Rotation()) * rotation : rotation;
  Object& object = Adopt(std::move(made), parent);
  if (!parent || !parent->IsTemplate()) Join(object);
  return object;
}

// All objects of a new tree exist before the first hook runs.
void World::Join(Object& tree) {
  std::vector<Component*> joined;
  std::function<void(Object&)> enter = [&](Object& o) {
    o.inWorld_ = true;
    o.active_ = o.activeSelf_ && (!o.parent_ || o.parent_->active_);
    for (auto& c : o.components_) joined.push_back(c.get());
    for (Object* child : o.childList_) enter(*child);
  };
  enter(tree);
  // The components are in the lists before any OnCreate runs, so a hook can already count on them
  // being there.
  Follow(joined);
  for (Component* c : joined) {
    // An earlier hook in this loop may have ended this component or created it already.
    if (c->created_ || c->ended_) continue;
    c->Guard("OnCreate", [&] { c->OnCreate(); });
    c->created_ = true;
  }
  // A second pass, so that no component is refreshed here before the loop over OnCreate is
  // through.
  for (Component* c : joined) c->Refresh();
}

Object* World::FindByTag(std::string_view tag) const {
  auto all = FindAllByTag(tag);
  return all.empty() ? nullptr : all.front();
}

std::vector<Object*> World::FindAllByTag(std::string_view tag) const {
  std::vector<Object*> found;
  std::function<void(const std::vector<Object*>&)> walk = [&](const std::vector<Object*>& list) {
    for (Object* o : list) {
      // An inactive object hides its whole subtree. Found objects are listed parents first, which
      // decides what FindByTag returns.
      if (!o->IsActive()) continue;
      if (o->tag == tag) found.push_back(o);
      walk(o->Children());
    }
  };
  walk(rootList_);
  return found;
}

Object* World::FindByName(std::string_view name) const {
  for (Object* root : rootList_) {
    if (!root->IsActive()) continue;
    if (root->name == name) return root;
    if (Object* found = root->Find(name, false)) return found;
  }
  return nullptr;
}

// The switch is made at the root whichever object is given, because EachWith looks only at the
// roots to see whether a clock has anybody on it.
void World::PutOnScreenClock(Object& root) { root.Root().SetClock(true); }

template <class Call>
void World::Each(const std::vector<Component*>& list, Call call) {
  // Goes by index up to the first length, since a call may add to the list and move its storage.
  for (size_t i = 0, n = list.size(); i < n; ++i)
    if (Component* c = list[i]; c && c->on_ && c->IsAlive()) call(*c);
}

// Whoever turns out to lack the hook is asked no more. Those made meanwhile wait for the next step.
template <class Call>
void World::EachWith(bool Component::*hook, std::vector<Component*>& list, bool isStage, Call call) {
  // In a fight that is only computed nobody lives on the screen's clock.
  if (std::ranges::none_of(rootList_, [&](Object* root) { return root->onScreenClock_ != isStage; })) return;
  bool lacksIt = false;
  for (size_t i = 0, n = list.size(); i < n; ++i) {
    Component* c = list[i];
    // Skips those on the other clock: in a stage step the ones on the screen clock, in a screen
    // step the rest.
    if (!c->on_ || c->object->onScreenClock_ == isStage || !c->IsAlive()) continue;
    call(*c);
    lacksIt |= !(c->*hook);
  }
  // Erasing waits until the loop is over, as it would shift the places still to be visited.
  if (lacksIt) std::erase_if(list, [hook](Component* c) { return !(c->*hook); });
}

void World::Follow(const std::vector<Component*>& made) {
  components_.insert(components_.end(), made.begin(), made.end());
  // A new component enters all three lists unasked; EachWith drops it from those whose hook it
  // turns out to lack.
  for (auto* list : {&withFrames_, &withClips_, &withLateFrames_}) list->insert(list->end(), made.begin(), made.end());
}

void World::Frame(double seconds) {
  onInput.Raise();
  stageDebt_ += seconds * stageSpeed;
  // With 2.5 steps owed, two run and half a step stays for the next picture. The small addition
  // lets 1.9999999 count as 2.
  int steps = int(stageDebt_ / STAGE_STEP + 1e-6);
  if (steps > MOST_STEPS_A_PICTURE) {
    steps = MOST_STEPS_A_PICTURE;
    // With 45 steps owed, the debt is cut to the 30 that run, so that the other 15 do not come
    // back in the next picture.
    stageDebt_ = steps * double(STAGE_STEP);
  }
  for (int i = 0; i < steps; ++i) {
    stageDebt_ -= STAGE_STEP;
    stage.step = STAGE_STEP;
    Step(stage, true);
    EndStep(true);
  }
  // The rounding above may have run a step slightly too early and left the debt just below zero.
  stageDebt_ = std::max(stageDebt_, 0.0);
  // The screen steps once for each picture, even when no stage step was due, and stageSpeed does
  // not touch it.
  screen.step = float(seconds);
  Step(screen, false);
  // Layout and drawing come before EndStep, so that what it destroys at the end of the screen step
  // is still in this picture.
  onLayout.Raise();
  onDraw.Raise();
  EndStep(false);
  Background::RunAnswers();
  Download::RunAll();
  onAnswers.Raise();
  // Answers and downloads may have ended objects after the last EndStep.
  Sweep();
}

void World::Step(Clock& clock, bool isStage) {
  // Stage time is the count times the step, so rounding errors do not add up over a long run.
  clock.time = isStage ? double(++clock.steps) * STAGE_STEP : clock.time + clock.step;
  if (!isStage) ++clock.steps;

  for (size_t i = 0; i < toStart_.size(); ++i) {  // grows while hooks make more
    Component* c = toStart_[i];
    // One that is on but lives on the other clock keeps its place for that clock's step. One that
    // is off loses it below.
    if (!c || (c->on_ && c->object->onScreenClock_ == isStage)) continue;
    // The place is emptied before the hook runs, so that nothing reached from OnStart can start it
    // again from here.
    toStart_[i] = nullptr;
    if (!c->on_ || c->started_ || !c->IsAlive()) continue;
    c->started_ = true;
    c->Guard("OnStart", [c] { c->OnStart(); });
  }
  std::erase(toStart_, nullptr);
  if (isStage) onContacts.Raise();
  EachWith(&Component::frames_, withFrames_, isStage, [](Component& c) {
    // One switched on during this phase may come up before its OnStart; it is passed over until it
    // has started.
    if (c.started_) c.Guard("OnFrame", [&] { c.OnFrame(); });
  });
  RunRoutines(isStage, false);
  onTweens.Raise(clock);
  EachWith(&Component::clips_, withClips_, isStage, [](Component& c) { c.Guard("OnClips", [&] { c.OnClips(); }); });
  EachWith(&Component::lateFrames_, withLateFrames_, isStage, [](Component& c) {
    if (c.started_) c.Guard("OnLateFrame", [&] { c.OnLateFrame(); });
  });
}

void World::EndStep(bool isStage) {
  const Clock& clock = isStage ? stage : screen;
  endPass_ = &clock;
  RunRoutines(isStage, true);
  endPass_ = nullptr;
  for (size_t i = 0; i < later_.size(); ++i) {
    Object* o = later_[i].object;
    if (!o) {
      // At index 0 the decrement wraps around and the loop's increment brings it back to 0, so the
      // entry that moved up is not skipped.
      later_.erase(later_.begin() + i--);
    } else if (o->onScreenClock_ != isStage && later_[i].due <= clock.time) {
      // The entry leaves the list before Destroy, which may itself change the list.
      later_.erase(later_.begin() + i--);
      o->Destroy();
    }
  }
  if (!ended_.empty() || !removed_.empty()) Sweep();
}

// The order matters: last hooks first, then every list forgets the ended components, and only then
// is their memory given up.
void World::Sweep() {
  // The last hooks may destroy more.
  for (size_t i = 0; i < ended_.size(); ++i) ended_[i]->RunEnd();
  for (size_t i = 0; i < removed_.size(); ++i) removed_[i].GetEvenIfEnded()->RunEnd();
  if (ended_.empty() && removed_.empty()) return;
  auto forget = [](std::vector<Component*>& list) {
    std::erase_if(list, [](Component* c) { return !c || c->ended_; });
  };
  std::vector<size_t> gone;
  for (size_t i = 0; i < components_.size(); ++i)
    if (components_[i]->ended_) gone.push_back(i);
  for (auto& [key, kind] : kinds_) {
    // Here asked is a position in components_ and must move down by the number of erased entries
    // before it. With 2, 5 and 9 gone, 7 becomes 5. The search needs gone in rising order, as it
    // was collected.
    kind.asked -= size_t(std::ranges::lower_bound(gone, kind.asked) - gone.begin());
    forget(kind.all);
  }
  forget(components_);
  for (auto* list : {&withFrames_, &withClips_, &withLateFrames_}) forget(*list);
  forget(toStart_);
  for (auto& r : removed_) {
    Component* c = r.GetEvenIfEnded();
    // If the object has ended too, its components go with it further down.
    if (!c->object->ended_) std::erase_if(c->object->components_, [c](auto& mine) { return mine.get() == c; });
  }
  removed_.clear();
  std::vector<std::unique_ptr<Object>> dead;  // an ended parent takes its children along
  for (Object* o : ended_) {
    if (o->parent_ && o->parent_->ended_) continue;
    auto& siblings = o->parent_ ? o->parent_->children_ : roots_;
    auto mine = std::find_if(siblings.begin(), siblings.end(), [&](auto& s) { return s.get() == o; });
    // Moved aside rather than deleted at once, because a child later in ended_ still reads its
    // parent's ended_. All are freed together when the function returns.
    dead.push_back(std::move(*mine));
    siblings.erase(mine);
  }
  ended_.clear();
}

void World::Pause(bool paused) {
  // Only tells the components, on either clock; it does not hold time still.
  Each(components_, [&](Component& c) { c.Guard("OnPause", [&] { c.OnPause(paused); }); });
}

void World::Quit() {
  Each(components_, [&](Component& c) { c.Guard("OnQuit", [&] { c.OnQuit(); }); });
}

void World::Clear() {
  // Goes through a copy, since destroying a root changes rootList_.
  for (Object* root : std::vector<Object*>(rootList_))
    if (!root->staysAcrossScenes) root->DestroyNow();
}

void World::DestroyEverything() {
  while (!rootList_.empty()) rootList_.front()->DestroyNow();
  // Roots that stay across scenes have gone here as well, and so have any that the last hooks made
  // during the loop; now their memory is given up.
  Sweep();
}
