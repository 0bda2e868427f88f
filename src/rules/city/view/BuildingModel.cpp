/*
 * Shows the model that belongs to a building's level and dresses it with clips, particles,
 * scaffolds and a signboard. InstantiateModel is the centre: it builds the new model, clears away
 * the old one and the scaffolds, and sets meshTransform and currentLevel. The animation, punch and
 * highlight work on that model and do nothing before there is one. Models, clips and effects are
 * found by names made from the object's own name, so renaming an asset or a template breaks the
 * link between them.
 */
#include "rules/city/view/BuildingModel.h"

#include "core/effects/ParticleSystemManager.h"
#include "core/sound/SoundManager.h"
#include "engine/anim/animator.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/render/model_view.h"
#include "engine/render/particle_view.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"

Event<BuildingModel&> BuildingModel::OnBuildingInstantiated;

DESCRIBE(BuildingModel::BuildingLevel) {
  FIELDS(level, iconRenderPosition, iconRenderRotation, automaticAnimationAction, idleClipName);
}
DESCRIBE(BuildingModel) {
  type.Base<AbstractEntity>();
  FIELDS(xSize, ySize, levels, getIconFromMagic, iconPathWithoutMagic, scaffoldsRoute, planeForVisualizer,
         allowHighlight);
}

namespace {
constexpr const char* MODELS = "buildings/";  // below assets/models
constexpr const char* PROPS = "city/";
constexpr const char* CLIPS = "clips/buildings/";
constexpr const char* ACTION_EFFECTS = "buildings/";  // below assets/effects
constexpr float IDLE_SPEED = 0.25f;                   // of the controller's first state

// Without a slash rfind gives npos, and npos + 1 is 0, so the whole text is returned.
std::string WithoutFolders(const std::string& path) { return path.substr(path.rfind('/') + 1); }

Object& Show(const std::string& model, Object* parent) {
  Object& made = World::Get().Create(WithoutFolders(model), parent);
  made.Add<ModelView>().model = model;
  return made;
}
// The search goes on behind the inserted text, so a replacement that contains the searched text
// does not loop. The searched text must not be empty.
void Replace(std::string& text, std::string_view what, std::string_view with) {
  for (size_t at = text.find(what); at != std::string::npos; at = text.find(what, at + with.size()))
    text.replace(at, what.size(), with);
}
}  // namespace

// The name is worked out at the first call and kept; renaming the object later does not change it.
const std::string& BuildingModel::GetOriginalPrefabName() const {
  constexpr std::string_view COPY = "(Clone)";
  if (cachedName.empty()) {
    cachedName = object->name;
    Replace(cachedName, COPY, "");
  }
  return cachedName;
}

// The number counts the entries that begin at or below the level, and is at least 1. With entries
// at 1, 5 and 10, level 7 gives "_2" and level 0 gives "_1". This needs the entries in rising
// order. Decorations have one model and no number.
std::string BuildingModel::LoadOriginalPrefabName(int level) const {
  const std::string& name = GetOriginalPrefabName();
  if (name.find("Decoration") != std::string::npos) return name;
  auto later = std::find_if(levels.begin(), levels.end(), [&](auto& stage) { return stage.level > level; });
  return name + "_" + std::to_string(std::max<std::ptrdiff_t>(later - levels.begin(), 1));
}

Object* BuildingModel::LoadOriginalPrefab(int level, Object* parent) const {
  std::string key = MODELS + LoadOriginalPrefabName(level);
  if (!Assets::Exists("models/" + key)) {
    Log::Warning("No model for building: {0}", GetOriginalPrefabName());
    return nullptr;
  }
  return &Show(key, parent);
}

// Null only where there are no entries at all; a level above the last entry takes the last. The
// pointer leads into levels and holds only while that list is unchanged.
const BuildingModel::BuildingLevel* BuildingModel::GetModelLevel(int level) const {
  if (levels.empty()) return nullptr;
  if (level == 0) return &levels.front();
  auto found = std::find_if(levels.begin(), levels.end(), [&](auto& stage) { return stage.level >= level; });
  return found == levels.end() ? &levels.back() : &*found;
}
vec3 BuildingModel::GetIconRenderPosition(int level) const {
  const BuildingLevel* stage = GetModelLevel(level);
  return stage ? stage->iconRenderPosition : vec3(0);
}
vec3 BuildingModel::GetIconRenderRotation(int level) const {
  const BuildingLevel* stage = GetModelLevel(level);
  return stage ? stage->iconRenderRotation : vec3(0);
}

void BuildingModel::InstantiateModel(int level) {
  // The new model is made before anything is removed, so a missing one leaves the building as it
  // was.
  Object* model = LoadOriginalPrefab(level, object);
  if (!model) return;
  // A punch may still be running on the old model, which is about to be destroyed.
  if (meshTransform) Tweens::Kill(*meshTransform, true);
  RemoveScaffolds();
  // Goes through a copy, since destroying a child changes the list of children. Old models are
  // known by name: "Forge_1" goes when "Forge_2" comes, while the signboard stays.
  for (Object* child : std::vector(object->Children()))
    if (child != model &&
        (child->name.find(GetOriginalPrefabName()) != std::string::npos || child->name == model->name))
      child->DestroyNow();
  model->SetLocalPosition(vec3(0));
  // Models look along +z; in the city they look at the player.
  if (model->name != "SeasonPass_1") model->SetLocalEuler({0, 180, 0});
  meshTransform = model;
  currentLevel = level;
  // Stopped here because PrepareAnimation may return without starting a new loop, and the old one
  // would go on.
  automaticAnimation_.Stop();
  PrepareAnimation(*model, level);
  // Comes last, so that listeners find the new model, its level and its animation in place.
  OnBuildingInstantiated.Raise(*this);
}

// Variants of a building move like the one that they are variants of.
std::string BuildingModel::AnimationName() const {
  std::string name = GetOriginalPrefabName();
  if (name == "TrainingTwoHandsTestB") return "TrainingTwoHands";
  Replace(name, "Free", "");
  return name;
}

// Adds the effect first and the clips after it, so a building without an idle clip can still have
// particles. A level may name its own idle clip; otherwise it is the building's name with "_Idle".
void BuildingModel::PrepareAnimation(Object& model, int level) {
  std::string name = CLIPS + AnimationName();
  const BuildingLevel* stage = levels.empty() ? nullptr : &levels[size_t(std::clamp(level, 0, int(levels.size()) - 1))];
  std::string idle = stage && !stage->idleClipName.empty() ? CLIPS + stage->idleClipName : name + "_Idle";
  if (std::string effect = ACTION_EFFECTS + AnimationName(); Assets::Exists("effects/" + effect)) {
    auto& particles = World::Get().Create("Effect", &model).Add<ParticleView>();
    // Silent until EmitParticles asks for it, not as soon as the model appears.
    particles.playsOnEnable = false;
    particles.effect = effect;
    particles.Stop();
  }
  // Without an idle clip there is no Animator, and DoAnimationAction then does nothing.
  if (!Assets::Exists(idle)) return;
  Animator& animator = model.Add<Animator>();
  animator.SetController("controllers/building");
  animator.OverrideClip("Idle", Clip::Load(idle));
  if (Assets::Exists(name + "_Action")) animator.OverrideClip("Action", Clip::Load(name + "_Action"));
  // A building without any entries moves by itself too.
  if (const BuildingLevel* own = GetModelLevel(level); !own || own->automaticAnimationAction)
    automaticAnimation_ = StartTask(AutomaticAnimation());
}

// Runs until InstantiateModel stops it. Waiting a random time before each action keeps
// neighbouring buildings from moving in step.
Routine BuildingModel::AutomaticAnimation() {
  for (;;) {
    co_await Seconds(Random::Looks().Range(8.0f, 20.0f));
    DoAnimationAction();
  }
}

void BuildingModel::DoAnimationAction() {
  if (meshTransform && meshTransform->Get<Animator>()) StartTask(Act());
}
Routine BuildingModel::Act() {
  Ref<Object> model = meshTransform;
  const BuildingLevel* stage = GetModelLevel(currentLevel);
  if (!stage || stage->automaticAnimationAction) {
    AnimatorState idle = model->Get<Animator>()->Current();
    // Waits for the end of the idle round, so the action starts from its last pose. A clip of 2
    // seconds takes 8 at this speed; at 3.75 rounds a quarter is left, which is 2 seconds.
    co_await Seconds(idle.length / IDLE_SPEED * (1 - glm::fract(idle.normalized)));
  }
  // The model may have been replaced or destroyed during the wait; the action belongs to the one
  // it began with.
  if (!model || model != meshTransform) co_return;
  Animator& animator = *model->Get<Animator>();
  // The action clip is optional; the particles play either way.
  if (animator.GetClip("Action")) animator.CrossFade("Action", 0.1f);
  EmitParticles();
}

void BuildingModel::EmitParticles() {
  if (!meshTransform) return;
  if (auto* particles = meshTransform->GetInChildren<ParticleView>()) particles->Play();
}

void BuildingModel::InstantiateUpgradingScaffolds() {
  std::string key = WithoutFolders(scaffoldsRoute);
  // The longer side chooses the scaffolds, from 1 to 4: a building of 2 by 3 takes "Scaffolds_3",
  // one of 5 by 5 "Scaffolds_4".
  if (key.empty()) key = "Scaffolds_" + std::to_string(std::clamp(std::max(xSize, ySize), 1, 4));
  RemoveScaffolds();
  object->SetActive(true);
  scaffolds = Show(PROPS + key, object);
}
// The reference is cleared, so calling this twice or without scaffolds does no harm.
void BuildingModel::RemoveScaffolds() {
  if (scaffolds) scaffolds->Destroy();
  scaffolds = nullptr;
}

void BuildingModel::InstantiateVisualizerPlane(Object& model) const {
  std::string key = WithoutFolders(planeForVisualizer);
  if (key.empty()) key = "VisualizerPlane";
  if (!Assets::Exists("models/" + (PROPS + key))) return Log::Error("[ERROR] {0} not found", planeForVisualizer);
  Object& plane = Show(PROPS + key, &model);
  plane.SetLocalPosition({0, -0.05f, 0});
  // The plane is square and follows the longer side: a building of 6 by 4 gets a scale of 2 along
  // x and z.
  plane.SetLocalScale(vec3(float(std::max(xSize, ySize)) / 3, 1, float(std::max(xSize, ySize)) / 3));
}

// The board is made when it is first to be shown and only switched on and off afterwards. Hiding
// one that was never made does nothing.
void BuildingModel::ToggleUpdateSignboard(bool show) {
  if (!updateSignboard && show && meshTransform) {
    Bounds bounds = BoundsOf(*meshTransform);
    updateSignboard = Show(std::string(PROPS) + "Signboard", object);
    updateSignboard->SetEuler({0, 225, 0});
    // It stands 45 percent of the model's size towards lower x and z, so 1.8 away on each axis for
    // a model 4 wide and deep.
    vec3 way = bounds.Size() * 0.45f, at = meshTransform->Position();
    updateSignboard->SetPosition({at.x - way.x, at.y + 0.05f, at.z - way.z});
  }
  if (updateSignboard) updateSignboard->SetActive(show);
}

// The particles are made once and stay until PlayFinish, however often this is called; the sound
// plays at each call.
void BuildingModel::PlayReady() {
  if (!readyParticles) {
    readyParticles = World::Get().Create("Ready", object);
    readyParticles->SetLocalPosition({0, 1, 0});
    readyParticles->Add<ParticleView>().effect = IsBig() ? "building-ready-big" : "building-ready";
    readyParticles->Get<ParticleView>()->Play();
  }
  SoundManager::PlayUI("build-done");
}
void BuildingModel::PlayFinish() {
  if (readyParticles) readyParticles->Destroy();
  readyParticles = nullptr;
  ParticleSystemManager::Instance()->Play(std::string(IsBig() ? "building-finish-big" : "building-finish"),
                                          object->Position());
}

std::string BuildingModel::GetIconBuildingKey() const {
  return getIconFromMagic ? GetOriginalPrefabName() + "_0_Icon" : iconPathWithoutMagic;
}

void BuildingModel::PunchModel() {
  if (!meshTransform) return;
  // The running punch is ended first, so that quick taps do not pile one swelling on another.
  Tweens::Kill(*meshTransform, true);
  Tweens::PunchScale(*meshTransform, {0.2f, 0.4f, 0.2f}, 0.3f, 1, 1);
}

void BuildingModel::Highlight(Colour colour) {
  if (!allowHighlight || !meshTransform) return;
  // Reaches only the views below the shown model; scaffolds and signboard hang on the building's
  // object and keep their colour.
  for (View* view : meshTransform->GetAllInChildren<View>(true)) view->tint = {colour.r, colour.g, colour.b, 0};
}
