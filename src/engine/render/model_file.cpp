/*
 * Reads models from XML into trees of elements and keeps them by path, each read once until the
 * files change. ModelElement::Read takes what elements share, then what the tag needs; it calls
 * itself for groups and goes back to the store for files that are used. Values are checked here,
 * so that building can rely on them. A fault ends the reading of its file, is logged by the store
 * and leaves that path without a model, and files that use it fail in turn.
 */
#include "engine/render/model_file.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/render/effect.h"
#include "engine/render/skeleton.h"

namespace {
// The messages about profiles and outlines spell out the 200, so they change together with
// MOST_CORNERS.
constexpr int MOST_COPIES = 2000, MOST_SIDES = 64, MOST_CORNERS = 200, MOST_TILES = 200;

// Only the name is checked against the palette, not the step.
ColourName ReadColour(const XmlElement& e, std::string_view text) {
  ColourName colour = ColourName::Parse(text);
  if (!Palette::Get().Has(colour.name)) e.Fail("the palette has no colour " + std::string(text));
  return colour;
}

// Where a beam stands and what it points along; its length goes into the shape.
std::optional<float> ReadBeam(const XmlElement& e, mat4& beam) {
  // Without both ends there is no beam: the matrix stays as it was, and the caller reads a length
  // or size of its own.
  if (e.Has("from") != e.Has("to")) e.Fail("a beam needs from and to");
  if (!e.Has("from")) return std::nullopt;
  vec3 from = e.Triple("from", vec3(0)), to = e.Triple("to", vec3(0));
  float length = glm::distance(from, to);
  if (length < 1e-4f) e.Fail("from and to are the same place");
  vec3 y = (to - from) / length;
  // The second direction must not be nearly parallel to the beam, or the cross product shrinks
  // towards nothing; steep beams therefore use z instead of y. A beam from the origin to (3, 0, 0)
  // has length 3, its y along the world's x, its x along z and its z along y.
  vec3 x = glm::normalize(glm::cross(y, std::abs(y.y) > 0.95f ? vec3(0, 0, 1) : vec3(0, 1, 0)));
  beam = mat4(vec4(x, 0), vec4(y, 0), vec4(glm::cross(x, y), 0), vec4(from, 1));
  return length;
}

int ReadSides(const XmlElement& e, int otherwise) { return e.Whole("sides", otherwise, 3, MOST_SIDES); }
float ReadBevel(const XmlElement& e, float otherwise) { return e.Number("bevel", otherwise, 0, 100); }

BoxShape ReadBox(const XmlElement& e, mat4& beam) {
  BoxShape box;
  // For a beam, size holds only two numbers, its thickness; the length between the ends becomes
  // the height.
  if (auto length = ReadBeam(e, beam)) {
    vec2 thick = e.Pair("size", vec2(0.2f));
    box.size = {thick.x, *length, thick.y};
  } else {
    box.size = e.Triple("size", vec3(1));
  }
  if (glm::any(glm::lessThanEqual(box.size, vec3(0)))) e.Fail("size must be above 0");
  box.top = e.Pair("top", vec2(1));
  if (glm::any(glm::lessThan(box.top, vec2(0)))) e.Fail("top must not be below 0");
  box.lean = e.Pair("lean", vec2(0));
  // The usual bevel follows the thinnest side, so that a thin board is not rounded away: 0.09 for
  // a box of 1, 0.026 where the thinnest side is 0.2.
  box.bevel = ReadBevel(e, 0.08f * std::min({box.size.x, box.size.y, box.size.z}) + 0.01f);
  return box;
}

LatheShape ReadCylinder(const XmlElement& e, mat4& beam) {
  auto length = ReadBeam(e, beam);
  // The top is a share of the radius, not a length: r 0.5 with top 0.6 ends at 0.3, and top 0
  // makes a cone.
  float radius = e.Number("r", 0.5f, 1e-4f, 1e4f), top = e.Number("top", 1, 0, 100) * radius;
  float height = length ? *length : e.Number("h", 1, 1e-4f, 1e4f);
  LatheShape lathe;
  // It stands on its origin and rises along y, which is what ReadBeam's matrix expects: the foot
  // lies at from, the head at to.
  lathe.profile = {{radius, 0}, {top, height}};
  // Few sides, asked for by name, are meant as edges: 6 gives a flat-sided post, 7 a round one.
  // Without the attribute it is round.
  lathe.flatSides = e.Has("sides") && ReadSides(e, 10) < 7;
  lathe.sides = ReadSides(e, 10);
  // The smaller limit wins: a disc 0.1 high with a radius of 0.5 gets 0.006 from its height, not
  // 0.06 from its radius.
  lathe.bevel = ReadBevel(e, std::min(0.06f * height, 0.12f * radius));
  lathe.squash = e.Number("squash", 1, 0.01f, 100);
  return lathe;
}

LatheShape ReadLathe(const XmlElement& e) {
  LatheShape lathe;
  lathe.profile = e.Points("profile");
  if (lathe.profile.size() < 2 || lathe.profile.size() > size_t(MOST_CORNERS)) e.Fail("profile needs 2 to 200 points");
  for (vec2 p : lathe.profile)
    if (p.x < 0) e.Fail("profile has a radius below 0");
  // Searches for two neighbours that differ. If there are none, all points are one and there is
  // nothing to turn about the axis.
  if (std::adjacent_find(lathe.profile.begin(), lathe.profile.end(), std::not_equal_to<vec2>()) == lathe.profile.end())
    e.Fail("profile is a single point");
  lathe.flatSides = e.Has("sides") && ReadSides(e, 12) < 7;
  lathe.sides = ReadSides(e, 12);
  lathe.bevel = ReadBevel(e, 0.02f);
  lathe.squash = e.Number("squash", 1, 0.01f, 100);
  lathe.open = e.Flag("open");
  return lathe;
}

BallShape ReadBall(const XmlElement& e) {
  BallShape ball;
  ball.size = e.Triple("size", vec3(1));
  if (glm::any(glm::lessThanEqual(ball.size, vec3(0)))) e.Fail("size must be above 0");
  ball.sides = ReadSides(e, 10);
  ball.cut = e.Pair("cut", vec2(0, 1));
  // The two must rise within 0 to 1; equal ones would leave nothing of the ball.
  if (ball.cut.x < 0 || ball.cut.y > 1 || ball.cut.x >= ball.cut.y) e.Fail("cut runs from 0 to 1");
  return ball;
}

// Runs along the ground from left to right, then back over a half circle in eight steps. For a
// size of 2 by 3 the arc starts at (1, 2), has its top at (0, 3) and ends at (-1, 2).
std::vector<vec2> Arch(vec2 size) {
  std::vector<vec2> outline = {{-size.x / 2, 0}, {size.x / 2, 0}};
  for (int k = 0; k <= 8; ++k) {
    float angle = glm::pi<float>() * float(k) / 8;
    outline.push_back({std::cos(angle) * size.x / 2, size.y - size.x / 2 + std::sin(angle) * size.x / 2});
  }
  return outline;
}

SlabShape ReadSlab(const XmlElement& e) {
  SlabShape slab;
  slab.outline = e.Has("arch") ? Arch(e.Pair("arch", vec2(1))) : e.Points("outline");
  // Goes backwards so that the outline continues round: (0,0) (1,0) (1,2) (0,2) gains (-1,2) and
  // (-1,0). Points on the middle line are shared by both halves and not added twice.
  if (e.Flag("both"))  // the other half, mirrored
    for (size_t k = slab.outline.size(); k-- > 0;)
      if (std::abs(slab.outline[k].x) > 1e-5f) slab.outline.push_back({-slab.outline[k].x, slab.outline[k].y});
  auto same = [](vec2 a, vec2 b) { return glm::distance(a, b) < 1e-5f; };
  // Neighbours at one place would make sides without length. This misses the last point against
  // the first, which the loop after it compares.
  slab.outline.erase(std::unique(slab.outline.begin(), slab.outline.end(), same), slab.outline.end());
  while (slab.outline.size() > 1 && same(slab.outline.front(), slab.outline.back())) slab.outline.pop_back();
  // Counted after mirroring and cleaning, so the mirrored half counts towards the 200.
  if (slab.outline.size() < 3 || slab.outline.size() > size_t(MOST_CORNERS)) e.Fail("outline needs 3 to 200 points");
  slab.thick = e.Number("thick", 0.1f, 1e-4f, 1e4f);
  slab.bevel = e.Pair("bevel", vec2(0.15f * slab.thick));
  if (slab.bevel.x < 0 || slab.bevel.y < 0) e.Fail("bevel must not be below 0");
  slab.round = e.Number("round", 0, 0, 1e4f);
  return slab;
}

RoofShape ReadRoof(const XmlElement& e) {
  RoofShape roof;
  roof.size = e.Pair("size", roof.size);
  roof.height = e.Number("h", roof.height, 0.01f, 1e3f);
  roof.rows = e.Whole("rows", roof.rows, 1, 50);
  roof.ridge = e.Number("ridge", roof.ridge, 0, 1);
  roof.lip = e.Number("lip", roof.lip, 0, 10);
  roof.tile = e.Number("tile", roof.tile, 0.01f, 100);
  if (std::min(roof.size.x, roof.size.y) <= 0) e.Fail("size must be above 0");
  // Bounds the work that a small slip could cause: a roof of 10 with tiles of 0.04 would need 250
  // along a side and is refused.
  if (std::max(roof.size.x, roof.size.y) / roof.tile > MOST_TILES) e.Fail("tile is too small for this roof");
  return roof;
}

void ReadCopies(const XmlElement& e, ModelElement& to) {
  to.copies = e.Whole("n", 1, 1, MOST_COPIES);
  to.step = e.Triple("step", vec3(0));
  // The numbers are count, radius, start and arc; the last two may be left out. The count takes
  // the place of n.
  if (auto ring = e.Numbers("ring", 4); !ring.empty()) {
    if (ring.size() < 2 || ring[0] < 1 || ring[0] > MOST_COPIES) e.Fail("ring needs a count and a radius");
    to.isRing = true;
    to.copies = int(ring[0]);
    to.ringRadius = ring[1];
    if (ring.size() > 2) to.ringStart = ring[2];
    if (ring.size() > 3) to.ringArc = ring[3];
  }
  std::string mirror = e.Text("mirror");
  if (!mirror.empty() && mirror != "x" && mirror != "z") e.Fail("mirror is x or z");
  to.mirror = mirror.empty() ? 0 : mirror[0];
  vec2 vary = e.Pair("vary", vec2(0));
  to.varySize = vary.x;
  // Asks again how many numbers there are, because Pair alone does not tell whether the second was
  // written. One number varies the size only.
  to.varyTurn = e.Numbers("vary", 2).size() > 1 ? vary.y : 0;
}
}  // namespace

std::vector<ColourSwap> ReadSwaps(const std::vector<std::string>& words, std::string* fault) {
  std::vector<ColourSwap> swaps;
  for (const std::string& word : words) {
    size_t colon = word.find(':');
    ColourSwap swap{word.substr(0, colon)};
    // In "cloth:linen|crimson" at begins on the colon at 5, cuts linen up to the bar at 11, then
    // crimson up to the end at 19. Without a colon the loop does not run, to stays empty and the
    // word is refused.
    for (size_t at = colon; at < word.size();) {
      size_t end = std::min(word.find('|', at + 1), word.size());
      swap.to.push_back(ColourName::Parse(std::string_view(word).substr(at + 1, end - at - 1)));
      at = end;
    }
    bool known = Palette::Get().Has(swap.from) && !swap.to.empty();
    for (const ColourName& c : swap.to) known &= Palette::Get().Has(c.name);
    // A bad word is left out and the others still count. The fault tells of the last bad one;
    // whether it matters is up to the caller: Read fails, PlaceWith only logs it.
    if (known)
      swaps.push_back(std::move(swap));
    else if (fault)
      *fault = "swap \"" + word + "\" is not made of the palette's colours, such as roof:slate";
  }
  return swaps;
}

// Groups, used files, glows and effects return early, so shade, rough and facet are read for
// solids only. A new tag needs its branch before the last else, and its shape a case in
// ModelBuilder.
ModelElement ModelElement::Read(const XmlElement& e) {
  ModelElement to;
  std::string_view tag = e.Name();
  to.seed = e.Place();
  to.at = e.Triple("at", vec3(0));
  auto turn = e.Numbers("turn", 3);
  if (turn.size() == 2) e.Fail("turn needs 1 or 3 numbers");
  // A single number turns about the upright axis: 90 becomes (0, 90, 0).
  if (!turn.empty()) to.turn = turn.size() == 1 ? vec3(0, turn[0], 0) : vec3(turn[0], turn[1], turn[2]);
  to.scale = e.Triple("scale", vec3(1));
  // A scale of 0 on one axis gives a matrix without an inverse, which Emit needs for normals.
  // Negative scales pass, and Emit turns their triangles round.
  if (to.scale.x * to.scale.y * to.scale.z == 0) e.Fail("scale must not be 0");
  if (e.Has("colour")) to.colour = ReadColour(e, e.Text("colour"));
  to.bone = e.Text("bone");
  // Checked here because the builder uses what Find returns as the node of the corners, without
  // asking again.
  if (!to.bone.empty() && Skeleton::Find(to.bone) < 0) e.Fail("gladiators have no bone " + to.bone);
  ReadCopies(e, to);

  if (tag == "group") {
    to.node = e.Text("name");
    to.spin = e.Triple("spin", vec3(0));
    to.isBare = e.Flag("bare");
    to.hops = e.Flag("hops");
    to.sways = e.Number("sways", 0, 0, 100);
    // The builder makes a node only for groups with a name, so one that spins is given a name from
    // its seed.
    if (to.spin != vec3(0) && to.node.empty()) to.node = "spin" + std::to_string(to.seed);
    // Each copy would need a node of its own, and all would have the same name, of which FindNode
    // finds only the first.
    if (!to.node.empty() && (to.copies > 1 || to.mirror)) e.Fail("a group with a name or a spin has no copies");
    for (const XmlElement& child : e.Children()) to.children.push_back(Read(child));
    return to;
  }
  if (tag == "use") {
    PartShape part;
    // Used files are loaded while this one is still being read, which is how the store notices a
    // circle. Several paths are a choice that the builder makes anew for each copy.
    for (const std::string& path : e.Words("part")) part.files.push_back(ModelFile::LoadFor(path, e));
    if (part.files.empty()) e.Fail("part names no file");
    std::string fault;
    part.swaps = ReadSwaps(e.Words("swap"), &fault);
    if (!fault.empty()) e.Fail(fault);
    to.shape = std::move(part);
    return to;
  }
  if (tag == "glow") {
    to.shape = GlowShape{e.Number("r", 1, 0.01f, 100), e.Number("strength", 0.5f, 0, 5)};
    // Set on the element itself, so a glow without a colour does not take that of its group. Swaps
    // of fire still reach it.
    if (!to.colour) to.colour = ColourName{"fire"};
    return to;
  }
  if (tag == "effect") {
    to.shape = EffectShape{e.Text("name")};
    // Loaded only to find a wrong name now; the element keeps just the name.
    if (!Effect::Load(e.Text("name"))) e.Fail("there is no effect " + e.Text("name"));
    return to;
  }
  if (tag == "box")
    to.shape = ReadBox(e, to.beam);
  else if (tag == "cyl")
    to.shape = ReadCylinder(e, to.beam);
  else if (tag == "lathe")
    to.shape = ReadLathe(e);
  else if (tag == "ball")
    to.shape = ReadBall(e);
  else if (tag == "slab")
    to.shape = ReadSlab(e);
  else if (tag == "roof")
    to.shape = ReadRoof(e);
  else
    e.Fail("models are made of box, cyl, lathe, ball, slab, roof, group, use, glow and effect");
  to.shade = e.Number("shade", to.shade, 0, 1);
  to.rough = e.Number("rough", 0, 0, 100);
  // Rough shapes are faceted unless facet says otherwise.
  to.facets = e.Flag("facet", to.rough > 0);
  return to;
}

// Owns the files that were read. The pointers it hands out outlast one change of the files, since
// Forget moves them to old_, but not a second, which replaces old_. Nobody may keep them for
// longer than it takes to build.
class ModelStore {
 public:
  const ModelFile* Load(const std::string& path, std::string* fault) {
    if (std::exchange(generation_, Assets::Generation()) != Assets::Generation()) Forget();
    // The entry is made before the file is read, so that a nested call for the same path finds it
    // loading. If a uses b and b uses a, the inner call fails b, and that fails a. The reference
    // stays good while nested calls add entries.
    auto [at, isNew] = files_.try_emplace(path);
    Entry& entry = at->second;
    if (entry.isLoading) {
      *fault = path + " is made of itself";
      return nullptr;
    }
    if (!isNew) {
      // A file that failed is not read again until the files change; it was logged the first time.
      if (!entry.file) *fault = path + " cannot be used";
      return entry.file.get();
    }
    entry.isLoading = true;
    auto file = std::make_unique<ModelFile>();
    file->path = path;
    try {
      XmlFile xml = XmlFile::Load("models/" + path + ".xml");
      if (xml.Root().Name() != "model") xml.Root().Fail("a model's file begins with <model>");
      // The file as a whole may have a colour or a bone of its own.
      ModelElement whole;
      whole.seed = xml.Root().Place();
      if (xml.Root().Has("colour")) whole.colour = ReadColour(xml.Root(), xml.Root().Text("colour"));
      for (const XmlElement& e : xml.Root().Children()) whole.children.push_back(ModelElement::Read(e));
      xml.CheckAllWasRead();
      file->elements.push_back(std::move(whole));
      // Handed over only after everything was read and checked, so nobody gets half a model.
      entry.file = std::move(file);
    } catch (const FileFault& found) {
      Log::Error("[ERROR] {0}", found.what());
      *fault = path + " cannot be used";
    }
    entry.isLoading = false;
    return entry.file.get();
  }

 private:
  struct Entry {
    std::unique_ptr<ModelFile> file;
    bool isLoading = false;
  };
  // Whoever still builds from an old file may finish.
  void Forget() {
    old_ = std::move(files_);
    files_.clear();
  }
  std::map<std::string, Entry> files_, old_;
  int generation_ = Assets::Generation();
};

namespace {
ModelStore& Store() {
  static ModelStore store;
  return store;
}
}  // namespace

// For callers that can do without the model: they get null, and the reason was logged when the
// file was read.
const ModelFile* ModelFile::Load(const std::string& path) {
  std::string ignored;
  return Store().Load(path, &ignored);
}

// The fault is laid on the element that names the path, so the file that uses a broken one cannot
// be used either, and callers need no check for null.
const ModelFile* ModelFile::LoadFor(const std::string& path, const XmlElement& user) {
  std::string fault;
  const ModelFile* file = Store().Load(path, &fault);
  if (!file) user.Fail(fault);
  return file;
}
