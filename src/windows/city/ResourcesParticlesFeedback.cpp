/*
 * Splits a gain into icons that fly from its source to the counter of its resource, and keeps the
 * amount still on the way for each resource. Launch adds the whole gain to that amount. Each icon
 * that lands takes its own share off and raises OnArrived, so a listener can ask InTheAir again
 * and let the counter rise in steps.
 */
#include "windows/city/ResourcesParticlesFeedback.h"

#include "core/scenes/QevSceneLoader.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "engine/ui/follow.h"
#include "windows/common/floats/FlyingIcon.h"

DESCRIBE(ResourcesParticlesFeedback) { type.Base<Component>(); }
DESCRIBE(ResourcesParticlesFeedback::ResourceParticlePair) { FIELDS(type, referenceValue); }

namespace {
// A part of the screen has its place already; a thing of the scene is projected through the main
// camera, and has none without it.
std::optional<vec2> PlaceOf(const Object& source) {
  if (const Rect* part = source.Get<Rect>()) return part->OnCanvas().Middle();
  const CameraView* camera = CameraView::Main();
  return camera ? Follow::OnCanvas(*camera, source.Position()) : std::nullopt;
}
}  // namespace

// With a reference of 100, a gain of 500 gives 0.5 and so 14 icons; 1000 or more gives 25.
int ResourcesParticlesFeedback::GetParticlesQuantity(ResourceTypes resource, int quantity) {
  static const auto PAIRS = Assets::LoadTable<ResourceParticlePair>("Balance/ResourceFlights");
  for (const ResourceParticlePair& pair : PAIRS)
    if (pair.type == resource)
      return int(std::lerp(float(FEWEST), float(MOST),
                           std::clamp(float(quantity) / float(pair.referenceValue) / 10, 0.0f, 1.0f)));
  return WITHOUT_REFERENCE;
}

int ResourcesParticlesFeedback::InTheAir(ResourceTypes resource) const {
  auto found = inTheAir_.find(resource);
  return found == inTheAir_.end() ? 0 : found->second;
}

bool ResourcesParticlesFeedback::Launch(ResourceTypes resource, const Object& source, QevResourcesBar& bar,
                                        int quantity) {
  constexpr float SIZE = 40, NEAR = 16, FAR = 56, BETWEEN = 0.1f, APPEARS = 0.18f, FLIGHT = 0.55f;
  const QevResourcesIcons* icon = QevResourcesManager::Instance->GetResourceIcon(resource);
  auto from = PlaceOf(source);
  const Rect* counter = bar.Get<Rect>();
  // Checked before anything is added, so a refused flight leaves nothing in the air.
  if (!icon || !from || !counter || !counter->IsVisible() || !IsActiveAndEnabled() ||
      QevSceneLoader::ScemeTransitionRunning())
    return false;
  inTheAir_[resource] += quantity;
  int count = GetParticlesQuantity(resource, quantity);
  vec2 to = counter->OnCanvas().Middle();
  for (int i = 0, sent = 0; i < count; ++i) {
    // Shares come from running totals, so rounding loses nothing: 10 over 3 icons goes as 3, 3 and
    // 4. The product is 64 bits wide, as a large gain times the count could overflow an int.
    int part = int(int64_t(quantity) * (i + 1) / count) - sent;
    sent += part;
    float turn = Random::Looks().Range(0.0f, 6.28f), far = Random::Looks().Range(NEAR, FAR);
    Image& piece = FlyingIcon::Make(*counter, icon->sprite, SIZE, *from + far * vec2(std::cos(turn), std::sin(turn)));
    Timeline way(piece);
    way.Append(Tweens::Scale(*piece.object, vec3(0), APPEARS).From().Delay(float(i) * BETWEEN).Easing(Ease::OutBack));
    way.Append(FlyingIcon::Fly(piece, to, FLIGHT).Easing(Ease::InQuad));
    way.OnComplete([self = Ref(this), resource, part, &piece] {
      piece.object->Destroy();
      if (self) self->ParticleReachTarget(resource, part);
    });
  }
  return true;
}

void ResourcesParticlesFeedback::ParticleReachTarget(ResourceTypes resource, int part) {
  int& left = inTheAir_[resource];
  // OnDisable may have cleared the amounts while icons were still flying, hence the floor at zero.
  left = std::max(0, left - part);
  OnArrived.Raise(resource);
}
