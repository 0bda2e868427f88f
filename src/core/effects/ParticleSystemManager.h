#pragma once
#include "engine/render/particle_view.h"

// How many particles one burst has, beside a particle system.
class ParticleBurstQuantity : public Component {
 public:
  int burstQuantity = 0;
  DESCRIBED_CLASS(ParticleBurstQuantity)
};

// Plays effects without making anything new: each has one instance in a scene, which moves to where it is asked for.
// What it has thrown before stays where it is. An effect is a template with particle systems, or the name of a file in
// assets/effects/.
class ParticleSystemManager : public Component {
 public:
  static ParticleSystemManager* Instance();

  std::string debugParticle;  // to see where and when effects play: this file of assets/effects/ in place of them all

  // Makes the instance beforehand; none when there was one.
  Object* CacheParticleSystem(const Object& effect, bool alreadyInstantiated = false);
  Object* CacheParticleSystem(const std::string& effect);

  // From the end of the frame on. A direction turns the effect; without one it stands as it was made.
  template <class Effect>
  void Play(const Effect& effect, vec3 position, std::optional<vec3> direction = {}) {
    Start(Prepare(effect, position, direction));
  }
  // At once: so many of each kind, or with 0 as many as its burst has.
  template <class Effect>
  void Emit(const Effect& effect, vec3 position, int quantity = 0, std::optional<vec3> direction = {}) {
    Burst(Prepare(effect, position, direction), quantity);
  }
  DESCRIBED_CLASS(ParticleSystemManager)

 protected:
  void OnCreate() override;

 private:
  struct System {
    Ref<ParticleView> view;
    int burst;
  };
  struct ParticleCacheData {
    Ref<const Object> original;
    std::string name;
    Ref<Object> instance;
    std::vector<System> systems;
    quat originalRotation{1, 0, 0, 0};
  };
  ParticleCacheData* Find(const Object& effect);
  ParticleCacheData* Find(const std::string& effect);
  Object& MakeEffect(const std::string& name);
  ParticleCacheData& Keep(Object& instance);
  template <class Effect>
  ParticleCacheData& Prepare(const Effect& effect, vec3 position, std::optional<vec3> direction) {
    if (!Find(effect)) CacheParticleSystem(effect);
    return Place(*Find(effect), position, direction);
  }
  ParticleCacheData& Place(ParticleCacheData& data, vec3 position, std::optional<vec3> direction);
  void Start(ParticleCacheData& data);
  void Burst(ParticleCacheData& data, int quantity);

  std::vector<std::unique_ptr<ParticleCacheData>> cached_;
};
