#pragma once
#include "rules/map/MapBossInfo.h"
#include "rules/map/MapChallenges.h"
#include "rules/map/MapChest.h"
#include "rules/map/MapMission.h"
#include "rules/map/MapShow.h"

class CloudView;
class FloorRing;

// The map of the scene. A visit first brings the saved game up to date, then stands everything where the plan says, and
// then shows what is new since the last visit.
class MapManager : public Component {
 public:
  static inline Ref<MapManager> Instance;
  std::string missionModel = "parts/mission";
  std::string challengeModel = "parts/challenge";
  DESCRIBED_CLASS(MapManager)

  // All of the map's own stands. Whoever else has something for it stands it now, on places that are free.
  static Event<MapManager&> OnStanding;
  Event<MapProgress> OnMapProgressChange;
  Event<> OnPlacesChanged;  // while news are shown: something has come, gone or changed

  void Initialize();  // when the player enters the map
  void ExitScene();
  bool IsIdle() const { return Progress() == MapProgress::MAP_INI_FINISHED; }
  static bool ShowsNews() { return Instance && !Instance->IsIdle(); }
  static inline std::function<bool()> lessonWaits;  // until the news are shown; none: there are no lessons
  MapProgress Progress() const { return show_.Progress(); }
  // Whoever shows something of his own when a stage begins makes it last that long.
  void Prolong(float seconds) { show_.Prolong(seconds); }
  void Fly(vec3 to, float zoom, float seconds) { show_.Fly(to, zoom, seconds); }
  bool IsOpening(const std::string& path) const;  // the clouds over it are about to part
  const MapPlan& Plan() const { return plan_; }
  const MapNews& News() const { return news_; }

  const std::vector<Ref<CampaignMapMission>>& CampaignMissions() const { return missions_; }
  CampaignMapMission* FindMission(const std::string& mission) const;
  // The next of the campaign, or the last one when all are won; none while the road waits for the caravan.
  CampaignMapMission* LastCampaignMission() const;
  // Challenges, and the stages of events.
  const std::vector<Ref<RandomMapMission>>& RandomMissions() const { return randoms_; }
  RandomMapMission* SearchChallenge(const std::string& pathId, const std::string& spawnPointId) const;
  // Free ones of a kind ("event") on the open paths: path and name.
  std::vector<std::pair<std::string, std::string>> FreePlaces(const std::string& kind) const;
  // On the place that the match names.
  RandomMapMission* Stand(const MapChallenges::Challenge& match, const std::string& model, int missionIndex);
  void Appear(RandomMapMission& mission) { show_.Appear(mission); }  // drops from the sky
  const std::vector<Ref<MapChest>>& Chests() const { return chests_; }
  MapBossInfo* Boss() const { return boss_; }
  // Where the sign of each stands, in the clouds over it.
  const std::vector<std::pair<const MissionPath*, Ref<Object>>>& LockedPaths() const { return locked_; }
  Object* CaravanPlace() const { return caravan_; }  // where the road waits for it; none once it goes on to the end
  Object* EndOfWorld() const { return end_; }        // where the last road stops; none before it is open
  std::optional<vec3> PlaceOf(const std::string& pathId, const std::string& name) const;
  std::vector<Ref<CloudView>>& CloudsOver(const std::string& pathId) { return clouds_[pathId]; }
  const std::map<std::string, std::vector<Ref<CloudView>>>& Clouds() const { return clouds_; }  // by path

  void MarkNextMission();
  void LookAtNextMission();

 protected:
  void OnCreate() override;

 private:
  void Update();
  void StandMissions();
  void StandMission(const MapPlan::Mission& planned, vec3 at);
  void StandChallenges();
  void StandChests();
  void StandCaravan();
  void CoverLockedPaths();
  Object& Stand(const std::string& name, vec3 at);

  MapPlan plan_;
  MapNews news_;
  MapShow show_{*this};
  std::vector<Ref<CampaignMapMission>> missions_;
  std::vector<Ref<RandomMapMission>> randoms_;
  std::vector<Ref<MapChest>> chests_;
  Ref<MapBossInfo> boss_;
  std::map<std::string, std::vector<Ref<CloudView>>> clouds_;  // by path
  std::vector<std::pair<const MissionPath*, Ref<Object>>> locked_;
  Ref<Object> caravan_, end_;
  Ref<FloorRing> ring_;
};
