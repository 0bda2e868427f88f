#pragma once
#include "data/resources/QevResourcesCollection.h"
#include "engine/files/assets.h"

// How a new game begins in a build that is shown to others: "Developer/ClientBuild".
class DeveloperAutoConfigGameDataOptions : public DataAsset {
 public:
  bool useBuildCustomDataOptions = false;
  std::string cityName;
  int cityLevel = 1;
  std::vector<QevResourcesCollection> resourcesToAdd;
  int pathToUnlock = 0, missionToUnlock = 0;
  bool enableTutorials = false;
  DESCRIBED_CLASS(DeveloperAutoConfigGameDataOptions)
};
