#pragma once
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "rules/clans/ClanChestChallengeController.h"
#include "windows/clans/ClanWindow.h"
#include "windows/common/displays/CountingBadge.h"

// One of the three chests, with its goal.
class ClanChestTier : public Component {
 public:
  DESCRIBED_CLASS(ClanChestTier)
  void Initialize(int number, int goal, int score, bool isNext);

 private:
  Ref<Image> chest;
  Ref<Text> goalText;
  Ref<Object> check;
};

class ClanChestScore : public Component {
 public:
  DESCRIBED_CLASS(ClanChestScore)
  void Initialize(const ClanChestChallengeLeaderBoardEntry& entry);

 private:
  Ref<Text> place, playerName, score;
};

// Where a chest that the clan has opened waits for the player.
class ClanChestBadge : public CountingBadge {
 public:
  DESCRIBED_CLASS(ClanChestBadge)

 protected:
  int Count() const override;
};

// How far the clan's chest is, where points for it are won. Leads to it; without a clan it is not there.
class ClanChestSign : public Component {
 public:
  DESCRIBED_CLASS(ClanChestSign)

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void Refresh();
  Ref<Bar> points;
};

// The clan's goal of the week: how far it is, who brought what, and the chest when it is over.
class ClanChestChallengeUI : public ClanWindowBaseContent {
 public:
  DESCRIBED_CLASS(ClanChestChallengeUI)
  void Show() override;
  // Three equal parts, one for each goal.
  static float CalculatePercentageOfBar(int score, const ClanChestChallengeController::Goals& goals);

 protected:
  void OnCreate() override;

 private:
  void Refresh();
  void ShowChallenge(const ClanChestChallenge& challenge);
  void ShowTime(const ClanChestChallenge& challenge);
  void OnSecond(int passed);
  void OnGetRewardButtonClicked(Object&);
  RoutineHandle seconds_;
  RowList<ClanChestTier> tiers;
  RowList<ClanChestScore> scores;
  Ref<Bar> m_bar;
  Ref<Text> whatCounts, message;
  Ref<Object> challengeRoot, scoreBoard;
  Ref<VeltrinButton> m_getRewardButton, m_noRewardButton;
};
