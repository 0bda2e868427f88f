#pragma once
#include "rules/map/MapMission.h"
#include "rules/map/MapPlan.h"

class CloudView;
class FloorRing;
class SceneryView;

// In the order in which a visit shows what is new.
ENUM(MapProgress, int, NONE, CONSUME_LAST_CHALLENGE, UNLOCK_NEW_PATH, BOSS_PRESENTATION, GENERATE_EPIC_CHALLENGES,
     GENERATE_HARD_CHALLENGES, GENERATE_NORMAL_CHALLENGES, GENERATE_SINGLE_PLAYER_EVENTS, MAP_INI_FINISHED)

// The map of the scene. A visit first brings the saved game up to date, then stands everything where the plan says, and
// then shows what is new since the last visit, one thing after the other. Each of these shows has a limit, and none of
// them changes anything: whoever breaks one off has lost nothing.
class MapManager : public Component {
 public:
  static inline Ref<MapManager> Instance;
  std::string scenery = "world";
  std::string missionModel = "parts/mission";
  DESCRIBED_CLASS(MapManager)

  Event<MapProgress> OnMapProgressChange;

  void Initialize();  // when the player enters the map
  void ExitScene();
  bool IsIdle() const { return progress_ == MapProgress::MAP_INI_FINISHED; }
  MapProgress Progress() const { return progress_; }
  bool IsOpening(const std::string& path) const;  // the clouds over it are about to part
  const MapPlan& Plan() const { return plan_; }

  const std::vector<Ref<CampaignMapMission>>& CampaignMissions() const { return missions_; }
  CampaignMapMission* FindMission(const std::string& mission) const;
  // The next of the campaign, or the last one when all are won; none while the road waits for the caravan.
  CampaignMapMission* LastCampaignMission() const;
  // Where the sign of each stands, in the clouds over it.
  const std::vector<std::pair<const MissionPath*, Ref<Object>>>& LockedPaths() const { return locked_; }
  Object* CaravanPlace() const { return caravan_; }  // where the road waits for it; none once it goes on to the end
  std::optional<vec3> PlaceOf(const MissionPath& path, const std::string& name) const;

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void StandMissions();
  void StandCaravan();
  void CoverLockedPaths();
  void LookAtNextMission(float flight);  // in seconds
  Routine ShowNews();
  void GoOnTo(MapProgress progress);
  Routine ShowOpenedPaths();
  Object& Stand(const std::string& name, vec3 at);

  MapPlan plan_;
  MapProgress progress_ = MapProgress::NONE;
  std::vector<Ref<CampaignMapMission>> missions_;
  std::map<std::string, std::vector<Ref<CloudView>>> clouds_;  // by path
  std::vector<const MissionPath*> opened_;                     // on this visit
  std::vector<std::pair<const MissionPath*, Ref<Object>>> locked_;
  Ref<Object> caravan_;
  Ref<FloorRing> ring_;
};
