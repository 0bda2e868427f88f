#pragma once
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "windows/clan_wars/ClanWarsRankingWindow.h"
#include "windows/common/QevWindow.h"
#include "windows/common/displays/UIClanBanner.h"

// The steps of a war: the present one is marked, and each explains itself when it is touched.
class ClanWarsTutorialComponent : public Component {
 public:
  DESCRIBED_CLASS(ClanWarsTutorialComponent)
  void Initialize(ClanWarState state);

 protected:
  void OnCreate() override;

 private:
  void Select(int step);
  Ref<VeltrinButton> stateSearchButton, statePreviewButton, stateInWarButton, stateCalculateButton, stateEndButton;
  Ref<Text> infoText;
};

// The war of the player's clan: who fights whom, how far it is, and what can be done about it now.
class ClanWarsInfoWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(ClanWarsInfoWindow)
  void Open() override;
  void Close(bool withAnimation) override;
  static bool OpenAutomaticallyIfNeeded();  // the popup, when a war has begun
  static void GoToMap();                    // away from all windows, or why not

 protected:
  void OnCreate() override;

 private:
  void Refresh();
  void ShowEnemy(const ClanWarDetails::WarTeamData* enemy);
  void ShowMiddle();
  void ShowDeed();
  void OnMainButton(Object&);
  Ref<ClanWarsTutorialComponent> tutorial;
  Ref<UIClanBanner> myFlag, enemyFlag;
  Ref<PearlRing> myLevel, enemyLevel;
  Ref<Text> myName, myMembers, enemyName, enemyMembers, unknownText;
  Ref<ClanWarsTeamScoreInfo> myStanding, enemyStanding;
  Ref<Object> enemyCard, unknownCard, rewards;
  Ref<Text> middleTitle, middleValue;
  Ref<Text> rewardsTitle, bronzeRewardText, silverRewardText, goldRewardText;
  Ref<VeltrinButton> viewLastWarInfoButton, viewOtherClanButton, rankingButton, mainButton;
};

// Tells that a war has begun.
class ClanWarStartedPopup : public QevWindow {
 public:
  ClanWarStartedPopup() { popUpWindow = true; }
  DESCRIBED_CLASS(ClanWarStartedPopup)
  void Open(const ClanWarDetails::WarTeamData& enemy);

 private:
  Ref<UIClanBanner> enemyFlag;
  Ref<Text> body;
};

// The city's way straight to the war's map, there as long as the war is, with the time until it begins or ends.
class ClanWarsButton : public Component {
 public:
  DESCRIBED_CLASS(ClanWarsButton)

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void Refresh();
  Ref<Chip> timeLeft;
};
