#include "windows/city/BuildingPictures.h"

#include "data/player/CurrentGame.h"
#include "engine/render/renderer.h"
#include "engine/world/world.h"
#include "rules/city/view/BuildingModel.h"
#include "windows/city/ConstructionOffers.h"
#include "windows/common/thumbnails/ThumbnailConfig.h"

DESCRIBE(BuildingThumbnail) { type.Base<Thumbnail>(); }
DESCRIBE(BuildingIcons) { type.Base<BuildingThumbnail>(); }

namespace {
constexpr const char* CONFIG = "BUILDING";
constexpr float PITCH = -31, YAW = -45, AWAY = 42, FIELD = 15;
constexpr float SQUARES = 3, HEIGHT = 6.2f;  // that fill the picture
constexpr float SMALLEST = 1.3f;             // the land around what covers a single square is thicker than it is wide

// Turned to the eye inside, tilted towards it outside.
Object* MakeModel(const BuildingModel& kind, int level) {
  Object& outside = World::Get().Create("building");
  Object& turned = World::Get().Create("turned", &outside);
  Object* model = kind.LoadOriginalPrefab(level, &turned);
  if (!model) {
    outside.Destroy();
    return nullptr;
  }
  float height = std::max(BoundsOf(*model).high.y, 0.1f);
  kind.InstantiateVisualizerPlane(*model);
  model->SetLocalEuler({0, 180, 0});
  turned.SetLocalEuler({0, YAW, 0});
  // Every kind fills its picture alike, whatever it covers in the city.
  float covered = std::max(float(std::max(kind.xSize, kind.ySize)), SMALLEST);
  float fit = std::min(SQUARES / covered, HEIGHT / height);
  auto config = std::make_unique<DefaultThumbnailConfig>();
  config->position = {0, -1.1f, AWAY};
  config->rotation = {PITCH, 0, 0};
  config->scale = vec3(fit);
  outside.Add<ThumbnailConfigsArray>().AddConfig(std::move(config), CONFIG);
  return &outside;
}
}  // namespace

void BuildingThumbnail::Show(const BuildingModel& kind, int level) {
  kind_ = kind;
  level_ = level;
  if (IsActiveAndEnabled()) Take();
}
void BuildingThumbnail::OnEnable() {
  Thumbnail::OnEnable();
  if (kind_) Take();
}
std::string BuildingThumbnail::IdOf(const BuildingModel& kind, int level) {
  return "building " + kind.LoadOriginalPrefabName(level);
}
void BuildingThumbnail::Take() {
  std::string id = IdOf(*kind_, level_);
  if (ShowKnown(id)) return;
  if (Object* model = MakeModel(*kind_, level_))
    TakeSnapshot(id, *model, CONFIG, true, vec2(0), [=, this](auto&, const Picture& taken) { Keep(id, taken); });
}

void BuildingThumbnail::Open(Image& in, const BuildingModel& kind, int level) {
  if (Object* model = MakeModel(kind, level))
    ObjectRenderer::Instance().OpenInstantiated(*model, CONFIG, in, {FIELD, 1, 200});
}

void BuildingIcons::OnStart() {
  if (Renderer::Get()) StartRoutine(TakeAll());
}

// They are drawn twice as large as they are seen, for smooth edges: forty of that size would take 34 megabytes.
void BuildingIcons::Keep(const std::string& id, const Picture& taken) {
  if (vec2(taken.width, taken.height) != glm::floor(PictureSize())) return;  // smaller already
  taken_.push_back(ThumbnailManager::Instance().Put(id, taken.Halved()));
}

Routine BuildingIcons::TakeAll() {
  constexpr double AT_FIRST = 2, BETWEEN = 0.1, LONGEST = 2;  // seconds
  co_await Seconds(AT_FIRST);
  if (CurrentGame::isSpectator) co_return;  // he builds nothing here
  for (auto category : {BuildingCategories::RESOURCES, BuildingCategories::GLADIATORS, BuildingCategories::GENERAL,
                        BuildingCategories::DECORATION}) {
    std::vector<ConstructionOffer> offers = OfferConstructions(category);
    for (const ConstructionOffer& offer : offers) {
      Show(*offer.kind, 1);
      Wait taken = Until([this] { return IsSetted(); }, LONGEST);
      co_await taken;
      taken_.push_back(ThumbnailManager::Instance().Find(IdOf(*offer.kind, 1)));
      co_await Seconds(BETWEEN);
    }
  }
  Hide();
}
