#pragma once
#include "rules/rewards/RandomReward.h"

class CampaignMatch;

// A path of the world map, "Map/Path 0" and so on. Its land is the region of the same name in the map's scenery.
class MissionPath : public DataAsset {
 public:
  struct MissionChest {
    std::string mission;  // whose win opens it
    FixedRewardArray fixedRewards;
    std::vector<RandomReward> randomRewards;
    DESCRIBED(MissionChest)
  };
  std::string nameKey;
  int availableAtCaravanDistance = 0;  // the caravan's level that opens it
  std::string bossDialogKey;           // what the boss at its end says
  std::vector<MissionChest> missionChests;
  // By mission: what stands in its place for players whose first statues are two.
  OrderedMap<std::string, AssetRef<CampaignMatch>> missionTestB;
  DESCRIBED_CLASS(MissionPath)

  const std::string& Id() const { return name; }
  static std::string IdOf(int index) { return "Path " + std::to_string(index); }
  static std::string ChestPlace(const std::string& mission);
  // "chest 0" and so on, as many as its land has.
  std::vector<std::string> Places(const std::string& kind) const;
  static const std::vector<MissionPath*>& All();  // in order
  const std::vector<CampaignMatch*>& Missions() const;
};
