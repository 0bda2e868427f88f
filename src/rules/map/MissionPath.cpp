/*
 * Finds the paths of the campaign and the missions on each, and names the places on their land.
 * Both come from a lookup that is built on first use in two versions, one of them with the test
 * group's replacements, and Missions picks the version at each call. The lookup is thrown away
 * when the assets change, so references from All and Missions must not be kept beyond that.
 */
#include "rules/map/MissionPath.h"

#include "engine/render/scenery.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/map/MapSettings.h"
#include "rules/matches/definitions/CampaignMatch.h"

DESCRIBE(MissionPath::MissionChest) { FIELDS(mission, fixedRewards, randomRewards); }
DESCRIBE(MissionPath) {
  type.Base<DataAsset>();
  FIELDS(nameKey, availableAtCaravanDistance, bossDialogKey, missionChests, missionTestB);
}

namespace {
// Looked up once; read anew when the assets are others.
struct Campaign {
  int generation = Assets::Generation();
  std::vector<MissionPath*> paths;
  std::map<std::string, std::vector<CampaignMatch*>> missions, missionsTestB;
  Campaign() {
    for (CampaignMatch* match : CampaignMatch::All()) missions[match->pathId].push_back(match);
    // Counting ends at the first number without missions; a path whose asset doesn't load is
    // skipped, but those after it are still read.
    for (int i = 0; missions.contains(MissionPath::IdOf(i)); ++i)
      if (auto* path = Assets::Load<MissionPath>("Map/" + MissionPath::IdOf(i))) paths.push_back(path);
    // Copied before any replacement, so that the normal lists keep the original missions.
    missionsTestB = missions;
    for (MissionPath* path : paths)
      for (auto& [mission, other] : path->missionTestB) Replace(path->Id(), mission, other.Get());
  }
  void Replace(const std::string& path, const std::string& mission, CampaignMatch* other) {
    // With A, B, C, X on a path and X standing in for B, the normal list becomes A, B, C and the
    // test list A, X, C.
    for (auto* list : {&missions[path], &missionsTestB[path]}) std::erase(*list, other);  // it has no place of its own
    for (CampaignMatch*& match : missionsTestB[path])
      if (match->name == mission && other) match = other;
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
  // Without an underscore the whole name is used, since npos + 1 is 0.
  return "mission chest " + mission.substr(mission.rfind('_') + 1);
}

std::vector<std::string> MissionPath::Places(const std::string& kind) const {
  std::vector<std::string> places;
  auto land = Scenery::Load(MapSettings::Get().scenery);
  // The number is the count found so far, so the search stops at the first gap: "chest 3" isn't
  // found when "chest 2" is missing.
  auto name = [&] { return kind + " " + std::to_string(places.size()); };
  while (land && land->Place(Id() + "/" + name())) places.push_back(name());
  return places;
}

const std::vector<MissionPath*>& MissionPath::All() { return Current().paths; }
const std::vector<CampaignMatch*>& MissionPath::Missions() const {
  bool isTestB = FighterSurroundings::IsAbFeatureActive(CampaignTypes::FtueTwoStatues);
  return (isTestB ? Current().missionsTestB : Current().missions)[Id()];
}
