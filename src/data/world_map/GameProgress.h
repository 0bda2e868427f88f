#pragma once
#include "data/matches/RandomMatchSnapshot.h"

ENUM(CampaignMissionState, int32_t, DISABLED, AVAILABLE, ALREADY_PLAYED)

// The player's way through the campaigns of the world map.
struct GameProgress {
  using CampaignMissionState = ::CampaignMissionState;

  struct CampaignResultData {
    int stars = 0;  // the highest difficulty won, plus one
    DESCRIBED(CampaignResultData)
  };

  struct CampaignProgress {
    // A path that has a record is unlocked; a mission that has one is played.
    struct PathProgress {
      OrderedMap<std::string, CampaignResultData> missionsData;
      std::vector<std::string> claimedMissionChests;

      bool IsMissionPlayed(const std::string& missionId) const { return missionsData.contains(missionId); }
      bool IsChestClaimed(const std::string& id) const;
      void ClaimChest(const std::string& id) { claimedMissionChests.push_back(id); }
      DESCRIBED(PathProgress)
    };
    using RandomMatch = std::shared_ptr<RandomMatchSnapshot>;

    OrderedMap<std::string, PathProgress> pathProgress;
    int chestsToPick = 0;                      // of this period's hard-coin chests
    std::vector<std::string> chestsPositions;  // "path-place" of each that stands on the map
    DateTime lastPicked;                       // when they last came back
    std::vector<RandomMatch> randonMatchs;     // the challenges on the map
    DateTime generateRandomMatchsDate;

    PathProgress* GetPathProgress(const std::string& pathId);  // none for a locked path
    bool UnlockPathIfNeeded(const std::string& pathId);
    void ClaimChest(const std::string& pathId, const std::string& chestId);
    int GetRandomMatchsCount(MatchDifficulties difficulty) const;
    void SaveNewRandomMatch(RandomMatch match, const std::string& pathId, const std::string& placeName);
    RandomMatch SearchExistingRandomMatch(const std::string& pathId, const std::string& placeName,
                                          MatchDifficulties difficulty) const;
    RandomMatch SearchExistingRandomMatch(const std::string& id) const;
    void RemoveRandomMatch(const std::string& id);
    DESCRIBED(CampaignProgress)
  };

  OrderedMap<std::string, CampaignProgress> campaignProgress;
  int normalChallengesWonCounter = 0;  // since the last hard one was scheduled
  int hardChallengesWonCounter = 0;    // since the last epic one was scheduled
  int hardChallengesToGenerate = 0;
  int epicChallengesToGenerate = 0;
  std::string volatileLastChallengeWonId;  // still to be taken off the map

  CampaignProgress* GetCampaignProgress(const std::string& mapId);
  CampaignResultData* GetCampaignResult(const std::string& campaignId, const std::string& pathId,
                                        const std::string& missionId);
  CampaignResultData* CreateOrGetCampaignResult(const std::string& campaignId, const std::string& pathId,
                                                const std::string& missionId);
  void SetCampaignResultStars(const std::string& campaignId, const std::string& pathId, const std::string& missionId,
                              int stars);
  CampaignMissionState IsDifficultyUnlocked(const std::string& campaignId, const std::string& pathId,
                                            const std::string& missionId, MatchDifficulties difficulty);

  void IncreaseChallengesWon(MatchDifficulties difficulty);
  int GetChallengesWon(MatchDifficulties difficulty);
  void ResetChallengesWon(MatchDifficulties difficulty);
  int GetChallengesToGenerate(MatchDifficulties difficulty);
  void IncreseChallengesToGenerate(MatchDifficulties difficulty);
  void DecreaseChallengesToGenerate(MatchDifficulties difficulty);
  bool ThereIsAChallengePendingOfBeingRemoved() const { return !volatileLastChallengeWonId.empty(); }
  void SetPendingChallengeIdToRemoveItLater(const std::string& id) { volatileLastChallengeWonId = id; }
  const std::string& GetIdOfPendingChallenge() const { return volatileLastChallengeWonId; }
  DESCRIBED(GameProgress)

 private:
  int* ChallengesWon(MatchDifficulties difficulty);
  int* ChallengesToGenerate(MatchDifficulties difficulty);
};
