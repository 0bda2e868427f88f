/*
 * Builds a small scene around one asset, chosen by the folder at the start of its path. ShowAlone
 * creates a root and hands it to one of four functions, which put their objects beneath it and
 * report whether the asset could be loaded. Each then adds scenery and a camera through MakeStage;
 * models and clips are placed first, because the camera's distance follows from their bounds.
 * Turntable keeps models and effects in motion afterwards.
 */
#include "engine/render/show.h"

#include "engine/anim/clip_pose.h"
#include "engine/render/camera.h"
#include "engine/render/figure_view.h"
#include "engine/render/model_view.h"
#include "engine/render/particle_view.h"
#include "engine/render/scenery_view.h"
#include "engine/world/world.h"

namespace {
constexpr int MOMENTS = 6;     // of a clip, beside each other
constexpr float APART = 3.4f;  // units between them

// Turns what is shown, and starts effects again.
class Turntable : public Component {
 public:
  DESCRIBED_CLASS(Turntable)
  void OnFrame() override {
    // Sets all three angles, so a tilt about x or z would be lost at the first frame.
    object->SetEuler({0, object->Euler().y + 20 * Step(), 0});
    // Models have no ParticleView and only turn; an effect is played again as soon as it has died
    // out.
    if (auto* effect = Get<ParticleView>(); effect && !effect->IsAlive()) effect->Play();
  }
};
DESCRIBE(Turntable) { type.Base<Component>(); }

struct Outfit {
  const char* stance;
  FigureLook look;
};
// Who wears what with which stance; a clip for everybody is played by the first.
const Outfit OUTFITS[] = {
    {"guard_sword", {"fighters/shieldman", "items/sword", "items/towershield", "items/helm_crest"}},
    {"guard_dual", {"fighters/twinblade", "items/sabre", "items/sabre", "", "items/hair_tail"}},
    {"guard_spear", {"fighters/lancer", "items/spear", "", "items/helm_plume"}},
    {"guard_two", {"fighters/crusher", "items/maul", "", "items/helm_horn"}},
};

const Outfit& OutfitFor(const std::string& clip) {
  std::string name;
  for (char c : clip) name += char(std::tolower(c));  // strike_dual, Dual_Habilities_Animations/HeavyBlow
  // Drops the six letters of "guard_" and looks for the rest anywhere in the name, folder
  // included: strike_dual contains "dual" and gets the two sabres. Every stance in the table
  // therefore needs that beginning, and the first match wins.
  for (const Outfit& o : OUTFITS)
    if (name.find(std::string(o.stance).substr(6)) != std::string::npos) return o;
  return OUTFITS[0];
}

FigureView& MakeFigure(Object& parent, const FigureLook& look) {
  auto& figure = World::Get().Create("Figure", &parent).Add<FigureView>();
  figure.body = look.body, figure.right = look.right, figure.left = look.left;
  figure.helmet = look.helmet, figure.hair = look.hair;
  return figure;
}

CameraView& MakeStage(Object& root, const std::string& scenery) {
  World& world = World::Get();
  world.Create("Scenery", &root).Add<SceneryView>().scenery = scenery;
  auto& camera = world.Create("Camera", &root).Add<CameraView>();
  camera.object->tag = "MainCamera";
  return camera;
}

// From so far that a thing of that space fills the picture.
Viewpoint LookAt(const Bounds& space) {
  Viewpoint view;
  view.at = space.Middle();
  view.pitch = 32;
  view.yaw = 0;
  view.field = 30;
  // Twice the diagonal of the box, so one of 3 by 4 by 0 units is seen from 10. Things with a
  // diagonal under 0.6 keep the least distance of 1.2.
  view.distance = std::max(1.2f, glm::length(space.Size()) * 2.0f);
  return view;
}

bool ShowModel(Object& root, const std::string& model) {
  if (!ModelFile::Load(model)) return false;
  Object& object = World::Get().Create(model, &root);
  object.SetEuler({0, 150, 0});  // the front, and a little of the side
  object.Add<Turntable>();
  Bounds space;
  if (model.starts_with("fighters/")) {
    object.Add<FigureView>().body = model;
    space = object.Get<FigureView>()->GetBounds();
  } else {
    auto& view = object.Add<ModelView>();
    view.model = model;
    space = view.GetBounds();
    // A lowest point at -0.4 lifts the object by 0.4, so that it rests on the ground. The bounds
    // are read again afterwards, since the camera must aim at the new place.
    if (space.low.y < 0) object.SetPosition({0, -space.low.y, 0});  // weapons are made around the fist
    space = view.GetBounds();
  }
  MakeStage(root, "stand").Look(LookAt(space));
  return true;
}

bool ShowClip(Object& root, const std::string& clip) {
  const Outfit& outfit = OutfitFor(clip);
  float length = ClipPose::LengthOf(clip);
  // A negative length marks a clip that can't be shown; this is checked before any figure is made.
  if (length < 0) return false;
  Bounds space;
  // Makes seven figures: number 0 plays the clip, the other six stand frozen. For a clip of 2
  // seconds they show 0, 0.4, 0.8, 1.2, 1.6 and 2, so both the first and the last moment are seen.
  // They stand from -10.2 to 10.2 along x.
  for (int i = 0; i <= MOMENTS; ++i) {
    FigureView& figure = MakeFigure(root, outfit.look);
    auto& pose = figure.object->Add<ClipPose>();
    pose.clip = clip;
    pose.stance = outfit.stance;
    pose.time = length * float(std::max(i - 1, 0)) / float(MOMENTS - 1);
    pose.speed = i == 0 ? 1 : 0;
    figure.object->SetPosition({(float(i) - MOMENTS / 2.0f) * APART, 0, 0});
    figure.object->SetEuler({0, 130, 0});
    space.Add(figure.GetBounds());
  }
  Viewpoint view = LookAt(space);
  // The strip is far wider than high, so its width sets the distance instead of the diagonal.
  view.distance = space.Size().x * 1.15f;
  MakeStage(root, "stand").Look(view);
  return true;
}

bool ShowScenery(Object& root, const std::string& name) {
  auto scenery = Scenery::Load(name);
  if (scenery) MakeStage(root, name).Look(scenery->view);
  return scenery != nullptr;
}

bool ShowEffect(Object& root, const std::string& name) {
  if (!Effect::Load(name)) return false;
  // Takes the longer of both, since particles may outlive the time in which the effect runs.
  float length = std::max(Effect::Load(name)->length, Effect::Load(name)->LongestLife());
  for (int i = 0; i < MOMENTS; ++i) {
    Object& object = World::Get().Create(name, &root);
    object.SetPosition({(float(i) - (MOMENTS - 1) / 2.0f) * APART, 0.6f, 0});
    object.Add<ParticleView>().effect = name;
    // Starts each copy within its own sixth of the length: for 3 seconds at 0.15, 0.65 and so on
    // up to 2.65. The effect's name must be set before.
    object.Get<ParticleView>()->PlayFrom(length * (float(i) + 0.3f) / MOMENTS);
    object.Add<Turntable>();
  }
  // The viewpoint is fixed, as no bounds are measured for effects.
  MakeStage(root, "stand").Look({{0, 1.5f, 0}, 32, 0, 24, 35});
  return true;
}
}  // namespace

Object* ShowAlone(const std::string& path) {
  struct Kind {
    const char* folder;
    bool (*show)(Object& root, const std::string& name);
  };
  const Kind kinds[] = {
      {"models/", ShowModel}, {"clips/", ShowClip}, {"scenery/", ShowScenery}, {"effects/", ShowEffect}};
  for (const Kind& kind : kinds) {
    if (!path.starts_with(kind.folder)) continue;
    Object& root = World::Get().Create(path);
    // The function gets the path without its folder, so "models/parts/door" becomes "parts/door".
    // If it fails, the root goes at once with whatever was put beneath it, and the result is null.
    if (kind.show(root, path.substr(std::string_view(kind.folder).size()))) return &root;
    root.DestroyNow();
  }
  return nullptr;
}
