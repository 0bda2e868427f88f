/*
 * Turns a profile round the y axis into a body, band by band from the bottom up. Each band hands
 * its upper ring to the next, which either goes on from that ring, so that light runs over
 * smoothly, or starts a ring of its own and joins the two with a bevel. Lids are bands too, made
 * by leading the profile to the axis. A ball is a lathe with a half circle as profile, stretched
 * afterwards.
 */
#include "engine/base/numbers.h"
#include "engine/render/solid.h"

namespace {
constexpr float SMOOTH = 0.76f;  // cosine up to which light runs over a corner of the profile

class Lathe {
 public:
  explicit Lathe(const LatheShape& shape) : shape_(shape) {}

  Solid Turn() {
    std::vector<vec2> profile = shape_.profile;
    // The added point has the same height and radius 0, so the lid comes out as a flat band. The
    // profile must hold at least one point.
    if (!shape_.open && profile.front().x > 0) profile.insert(profile.begin(), vec2(0, profile.front().y));
    if (!shape_.open && profile.back().x > 0) profile.push_back({0, profile.back().y});
    std::erase_if(profile,
                  [last = vec2(1e9f)](vec2 p) mutable { return glm::distance(std::exchange(last, p), p) < 1e-6f; });

    std::vector<vec2> normals;
    for (size_t k = 0; k + 1 < profile.size(); ++k) {
      vec2 along = glm::normalize(profile[k + 1] - profile[k]);
      // A quarter turn to the right of the way along: a wall going up (0, 1) faces out (1, 0), and
      // a lid going inwards (-1, 0) faces up (0, 1). Hence the profile must run upwards.
      normals.push_back({along.y, -along.x});
    }
    std::optional<uint32_t> last;
    for (size_t k = 0; k < normals.size(); ++k) last = AddBand(profile, normals, k, last);
    return std::move(solid_);
  }

 private:
  // A band between two points of the profile; returns its upper ring.
  uint32_t AddBand(const std::vector<vec2>& profile, const std::vector<vec2>& normals, size_t k,
                   std::optional<uint32_t> below) {
    vec2 from = profile[k], to = profile[k + 1], normal = normals[k], lower = normal, upper = normal;
    // With at most 0.4 cut from each end, a fifth of the band is left however wide the bevel.
    float length = glm::distance(from, to), cut = std::min(shape_.bevel, length * 0.4f);
    bool isFirst = k == 0, isLast = k + 1 == normals.size();
    bool smoothBelow = !isFirst && glm::dot(normals[k - 1], normal) > SMOOTH;
    bool smoothAbove = !isLast && glm::dot(normals[k + 1], normal) > SMOOTH;
    vec2 along = (to - from) / length;
    if (smoothBelow)
      lower = glm::normalize(normals[k - 1] + normal);
    else if (!isFirst && from.x > 0)
      from += along * cut;
    if (smoothAbove)
      upper = glm::normalize(normals[k + 1] + normal);
    else if (!isLast && to.x > 0)
      to -= along * cut;
    // The band below made the same comparison and gave its upper ring the same mean normal, so
    // that ring can serve both.
    uint32_t start = smoothBelow ? *below : AddRing(from, lower);
    // At a sharp corner this strip is the bevel. If nothing was cut, both rings lie at one place
    // and Triangle drops the faces.
    if (below && !smoothBelow) Join(*below, start);
    uint32_t end = AddRing(to, upper);
    Join(start, end);
    return end;
  }

  uint32_t AddRing(vec2 at, vec2 normal) {
    uint32_t first = uint32_t(solid_.corners.size());
    float half = PI / float(shape_.sides);
    for (int k = 0; k < shape_.sides; ++k) {
      // Starting half a side on turns flat sides to the axes: four sides have corners at 45, 135,
      // 225 and 315 degrees.
      float angle = half + 2 * PI * float(k) / float(shape_.sides);
      vec3 place(std::sin(angle) * at.x, at.y, std::cos(angle) * at.x * shape_.squash);
      for (float side : {-half, half}) {  // flat sides need a corner for each of the two that meet
        float facing = shape_.flatSides ? angle + side : angle;
        // Squashing the body along z tilts its normals towards z, so they are divided where places
        // are multiplied.
        vec3 n(std::sin(facing) * normal.x, normal.y, std::cos(facing) * normal.x / shape_.squash);
        solid_.Add(place, glm::normalize(n));
        if (!shape_.flatSides) break;
      }
    }
    return first;
  }

  void Join(uint32_t below, uint32_t above) {
    int sides = shape_.sides;
    for (int k = 0; k < sides; ++k) {
      int next = (k + 1) % sides;
      // A flat side runs from the second corner at its start to the first at its end, which share
      // its normal. With 12 sides the last goes from 23 round to 0.
      uint32_t left = uint32_t(shape_.flatSides ? 2 * k + 1 : k), right = uint32_t(shape_.flatSides ? 2 * next : next);
      solid_.Quad(below + left, below + right, above + right, above + left);
    }
  }

  const LatheShape& shape_;
  Solid solid_;
};
}  // namespace

Solid Make(const LatheShape& lathe) { return Lathe(lathe).Turn(); }

Solid Make(const BallShape& ball) {
  LatheShape lathe;
  lathe.sides = ball.sides;
  // A whole ball ends in points on the axis and needs no lids; a cut one is closed where it was
  // cut.
  lathe.open = ball.cut == vec2(0, 1);
  // Ten sides give five bands, 36 degrees apart in a whole ball, whose cosine 0.81 is above
  // SMOOTH. Eight give 45 degrees and 0.71, so light breaks at the rings.
  int rings = std::max(3, ball.sides / 2);
  for (int k = 0; k <= rings; ++k) {
    float share = glm::mix(ball.cut.x, ball.cut.y, float(k) / float(rings)), angle = share * PI;
    // The poles are set to exactly 0, as the sine of a rounded PI is not, and the lathe tests for
    // a radius above 0.
    lathe.profile.push_back({share <= 0 || share >= 1 ? 0 : std::sin(angle), -std::cos(angle)});
  }
  Solid solid = Make(lathe);
  for (Solid::Corner& c : solid.corners) {
    c.at *= ball.size * 0.5f;
    // Normals are divided by the size for the same reason as with squash: a flattened ball faces
    // more upwards.
    c.normal = glm::normalize(c.normal / ball.size);
  }
  return solid;
}
