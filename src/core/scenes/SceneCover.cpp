/*
 * Paints the cover over its whole area in one of three looks. Draw picks the look, and what is
 * painted later lies over what came before, so the order of the boxes is the order of depth. The
 * value of closed moves the clouds alone; the plain colour and the gate ignore it.
 */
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

// Heaps of puffs, lit from above, the nearest below; each bank comes from its own side.
void SceneCover::DrawClouds(Painter& painter, const Area& area) const {
  constexpr float ROW = 96, STEP = 150, RADIUS = 104;
  const Colour white(1, 0.985f, 0.96f), shade(0.80f, 0.77f, 0.92f);
  BoxStyle sky;  // whatever the puffs leave open
  // The sky stays clear up to closed 0.8 and is solid at 1: at 0.9 it is 0.9 * 5 - 4 = 0.5.
  sky.top = sky.bottom = white.Mix(shade, 0.5f).Faded(std::clamp(closed * 5 - 4, 0.0f, 1.0f));
  painter.Box(area, sky);
  // The spare three reach past the right and lower edges: a width of 1920 gives 12 + 3 columns,
  // the last at 2100, or 2025 in odd rows.
  int rows = int(area.h / ROW) + 3, columns = int(area.w / STEP) + 3;
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      // Worked out from row and column, so each puff keeps its size from frame to frame: row 1,
      // column 2 gives 37 % 11 = 4, thus 0.4.
      float odd = float((row * row * 3 + column * column * 5 + row * column * 7) % 11) / 10;  // no row is like the next
      float radius = RADIUS * (0.75f + 0.6f * odd);
      vec2 at = {area.x + (float(column) - (row % 2 ? 0.5f : 0)) * STEP, area.y + float(row) * ROW};
      float side = at.x < area.Middle().x ? -1.0f : 1.0f;
      // The side was chosen from the closed place, so no puff changes banks on its way. At width
      // 1920, closed 0.5 and odd 0.5 the shift is 0.5 * 1168 = 584.
      at.x += side * (1 - closed) * (area.w * 0.5f + 2 * RADIUS) * (0.85f + 0.3f * odd);
      BoxStyle puff;
      puff.radius = radius;
      puff.top = white;
      puff.bottom = white.Mix(shade, 0.85f);
      puff.shadowBlur = radius * 0.3f;
      puff.shadow = shade.Faded(0.55f);
      painter.Box(Area::Around(at, 2 * radius, 2 * radius), puff);
    }
  }
}

// Planks with two iron bands and the arena's sign.
void SceneCover::DrawGate(Painter& painter, const Area& area) const {
  const Theme& theme = Theme::Get();
  const Colour dark = Colour::Hex(0x4a2a1c), light = Colour::Hex(0x6b3f28);
  // One more than fits keeps planks under 110 wide: 1920 gives 18 of about 107. Even a narrow area
  // gets one, which keeps the division below from zero.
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
  // Half of 220, which makes the box a circle; the gold on it leaves a rim of 20.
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
