#pragma once
#include "data/world_map/GameProgress.h"
#include "rules/map/MissionPath.h"

struct GameData;

// What stands where on the map of the world, by the saved progress alone.
struct MapPlan {
  static constexpr const char* DEFAULT_CAMPAIGN_ID = "Default";

  struct Mission {
    CampaignMatch* match = nullptr;
    const MissionPath* path = nullptr;
    std::string place;  // on the path
    int stars = 0;
    bool isPlayed = false;
    bool isAvailable = false;  // played, or the next to play
    bool isBoss = false;       // the last of its path
  };
  std::vector<const MissionPath*> open;  // from the first up to the first that is locked
  std::vector<Mission> missions;         // of the open paths, in the order in which they are played
  int next = -1;                         // the one to play next; none when all are won or it lies on a locked path
  const MissionPath* locked = nullptr;   // the first path out of the caravan's reach

  const Mission* Next() const { return next < 0 ? nullptr : &missions[size_t(next)]; }
  const Mission* LastPlayed() const;
  const Mission* Find(const std::string& mission) const;
  // Whose boss stands on the map: the first that is not won yet on an open path.
  const Mission* Boss() const;

  static MapPlan Of(const GameProgress& progress);
};

// What a visit changes in the saved game, before anything of it is shown.
namespace MapProgressRules {
GameProgress::CampaignProgress& CampaignOf(GameProgress& progress);  // the only one
int CaravanLevel(const GameData& game);
// Opens what the caravan reaches, and answers with the paths that were locked until now; the first path is no news.
std::vector<const MissionPath*> UnlockNewPath(GameData& game);
// Once the open road is won, a mission that was passed over counts as played, without a star.
void RepairGaps(GameProgress& progress);
// For developers: as if everything up to that mission had been won. False without a caravan in the city.
bool UnlockPaths(GameData& game, size_t pathIndex, size_t missionIndex);
// Notes the next mission for whoever asks for it elsewhere.
void NoteNextMission(GameData& game);
}  // namespace MapProgressRules
