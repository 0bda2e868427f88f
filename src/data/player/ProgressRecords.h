#pragma once
#include "data/clans/ClanChestChallengeParticipation.h"
#include "data/live_ops/LiveEventData.h"
#include "data/live_ops/SpinGameData.h"
#include "data/tutorials/TutorialSaveInfo.h"
#include "data/world_map/GameProgress.h"

// The part of a saved game that keeps how far the player has come, and what is counted from day to day.
struct ProgressRecords {
  static constexpr const char* CAMPAIGN_KEY = "Default";

  GameProgress progress;
  OrderedMap<std::string, TutorialSaveInfo> tutorialStages;  // by the stage's class
  std::shared_ptr<LiveEventData> liveEventData;              // one at a time
  std::shared_ptr<SpinGameData> spinGame;                    // none while none is played
  std::shared_ptr<ClanChestChallengeParticipation> m_currentClanChestChallenge;
  std::vector<std::shared_ptr<ClanChestChallengeParticipation>> m_clanChestChallenge;
  int clanChestPoints = 0;  // won while nobody could tell for which chest they count
  DateTime lastDailyCollectDay;
  int lastDailyCollectIndex = -1;
  int dailyConsecutiveDaysAccumulated = 0;
  DateTime lastDailyHeatCheck;
  DateTime m_lastDayDate;
  int m_totalDaysGameWasOpened = 0;

  bool UnlockCampaignPathIfNeeded(const std::string& campaign, const std::string& path);
  void CampaignProgressClaimChest(const std::string& campaign, const std::string& path, const std::string& mission);
  void SetCampaignProgress(const std::string& campaign, const GameProgress::CampaignProgress& record);
  void RemoveCampaignProgressRandomMatch(const std::string& campaign, const std::string& match);
  int GetProgressValue() const;  // all stars of the main campaign

  void AddTutorialStage(const std::string& stage, const TutorialSaveInfo& info);
  void MarkTutorialStageConsumed(const std::string& stage) { tutorialStages[stage].consumed = true; }
  void MarkTutorialStageReset(const std::string& stage) { tutorialStages[stage].consumed = false; }
  void MarkTutorialStageAddedResources(const std::string& stage);
  bool IsTutorialCompleted(const std::string& stage) const;  // true for no name

  bool IsEventAlreadyAdded(const std::string& eventId) const;
  const std::shared_ptr<LiveEventData>& GetLiveEventData(const std::string&) const { return liveEventData; }
  bool IsJoinedToSinglePlayerEvent(const std::string&) const { return liveEventData && liveEventData->joined; }
  void JoinToSinglePlayerEvent(const std::string& entryId);
  void MarkSpecialRewardToBeClaimed(std::shared_ptr<SaveableRegistry> reward);
  bool IsEventCompleted(const std::string& eventId) const;
  void CompleteEvent(const std::string& eventId);
  bool EventIsNew(const std::string& eventId) const { return IsEventAlreadyAdded(eventId) && liveEventData->isNew; }
  int GetCurrentStageByEventId(const std::string& eventId) const;

  void SetCurrentChallengeId(const std::string& id);
  void MarkCurrentChallengeAsPlayed();
  void ConsumeCurrentClanChestChallenge();

  void UpdateDateFromDailyReward();
  void UpdateIndexFromDailyReward() { ++lastDailyCollectIndex; }
  void UpdateDailyRewardConsecutiveDays() { ++dailyConsecutiveDaysAccumulated; }
  void ResetDailyRewardConsecutiveDays() { dailyConsecutiveDaysAccumulated = 0; }
  void UpdateDateFromDailyHeatCheck();
  // With today, and before today: the same all day long.
  void GetOfflineDaysAndTotalDaysPlaying(DateTime now, int& offlineDays, int& daysPlaying) const;
  void CountDay(DateTime now);
};
