#include "rules/map/MissionPath.h"

#include "engine/render/scenery.h"
#include "rules/map/MapSettings.h"
#include "rules/matches/definitions/CampaignMatch.h"

DESCRIBE(MissionPath::MissionChest) { FIELDS(mission, fixedRewards, randomRewards); }
DESCRIBE(MissionPath) {
  type.Base<DataAsset>();
  FIELDS(nameKey, availableAtCaravanDistance, bossDialogKey, missionChests);
}

namespace {
// Looked up once; read anew when the assets are others.
struct Campaign {
  int generation = Assets::Generation();
  std::vector<MissionPath*> paths;
  std::map<std::string, std::vector<CampaignMatch*>> missions;
  Campaign() {
    for (CampaignMatch* match : CampaignMatch::All()) missions[match->pathId].push_back(match);
    for (int i = 0; missions.contains(MissionPath::IdOf(i)); ++i)
      if (auto* path = Assets::Load<MissionPath>("Map/" + MissionPath::IdOf(i))) paths.push_back(path);
  }
};
Campaign& Current() {
  static auto campaign = std::make_unique<Campaign>();
  if (campaign->generation != Assets::Generation()) campaign = std::make_unique<Campaign>();
  return *campaign;
}
}  // namespace

// "mission chest 3" beside "Campaign_DEFAULT-0_3"
std::string MissionPath::ChestPlace(const std::string& mission) {
  return "mission chest " + mission.substr(mission.rfind('_') + 1);
}

std::vector<std::string> MissionPath::Places(const std::string& kind) const {
  std::vector<std::string> places;
  auto land = Scenery::Load(MapSettings::Get().scenery);
  auto name = [&] { return kind + " " + std::to_string(places.size()); };
  while (land && land->Place(Id() + "/" + name())) places.push_back(name());
  return places;
}

const std::vector<MissionPath*>& MissionPath::All() { return Current().paths; }
const std::vector<CampaignMatch*>& MissionPath::Missions() const { return Current().missions[Id()]; }
