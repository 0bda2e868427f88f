/*
 * Works out where a camera with a fixed heading may stand so that given places stay in the part of
 * the picture that the HUD leaves free. The constructor turns the view into slopes of the
 * picture's edges, MustSee narrows the allowed range place by place, and NearestTo and InTheMiddle
 * then pick a point in the heading's own axes and turn it back.
 */
#include "windows/fight/stage/camera/Standpoints.h"

#include "engine/ui/ui.h"

namespace {
constexpr float FREE_ASIDE = 36;  // canvas units that stay free on the left and on the right
}

Standpoints::Standpoints(const CameraView& view, quat heading, float above, float below) : heading_(heading) {
  mat4 clip = view.ToClip();
  vec2 half(1 / clip[0][0], 1 / clip[1][1]), canvas = Ui::Get().Screen().size;
  float side = (1 - 2 * FREE_ASIDE / canvas.x) * half.x;
  across_ = {-side, side};
  up_ = {(2 * below / canvas.y - 1) * half.y, (1 - 2 * above / canvas.y) * half.y};
}

void Standpoints::MustSee(vec3 place) {
  isFree_ = false;
  vec3 own = glm::inverse(heading_) * place;
  auto widen = [&](Side& side, float at) {
    side.least = std::min(side.least, at - side.lowSlope * own.z);
    side.most = std::max(side.most, at - side.highSlope * own.z);
  };
  widen(across_, own.x);
  widen(up_, own.y);
}

vec3 Standpoints::NearestTo(vec3 wish) const {
  if (isFree_) return wish;
  vec3 own = glm::inverse(heading_) * wish;
  // Going back comes first: with slopes of -0.5 and 0.5 and things at -2 and 2, ten ahead, the
  // range shrinks to one point at 6, and farther forward no place shows both.
  own.z = std::min({own.z, across_.Farthest(), up_.Farthest()});
  own.x = std::max(std::min(own.x, across_.To(own.z)), across_.From(own.z));
  own.y = std::max(std::min(own.y, up_.To(own.z)), up_.From(own.z));
  return heading_ * own;
}

vec3 Standpoints::InTheMiddle(vec3 wish) const {
  if (isFree_) return wish;
  vec3 own = glm::inverse(heading_) * wish;
  own.z = std::min({own.z, across_.Farthest(), up_.Farthest()});
  own.x = (across_.From(own.z) + across_.To(own.z)) / 2;
  own.y = (up_.From(own.z) + up_.To(own.z)) / 2;
  return heading_ * own;
}
