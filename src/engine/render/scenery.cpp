/*
 * Reads a scenery's XML into a Scenery: ground, one mesh of all that stands still, separate meshes
 * for what moves, named places, light and viewpoint. SceneryReader goes over the elements several
 * times, because heights need the whole ground, regions included, and scattering needs to know
 * which spots are taken. While a region is read, middle_ and region_ shift its models and prefix
 * the names of its places. Load keeps results by name until the assets' generation changes or
 * ForgetUnused drops them. The land's painting is made separately, when LandPaint is asked for it.
 */
#include "engine/render/scenery.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/files/assets.h"
#include "engine/render/model_builder.h"

namespace {
// Of the squares that are left out when they cannot be seen. Where one of the land has any water, all of it is drawn
// with water's colours, which cost more than the land's.
constexpr float PART_SIZE = 6;
constexpr int MOST_SCATTERED = 5000;

mat4 Standing(vec3 at, float yaw, float scale) {
  // Read from the right: scaled first, then turned around the upright axis, then moved. The yaw is
  // in degrees.
  return glm::translate(mat4(1), at) * glm::mat4_cast(FromEuler({0, yaw, 0})) * glm::scale(mat4(1), vec3(scale));
}

bool HasNodes(const ModelElement& element) {
  return !element.node.empty() || std::any_of(element.children.begin(), element.children.end(), HasNodes);
}

class SceneryReader {
 public:
  explicit SceneryReader(Scenery& to) : to_(to), builder_(still_) {}

  void Read(const XmlFile& file) {
    XmlElement root = file.Root();
    if (root.Name() != "scenery") root.Fail("a scenery's file begins with <scenery>");
    std::vector<XmlElement> elements = root.Children();
    // Everything else stands on the ground.
    for (const XmlElement& e : elements)
      if (e.Name() == "ground") to_.ground.emplace(e);
    // Comes after the ground, which OpenRegion needs, and before ReadAll, because a region's own
    // ground can change the height under models of the main file. Regions are opened from the main
    // file alone.
    for (const XmlElement& e : elements)
      if (e.Name() == "region") OpenRegion(e);
    ReadAll(elements);
    for (const Region& region : regions_) {
      middle_ = region.middle;
      // A place "well" in the region "north" is kept as "north/well"; those of the main file have
      // no prefix.
      region_ = region.name + "/";
      ReadAll(region.file->Root().Children());
      region.file->CheckAllWasRead();
    }
    file.CheckAllWasRead();
    still_.Measure();
    still_.Divide(PART_SIZE);
    // The builder writes into still_, so nothing may be added once it has been moved away.
    to_.still = std::make_shared<Mesh>(std::move(still_));
    if (!to_.ground) return;
    Mesh land = to_.ground->MakeMesh();
    land.Divide(PART_SIZE);
    to_.land = std::make_shared<Mesh>(std::move(land));
  }

 private:
  struct Region {
    std::unique_ptr<XmlFile> file;
    std::string name;
    vec2 middle;
  };
  void OpenRegion(const XmlElement& e) {
    if (!to_.ground) e.Fail("regions need a ground to lie on");
    auto file = std::make_unique<XmlFile>(XmlFile::Load("scenery/" + e.Text("scenery") + ".xml"));
    vec2 middle = e.Pair("at", vec2(0));
    for (const XmlElement& child : file->Root().Children())
      if (child.Name() == "ground") to_.ground->Add(child, middle);
    regions_.push_back({std::move(file), e.Text("name"), middle});
  }

  void ReadAll(const std::vector<XmlElement>& elements) {
    // Room is claimed in a pass of its own, so a scatter also keeps clear of places that come
    // later in the file. Line claims its room only while it is laid, so that counts just for
    // scatters after it. Clearing the list means that one file's claims do not reach into the
    // next.
    kept_.clear();
    for (const XmlElement& e : elements) {
      if (e.Name() == "place") ReadPlace(e);
      if (e.Name() != "use" || !e.Has("room")) continue;
      vec3 at = e.Triple("at", vec3(0));
      kept_.emplace_back(middle_ + vec2(at.x, at.z), e.Number("room", 0, 0, 100));
    }
    for (const XmlElement& e : elements) ReadElement(e);
  }

  void ReadPlace(const XmlElement& e) {
    vec2 at = middle_ + e.Pair("at", vec2(0));
    to_.places[region_ + e.Text("name")] = {at.x, to_.HeightAt(at), at.y};
    kept_.emplace_back(at, e.Number("room", 1.7f, 0, 100));
  }

  void ReadElement(const XmlElement& e) {
    std::string_view tag = e.Name();
    if (tag == "ground" || tag == "region" || tag == "place") return;
    if (tag == "camera") return ReadCamera(e);
    if (tag == "sun") return ReadSun(e);
    if (tag == "air") return ReadAir(e);
    if (tag == "scatter") return Scatter(e);
    if (tag == "line") return Line(e);
    bool isFree = e.Flag("free");
    ModelElement element = ModelElement::Read(e);
    element.at += vec3(middle_.x, 0, middle_.y);
    // A height given in the file is measured from the ground, so 1 on ground at 3 becomes 4. With
    // "free" it is taken as it is.
    if (!isFree) element.at.y += to_.HeightAt({element.at.x, element.at.z});
    Add(element, {});
  }

  // Here, as in ReadSun and ReadAir, what an element leaves out keeps its value. A later element,
  // even one of a region, changes only what it names.
  void ReadCamera(const XmlElement& e) {
    Viewpoint& v = to_.view;
    v.at = e.Triple("at", v.at);
    v.pitch = e.Number("pitch", v.pitch, -90, 90);
    v.yaw = e.Number("yaw", v.yaw);
    v.distance = e.Number("distance", v.distance, 0.1f, 1000);
    v.field = e.Number("field", v.field, 1, 150);
  }
  void ReadSun(const XmlElement& e) {
    to_.light.from = e.Triple("from", to_.light.from);
    to_.light.sun = e.Triple("colour", to_.light.sun);
    to_.light.sky = e.Triple("sky", to_.light.sky);
    to_.light.bounce = e.Triple("bounce", to_.light.bounce);
    to_.light.tallest = e.Number("height", to_.light.tallest, 0, 200);
    to_.light.hasShadows = e.Flag("shadows", to_.light.hasShadows);
  }
  void ReadAir(const XmlElement& e) {
    if (auto fog = e.Numbers("fog", 4); fog.size() == 4) to_.light.fog = {fog[0], fog[1], fog[2], fog[3]};
    to_.light.dark = e.Triple("dark", to_.light.dark);
    Colour& haze = to_.light.haze;
    vec3 seen = e.Triple("haze", {haze.r, haze.g, haze.b});
    haze = {seen.r, seen.g, seen.b};
    to_.light.exposure = e.Number("exposure", to_.light.exposure, 0, 10);
  }

  // Models that move by themselves are drawn apart from what stands still.
  void Add(const ModelElement& element, const ModelBuilder::Place& place) {
    auto* part = std::get_if<PartShape>(&element.shape);
    // Only a single, unmirrored part whose first file has nodes gets a mesh of its own. Everything
    // else is merged into the still mesh.
    bool moves = part && element.copies == 1 && !element.mirror &&
                 std::any_of(part->files[0]->elements.begin(), part->files[0]->elements.end(), HasNodes);
    if (!moves) return builder_.Add(element, place);
    Mesh mesh;
    ModelBuilder(mesh).Add(element, place);
    mesh.Measure();
    to_.moving.push_back(std::make_shared<Mesh>(std::move(mesh)));
  }

  std::vector<const ModelFile*> ReadParts(const XmlElement& e) {
    std::vector<const ModelFile*> parts;
    for (const std::string& path : e.Words("part")) {
      parts.push_back(ModelFile::Load(path));
      if (!parts.back()) e.Fail(path + " cannot be used");
    }
    // Scatter and Line pick from this list at random, so it must never be empty.
    if (parts.empty()) e.Fail("part names no file");
    return parts;
  }

  void Scatter(const XmlElement& e) {
    auto parts = ReadParts(e);
    auto area = e.Numbers("area", 4), holes = e.Numbers("holes");
    if (area.size() != 4) e.Fail("area needs x, z, width and depth");
    if (holes.size() % 3) e.Fail("holes are x, z and radius");
    // The first two numbers are the middle, not a corner: an area of 10, 0, 20 and 8 covers x from
    // 0 to 20 and z from -4 to 4.
    vec2 middle = middle_ + vec2(area[0], area[1]);
    int count = e.Whole("n", 10, 1, MOST_SCATTERED);
    float apart = e.Number("clear", 0, 0, 100);
    vec2 sizes = e.Pair("size", vec2(0.8f, 1.25f));
    Random random(uint32_t(e.Whole("seed", 1, 0, 1'000'000)));
    std::vector<vec2> taken;
    auto isFree = [&](vec2 p) {
      // Holes are given relative to the region's middle, while kept_ and taken already hold
      // positions in the world.
      for (size_t i = 0; i < holes.size(); i += 3)
        if (glm::distance(p - middle_, vec2(holes[i], holes[i + 1])) < holes[i + 2]) return false;
      for (vec3 kept : kept_)
        if (glm::distance(p, vec2(kept)) < kept.z) return false;
      return apart == 0 ||
             std::none_of(taken.begin(), taken.end(), [&](vec2 t) { return glm::distance(t, p) < apart; });
    };
    // An area that is too crowded ends with fewer pieces instead of looping forever: for 10
    // pieces, 300 tries are the most.
    for (int tries = 0; int(taken.size()) < count && tries < count * 30; ++tries) {
      vec2 p(middle.x + random.Range(-0.5f, 0.5f) * area[2], middle.y + random.Range(-0.5f, 0.5f) * area[3]);
      float height = to_.HeightAt(p);
      bool isWet = to_.ground && to_.ground->Water() && height < *to_.ground->Water() + 0.15f;
      // A rejected try has used up random numbers too. Whatever changes the outcome of one try,
      // such as a new hole, therefore also changes the pieces that follow it.
      if (isWet || !isFree(p)) continue;
      taken.push_back(p);
      ModelBuilder::Place place;
      place.at = Standing({p.x, height, p.y}, random.Range(0.0f, 360.0f), random.Range(sizes.x, sizes.y));
      place.tone = random.Range(-0.07f, 0.07f);
      builder_.Add(*random.Pick(parts), place);
    }
  }

  // A part again and again along a path, turned to follow it.
  void Line(const XmlElement& e) {
    auto parts = ReadParts(e);
    std::vector<vec2> path = ReadPath(e);
    float every = e.Number("every", 1, 0.05f, 1000), next = e.Number("start", 0, 0, 1e5f);
    float turn = e.Number("turn", 0), scale = e.Number("scale", 1, 0.01f, 100), room = e.Number("room", 0, 0, 100);
    // A fixed start makes the same file give the same line at each load.
    Random random(77);
    int placed = 0;
    for (size_t i = 0; i + 1 < path.size(); ++i) {
      float length = glm::distance(path[i], path[i + 1]);
      // Points that coincide have no direction, and dividing by their distance would fail.
      if (length < 1e-4f) continue;
      vec2 along = (path[i + 1] - path[i]) / length;
      for (; next <= length; next += every) {
        if (++placed > MOST_SCATTERED) e.Fail("every is too small for this path");
        vec2 p = middle_ + path[i] + along * next;
        if (room > 0) kept_.emplace_back(p, room);
        ModelBuilder::Place place;
        // Yaw 0 looks along z: a path towards +z gives 0 degrees and one towards +x gives 90,
        // before turn is added.
        place.at = Standing({p.x, to_.HeightAt(p), p.y}, glm::degrees(std::atan2(along.x, along.y)) + turn, scale);
        place.tone = random.Range(-0.05f, 0.05f);
        builder_.Add(*random.Pick(parts), place);
      }
      // What is left of a step is carried around the corner. With every at 3 and stretches of 7
      // and 5, pieces stand at 0, 3 and 6, then next is 9 - 7 = 2, and the second stretch has them
      // at 2 and 5.
      next -= length;
    }
  }

  Scenery& to_;
  // Must stay declared before builder_, which is constructed with it.
  Mesh still_;
  ModelBuilder builder_;
  std::vector<Region> regions_;
  vec2 middle_{0};  // of the region that is being read
  std::string region_;
  std::vector<vec3> kept_;  // x, z and radius of what nothing is scattered on
};
}  // namespace

namespace {
struct KeptScenery {
  std::shared_ptr<const Scenery> scenery;
  bool isUsed = true;  // since others were forgotten
};
std::map<std::string, KeptScenery>& KeptSceneries() {
  static std::map<std::string, KeptScenery> kept;
  static int generation = Assets::Generation();
  // The exchange stores the new generation and returns the old one, so the map is cleared once for
  // each change seen. Sceneries still held elsewhere live on through their shared pointers.
  if (std::exchange(generation, Assets::Generation()) != Assets::Generation()) kept.clear();
  return kept;
}
}  // namespace

std::shared_ptr<const Scenery> Scenery::Load(const std::string& name) {
  // The entry is made before the file is read. If reading fails, it stays empty, so later calls
  // return null without reading or logging again until the generation changes.
  auto [at, isNew] = KeptSceneries().try_emplace(name);
  auto& [kept, isUsed] = at->second;
  isUsed = true;
  if (!isNew) return kept;
  try {
    auto scenery = std::make_shared<Scenery>();
    SceneryReader(*scenery).Read(XmlFile::Load("scenery/" + name + ".xml"));
    // Assigned only after Read has returned, so a half-read scenery is never handed out.
    kept = scenery;
  } catch (const FileFault& fault) {
    Log::Error("[ERROR] {0}", fault.what());
  }
  return kept;
}

void Scenery::ForgetUnused() {
  auto& all = KeptSceneries();
  // The flag is cleared in passing: a scenery loaded since the last call survives this one and
  // goes at the next, unless Load asks for it in between. Empty entries stay, to remember what
  // failed.
  for (auto kept = all.begin(); kept != all.end();)
    kept = std::exchange(kept->second.isUsed, false) || !kept->second.scenery ? std::next(kept) : all.erase(kept);
}

std::optional<vec3> Scenery::Place(const std::string& name) const {
  auto found = places.find(name);
  return found == places.end() ? std::nullopt : std::optional(found->second);
}

Picture LandPaint::Make(int coarse) const {
  // A picture made ahead is given away once and leaves made empty. Later calls paint anew, the
  // ground first and the ways over it.
  if (!made.rgba.empty()) return std::exchange(made, {});
  Picture paint = land->ground->Paint(coarse);
  land->ground->PaintOver(paint, ways);
  return paint;
}
