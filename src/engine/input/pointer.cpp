/*
 * Turns raw input events into calls on the handlers of objects. OnEvent sorts them: a press finds
 * its object through ObjectAt, canvases before the scene, and is kept in presses_ by finger, where
 * later moves and the release look it up. Moves can hand the press over to a drag; the release
 * decides between click and cancel. taps_ is told of presses and clicks and judges whether a press
 * comes too hastily to count. Keys and text go to focused_ alone. Places arrive in pixels and are
 * turned into canvas units before handlers see them.
 */
#include "engine/input/pointer.h"

#include "engine/render/camera.h"
#include "engine/render/collider.h"
#include "engine/render/screen.h"
#include "engine/ui/follow.h"
#include "engine/ui/ui.h"

struct Pointers::Press {
  int finger;
  Ref<Object> target;    // that was pressed
  Ref<Object> reached;   // the uppermost thing there, from which drags are offered outwards
  Ref<Object> dragging;  // that has taken the drag
  vec2 from, last;
  double since;
  bool mayClick = true;
};

namespace {
// Calls the live, enabled handlers on an active object. Handlers may change or destroy the object,
// so the size is read anew each round and alive ends the loop once the object is gone. A standard
// exception is logged and the next handler still gets its call.
template <class Call>
void EachHandler(Object* object, Call call) {
  if (!object || !object->IsActive()) return;
  Ref<Object> alive = object;
  for (size_t i = 0; alive && i < object->Components().size(); ++i) {
    Component& c = *object->Components()[i];
    auto* handler = dynamic_cast<PointerHandler*>(&c);
    if (!handler || !c.IsAlive() || !c.IsEnabled()) continue;
    try {
      call(*handler);
    } catch (const std::exception& e) {
      LogHandlerFailure(e);
    }
  }
}

Object* WithHandler(Object* object) {
  for (; object; object = object->Parent())
    if (object->Get<PointerHandler>()) return object;
  return nullptr;
}

// The nearest object outwards of which a handler says yes.
template <class Ask>
Object* Offer(Object* from, Ask ask) {
  for (Object* o = WithHandler(from); o; o = WithHandler(o->Parent())) {
    bool taken = false;
    EachHandler(o, [&](PointerHandler& h) { taken = taken || ask(h); });
    if (taken) return o;
  }
  return nullptr;
}
}  // namespace

Pointers& Pointers::Get() { return World::Get().System<Pointers>(); }

namespace {
Object* PickCollider(vec2 pixel) {
  CameraView* camera = CameraView::Main();
  if (!camera) return nullptr;
  auto hit = Casts::Along(camera->RayThrough(pixel * camera->Pixels() / Screen::Size()));
  return hit ? &hit->GetObject() : nullptr;
}
}  // namespace

Pointers::Pointers(World& world) : pickScene(PickCollider), world_(world) {
  world.System<Input>().onEvent.Add(this, &Pointers::OnEvent);
}
Pointers::~Pointers() = default;

void Pointers::OnEvent(const InputEvent& e) {
  switch (e.what) {
    case InputEvent::Press:
      return Down(e);
    case InputEvent::Move:
      return Move(e);
    case InputEvent::Release:
      return Up(e, false);
    case InputEvent::Cancel:
      return Up(e, true);
    case InputEvent::Wheel:
      return Wheel(e);
    case InputEvent::KeyDown:
      if (auto* keys = dynamic_cast<KeyHandler*>(focused_.Get())) e.used = keys->OnKey(e);
      return;
    case InputEvent::Text:
      if (auto* keys = dynamic_cast<KeyHandler*>(focused_.Get())) keys->OnText(e.text);
      return;
    case InputEvent::KeyUp:
      return;
  }
}

Object* Pointers::ObjectAt(vec2 pixel, bool* onCanvas) const {
  Ui& ui = world_.System<Ui>();
  auto hits = ui.HitsAt(ui.ToCanvas(pixel));
  if (onCanvas) *onCanvas = !hits.empty();
  if (!hits.empty()) return hits.front()->object;
  if (onlyTarget) return onlyTarget;
  return pickScene ? pickScene(pixel) : nullptr;
}

bool Pointers::IsOverUi(vec2 pixel) const {
  Ui& ui = world_.System<Ui>();
  return !ui.HitsAt(ui.ToCanvas(pixel)).empty();
}

Object* Pointers::TargetAt(vec2 pixel) const { return WithHandler(ObjectAt(pixel)); }

Pointers::Press* Pointers::Find(int finger) {
  for (auto& p : presses_)
    if (p->finger == finger) return p.get();
  return nullptr;
}

namespace {
PointerEvent MakeEvent(vec2 at, vec2 last, vec2 from, int finger, double pressedFor, Object* target) {
  return {finger, at, at - last, from, pressedFor, target};
}
}  // namespace

bool Pointers::IsSecondTap(vec2 pixel) const {
  return taps_.IsForNobody(TargetAt(pixel), world_.System<Ui>().ToCanvas(pixel), world_.screen.time);
}
void Pointers::TreatAsNew(const Object& control, bool isNext) {
  taps_.HandleChange(control, isNext);
  // Clearing mayClick makes Up end a held press with cancel instead of a click.
  for (auto& press : presses_)
    if (press->target == &control) press->mayClick = false;  // the finger is down already
}

void Pointers::Down(const InputEvent& e) {
  // A finger already down, or a negative one such as Input::SecondButton, starts no press here.
  if (!enabled || e.finger < 0 || Find(e.finger) || (!severalFingers && !presses_.empty())) return;
  bool onCanvas = false;
  Object* reached = ObjectAt(e.at, &onCanvas);
  vec2 at = world_.System<Ui>().ToCanvas(e.at);
  const double now = world_.screen.time;
  taps_.HandleDown(at, now);
  PointerEvent event = MakeEvent(at, at, at, e.finger, 0, reached);
  Object* catcher = Offer(reached, [&](PointerHandler& h) { return h.CatchesPress(event); });
  if (IsSecondTap(e.at)) {
    if (!onCanvas) return;
    event.target = nullptr;  // but a list can be pulled from there
  } else {
    event.target = catcher ? catcher : WithHandler(reached);
    selected_ = onCanvas ? (event.target ? event.target : reached) : nullptr;
    if (focused_ && focused_->object != event.target) Focus(nullptr);
  }
  // Stored before the handlers run, so that one calling TreatAsNew from OnPointerDown finds this
  // press and can deny it the click.
  presses_.push_back(std::make_unique<Press>(Press{e.finger, event.target, reached, nullptr, at, at, now}));
  EachHandler(event.target, [&](PointerHandler& h) { h.OnPointerDown(event); });
}

void Pointers::Move(const InputEvent& e) {
  Press* press = Find(e.finger);
  if (!press) {
    if (world_.System<Input>().HasMouse() && e.finger == 0) Hover(e.at);
    return;
  }
  vec2 at = world_.System<Ui>().ToCanvas(e.at);
  PointerEvent event =
      MakeEvent(at, press->last, press->from, e.finger, world_.screen.time - press->since, press->target);
  // With dragStart at 12, a move from (100, 100) to (108, 108) is 11.3 long and stays a press;
  // (109, 109) is 12.7 away and is offered. If nobody takes it, the next move beyond that distance
  // asks again.
  if (!press->dragging && glm::distance(at, press->from) > dragStart) {
    Ref<Object> taker = Offer(press->reached, [&](PointerHandler& h) { return h.TakesDrag(event); });
    // TakesDrag runs handler code, which may have ended this press, so the pointer is looked up
    // again.
    press = Find(e.finger);
    if (!press) return;
    press->dragging = taker;
    if (taker) {
      press->mayClick = false;
      // A press taken over by another object ends for its target here, with cancel and then up;
      // clearing target keeps Up from telling it again.
      if (taker != press->target) {
        EachHandler(press->target, [&](PointerHandler& h) {
          h.OnPointerCancel(event);
          h.OnPointerUp(event);
        });
        press->target = nullptr;
      }
      EachHandler(taker, [&](PointerHandler& h) { h.OnDragBegin(event); });
    }
  }
  press->last = at;
  EachHandler(press->dragging, [&](PointerHandler& h) { h.OnDrag(event); });
}

void Pointers::Up(const InputEvent& e, bool cancelled) {
  auto mine = std::find_if(presses_.begin(), presses_.end(), [&](auto& p) { return p->finger == e.finger; });
  if (mine == presses_.end()) return;
  // Taken out of the list before handlers run, so the finger is free again and their changes to
  // presses_ leave this press alone.
  auto press = std::move(*mine);
  presses_.erase(mine);
  vec2 at = cancelled ? press->last : world_.System<Ui>().ToCanvas(e.at);
  PointerEvent event =
      MakeEvent(at, press->last, press->from, e.finger, world_.screen.time - press->since, press->target);
  EachHandler(press->dragging, [&](PointerHandler& h) { h.OnDragEnd(event); });
  // A click needs the release over the same handler object as the press; otherwise the target
  // hears cancel before up.
  bool clicked =
      !cancelled && enabled && press->mayClick && press->target && WithHandler(ObjectAt(e.at)) == press->target;
  if (!clicked) EachHandler(press->target, [&](PointerHandler& h) { h.OnPointerCancel(event); });
  EachHandler(press->target, [&](PointerHandler& h) { h.OnPointerUp(event); });
  if (!clicked) return;
  Ref<Object> target = press->target;
  // Noted before OnPointerClick, since a handler that calls TreatAsNew there must find this click
  // in taps_. The Ref goes null if a handler destroys the object, and onClick is then not raised.
  taps_.HandleClick(target, at, world_.screen.time);
  EachHandler(target, [&](PointerHandler& h) { h.OnPointerClick(event); });
  if (target) onClick.Raise(*target);
}

void Pointers::Hover(vec2 pixel) {
  // While disabled nothing is hovered, so the next mouse move tells the old object that it was
  // left.
  Object* now = enabled ? WithHandler(ObjectAt(pixel)) : nullptr;
  if (hovered_ == now) return;
  Ref<Object> before = std::exchange(hovered_, Ref<Object>(now));
  EachHandler(before, [](PointerHandler& h) { h.OnPointerHover(false); });
  EachHandler(now, [](PointerHandler& h) { h.OnPointerHover(true); });
}

void Pointers::Wheel(const InputEvent& e) {
  if (!enabled) return;
  taps_.Forget();  // whoever turns it means what it brings
  bool onCanvas = false;
  Object* reached = ObjectAt(e.at, &onCanvas);
  vec2 at = world_.System<Ui>().ToCanvas(e.at);
  PointerEvent event = MakeEvent(at, at, at, 0, 0, reached);
  // Over a canvas the scene does not see the wheel, whether or not something there scrolls. Signs of its own places are
  // a part of it.
  const bool isSign = reached && reached->GetInParents<Follow>();
  e.used = Offer(reached, [&](PointerHandler& h) { return h.OnWheel(event, e.turns); }) || (onCanvas && !isSign);
}

void Pointers::Focus(Component* handler) {
  if (focused_ == handler) return;
  // Changed before either side is told, so Focused() already gives the new one inside
  // OnFocus(false).
  Ref<Component> before = std::exchange(focused_, Ref<Component>(handler));
  if (auto* keys = dynamic_cast<KeyHandler*>(before.Get())) keys->OnFocus(false);
  if (auto* keys = dynamic_cast<KeyHandler*>(focused_.Get())) keys->OnFocus(true);
}
