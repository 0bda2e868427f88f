/*
 * Finds where a view is shown between two steps of the stage, and the space that an object and all
 * below it take up, which stays empty if none of their views has any.
 */
#include "engine/render/view.h"

#include "engine/render/draw_list.h"

DESCRIBE(View) {
  type.Base<Component>();
  FIELDS(tint, opacity, grey, order);
}

namespace {
constexpr float JUMP = 3;  // units in one step; who moves that far was put elsewhere
}

mat4 View::ShownPlace(const DrawList& list) const {
  const mat4& now = object->ToWorld();
  if (!before_ || object->LivesOnScreen() || *before_ == now) return now;
  const mat4& before = *before_;
  // Compares the z axes regardless of scale: beyond about 45 degrees a blend of matrices would
  // visibly shrink the shape.
  bool turned =
      glm::dot(vec3(before[2]), vec3(now[2])) < 0.7f * glm::length(vec3(before[2])) * glm::length(vec3(now[2]));
  if (turned || glm::distance(before[3], now[3]) > JUMP) return now;
  // At a blend of 0 it stands where it was remembered, at 1 where it is now.
  return before * (1 - list.blend) + now * list.blend;
}

Look View::GetLook() const { return {vec3(tint.r, tint.g, tint.b), opacity, grey}; }

Bounds BoundsOf(const Object& object) {
  Bounds all;
  for (View* view : object.GetAllInChildren<View>(true))
    if (Bounds b = view->GetBounds(); !b.IsEmpty()) all.Add(b);
  return all;
}
