#pragma once
#include "engine/world/component.h"
#include "rules/map/MapChallenges.h"
#include "rules/map/MapPlan.h"

class MapManager;
class RandomMapMission;

// In the order in which a visit shows what is new.
ENUM(MapProgress, int, NONE, CONSUME_LAST_CHALLENGE, UNLOCK_NEW_PATH, BOSS_PRESENTATION, GENERATE_EPIC_CHALLENGES,
     GENERATE_HARD_CHALLENGES, GENERATE_NORMAL_CHALLENGES, GENERATE_SINGLE_PLAYER_EVENTS, MAP_INI_FINISHED)

// What has changed since the last visit.
struct MapNews {
  std::vector<const MissionPath*> opened;
  std::string wonMission;  // that has brought stars
  int starsBefore = 0;
  MapChallenges::News challenges;
};

// Shows a map's news one after the other; meanwhile the map answers no tap on what stands there. Each show has a limit,
// and none of them changes the saved game but for the boss who has spoken: whoever leaves has lost nothing.
class MapShow {
 public:
  static constexpr float LOOK = 1;          // at a challenge that was won, before it goes
  static constexpr float NEAR_ZOOM = 0.2f;  // of the camera
  explicit MapShow(MapManager& map) : map_(map) {}
  Routine Run();
  MapProgress Progress() const { return progress_; }
  void Appear(RandomMapMission& mission);
  void Prolong(float seconds) { longer_ = std::max(longer_, seconds); }
  void Fly(vec3 to, float zoom, float seconds);

 private:
  void GoOnTo(MapProgress progress);
  Wait Longer(float least);  // what the stage has been asked for, and no less than that
  Routine ShowWonMission();
  Routine ShowWonChallenge();
  Routine ShowOpenedPaths();
  void AppearAnimation(Object& chest);
  Routine ShowBoss();
  Routine ShowNewChallenge(const RandomMatchSnapshot* challenge);
  Routine ShowNormalChallenges();

  MapManager& map_;
  MapProgress progress_ = MapProgress::NONE;
  float longer_ = 0;  // seconds
};
