/*
 * Builds a roof of separate tiles, course by course on four sides, and closes it with an underside
 * and a row of ridge tiles. HalfAt gives the outline at any share of the height, and all parts
 * take their measures from it, so that they meet. Each tile is a front and an upper face with
 * corners of its own. Tones are drawn from the caller's random numbers while building, so changing
 * the order of tiles changes the look of a roof with the same seed.
 */
#include "engine/render/solid.h"

namespace {
constexpr float TONES = 0.10f;  // by which tiles differ

// Courses of tiles from the eaves up, each standing a little over the one above, then the ridge.
class Roof {
 public:
  Roof(const RoofShape& shape, Random& random)
      : shape_(shape), random_(random), step_(shape.height / float(shape.rows)), thick_(step_ * 0.32f) {}

  Solid Build() {
    for (int row = 0; row < shape_.rows; ++row)
      for (int side = 0; side < 4; ++side) AddCourse(row, side);
    AddUnderside();
    AddRidge();
    return std::move(solid_);
  }

 private:
  // Half of the roof's length and width at a share of its height.
  vec2 HalfAt(float share, float wider) const {
    // At half the height, a roof of 4 by 3 has halves of 2 and 0.75 with gables, but 1 and 0.75 as
    // a pyramid.
    return {shape_.size.x * (1 - (1 - shape_.ridge) * share) / 2 + wider, shape_.size.y * (1 - share) / 2 + wider};
  }
  vec2 UpperEdge(int row) const {
    // The little extra keeps the topmost edge from shrinking to a line or a point; the ridge tiles
    // lie over it.
    return HalfAt(float(row + 1) / float(shape_.rows), row + 1 == shape_.rows ? 0.02f : 0);
  }
  // Rounds to the nearest whole number of tiles, which are then stretched to fill the side: a half
  // of 2.07 with tiles of 0.45 gives 9.
  int TilesOn(float half) const { return std::max(1, int(2 * half / shape_.tile + 0.5f)); }

  void AddCourse(int row, int side) {  // sides: -z, +x, +z, -x
    bool alongX = side % 2 == 0;
    float sign = side == 0 || side == 3 ? -1.0f : 1.0f;
    // The foot has the lip added and the upper edge has not, so each course juts out by the lip
    // over the end of the one below.
    vec2 low = HalfAt(float(row) / float(shape_.rows), shape_.lip), high = UpperEdge(row);
    // From here on x is half the length along the side and y the distance out from the middle,
    // whichever way the side faces.
    if (!alongX) low = {low.y, low.x}, high = {high.y, high.x};
    float y = step_ * float(row);
    // Along the side, up, and out from the middle.
    auto place = [&](float along, float up, float out) {
      return alongX ? vec3(along, up, sign * out) : vec3(sign * out, up, along);
    };
    // At right angles to the slope: its rise and its run inwards change places.
    vec3 slope = glm::normalize(place(0, low.y - high.y, step_));
    // Snow lies across the steps and ends at the eaves. What faces up is darker by its tone instead.
    const bool isStep = row > 0;
    // The slope's normal also points partly outwards, so Triangle still winds the upright front
    // the right way.
    vec3 front = isStep ? slope : place(0, 0, 1);
    const float below = isStep ? -0.36f : -0.22f, above = isStep ? -0.22f : -0.05f;
    for (int tile = 0, count = TilesOn(low.x); tile < count; ++tile) {
      // Shares from -1 to 1, used for both edges, so tiles narrow towards a hip without gaps: the
      // first of four runs from -1 to -0.5.
      float from = 2 * float(tile) / float(count) - 1, to = 2 * float(tile + 1) / float(count) - 1;
      // One draw for the whole tile, with neighbours and courses set off against each other by
      // 0.03.
      float tone = random_.Range(-TONES, TONES) + ((tile + row) % 2 ? 0.03f : -0.03f);
      auto add = [&](float along, float up, float out, vec3 normal, float by) {
        return solid_.Add(place(along, up, out), normal, tone + by);
      };
      // The head reaches the height of the next lip, behind the next front. With steps of 0.3 and
      // a thickness of 0.096, row 0 ends at 0.396, while the front of row 1 goes from 0.281 to
      // 0.396.
      float foot = y - thick_ * 0.2f, lip = y + thick_, head = y + step_ + thick_;
      solid_.Quad(add(from * low.x, foot, low.y, front, below), add(to * low.x, foot, low.y, front, below),
                  add(to * low.x, lip, low.y, front, above), add(from * low.x, lip, low.y, front, above));
      solid_.Quad(add(from * low.x, lip, low.y, slope, 0.06f), add(to * low.x, lip, low.y, slope, 0.06f),
                  add(to * high.x, head, high.y, slope, -0.06f), add(from * high.x, head, high.y, slope, -0.06f));
    }
  }

  void AddUnderside() {
    vec2 low = HalfAt(0, shape_.lip);
    // The height of the lowest course's foot, so the underside meets its edges.
    float y = -thick_ * 0.2f;
    vec3 down(0, -1, 0);
    solid_.Quad(solid_.Add({-low.x, y, -low.y}, down), solid_.Add({low.x, y, -low.y}, down),
                solid_.Add({low.x, y, low.y}, down), solid_.Add({-low.x, y, low.y}, down));
  }

  void AddRidge() {  // half-round tiles
    float half = UpperEdge(shape_.rows - 1).x + shape_.lip * 0.8f, w = step_ * 0.22f + 0.04f;
    float y = shape_.height + thick_;
    // Height and z of half a ring, from the -z side over the top to the +z side; the normals below
    // rely on that order.
    const vec2 round[] = {
        {-w * 0.5f, -w}, {w * 0.35f, -w * 0.75f}, {w * 0.75f, 0}, {w * 0.35f, w * 0.75f}, {-w * 0.5f, w}};
    auto place = [&](float x, vec2 p) { return vec3(x, y + p.x, p.y); };
    for (int tile = 0, count = TilesOn(half); tile < count; ++tile) {
      float from = half * (2 * float(tile) / float(count) - 1), to = half * (2 * float(tile + 1) / float(count) - 1);
      float tone = random_.Range(-0.06f, 0.06f) + 0.10f;
      for (int k = 0; k < 4; ++k) {
        vec2 across = round[k + 1] - round[k];
        vec3 normal = glm::normalize(vec3(0, across.y, -across.x));
        solid_.Quad(solid_.Add(place(from, round[k]), normal, tone), solid_.Add(place(to, round[k]), normal, tone),
                    solid_.Add(place(to, round[k + 1]), normal, tone),
                    solid_.Add(place(from, round[k + 1]), normal, tone));
      }
    }
    // A fan from the first point closes each end. Both ends use the same order, as Triangle turns
    // them by their normals.
    for (float end : {-1.0f, 1.0f})
      for (int k = 1; k < 4; ++k)
        solid_.Triangle(solid_.Add(place(end * half, round[0]), {end, 0, 0}),
                        solid_.Add(place(end * half, round[k]), {end, 0, 0}),
                        solid_.Add(place(end * half, round[k + 1]), {end, 0, 0}));
  }

  const RoofShape& shape_;
  Random& random_;
  // The thickness is worked out from the step, so the step must stay declared first.
  float step_, thick_;
  Solid solid_;
};
}  // namespace

Solid Make(const RoofShape& roof, Random& random) { return Roof(roof, random).Build(); }
