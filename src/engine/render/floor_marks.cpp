/*
 * Draws the cells of a floor, with grid lines and painted areas, and single rings on the ground.
 * SetCells has to come before Paint, as it builds the cells and finds for each side the neighbour
 * that lies there; OnCreate does so from the rows, if there are some. Draw then puts the grid into
 * its own list and the painted cells into the marks, where DrawArea uses the neighbours to outline
 * cells of one colour together. Sides are counted by angle in the same way throughout, and that
 * has to stay so.
 */
#include "engine/render/floor_marks.h"

#include "engine/base/numbers.h"
#include "engine/render/draw_list.h"
#include "engine/render/noise.h"
#include "engine/render/palette.h"

DESCRIBE(FloorMarks) {
  type.Base<View>();
  type.MakesObject();
  FIELDS(sides, radius, showsGrid, gridColour, rows, fill);
}
DESCRIBE(FloorRing) {
  type.Base<View>();
  type.MakesObject();
  FIELDS(colour, radius, width, strength);
}

namespace {
constexpr float ABOVE = 0.04f;   // the floor
constexpr float LINED = 0.973f;  // share of a cell's radius up to which its lines reach
}  // namespace

vec3 FloorMarks::HexMiddle(int column, int row, float radius) {
  // Each row is shifted by half a cell against the one before, and this adds up: row 2, column -1
  // lies at x 0, straight beyond row 0, column 0.
  return {radius * std::sqrt(3.0f) * (float(column) + float(row) / 2), 0, radius * 1.5f * float(row)};
}

void FloorMarks::OnCreate() {
  std::vector<vec3> middles;
  // A row is given as its number, first column and last column, both included: 0, -2, 2 makes five
  // cells.
  for (vec3 r : rows)
    for (int column = int(r.y); column <= int(r.z); ++column) middles.push_back(HexMiddle(column, int(r.x), radius));
  if (!middles.empty()) SetCells(std::move(middles));
  for (Cell& cell : cells_) cell.colour = fill;
}

void FloorMarks::SetCells(std::vector<vec3> middles) {
  // The old cells go with their colours, and numbers handed to Paint now mean the new ones.
  cells_.clear();
  for (vec3 m : middles) cells_.push_back({m});
  // Twice the way from the middle to a side: 1.73 for a hexagon of radius 1, 1.41 for a square.
  float apart = 2 * radius * std::cos(PI / float(sides));
  for (Cell& cell : cells_)
    for (int side = 0; side < sides; ++side) {
      float angle = 2 * PI * float(side) / float(sides);
      vec3 there = cell.middle + vec3(std::cos(angle), 0, std::sin(angle)) * apart;
      // The middles are sums of rounded numbers, so a neighbour is accepted within 0.3 of the
      // radius.
      auto found = std::find_if(cells_.begin(), cells_.end(),
                                [&](const Cell& c) { return glm::distance(c.middle, there) < radius * 0.3f; });
      // Kept in the order of the sides, with -1 where the floor ends.
      cell.beside.push_back(found == cells_.end() ? -1 : int(found - cells_.begin()));
    }
}

void FloorMarks::Paint(int cell, Colour colour) { cells_.at(size_t(cell)).colour = colour; }
void FloorMarks::Wipe() {
  // Without alpha, Draw passes over the area of a cell; its grid lines remain.
  for (Cell& cell : cells_) cell.colour = {0, 0, 0, 0};
}

void FloorMarks::Band(DrawList& list, vec3 middle, vec2 from, vec2 to, vec4 inner, vec4 outer, int only) const {
  // Opacity comes in here, so callers must not multiply it in themselves.
  inner.a *= opacity, outer.a *= opacity;
  for (int side = 0; side < sides; ++side) {
    // A negative number means all sides.
    if (only >= 0 && only != side) continue;
    auto place = [&](vec2 at, float corner) {  // share of the radius, height
      // Corners lie half a side before and after the angle of the side, so side k of a band faces
      // the neighbour at k.
      float angle = 2 * PI * (float(side) + corner) / float(sides);
      return object->PointToWorld(middle +
                                  vec3(std::cos(angle) * at.x * radius, at.y, std::sin(angle) * at.x * radius));
    };
    list.marks.Strip(place(from, -0.5f), place(from, 0.5f), inner, place(to, -0.5f), place(to, 0.5f), outer);
  }
}

// One triangle a side; the lines are drawn by the program, as thin rings of their own would cost far more.
void FloorMarks::DrawGrid(DrawList& list, const Cell& cell, uint32_t seed) const {
  vec4 line(Palette::Get().Find(gridColour).colour, opacity);
  // The upper 24 bits divided by 2 to the 23rd give 0 to 2, less 1 gives -1 to 1. The seed is the
  // cell's number, so the tone stays the same in each picture.
  float tone = float(Scramble(seed) >> 8) / 8388608.0f - 1;  // cells differ a little
  auto corner = [&](float side) {
    float angle = 2 * PI * side / float(sides);
    vec3 out(std::cos(angle) * LINED * radius, ABOVE, std::sin(angle) * LINED * radius);
    return Flats::Corner{object->PointToWorld(cell.middle + out), line, {LINED, tone}};
  };
  Flats::Corner middle{object->PointToWorld(cell.middle + vec3(0, ABOVE, 0)), line, {0, tone}};
  for (int side = 0; side < sides; ++side)
    list.grid.corners.insert(list.grid.corners.end(), {middle, corner(float(side) - 0.5f), corner(float(side) + 0.5f)});
}

void FloorMarks::DrawArea(DrawList& list, const Cell& cell) const {
  vec3 colour(cell.colour.r, cell.colour.g, cell.colour.b), edge = glm::mix(colour, vec3(1), 0.55f);
  float strength = cell.colour.a;
  vec4 faint(colour, 0.10f * strength), soft(colour, 0.16f * strength), full(colour, 0.62f * strength);
  // The first band begins at share 0 and so shrinks to a triangle. Both meet at 0.54 with the same
  // colour, which leaves no seam.
  Band(list, cell.middle, {0, ABOVE}, {0.54f, ABOVE}, faint, soft);
  Band(list, cell.middle, {0.54f, ABOVE}, {0.924f, ABOVE}, soft, full);
  vec4 bright(edge, 0.95f * strength);
  for (int side = 0; side < sides; ++side) {
    int other = cell.beside[size_t(side)];
    // No border between neighbours of exactly the same colour, alpha included.
    if (other >= 0 && cells_[size_t(other)].colour == cell.colour) continue;
    // A little higher than the fill, so that the two do not lie in one plane.
    float y = ABOVE + 0.01f;
    Band(list, cell.middle, {0.906f, y}, {0.951f, y}, vec4(edge, 0), bright, side);
    Band(list, cell.middle, {0.951f, y}, {1.004f, y}, bright, bright, side);
    // Reaches past the cell's own radius and fades out over the ground beside it.
    Band(list, cell.middle, {1.004f, y}, {1.121f, y}, vec4(colour, 0.5f * strength), vec4(colour, 0), side);
  }
}

void FloorMarks::Draw(DrawList& list) {
  for (size_t i = 0; showsGrid && i < cells_.size(); ++i) DrawGrid(list, cells_[i], uint32_t(i) + 5000);
  for (const Cell& cell : cells_)
    if (cell.colour.a > 0) DrawArea(list, cell);
}

void FloorRing::Draw(DrawList& list) {
  // Only the place is taken from the matrix; turning or scaling the object does not change the
  // ring.
  vec3 middle = vec3(ShownPlace(list)[3]) + vec3(0, 0.06f, 0), shade = Palette::Get().Find(colour).colour;
  float alpha = strength * opacity;
  auto band = [&](float from, float to, float inner, float outer) {
    // Forty pieces of a twentieth of PI close the circle.
    for (int k = 0; k < 40; ++k) {
      auto place = [&](float radius, int step) {
        float angle = float(step) * PI / 20;
        return middle + vec3(std::cos(angle), 0, std::sin(angle)) * radius;
      };
      list.marks.Strip(place(from, k), place(from, k + 1), vec4(shade, inner), place(to, k), place(to, k + 1),
                       vec4(shade, outer));
    }
  };
  // With radius 1 and width 0.1 the glow rises from 0.55 to 0.9, climbs to full at 0.92, stays so
  // up to 1 and is gone at 1.05. Each band begins with the alpha at which the one before ended.
  band(radius * 0.55f, radius - width, 0, alpha * 0.45f);
  band(radius - width, radius - width * 0.8f, alpha * 0.45f, alpha);
  band(radius - width * 0.8f, radius, alpha, alpha);
  band(radius, radius + width * 0.5f, alpha, 0);
}
