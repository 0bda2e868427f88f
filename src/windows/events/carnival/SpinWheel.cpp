/*
 * Draws a prize wheel with a pointer that ticks as slice borders pass it. Whoever spins the wheel
 * feeds TurnTo one angle after another; it compares the old angle with the new and, if a border
 * went by, plays the sound and knocks the pointer aside. OnFrame moves the lamps' clock on and
 * lets the pointer swing back, and Draw only reads what these two have left. A value written
 * straight into angle turns the wheel without sound or strike.
 */
#include "windows/events/carnival/SpinWheel.h"

#include "core/sound/SoundManager.h"
#include "engine/paint/parts.h"

DESCRIBE(SpinWheel) {
  type.Base<Rect>();
  FIELDS(angle, awning, flickers, arrowSound);
}

namespace {
constexpr float DISC = 0.836f;                    // of the wheel's size
constexpr float PRIZE_AT = 0.68f;                 // of the disc's radius
constexpr float NARROW = 30, NARROW_SIZE = 0.7f;  // degrees; narrower slices have smaller icons
constexpr float HUB = 0.1f / DISC * 2;            // of the disc's radius
constexpr int LAMPS = 24, STRIPES = 10;
constexpr float STRIKE = 26, BACK = 9;  // degrees, and how fast the pointer comes back
const Colour INK = Colour::Hex(0x2b1710), CREAM = Colour::Hex(0xfff3d6);
}  // namespace

void SpinWheel::TurnTo(float newAngle) {
  auto turns = [](float at) { return std::floor(at / 360); };
  int passed = 0;
  // A border stands under the pointer when its angle on screen is a multiple of 360, so a changed
  // count of whole turns means that it has passed. A border at 90 with the wheel going from 260 to
  // 280 moves from 350 to 370, from turn 0 to turn 1. The absolute value makes it work backwards
  // too.
  for (const Slice& slice : slices) passed += int(std::abs(turns(newAngle + slice.from) - turns(angle + slice.from)));
  if (passed > 0) {
    // At the top a clockwise wheel moves to the right and takes the pointer's tip along, which for
    // a pointer hung from above is a counterclockwise swing. However many borders pass in one
    // call, there is one strike and one sound.
    struck_ = newAngle > angle ? -STRIKE : STRIKE;
    SoundManager::PlayUI(arrowSound);
  }
  angle = newAngle;
}

void SpinWheel::OnFrame() {
  time_ += Step();
  // Takes off a share of what is left: a step of 0.02 takes 18%, so 26 becomes about 21.3. The cap
  // at 1 keeps a long step from throwing the pointer past its rest.
  struck_ -= struck_ * std::min(1.0f, BACK * Step());
}

void SpinWheel::Draw(DrawContext& on) {
  Painter& painter = on.painter;
  vec2 middle = on.area.Middle();
  float size = std::min(on.area.w, on.area.h);
  Area disc = Area::Around(middle, size * DISC, size * DISC);
  painter.Icon("wheel-rim", Area::Around(middle, size, size));
  painter.PushPose(middle, vec2(1), angle, vec2(0));
  DrawSlices(painter, disc);
  painter.PopPose();
  if (awning > 0) DrawAwning(painter, disc);
  painter.Icon("wheel-hub", Area::Around(middle, size * 0.2f, size * 0.2f));
  // The disc ends at 0.418 of the size and the rim at 0.5, so 0.461 puts the lamps about halfway
  // between.
  DrawLamps(painter, middle, size * 0.461f);
  vec2 hinge{middle.x, middle.y - size * 0.51f};
  painter.PushPose(hinge, vec2(1), struck_, vec2(0));
  painter.Icon("pointer", Area::Around(hinge + vec2(0, size * 0.05f), size * 0.15f, size * 0.15f));
  painter.PopPose();
}

void SpinWheel::DrawSlices(Painter& painter, const Area& disc) const {
  vec2 middle = disc.Middle();
  float radius = disc.w / 2;
  for (size_t i = 0; i < slices.size(); ++i) {
    const Slice& slice = slices[i];
    painter.PushSector(middle, slice.from, slice.to);
    painter.Icon("wheel-slice", disc, {slice.colour});
    painter.PopSector();
  }
  // A second pass, because the fill of a later slice would otherwise cover borders and prizes
  // already drawn beside it.
  for (const Slice& slice : slices) {
    painter.PushPose(middle, vec2(1), slice.from, vec2(0));
    painter.Box({middle.x - 2.5f, disc.y + 2, 5, radius - 2}, {.top = INK, .bottom = INK});
    painter.PopPose();
    DrawPrize(painter, disc, slice);
  }
  if (glowing < 0) return;
  const Slice& won = slices[size_t(glowing)];
  // A glowSize above 1 lets the light reach beyond the disc, still cut to the slice's sector.
  float reach = radius * glowSize;
  painter.PushSector(middle, won.from, won.to);
  painter.Box(Area::Around(middle, reach * 2, reach * 2),
              {.radius = reach, .top = CREAM.Faded(glow), .bottom = CREAM.Faded(glow)});
  painter.PopSector();
}

void SpinWheel::DrawPrize(Painter& painter, const Area& disc, const Slice& slice) const {
  if (slice.isEmpty) return;
  // The number turns with its slice and stays upright, so that it can be read all round: beside the icon it needs more
  // room than below it, and a long one pushes the icon towards the rim.
  constexpr float HALF_DIGIT = 6.5f, HALF_LINE = 13, GAP = 3;
  constexpr size_t SHORT = 3;
  vec2 middle = disc.Middle();
  float radius = disc.w / 2, size = radius * 0.4f * (slice.to - slice.from < NARROW ? NARROW_SIZE : 1);
  float at = (slice.amount.size() > SHORT ? PRIZE_AT + 0.1f : PRIZE_AT) * radius;
  float middleAt = (slice.from + slice.to) / 2;
  painter.PushPose(middle, vec2(1), middleAt, vec2(0));
  painter.Icon(slice.icon, Area::Around(middle - vec2(0, at), size, size), {slice.tint});
  painter.PopPose();
  if (slice.amount.empty()) return;
  float turn = glm::radians(middleAt), seen = glm::radians(middleAt + angle);
  // Half of what the upright number takes up along the spoke. With "1000" and a radius of 200, the
  // icon sits at 156 and is 80 wide; at the top half is 13 and the number goes to 103, at the side
  // it is 26 and the number moves in to 90.
  float half =
      std::abs(std::sin(seen)) * HALF_DIGIT * float(slice.amount.size()) + std::abs(std::cos(seen)) * HALF_LINE;
  // Never closer than the hub's edge plus half the number and the gap, even if that brings it
  // under the icon.
  float out = std::max(at - size / 2 - half, radius * HUB + half + GAP);
  vec2 place = middle + vec2(std::sin(turn), -std::cos(turn)) * out;
  // Cancels the turn that Draw has pushed, so this only comes out upright inside that pose.
  painter.PushPose(place, vec2(1), -angle, vec2(0));
  DrawLabel(painter, Area::Around(place, size * 2, 30), slice.amount,
            {.size = 26, .colour = CREAM, .outline = 2.6f, .outlineColour = INK});
  painter.PopPose();
}

void SpinWheel::DrawLamps(Painter& painter, vec2 middle, float radius) const {
  for (int i = 0; i < LAMPS; ++i) {
    float turn = glm::radians(360.0f * (float(i) + 0.5f) / LAMPS);
    vec2 at = middle + vec2(std::sin(turn), -std::cos(turn)) * radius;
    // Every third lamp is lit, and the pattern moves back by one lamp at each step. LAMPS has to
    // stay a multiple of 3, or the ring shows a seam where it closes.
    bool isLit = !flickers || (i + int(time_ * 6)) % 3 == 0;
    Colour light = isLit ? Colour::Hex(0xfff6c8) : Colour::Hex(0xb98a4a);
    if (isLit)
      painter.Box(Area::Around(at, 16, 16),
                  {.radius = 8, .shadowBlur = 18, .shadow = Colour::Hex(0xffd75f).Faded(0.8f), .onlyShadow = true});
    painter.Box(Area::Around(at, 15, 15),
                {.radius = 7.5f, .top = light, .bottom = light, .border = 2.5f, .borderColour = INK});
  }
}

// Red and cream stripes that end in scallops; only as much of it as has come down.
void SpinWheel::DrawAwning(Painter& painter, const Area& disc) const {
  painter.PushClip(disc, disc.w / 2);
  // For a disc of 400 a stripe is 40 wide, and bottom goes from 20 above the disc to 420 below its
  // top. The scallops hang another 20 lower, so at 0 nothing shows and at 1 they are past the
  // disc's lower edge.
  float width = disc.w / STRIPES, bottom = disc.y + (disc.h + width) * awning - width / 2;
  for (int i = 0; i < STRIPES; ++i) {
    Colour top = i % 2 ? CREAM : Colour::Hex(0xd9503a), low = i % 2 ? Colour::Hex(0xe9cf9c) : Colour::Hex(0x932a22);
    // Begins one width above the disc so that the rounded upper corners are clipped away; the
    // extra 0.5 lets neighbours overlap.
    Area stripe{disc.x + width * float(i), disc.y - width, width + 0.5f, bottom - disc.y + width * 1.5f};
    painter.Box(stripe, {.radius = width / 2, .top = top, .bottom = low, .border = 2, .borderColour = INK.Faded(0.5f)});
  }
  painter.PopClip();
}
