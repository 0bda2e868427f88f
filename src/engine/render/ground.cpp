/*
 * Reads land from XML and turns it into a mesh and a picture. Reading fills a list of hills and a
 * list of strokes, each entry with a box beyond which it is skipped; height and colour at a place
 * come from running through these lists in order, so later entries work on what earlier ones left.
 * Mesh and picture share the same height function and spread their rows over threads that only
 * read the land. Whatever is added afterwards shows only in a mesh or picture made anew. PaintOver
 * works on a finished picture and repeats its light and grain, so that worn ways blend in.
 */
#include "engine/render/ground.h"

#include <thread>

#include "engine/render/noise.h"
#include "engine/render/palette.h"

namespace {
constexpr int TEXELS = 1024;  // that are painted,
constexpr int FINER = 2;      // and how many times as many there are in the end, with the grain of the sand
constexpr float GRAIN = 0.14f;
constexpr float HILL_NOISE = 0.16f;
constexpr int MOST_CELLS = 256, MOST_STROKES = 2000;

float DistanceToLine(vec2 p, vec2 a, vec2 b) {
  vec2 along = b - a;
  float square = glm::dot(along, along);
  // Clamping keeps the nearest point between the ends: for a line from 0 to 4 along x and a place
  // at 6, the share 1.5 becomes 1 and the distance 2. Two equal ends would divide by zero, so they
  // count as one point.
  float share = square > 0 ? std::clamp(glm::dot(p - a, along) / square, 0.0f, 1.0f) : 0;
  return glm::distance(p, a + along * share);
}

float DistanceToPath(vec2 p, const std::vector<vec2>& path) {
  // The path must not be empty. Starting with its first point lets a path of one point work as a
  // round spot.
  float nearest = glm::distance(p, path.front());
  for (size_t i = 0; i + 1 < path.size(); ++i) nearest = std::min(nearest, DistanceToLine(p, path[i], path[i + 1]));
  return nearest;
}

// Counts the sides that a ray towards +x crosses; an odd number means inside. The side from the
// last point to the first is included. Level sides fail the first test, so the division never
// meets a zero.
bool IsInside(vec2 p, const std::vector<vec2>& area) {
  bool inside = false;
  for (size_t i = 0, last = area.size() - 1; i < area.size(); last = i++) {
    vec2 a = area[i], b = area[last];
    if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) inside = !inside;
  }
  return inside;
}

vec3 ReadColour(const XmlElement& e, const char* otherwise) {
  std::string name = e.Text("colour", otherwise);
  if (!Palette::Get().Has(ColourName::Parse(name).name)) e.Fail("the palette has no colour " + name);
  return Palette::Get().Find(name).colour;
}

// Workers take turns by row, so costly regions are shared out: of four, worker 1 does rows 1, 5, 9
// and so on. The threads join when the list ends, so all rows are done on return. The work may
// write only what belongs to its own row and must not throw, as that would end the program.
void EachRow(int rows, const std::function<void(int)>& work) {
  // The number of cores may be reported as 0, hence at least one.
  int workers = std::clamp(int(std::thread::hardware_concurrency()), 1, 16);
  std::vector<std::jthread> threads;
  for (int w = 0; w < workers; ++w)
    threads.emplace_back([=, &work] {
      for (int row = w; row < rows; row += workers) work(row);
    });
}
}  // namespace

std::vector<vec2> ReadPath(const XmlElement& e) {
  std::vector<vec2> points = e.Points("at");
  if (!e.Flag("smooth") || points.size() < 3) return points;
  std::vector<vec2> path;
  for (size_t k = 0; k + 1 < points.size(); ++k) {
    // The curve passes through b and c, while a and d bend it; at both ends of the path the end
    // point stands in for the missing neighbour.
    vec2 a = points[k ? k - 1 : 0], b = points[k], c = points[k + 1], d = points[std::min(k + 2, points.size() - 1)];
    // Step 8 would be c, where the next stretch begins, so only the very last point is added by
    // hand. Three points give 17.
    for (int step = 0; step < 8; ++step) {
      float u = float(step) / 8;
      path.push_back(0.5f * (2.0f * b + (c - a) * u + (2.0f * a - 5.0f * b + 4.0f * c - d) * u * u +
                             (3.0f * b - a - 3.0f * c + d) * u * u * u));
    }
  }
  path.push_back(points.back());
  return path;
}

Ground::Ground(const XmlElement& e) {
  size_ = e.Number("size", 80, 1, 2000);
  cell_ = e.Number("cell", 1.5f, 0.1f, 100);
  // A size of 400 with cells of 1.5 would make 266 a side and is refused.
  if (size_ / cell_ > MOST_CELLS) e.Fail("cell is too small for this size");
  if (e.Has("water")) water_ = e.Number("water", 0);
  colour_ = ReadColour(e, "grass");
  Add(e, vec2(0));
}

// Only the children are read: size, cell, water and ground colour of an added land have no effect.
void Ground::Add(const XmlElement& e, vec2 middle) {
  int hills = 0;
  for (const XmlElement& child : e.Children()) {
    if (child.Name() == "paint") {
      ReadStroke(child, middle);
    } else if (child.Name() == "hill") {
      Hill hill{ReadPath(child),
                child.Number("r", 5, 0.01f, 1000),
                child.Number("h", 1, -100, 100),
                child.Number("flat", 0, 0, 0.99f),
                child.Number("wild", 0.3f, 0, 10),
                child.Number("bottom", -100, -100, 100)};
      if (hill.path.empty()) child.Fail("a hill needs a place in at");
      // Turned inside out, so that the first point sets both corners.
      hill.low = vec2(1e9f), hill.high = vec2(-1e9f);
      for (vec2& p : hill.path) {
        p += middle;
        hill.low = glm::min(hill.low, p - hill.radius * (1 + hill.wild));
        hill.high = glm::max(hill.high, p + hill.radius * (1 + hill.wild));
      }
      // Taking the middle off again makes the noise depend on the place within the added land, so
      // a hill keeps its shape wherever that land lies. The 3.7 for each hill sets those of one
      // land apart.
      hill.noiseStart = vec2(float(hills++) * 3.7f, 0) - middle * HILL_NOISE;
      hills_.push_back(std::move(hill));
    } else {
      child.Fail("a ground has paint and hill");
    }
  }
}

void Ground::ReadStroke(const XmlElement& e, vec2 landsMiddle) {
  Stroke stroke{ReadPath(e),
                e.Number("r", 1, 0, 1000),
                e.Number("soft", 0.25f, 0.001f, 1000),
                e.Number("wild", 0.5f, 0, 100),
                e.Number("strength", 1, 0, 1),
                e.Flag("fill"),
                ReadColour(e, "dust")};
  if (e.Has("circle")) {
    float radius = e.Number("circle", 1, 0, 1000);
    vec2 middle = stroke.path.empty() ? vec2(0) : stroke.path.front();
    stroke.path.clear();
    // 40 steps of 9 degrees; the last point falls on the first and closes the ring.
    for (int k = 0; k <= 40; ++k)
      stroke.path.push_back(middle + radius * vec2(std::sin(float(k) * 0.15707963f), std::cos(float(k) * 0.15707963f)));
  }
  if (stroke.path.empty()) e.Fail("paint needs a place in at");
  int copies = e.Whole("ring", 1, 1, 100);  // turned around the middle
  if (strokes_.size() + size_t(copies) > size_t(MOST_STROKES)) e.Fail("too much paint");
  for (int copy = 0; copy < copies; ++copy) {
    Stroke turned = stroke;
    float angle = 6.2831853f * float(copy) / float(copies), s = std::sin(angle), c = std::cos(angle);
    turned.low = vec2(1e9f), turned.high = vec2(-1e9f);
    float reach = stroke.radius + stroke.soft + stroke.wild;
    for (vec2& p : turned.path) {
      // Turned around the land's own middle first, then moved. With four copies, the second takes
      // 1 0 to 0 -1.
      p = landsMiddle + vec2(p.x * c + p.y * s, p.y * c - p.x * s);
      turned.low = glm::min(turned.low, p - reach);
      turned.high = glm::max(turned.high, p + reach);
    }
    strokes_.push_back(std::move(turned));
  }
}

float Ground::Hill::HeightAt(vec2 place) const {
  if (glm::any(glm::lessThan(place, low)) || glm::any(glm::greaterThan(place, high))) return 0;
  // Counted in radii from here on: 0 on the path, 1 at the foot of the hill before noise shifts
  // it.
  float distance = DistanceToPath(place, path) / radius;
  if (distance > 1 + wild) return 0;
  distance += (CloudNoise(place * HILL_NOISE + noiseStart) - 0.5f) * wild;
  // Full height is reached at a distance of flat. With flat 0.5 and no shift by noise, 0.75 gives
  // 0.25 / 0.5, and so half the height. Flat stays below 1, which keeps the divisor above 0.
  return height * glm::smoothstep(0.0f, 1.0f, (1 - distance) / (1 - flat));
}

float Ground::HeightAt(vec2 place) const {
  float height = 0;
  // Heights add up, but digging stops at the bottom: from 0, a hollow of -3 with bottom -2 ends at
  // -2. Land already at -4 stays at -4 and is not lifted.
  for (const Hill& hill : hills_) height = std::max(height + hill.HeightAt(place), std::min(height, hill.bottom));
  return height;
}

Mesh Ground::MakeMesh() const {
  Mesh mesh;
  mesh.nodes.push_back({});
  // Cells are stretched to fill the land exactly: 80 / 1.5 gives 53 cells of about 1.51.
  int cells = std::max(1, int(size_ / cell_));
  constexpr float BESIDE = 0.35f;
  constexpr float BEYOND = 40;  // so far land and sea go on where their picture ends: some screens look over that edge
  std::vector<Vertex>& vertices = mesh.vertices;
  vertices.resize(size_t(cells + 1) * size_t(cells + 1));
  EachRow(cells + 1, [&](int row) {
    for (int column = 0; column <= cells; ++column) {
      vec2 p = (vec2(column, row) / float(cells) - 0.5f) * size_;
      float height = HeightAt(p);
      vec3 normal(0, 1, 0);
      // Land under water is raised to its surface and faces straight up, so the mesh shows no
      // river bed.
      if (water_ && height < *water_)
        height = *water_;
      else if (!IsFlat())
        normal = glm::normalize(vec3(HeightAt(p - vec2(BESIDE, 0)) - HeightAt(p + vec2(BESIDE, 0)), 2 * BESIDE,
                                     HeightAt(p - vec2(0, BESIDE)) - HeightAt(p + vec2(0, BESIDE))));
      // Moves only the outermost corners, after their height has been taken, so the border cells
      // are drawn out: at size 80 the edge goes from 40 to 80.
      p += BEYOND * (vec2(column == cells, row == cells) - vec2(column == 0, row == 0));
      Vertex& v = vertices[size_t(row) * size_t(cells + 1) + size_t(column)];
      v.at = {p.x, height, p.y};
      v.normal = Vertex::Pack(normal);
      v.colour = {255, 255, 255, 0};
    }
  });
  mesh.Measure();
  for (int row = 0; row < cells; ++row)
    for (int column = 0; column < cells; ++column) {
      // b lies one row further than a. In this order both triangles face up.
      uint32_t a = uint32_t(row * (cells + 1) + column), b = a + uint32_t(cells) + 1;
      mesh.matte.insert(mesh.matte.end(), {a, b, a + 1, a + 1, b, b + 1});
    }
  return mesh;
}

float Ground::Stroke::DistanceTo(vec2 place) const {
  float distance = DistanceToPath(place, path);
  if (!isArea) return distance;
  // The path lacks the side that closes the area. Inside, the distance turns negative, so the
  // middle of an area is fully painted however wide it is.
  distance = std::min(distance, DistanceToLine(place, path.back(), path.front()));
  return IsInside(place, path) ? -distance : distance;
}

namespace {
// Land is lighter here and darker there.
float LightAt(vec2 place) {
  return std::sqrt(0.72f + 0.38f * CloudNoise(place * 0.22f + vec2(9, 0)) +
                   0.20f * CloudNoise(place * 1.3f + vec2(0, 5)));
}
// Light counts squared, so the grain does too.
float GrainAt(vec2 place) { return std::sqrt(1 - GRAIN / 2 + GRAIN * CloudNoise(place * 4.9f)); }
}  // namespace

vec3 Ground::ColourAt(vec2 place, float height) const {
  static const vec3 BEACH = Palette::Get().Find("sand+1").colour;
  vec3 colour = colour_;
  // One value serves all strokes and the beach, so their edges waver together.
  float noise = CloudNoise(place * 0.9f) - 0.5f;
  for (const Stroke& s : strokes_) {
    if (glm::any(glm::lessThan(place, s.low)) || glm::any(glm::greaterThan(place, s.high))) continue;
    float distance = s.DistanceTo(place) + noise * 2 * s.wild;
    // With r 1 and soft 0.25, paint is full up to 0.75, half at 1 and gone at 1.25.
    colour =
        glm::mix(colour, s.colour, s.strength * (1 - glm::smoothstep(s.radius - s.soft, s.radius + s.soft, distance)));
  }
  // Comes after the strokes and so covers them. Without noise, sand is full up to 0.12 above the
  // water, half at 0.31 and gone at 0.5; the river bed is sand too.
  if (water_) colour = glm::mix(colour, BEACH, 1 - glm::smoothstep(0.12f, 0.5f, height - *water_ + noise * 0.5f));
  return colour * LightAt(place);
}

Picture Ground::Paint(int coarse) const {
  struct Texel {
    vec3 colour;
    float height;
  };
  // Colour and height are costly, so they are worked out on a coarser grid; the second pass blends
  // them and adds only the grain at full size.
  std::vector<Texel> painted(size_t(TEXELS) * TEXELS);
  Palette::Get();  // loaded before the threads ask
  EachRow(TEXELS, [&](int row) {
    for (int column = 0; column < TEXELS; ++column) {
      vec2 place = ((vec2(column, row) + 0.5f) / float(TEXELS) - 0.5f) * size_;
      float height = HeightAt(place);
      painted[size_t(row) * TEXELS + size_t(column)] = {ColourAt(place, height), height};
    }
  });

  const int all = TEXELS * FINER >> coarse;
  const float finer = float(all) / TEXELS;
  Picture picture{all, all, std::vector<uint8_t>(size_t(all) * size_t(all) * 4)};
  EachRow(all, [&](int row) {
    uint8_t* out = &picture.rgba[size_t(row) * size_t(all) * 4];
    for (int column = 0; column < all; ++column) {
      // From the middle of a texel here to its place among the painted ones: at twice the size,
      // column 1 lies at 0.25. The upper limit keeps the neighbours at corner + 1 and corner +
      // TEXELS within the list.
      vec2 at = glm::clamp((vec2(column, row) + 0.5f) / finer - 0.5f, 0.0f, float(TEXELS) - 1.001f);
      size_t x = size_t(at.x), y = size_t(at.y), corner = y * TEXELS + x;
      vec2 u = at - vec2(x, y);
      auto between = [&](auto Texel::*value) {
        return glm::mix(glm::mix(painted[corner].*value, painted[corner + 1].*value, u.x),
                        glm::mix(painted[corner + TEXELS].*value, painted[corner + TEXELS + 1].*value, u.x), u.y);
      };
      vec2 place = at / float(TEXELS) * size_;
      vec3 colour = between(&Texel::colour) * GrainAt(place);
      colour = glm::clamp(colour, 0.0f, 1.0f) * 255.0f;
      // The height follows as the fourth byte: 1.5 becomes 188, and beyond about 3.2 up or down it
      // stays at the limit.
      for (int k = 0; k < 3; ++k) *out++ = uint8_t(colour[k]);
      *out++ = uint8_t(std::clamp(between(&Texel::height) * 40 + 128, 0.0f, 255.0f));
    }
  });
  return picture;
}

void Ground::PaintOver(Picture& paint, const std::vector<Way>& ways) const {
  // Taken from the picture, so halved ones work as well; it must show the whole land.
  float texel = size_ / float(paint.width);
  for (const Way& way : ways) {
    if (way.path.empty()) continue;
    vec3 colour = Palette::Get().Find(way.colour).colour;
    float reach = way.radius + way.soft + way.wild;
    vec2 low(1e9f), high(-1e9f);
    for (vec2 p : way.path) low = glm::min(low, p - reach), high = glm::max(high, p + reach);
    glm::ivec2 from = glm::max(glm::ivec2((low + size_ / 2) / texel), 0);
    glm::ivec2 to = glm::min(glm::ivec2((high + size_ / 2) / texel), glm::ivec2(paint.width, paint.height));
    // Rows count from 0 here, hence from.y is added again. A way is finished before the next
    // starts, so later ones lie on top.
    EachRow(std::max(0, to.y - from.y), [&](int row) {
      for (int column = from.x; column < to.x; ++column) {
        vec2 place = (vec2(column, row + from.y) + 0.5f) * texel - size_ / 2;
        float distance = DistanceToPath(place, way.path);
        if (distance > reach) continue;
        distance += (CloudNoise(place * 0.9f) - 0.5f) * 2 * way.wild;
        float share = way.strength * (1 - glm::smoothstep(way.radius - way.soft, way.radius + way.soft, distance));
        if (share <= 0) continue;
        // The picture already has light and grain in it, so the way's colour needs them too before
        // mixing. Half the size is added because Paint measures grain from the corner of the land.
        vec3 worn = glm::clamp(colour * LightAt(place) * GrainAt(place + size_ / 2), 0.0f, 1.0f) * 255.0f;
        uint8_t* out = &paint.rgba[size_t((row + from.y) * paint.width + column) * 4];
        // The fourth byte holds the height and is left alone.
        for (int k = 0; k < 3; ++k) out[k] = uint8_t(glm::mix(float(out[k]), worn[k], share));
      }
    });
  }
}
