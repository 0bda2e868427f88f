/*
 * Draws a heap of cloud as flat sprites turned to the eye, and a ribbon through a row of points.
 * Both views append to the DrawList they are given and keep nothing from one picture to the next,
 * so whatever should look steady has to come from the object's place or the fields.
 */
#include "engine/render/cloud_view.h"

#include "engine/base/random.h"
#include "engine/render/draw_list.h"
#include "engine/render/model_builder.h"
#include "engine/render/palette.h"

DESCRIBE(CloudView) {
  type.Base<View>();
  type.MakesObject();
}
DESCRIBE(LineView) {
  type.Base<View>();
  type.MakesObject();
  FIELDS(points, width, from, to, glows);
}

namespace {
constexpr int SPRITES = 16;
const vec3 HALF{3.6f, 1.3f, 2.4f};  // of the heap
}  // namespace

void CloudView::Draw(DrawList& list) {
  if (opacity <= 0) return;
  mat4 place = ShownPlace(list);
  // At half opacity and below the shadow is left out at once, while the sprites go on fading.
  if (opacity > 0.5f) {
    DrawList::Body shadow;
    shadow.mesh = LoadMesh("parts/cloud");
    shadow.place = place;
    shadow.onlyShadow = true;
    shadow.owner = this;
    list.bodies.push_back(std::move(shadow));
  }
  vec3 light = Palette::Get().Find("cloud").colour;
  vec3 dark = glm::mix(Palette::Get().Find("violet").colour, light, 0.62f);
  // Seeded by the place, so a cloud at rest gets the same sprites in each picture: x 2 and z 10
  // give 62 + 570 + 999 = 1631.
  Random random(uint32_t(int(place[3].x * 31 + place[3].z * 57 + 999)));
  float scale = glm::length(vec3(place[0]));
  for (int k = 0; k < SPRITES; ++k) {
    // The root spreads the sprites evenly over the ground plan; without it they would crowd in the
    // middle.
    float angle = random.Range(0.0f, 6.2831853f), out = std::sqrt(random.Value());
    vec3 own(std::cos(angle) * out * HALF.x, (1 - out) * HALF.y + random.Range(-0.3f, 0.3f),
             std::sin(angle) * out * HALF.z);
    vec3 at = vec3(place * vec4(own, 1));
    float radius = (2.5f - out * 0.9f) * random.Range(0.85f, 1.15f) * scale;
    float tone = std::clamp(0.55f + (1 - out) * 0.35f + random.Range(-0.1f, 0.1f), 0.0f, 1.0f);
    // Late light comes from the upper left.
    auto shade = [&](float by) { return vec4(glm::mix(dark, light, std::clamp(tone + by, 0.0f, 1.0f)), opacity); };
    vec3 right = list.eye.right * radius, up = list.eye.up * radius;
    list.clouds.Quad({at - right - up, shade(-0.2f), {-1, -1}}, {at + right - up, shade(-0.75f), {1, -1}},
                     {at + right + up, shade(-0.1f), {1, 1}}, {at - right + up, shade(0.5f), {-1, 1}});
  }
}

void LineView::Draw(DrawList& list) {
  mat4 place = ShownPlace(list);
  Flats& flats = glows ? list.lights : list.marks;
  // Adding to i rather than subtracting from the size keeps an empty list from wrapping round;
  // inside the loop last is at least 1.
  for (size_t i = 0; i + 1 < points.size(); ++i) {
    vec3 a = vec3(place * vec4(points[i], 1)), b = vec3(place * vec4(points[i + 1], 1));
    vec3 aside = glm::cross(b - a, a - list.eye.at);
    // A piece without length, or one that points straight at the eye, has no sideways direction,
    // and normalizing it would divide by zero.
    if (glm::length(aside) < 1e-6f) continue;
    aside = glm::normalize(aside) * (width / 2);
    float last = float(points.size() - 1);
    // Colours go by the number of the point, not by length: of five points the second has a
    // quarter of the way to the end colour.
    vec4 start = from.Mix(to, float(i) / last).Faded(opacity).Vec(),
         end = from.Mix(to, float(i + 1) / last).Faded(opacity).Vec();
    flats.Strip(a - aside, a + aside, start, b - aside, b + aside, end);
  }
}
