/*
 * Evaluates keyframed curves as cubics between neighbouring keys, and builds curves of straight
 * lines from points. Keys must be in order of time, since At searches them by halves.
 */
#include "engine/base/curve.h"

DESCRIBE(Curve::Key) {
  type.Name("CurveKey");
  FIELDS(time, value, in, out);
}
DESCRIBE(Curve) { FIELDS(keys); }

float Curve::At(float time) const {
  if (keys.empty()) return 0;
  // Written as a negation so that NaN ends here too; the search below would find no key after it.
  if (!(time > keys.front().time)) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  auto after = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& k) { return t < k.time; });
  const Key &a = after[-1], &b = after[0];
  if (std::isinf(a.out) || std::isinf(b.in)) return a.value;  // a step
  // Slopes are per unit of time, hence the factor span. Keys (0, 0) and (10, 2.5) with slopes of
  // .25 give .3125 + 1.25 - .3125 = 1.25 at time 5.
  float span = b.time - a.time;
  float t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
  return a.value * (2 * t3 - 3 * t2 + 1) + a.out * span * (t3 - 2 * t2 + t) + b.value * (3 * t2 - 2 * t3) +
         b.in * span * (t3 - t2);
}

Curve Curve::Through(std::vector<vec2> points) {
  // Stable, so that two points at one time keep their order and make a jump.
  std::stable_sort(points.begin(), points.end(), [](vec2 a, vec2 b) { return a.x < b.x; });
  Curve curve;
  for (vec2 p : points) curve.keys.push_back({p.x, p.y, 0, 0});
  for (size_t i = 1; i < points.size(); ++i) {
    float run = points[i].x - points[i - 1].x;
    curve.keys[i - 1].out = curve.keys[i].in = run > 0 ? (points[i].y - points[i - 1].y) / run : 0;
  }
  if (!curve.keys.empty()) {
    curve.keys.front().in = curve.keys.front().out;
    curve.keys.back().out = curve.keys.back().in;
  }
  return curve;
}

bool type_detail::TextForm<Curve>::From(Curve& curve, std::string_view text) {
  std::vector<vec2> points;
  if (!ValueFromText(points, text)) return false;
  curve = Curve::Through(std::move(points));
  return true;
}
