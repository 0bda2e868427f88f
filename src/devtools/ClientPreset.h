#pragma once
#include "data/resources/QevResourcesCollection.h"
#include "engine/files/assets.h"
#include "engine/world/component.h"

// How a new game begins in a build that is shown to others: "Developer/ClientBuild".
class DeveloperAutoConfigGameDataOptions : public DataAsset {
 public:
  bool useBuildCustomDataOptions = false;
  std::string cityName;
  int cityLevel = 1;
  std::vector<QevResourcesCollection> resourcesToAdd;
  int pathToUnlock = 0, missionToUnlock = 0;
  bool enableTutorials = false;
  std::string ToString() const;
  DESCRIBED_CLASS(DeveloperAutoConfigGameDataOptions)
};

// Makes that of each game that begins in such a build.
class DeveloperMenuAutoConfigForClientBuilds : public Component {
 public:
  static constexpr float SECONDS_BEFORE = 0.5f;
  DESCRIBED_CLASS(DeveloperMenuAutoConfigForClientBuilds)

 protected:
  void OnCreate() override;

 private:
  void DelayedChanges() const;
  AssetRef<DeveloperAutoConfigGameDataOptions> m_customGameDataOptions;
};
