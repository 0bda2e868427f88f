/*
 * Enters canvases in the list that Ui keeps and takes them out when they are destroyed, so that no
 * dead pointer stays there. A canvas without a parent runs on the screen's clock, however it was
 * made. SafeArea places its children within the safe part of the screen and remembers that part,
 * by which HasChanged notices another one.
 */
#include "engine/ui/canvas.h"

#include "engine/ui/ui.h"
#include "engine/ui/words.h"
#include "engine/world/world.h"

DESCRIBE(Canvas) {
  type.Base<Rect>();
  FIELDS(order);
}
DESCRIBE(SafeArea) { type.Base<Rect>(); }

Canvas::Canvas() { anchor.max = vec2(1); }

Canvas& Canvas::Make(std::string name, int order) {
  Object& root = World::Get().Create(std::move(name));
  World::Get().PutOnScreenClock(root);
  Canvas& canvas = root.Add<Canvas>();
  canvas.order = order;
  return canvas;
}

void Canvas::OnCreate() {
  Rect::OnCreate();
  if (!object->Parent()) World::Get().PutOnScreenClock(*object);
  Ui::Get().canvases_.push_back(this);
}

void Canvas::OnDestroy() {
  Rect::OnDestroy();
  std::erase(Ui::Get().canvases_, this);
}

SafeArea::SafeArea() { anchor.max = vec2(1); }

bool SafeArea::HasChanged() { return !(known_ == Ui::Get().Screen().safe); }

// Mirrored, a safe part from 40 to 940 on a width of 1000 starts at 60.
Area SafeArea::Inside(vec2 size) const {
  Area safe = Ui::Get().Screen().safe;
  // Cut-outs keep their side of the screen in every language.
  if (Language::IsRightToLeft()) safe.x = size.x - safe.Right();
  return {safe.x + padding.start, safe.y + padding.top, safe.w - padding.start - padding.end,
          safe.h - padding.top - padding.bottom};
}

void SafeArea::PlaceChildren() {
  known_ = Ui::Get().Screen().safe;
  Rect::PlaceChildren();
}
