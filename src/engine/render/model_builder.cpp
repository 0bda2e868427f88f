/*
 * Builds trees of model elements into one mesh and keeps the meshes that were made. A Place goes
 * down the tree by value and gathers position, colours, node and movement, so nothing that a child
 * changes reaches its siblings. AddCopy works out the Place of each copy, then goes on into
 * children or files, or has AddSolid make a shape whose corners Emit writes. Both forms of
 * LoadMesh go through a MeshStore, which builds, then measures, and turns a FileFault into an
 * empty mesh.
 */
#include "engine/render/model_builder.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/files/assets.h"
#include "engine/render/noise.h"
#include "engine/render/skeleton.h"
#include "engine/world/object.h"

namespace {
constexpr size_t MOST_WORK = 1'500'000;  // corners and copies of one mesh; a slip in a file ends there
// Counted in elements, across files: a file that is used costs two levels, one for the element
// that uses it and one for the element that wraps its content.
constexpr int DEEPEST = 64;

mat4 MovedTo(vec3 place) { return glm::translate(mat4(1), place); }

// The other side's bone.
std::string Mirrored(std::string bone) {
  if (bone.starts_with("R_"))
    bone[0] = 'L';
  else if (bone.starts_with("L_"))
    bone[0] = 'R';
  return bone;
}

// Where a copy stands among its siblings.
mat4 PlaceOf(const ModelElement& e, int copy) {
  // A row and a ring exclude each other: step has no effect on a ring.
  if (!e.isRing) return MovedTo(e.at + e.step * float(copy));
  // A full ring leaves out its end, which is its start again: 4 copies stand at 0, 90, 180 and 270
  // degrees. An arc of 90 reaches both ends, at 0, 30, 60 and 90. A single copy stands at the
  // start.
  bool closed = e.ringArc >= 360;
  float share = float(copy) / float(closed ? e.copies : std::max(1, e.copies - 1));
  return MovedTo(e.at) * glm::mat4_cast(FromEuler({0, e.ringStart + e.ringArc * share, 0})) *
         MovedTo({0, 0, e.ringRadius});
}
}  // namespace

ModelBuilder::ModelBuilder(Mesh& mesh, bool isFigure) : mesh_(mesh), isFigure_(isFigure) {
  // Node 0 is the model itself, and places begin with it, so it has to exist before anything is
  // added.
  if (mesh.nodes.empty()) mesh.nodes.push_back({});
}

// Copies count as well as corners, so that nested groups end even if they hold nothing: 2000
// copies of 2000 would be four million.
void ModelBuilder::Spend(size_t amount) {
  spent_ += amount;
  if (spent_ > MOST_WORK) throw FileFault("a model has more than a million corners");
}

void ModelBuilder::Add(const ModelFile& file, const Place& place) {
  for (const ModelElement& e : file.elements) Add(e, place);
}

void ModelBuilder::Add(const ModelElement& e, const Place& place) {
  if (depth_ >= DEEPEST) throw FileFault("a model is nested too deeply");
  ++depth_;
  for (int side = 0; side < (e.mirror ? 2 : 1); ++side)
    for (int copy = 0; copy < e.copies; ++copy) AddCopy(e, place, copy, side == 1);
  --depth_;
}

// Chance comes from the element, the copy, the side and where the surroundings stand, not from a
// generator that runs on. The same model is therefore built alike each time, while a part used in
// two places can differ between them.
void ModelBuilder::AddCopy(const ModelElement& e, const Place& around, int copy, bool isMirrored) {
  Spend(1);
  vec3 here = vec3(around.at[3]);
  uint32_t seed = Scramble(uint32_t(e.seed * 977 + copy * 131 + isMirrored * 7) ^ Scramble(uint32_t(int(here.x * 37))) ^
                           Scramble(uint32_t(int(here.z * 53)) + 17));
  Random random(seed);
  Place place = around;
  mat4 own(1);
  if (isMirrored) {
    // The mirror is applied last, about the origin of the surroundings, so a whole row changes
    // sides: what stands at x = 2 comes to -2. Mirrored twice, it is on its own side again, hence
    // the flip of the flag.
    own = glm::scale(mat4(1), e.mirror == 'z' ? vec3(1, 1, -1) : vec3(-1, 1, 1));
    place.isMirrored = !place.isMirrored;
  }
  // These are drawn even where nothing varies, so that changing vary leaves the later draws as
  // they were. A varySize of 0.2 gives sizes from 0.8 to 1.2 and tones up to 0.1 lighter or
  // darker.
  float yaw = random.Range(-1.0f, 1.0f) * e.varyTurn, size = random.Range(-1.0f, 1.0f) * e.varySize;
  place.tone += random.Range(-0.5f, 0.5f) * e.varySize;
  // Read from the right: scaled and turned about its own origin first, then put in its place.
  own = own * PlaceOf(e, copy) * glm::mat4_cast(FromEuler(e.turn + vec3(0, yaw, 0))) *
        glm::scale(mat4(1), e.scale * (1 + size));
  place.at = around.at * own;
  if (e.colour) place.colour = *e.colour;
  place.isBare |= e.isBare;
  // From 1 to 127, as 0 would stand still and 128 begins the swaying. Children inherit the number,
  // so a group hops as one.
  if (e.hops) place.hops = uint8_t(1 + seed % (Vertex::SWAYS - 1));
  // Corners are compared in the space of the model, so the distance has to grow with the scale: 2
  // at a scale of 1.5 is 3.
  if (e.sways > 0) place.heldAt = vec3(place.at[3]), place.looseAt = e.sways * glm::length(vec3(place.at[0]));
  // Bones count in figures only and named nodes in other models only, as both share the one number
  // in a corner.
  if (isFigure_ && !e.bone.empty()) place.node = Skeleton::Find(place.isMirrored ? Mirrored(e.bone) : e.bone);
  if (!isFigure_ && !e.node.empty()) place.node = AddNode(e, place);

  if (auto* part = std::get_if<PartShape>(&e.shape)) {
    const ModelFile* file = part->files[size_t(random.Range(0, int(part->files.size())))];
    // The swap comes after the draw, and by path, so a bare body is replaced wherever an outfit
    // uses it, however deep.
    if (bareBody && file->path == BARE_BODY) file = bareBody;
    place.colours = Resolve(part->swaps, around.colours, random);
    Add(*file, place);
  } else if (std::holds_alternative<GroupShape>(e.shape)) {
    for (const ModelElement& child : e.children) Add(child, place);
  } else if (auto* glow = std::get_if<GlowShape>(&e.shape)) {
    // Glows follow colour swaps as solids do. The strength travels in the fourth number of the
    // colour.
    vec3 colour = Palette::Get().Find(Swapped(place)).colour;
    float scale = glm::length(vec3(place.at[0]));
    mesh_.glows.push_back({vec3(place.at[3]), glow->radius * scale, vec4(colour, glow->strength), place.node});
  } else if (auto* effect = std::get_if<EffectShape>(&e.shape)) {
    mesh_.effects.push_back({effect->name, place.at, place.node});
  } else {
    AddSolid(e, place, random);
  }
}

// Looks for a swap of the colour itself, then of the one it follows in the palette, and so on.
// Steps add up: step 1 of a colour swapped for another at step -2 gives that one at -1. It ends at
// the first swap, so two colours may trade places without going round for ever.
ColourName ModelBuilder::Swapped(const Place& place) {
  ColourName colour = place.colour;
  while (true) {
    auto swap = place.colours.find(colour.name);
    bool isSwapped = swap != place.colours.end();
    const ColourName* other = isSwapped ? &swap->second : Palette::Get().Followed(colour.name);
    if (!other) return colour;
    colour = {other->name, other->step + colour.step};
    if (isSwapped) return colour;
  }
}

int ModelBuilder::AddNode(const ModelElement& e, const Place& place) {
  // When there is no room, the parent's node is returned: the group is still built, but moves only
  // with its parent.
  if (mesh_.nodes.size() == size_t(Mesh::MOST_NODES)) {
    Log::Error("[ERROR] A model has more than {0} parts that move; {1} stands still", Mesh::MOST_NODES - 1, e.node);
    return place.node;
  }
  mesh_.nodes.push_back({e.node, place.node, place.at, e.spin});
  return int(mesh_.nodes.size() - 1);
}

ModelBuilder::Colours ModelBuilder::Resolve(const std::vector<ColourSwap>& swaps, const Colours& around,
                                            Random& random) {
  Colours colours = around;
  for (const ColourSwap& swap : swaps) {
    ColourName to = swap.to[size_t(random.Range(0, int(swap.to.size())))];
    // Looked up in the colours around, not in those being made, so swaps of one list do not run
    // into each other: with a:b and b:c, a becomes b. A name already swapped outside does carry
    // through, with both steps added.
    if (auto outer = around.find(to.name); outer != around.end())
      to = {outer->second.name, outer->second.step + to.step};
    colours[swap.from] = to;
  }
  return colours;
}

void ModelBuilder::AddSolid(const ModelElement& e, const Place& place, Random& random) {
  // The visit must compile for shapes without a Make too; AddCopy deals with those before it comes
  // here.
  Solid solid = std::visit(
      [&](const auto& shape) {
        using Shape = std::decay_t<decltype(shape)>;
        if constexpr (std::is_same_v<Shape, RoofShape>)
          return Make(shape, random);
        else if constexpr (requires { Make(shape); })
          return Make(shape);
        else
          return Solid();
      },
      e.shape);
  if (e.rough > 0) solid.Roughen(e.rough, random.Next());
  if (e.facets) solid.Facet(e.rough > 0 ? 0.07f : 0, random);
  Place beam = place;
  // The beam goes innermost: the shape is laid between its two ends first, and the element's own
  // scale, turn and place then apply to the whole.
  beam.at = place.at * e.beam;
  Emit(solid, Palette::Get().Find(Swapped(place)), e.shade, beam);
}

void ModelBuilder::Emit(const Solid& solid, const Finish& shade, float gradient, const Place& place) {
  Spend(solid.corners.size());
  // Under uneven scales only the inverse transpose keeps normals square to their sides. It needs a
  // matrix that can be inverted, which is why reading refuses a scale of 0.
  glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place.at)));
  // A mirror or a negative scale turns triangles inside out; two of them cancel. The determinant
  // knows both cases, isMirrored only the first.
  bool insideOut = glm::determinant(glm::mat3(place.at)) < 0;
  std::vector<vec3> at;
  Bounds bounds;
  for (const Solid::Corner& c : solid.corners) bounds.Add(at.emplace_back(vec3(place.at * vec4(c.at, 1))));
  float height = std::max(bounds.Size().y, 1e-4f);

  uint32_t first = uint32_t(mesh_.vertices.size());
  auto byte = [](float v) { return uint8_t(std::clamp(v, 0.0f, 1.0f) * 255); };
  for (size_t i = 0; i < solid.corners.size(); ++i) {
    const Solid::Corner& c = solid.corners[i];
    // Painted light: the head of each body is lighter than its foot.
    float share = bounds.Size().y > 1e-4f ? (at[i].y - bounds.low.y) / height : 0.5f;
    // With a gradient of 0.5 the foot gets 0.7 of the colour and the head 1.2. A flat body counts
    // as halfway up and gets 0.95.
    vec3 colour = shade.colour * (1 + place.tone + c.tone + gradient * (share - 0.6f));
    Vertex v;
    v.at = at[i];
    vec3 normal = turn * c.normal;
    v.normal = Vertex::Pack(normal / std::max(glm::length(normal), 1e-9f));
    v.colour = {byte(colour.r), byte(colour.g), byte(colour.b), byte(shade.shine)};
    v.glow = byte(shade.glow);
    v.node = uint8_t(place.node);
    v.bare = place.isBare;
    v.lively = place.hops;
    if (place.looseAt > 0) {
      float share = std::min(1.0f, glm::distance(at[i], place.heldAt) / place.looseAt);
      // Swaying takes the place of hopping. Where the cloth is held this gives 128, halfway 191,
      // and 255 from looseAt on.
      v.lively = uint8_t(Vertex::SWAYS + int(share * (255 - Vertex::SWAYS)));
    }
    mesh_.isLively |= v.lively != 0;
    mesh_.vertices.push_back(v);
  }
  std::vector<uint32_t>& triangles = shade.shine > 0 ? mesh_.shiny : mesh_.matte;
  for (size_t i = 0; i < solid.triangles.size(); i += 3) {
    // The solid counts its corners from 0, the mesh from its first one.
    uint32_t a = first + solid.triangles[i], b = first + solid.triangles[i + 1], c = first + solid.triangles[i + 2];
    if (insideOut) std::swap(b, c);
    triangles.insert(triangles.end(), {a, b, c});
  }
}

namespace {
// Meshes by what they were made from, until the files change. Each time as many new ones have come as are kept at most,
// those go that nobody has asked for in between: every gladiator whom a player ever meets has meshes of his own, and a
// cape in his own colours.
template <class Key>
class MeshStore {
 public:
  explicit MeshStore(size_t most) : most_(most) {}
  template <class Build>
  std::shared_ptr<const Mesh> Get(const Key& key, Build build) {
    // Compares the generation and remembers the new one in a single step. Meshes already handed
    // out live on with their holders.
    if (std::exchange(generation_, Assets::Generation()) != Assets::Generation()) meshes_.clear();
    if (auto known = meshes_.find(key); known != meshes_.end()) {
      known->second.isUsed = true;
      return known->second.mesh;
    }
    // New meshes start as used, so each outlives the first clearing after it was made. What is
    // asked for between clearings stays, so the store can hold more than most_.
    if (++made_ > most_) {
      for (auto kept = meshes_.begin(); kept != meshes_.end();)
        kept = std::exchange(kept->second.isUsed, false) ? std::next(kept) : meshes_.erase(kept);
      made_ = 1;
    }
    auto mesh = std::make_shared<Mesh>();
    try {
      build(*mesh);
      mesh->Measure();
    } catch (const FileFault& fault) {
      Log::Error("[ERROR] {0}", fault.what());
      // Drops what was half built. The empty mesh is kept like others, so a faulty model is not
      // built and logged again at each call.
      mesh = std::make_shared<Mesh>();
    }
    meshes_[key].mesh = mesh;
    return mesh;
  }

 private:
  struct Kept {
    std::shared_ptr<const Mesh> mesh;
    bool isUsed = true;
  };
  std::map<Key, Kept> meshes_;
  size_t most_, made_ = 0;
  int generation_ = Assets::Generation();
};

ModelBuilder::Place PlaceWith(const std::string& swapText, const ModelBuilder::Colours& around = {}) {
  std::vector<std::string> words;
  for (std::string_view word : SplitWords(swapText)) words.emplace_back(word);
  std::string fault;
  // A fixed seed: the same text with a choice, such as linen|crimson, comes out the same each
  // time, as a mesh kept by that text must.
  Random random(1);
  ModelBuilder::Place place;
  place.colours = ModelBuilder::Resolve(ReadSwaps(words, &fault), around, random);
  if (!fault.empty()) Log::Error("[ERROR] {0}", fault);
  return place;
}
}  // namespace

std::shared_ptr<const Mesh> LoadMesh(const std::string& model, const std::string& swaps) {
  static MeshStore<std::pair<std::string, std::string>> store(400);
  return store.Get({model, swaps}, [&](Mesh& mesh) {
    if (const ModelFile* file = ModelFile::Load(model)) ModelBuilder(mesh).Add(*file, PlaceWith(swaps));
  });
}

std::shared_ptr<const Mesh> LoadMesh(const FigureLook& look) {
  static MeshStore<FigureLook> store(150);
  return store.Get(look, [&](Mesh& mesh) {
    ModelBuilder builder(mesh, true);
    ModelBuilder::Place body = PlaceWith(look.swaps);
    if (!look.form.empty()) builder.bareBody = ModelFile::Load(look.form);
    // Cuts "items/sabre steel:gold" at 11 into the path and " steel:gold". An empty text gives no
    // file, and the thing is left out.
    auto split = [](const std::string& worn) {
      size_t end = std::min(worn.find(' '), worn.size());
      return std::pair(end ? ModelFile::Load(worn.substr(0, end)) : nullptr, worn.substr(end));
    };
    if (const ModelFile* file = ModelFile::Load(look.body)) builder.Add(*file, body);
    // The body's colours are passed as those around, so marks and worn things take them on unless
    // their own swaps say otherwise.
    for (const std::string& mark : look.marks)
      if (auto [file, swaps] = split(mark); file) builder.Add(*file, PlaceWith(swaps, body.colours));
    struct Worn {
      const std::string& model;
      const char* bone;
    };
    for (const Worn& worn : {Worn{look.right, "R_Hand"},
                             {look.left, "L_Hand"},
                             {look.helmet, "Head"},
                             {look.hair, "Head"},
                             {look.beard, "Head"}}) {
      auto [file, swaps] = split(worn.model);
      if (!file) continue;
      ModelBuilder::Place place = PlaceWith(swaps, body.colours);
      place.node = Skeleton::Find(worn.bone);
      // Things are modelled about their own origin, which comes to rest on the joint of the bone
      // that carries them.
      place.at = MovedTo(Skeleton::Bones()[size_t(place.node)].joint);
      builder.Add(*file, place);
    }
  });
}
