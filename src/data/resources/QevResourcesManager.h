#pragma once
#include "data/resources/QevResourcesDefinition.h"
#include "data/resources/ResourcesManager.h"

struct GameData;

// The game's one resources manager; lives for the whole run. A loaded game's own table of amounts is the one that it
// works on.
class QevResourcesManager : public ResourcesManager {
 public:
  static Ref<QevResourcesManager> Instance;

  QevResourcesDefinition resourcesDefinition;
  std::vector<QevResourceOptions> resourceOptions;
  // Gained in play, for the achievements.
  Event<ResourceTypes, int> OnResourceGained;

  void Initialize(const std::shared_ptr<GameData>& gameData);
  void OverwriteResources(const std::shared_ptr<GameData>& gameData);
  using ResourcesManager::Initialize;
  using ResourcesManager::OverwriteResources;

  const std::vector<QevResourceOptions>& GetResourceOptions() const override { return resourceOptions; }
  const QevResourcesIcons* GetResourceIcon(ResourceTypes type) const { return resourcesDefinition.GetResource(type); }
  Entries GetLastPayment() const { return LastPayment; }
  using ResourcesManager::TryAdd;
  int TryAdd(ResourceTypes resource, int quantityToAdd, Object* source, bool isPayment, bool safeMode,
             bool applyToAchievements);
  // What is earned in play: as much as there is room for.
  int Earn(ResourceTypes resource, int quantity, Object* source = nullptr) {
    return TryAdd(resource, quantity, source, false, true, true);
  }
  DESCRIBED_CLASS(QevResourcesManager)

 protected:
  void OnCreate() override;

 private:
  void LoadPrices();
};
