/*
 * Plays particle effects through one reusable instance per effect, kept in cached_ and looked up
 * by template object or by file name. Play and Emit both go through Prepare, which finds or makes
 * the entry and has Place move and activate its instance. Play then ends in Start, which waits for
 * the end of the frame, and Emit in Burst, which throws particles at once. An entry whose instance
 * is gone counts as absent, so the next request makes a new one.
 */
#include "core/effects/ParticleSystemManager.h"

#include "core/Singleton.h"

DESCRIBE(ParticleBurstQuantity) {
  type.Base<Component>();
  FIELDS(burstQuantity);
}
DESCRIBE(ParticleSystemManager) {
  type.Base<Component>();
  FIELDS(debugParticle);
}

namespace {
constexpr int NO_BURST = -1;
Ref<ParticleSystemManager> manager;
}  // namespace

ParticleSystemManager* ParticleSystemManager::Instance() { return FindOrMake(manager, "ParticleSystemManager"); }
void ParticleSystemManager::OnCreate() { manager = this; }

ParticleSystemManager::ParticleCacheData* ParticleSystemManager::Find(const Object& effect) {
  for (auto& data : cached_)
    if (data->original == &effect && data->instance) return data.get();
  return nullptr;
}

ParticleSystemManager::ParticleCacheData* ParticleSystemManager::Find(const std::string& effect) {
  for (auto& data : cached_)
    if (data->name == effect && data->instance) return data.get();
  return nullptr;
}

Object* ParticleSystemManager::CacheParticleSystem(const Object& effect, bool alreadyInstantiated) {
  if (Find(effect)) return nullptr;
  // An effect that is already instantiated is adopted itself, even while debugParticle is set;
  // Keep then deactivates it until it is first played.
  Object& made = alreadyInstantiated     ? const_cast<Object&>(effect)
                 : debugParticle.empty() ? World::Get().Instantiate(effect, object)
                                         : MakeEffect(debugParticle);
  Keep(made).original = effect;
  return &made;
}

Object* ParticleSystemManager::CacheParticleSystem(const std::string& effect) {
  if (Find(effect)) return nullptr;
  Object& made = MakeEffect(debugParticle.empty() ? effect : debugParticle);
  Keep(made).name = effect;
  return &made;
}

Object& ParticleSystemManager::MakeEffect(const std::string& name) {
  Object& made = World::Get().Create(name, object);
  // Inactive before the view is added, so that nothing can start before Keep has cleared
  // playsOnEnable.
  made.SetActive(false);
  made.Add<ParticleView>().effect = name;
  return made;
}

ParticleSystemManager::ParticleCacheData& ParticleSystemManager::Keep(Object& made) {
  // Entries whose instance is gone are dropped here. The others stay valid while the vector
  // changes, since each lies in its own allocation.
  std::erase_if(cached_, [](auto& data) { return !data->instance; });
  auto& data = *cached_.emplace_back(std::make_unique<ParticleCacheData>());
  data.instance = made;
  data.originalRotation = made.Rotation();
  for (ParticleView* system : made.GetAllInChildren<ParticleView>(true)) {
    // Place activates the instance for Emit too, which must not set the whole effect playing.
    system->playsOnEnable = false;
    auto* burst = system->Get<ParticleBurstQuantity>();
    data.systems.push_back({system, burst ? burst->burstQuantity : NO_BURST});
  }
  made.SetActive(false);
  return data;
}

ParticleSystemManager::ParticleCacheData& ParticleSystemManager::Place(ParticleCacheData& data, vec3 position,
                                                                       std::optional<vec3> direction) {
  data.instance->SetPosition(position);
  data.instance->SetRotation(direction ? LookAlong(*direction) : data.originalRotation);
  data.instance->SetActive(true);
  return data;
}

// Asked for twice in a frame, an effect is seen at the second place only.
void ParticleSystemManager::Start(ParticleCacheData& data) {
  struct Delayed {
    static Routine Run(Ref<ParticleView> system) {
      co_await EndOfFrame();
      if (system) system->Play();
    }
  };
  for (auto& [view, burst] : data.systems) {
    if (!view) continue;
    // Drops a start still pending from this frame, so that two requests lead to one Play.
    view->StopRoutines();
    view->StartRoutine(Delayed::Run(view));
  }
}

void ParticleSystemManager::Burst(ParticleCacheData& data, int quantity) {
  bool hasAllBursts =
      std::none_of(data.systems.begin(), data.systems.end(), [](auto& s) { return s.burst == NO_BURST; });
  // With quantity 0, one system without a burst count is enough to start the whole effect. Bursts
  // of 5 and NO_BURST start both systems and emit 5 from the first; a quantity of 3 starts neither
  // and emits 3 from each.
  if (quantity == 0 && !hasAllBursts) Start(data);
  for (auto& [view, burst] : data.systems)
    if (int count = quantity ? quantity : std::max(burst, 0); view && count > 0) view->Emit(count);
}
