#pragma once
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "rules/league/MultiplayerEventsController.h"
#include "windows/common/QevWindow.h"
#include "windows/common/displays/CountingBadge.h"
#include "windows/matches/MultiplayerResultEnemyInfo.h"

// One fight against another player, seen from the player's side.
class MultiplayerResultInfo : public Component {
 public:
  using Summary = MultiplayerEventsController::Summary;
  DESCRIBED_CLASS(MultiplayerResultInfo)
  void Initialize(const Summary& result, bool isNew);
  const std::string& GetOpponentId() const;
  // Whom the player met, as long as the fight can be watched.
  std::vector<std::shared_ptr<FighterData>> GetTeamOfFilm() const;
  // The opponent's gladiators; none: nobody knows him any more.
  void ShowTeam(const std::vector<std::shared_ptr<FighterData>>& team);

  static int RewardOf(const MatchResultSummary& result);  // amethysts, claimed or not
  // The key of what became of the revenge, and whose name it says; none while nothing did.
  static std::string RevengeOf(const MatchResultSummary& result);

 protected:
  void OnCreate() override;

 private:
  void OnRevenge();
  void OnClaim();
  void OnReplay();
  void RefreshClaimedStatus();
  Summary resultSummary;
  Ref<Sign> wonOrLostTitle;
  Ref<Image> direction;
  Ref<Text> userNameLabel, dateAgoLabel, userLevelLabel, fameLabel, userPowerLabel, fameOffset, revengeText;
  Ref<Object> gameOffsetGroup, revenge;
  Ref<VeltrinButton> replayButton, revengeButton, claimRewardsButton;
  RowList<MultiplayerResultEnemyInfo> enemyInfos;
};

// The log of fights: who attacked the player's defence and what it cost, and his own attacks. What is new counts from
// the moment in which he sees it.
class MultiplayerResultsWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(MultiplayerResultsWindow)
  void Open() override;
  void Close(bool withAnimation) override;
  void OnPause(bool paused) override;

 private:
  Routine ShowTeams();
  RoutineHandle teams_;
  Ref<Object> fameParent, fameDifference, noResultsError;
  Ref<Text> currentFameLabel, fameDifferenceLabel;
  Ref<ScrollView> scroll;
  RowList<MultiplayerResultInfo> results;
};

// How many attacks the player has not heard of.
class NewAttacksBadge : public CountingBadge {
 public:
  DESCRIBED_CLASS(NewAttacksBadge)

 protected:
  int Count() const override;
};
