#include "core/scenes/SceneCover.h"

#include "engine/paint/theme.h"

DESCRIBE(SceneCover) {
  type.Base<Rect>();
  FIELDS(look, closed);
}

SceneCover::SceneCover() {
  anchor.max = vec2(1);
  touch = Touch::Solid;
}

void SceneCover::Draw(DrawContext& on) {
  if (look == CoverLook::Clouds) return DrawClouds(on.painter, on.area);
  if (look == CoverLook::Gate) return DrawGate(on.painter, on.area);
  BoxStyle night;
  night.top = night.bottom = Theme::Get().colours.night;
  on.painter.Box(on.area, night);
}

namespace {
void Soft(Painter& painter, vec2 middle, float radius, Colour colour) {
  BoxStyle ball;
  ball.radius = radius * 0.86f;
  ball.onlyShadow = true;
  ball.shadowBlur = radius * 0.32f;
  ball.shadow = colour;
  painter.Box(Area::Around(middle, radius * 1.72f, radius * 1.72f), ball);
}
}  // namespace

// Each puff throws its shade on those below it; each bank comes from its own side.
void SceneCover::DrawClouds(Painter& painter, const Area& area) const {
  constexpr float STEP = 118, RADIUS = 124;
  const Colour white(1, 0.98f, 0.95f), shade(0.80f, 0.79f, 0.93f);
  BoxStyle sky;  // whatever the puffs leave open
  sky.top = sky.bottom = white.Mix(shade, 0.4f).Faded(std::clamp(closed * 5 - 4, 0.0f, 1.0f));
  painter.Box(area, sky);
  int rows = int(area.h / STEP) + 2, columns = int(area.w / STEP) + 2;
  for (int row = rows; row-- > 0;) {
    for (int column = 0; column < columns; ++column) {
      float odd = float((row * 37 + column * 59 + row * column * 11) % 11) / 10;  // no two neighbours alike
      float radius = RADIUS * (0.7f + 0.75f * odd);
      vec2 at = {area.x + (float(column) + (row % 2 ? 0.5f : 0)) * STEP, area.y + float(row) * STEP};
      float side = at.x < area.Middle().x ? -1.0f : 1.0f;
      at.x += side * (1 - closed) * (area.w * 0.5f + 2 * RADIUS) * (0.85f + 0.3f * odd);
      Soft(painter, at + vec2(radius * 0.06f, radius * 0.2f), radius, shade);
      Soft(painter, at, radius * 0.9f, white);
    }
  }
}

// Planks with two iron bands and the arena's sign.
void SceneCover::DrawGate(Painter& painter, const Area& area) const {
  const Theme& theme = Theme::Get();
  const Colour dark = Colour::Hex(0x4a2a1c), light = Colour::Hex(0x6b3f28);
  int planks = int(area.w / 110) + 1;
  float width = area.w / float(planks);
  for (int i = 0; i < planks; ++i) {
    BoxStyle plank;
    plank.top = light.Mix(dark, i % 3 * 0.25f);
    plank.bottom = dark.Mix(theme.colours.night, i % 2 * 0.2f);
    plank.border = 2;
    plank.borderColour = theme.colours.ink;
    painter.Box({area.x + float(i) * width, area.y - 4, width, area.h + 8}, plank);
  }
  for (float at : {0.17f, 0.83f}) {
    BoxStyle iron;
    iron.top = Colour::Hex(0x8a8790);
    iron.bottom = Colour::Hex(0x4c4a55);
    iron.border = 3;
    iron.borderColour = theme.colours.ink;
    Area band{area.x - 4, area.y + area.h * at - 26, area.w + 8, 52};
    painter.Box(band, iron);
    for (int i = 0; i < planks; ++i) {
      BoxStyle nail;
      nail.radius = 8;
      nail.top = Colour::Hex(0xd0cdd6);
      nail.bottom = Colour::Hex(0x6d6a76);
      nail.border = 2;
      nail.borderColour = theme.colours.ink;
      painter.Box(Area::Around({area.x + (float(i) + 0.5f) * width, band.Middle().y}, 16, 16), nail);
    }
  }
  // A medal: a bronze rim around gold.
  BoxStyle disc;
  disc.radius = 110;
  disc.top = theme.fills.bronze.top;
  disc.bottom = theme.fills.bronze.bottom;
  disc.border = 5;
  disc.borderColour = theme.colours.ink;
  disc.shadowDown = 8;
  disc.shadowBlur = 20;
  disc.shadow = theme.colours.night.Faded(0.6f);
  painter.Box(Area::Around(area.Middle(), 220, 220), disc);
  BoxStyle gold;
  gold.radius = 90;
  gold.top = theme.fills.saffron.top;
  gold.bottom = theme.fills.saffron.bottom;
  gold.border = 3;
  gold.borderColour = theme.colours.ink;
  painter.Box(Area::Around(area.Middle(), 180, 180), gold);
  painter.Icon("helmet", Area::Around(area.Middle(), 152, 152));
}
