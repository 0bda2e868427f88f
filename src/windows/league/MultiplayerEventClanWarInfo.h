#pragma once
#include "windows/common/displays/UIClanBanner.h"
#include "windows/league/MultiplayerEventInfo.h"

// The war of the player's clan among the events. Its fights begin on its own map: this only leads there.
class MultiplayerEventClanWarInfo : public MultiplayerEventInfo {
 public:
  DESCRIBED_CLASS(MultiplayerEventClanWarInfo)

 protected:
  void OnCreate() override;
  void ShowStanding(const EventStanding& standing) override;
  void ShowTime(const EventStanding& standing) override;

 private:
  void GoToClanWarSceneButton_OnClickEvent();
  Ref<UIClanBanner> m_clanBanner;
  Ref<Image> noBanner;
  Ref<Text> clanName, levelLabel, timeToStartLabel, timeLeftLabel, myScore, enemyScore, myTeam, enemyTeam;
  Ref<Object> m_hasClanGroup, m_noClanGroup, scores;
};
