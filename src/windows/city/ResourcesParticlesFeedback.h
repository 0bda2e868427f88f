#pragma once
#include "data/enums/ResourceTypes.h"
#include "windows/common/prices/QevResourcesBar.h"

// What was gained flies from where it came from to its counter, which counts up as it arrives. Beside a screen with
// counters; they show what the player has less what is still in the air.
class ResourcesParticlesFeedback : public Component {
 public:
  // By assets/Balance/ResourceFlights.csv.
  struct ResourceParticlePair {
    ResourceTypes type = ResourceTypes::GOLD;
    int referenceValue = 1;  // ten times as much sends the most
    DESCRIBED(ResourceParticlePair)
  };
  static constexpr int FEWEST = 3, MOST = 25, WITHOUT_REFERENCE = 5;
  static int GetParticlesQuantity(ResourceTypes resource, int quantity);

  // From a thing of the scene or a part of the screen. False when it can't be seen: the counter has all of it at once.
  bool Launch(ResourceTypes resource, const Object& source, QevResourcesBar& bar, int quantity);
  int InTheAir(ResourceTypes resource) const;
  Event<ResourceTypes> OnArrived;  // a part of it
  DESCRIBED_CLASS(ResourcesParticlesFeedback)

 protected:
  void OnDisable() override { inTheAir_.clear(); }

 private:
  void ParticleReachTarget(ResourceTypes resource, int part);
  std::map<ResourceTypes, int> inTheAir_;
};
