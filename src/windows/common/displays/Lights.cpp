/*
 * Paints its effects from the painter's boxes, using their rounded corners, shadows and borders.
 * Glow, Shade and Spotlight work from their fields at each draw. SparkBurst also keeps its
 * progress: a tween started by Play moves passed_ from 0 to 1, and Draw derives place, size and
 * fading from it.
 */
#include "windows/common/displays/Lights.h"

#include "engine/base/random.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"

DESCRIBE(Glow) {
  type.Base<Rect>();
  FIELDS(colour, blur, twinkles);
}
DESCRIBE(Shade) {
  type.Base<Rect>();
  FIELDS(top, bottom);
}
DESCRIBE(Spotlight) {
  type.Base<Rect>();
  FIELDS(dark, frame);
}
DESCRIBE(SparkBurst) {
  type.Base<Rect>();
  FIELDS(colour, count, seconds);
}

namespace {
void DrawPoint(Painter& painter, vec2 at, float size, Colour colour) {
  painter.Box(
      Area::Around(at, size, size),
      {.radius = size / 2, .top = colour, .bottom = colour, .shadowBlur = size * 2, .shadow = colour.Faded(0.8f)});
}
}  // namespace

void Glow::Draw(DrawContext& on) {
  float light = 1;
  if (twinkles) {
    // Each in its own rhythm, by its place.
    double rhythm = 1.3 + std::fmod(double(on.area.x) * 0.37, 1.0);
    // The light swings between 0.1 and 1. At x = 10 the rhythm is 1.3 + 0.7 = 2 radians a second,
    // and y shifts the phase.
    light = 0.55f + 0.45f * float(std::sin(GetClock().time * rhythm + double(on.area.y)));
  }
  on.painter.Box(on.area, {.radius = std::min(on.area.w, on.area.h) / 2,
                           .shadowBlur = blur,
                           .shadow = colour.Faded(light),
                           .onlyShadow = true});
  if (twinkles)
    DrawPoint(on.painter, on.area.Middle(), std::min(on.area.w, on.area.h) * 0.4f, Colour(1, 1, 1).Faded(light));
}

void SparkBurst::Play() {
  // A burst that is still running is stopped first, or two tweens would write passed_.
  Tweens::Kill(*this);
  passed_ = 0;
  Tweens::To(
      *this, [this] { return passed_; }, [this](float v) { passed_ = v; }, 1, seconds)
      .Easing(Ease::OutCubic);
}

void SparkBurst::Over(Object& thing, Colour colour) {
  if (!thing.IsActive()) return;  // nobody sees it
  SparkBurst& sparks = World::Get().Create("sparks", &thing).Add<SparkBurst>();
  sparks.anchor = {vec2(0.5f), vec2(0.5f), vec2(0.5f)};
  sparks.size = vec2(140);
  sparks.floats = true;
  sparks.colour = colour;
  sparks.Play();
  // The burst's object was made for this one play, so it goes when the time of the tween is over.
  sparks.After(sparks.seconds, [made = sparks.object] { made->Destroy(); });
}

void SparkBurst::Draw(DrawContext& on) {
  // passed_ begins at 1, so nothing is drawn before Play.
  if (passed_ >= 1) return;
  // The same seed at each draw gives each spark the same numbers again; otherwise the sparks would
  // jump about between frames.
  Random chance{uint32_t(count)};
  vec2 reach = vec2(on.area.w, on.area.h) / 2.0f;
  for (int i = 0; i < count; ++i) {
    // Each spark has its own slice of the circle: with 16 of them, number 2 starts from 45 degrees
    // and is shifted by a random share of 22.5.
    float angle = glm::radians((float(i) + chance.Value()) * 360 / float(count)), far = chance.Range(0.6f, 1.1f);
    vec2 at = on.area.Middle() + vec2(std::cos(angle), std::sin(angle)) * reach * far * passed_;
    // Halfway a spark has half its size but still three quarters of its light.
    DrawPoint(on.painter, at, chance.Range(5.0f, 11.0f) * (1 - passed_), colour.Faded(1 - passed_ * passed_));
  }
}

// In one piece each, the dark's edge below the frame: between several, bright lines would show at some sizes.
void Spotlight::Draw(DrawContext& on) {
  // The dark is one border 5003 wide around a box grown by 5000, so its inner edge lies 3 inside
  // the area, under the middle of the frame's 6.
  constexpr float FAR = 5000, RADIUS = 30, WIDTH = 6;
  Colour none{0, 0, 0, 0};
  on.painter.Box(
      on.area.Inset(-FAR),
      {.radius = FAR + RADIUS, .top = none, .bottom = none, .border = FAR + WIDTH / 2, .borderColour = dark});
  on.painter.Box(on.area, {.radius = RADIUS, .top = none, .bottom = none, .border = WIDTH, .borderColour = frame});
}
