#pragma once
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "windows/common/QevWindow.h"
#include "windows/common/displays/UIClanBanner.h"

class ClanWarsPlayerScoreInfo : public Component {
 public:
  DESCRIBED_CLASS(ClanWarsPlayerScoreInfo)
  void Initialize(const ClanWarDetails::WarAttackerEntry& player, int place);

 private:
  Ref<Text> position, playerName, numberOfCombats, score;
};

// What one side of the war that runs holds, and what that brings it.
class ClanWarsTeamScoreInfo : public Component {
 public:
  DESCRIBED_CLASS(ClanWarsTeamScoreInfo)
  void RefreshInfo(bool isMyTeam);

 private:
  Ref<Text> arenasAmount, pointPerMinute;
};

// One clan with what it has come to, and who has won how much for it, the best first.
class ClanWarsTeamPlayerScoreInfo : public Component {
 public:
  DESCRIBED_CLASS(ClanWarsTeamPlayerScoreInfo)
  void Initialize(const ClanWarDetails::WarTeamData& team, const std::vector<ClanWarDetails::WarAttackerEntry>& players,
                  int points, int enemysPoints);
  void ShowStanding(bool isMyTeam);  // of the war that runs

 private:
  Ref<UIClanBanner> teamFlag;
  Ref<Text> teamName, noFights, warPoints;
  Ref<Image> flagLaurel;
  Ref<ClanWarsTeamScoreInfo> standing;
  RowList<ClanWarsPlayerScoreInfo> players;
};

// Who has won how much in a war.
class ClanWarsRankingWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(ClanWarsRankingWindow)
  void Open() override;  // of the war that runs, else of the last one
  void Open(ClanWarsData* war);
  void Open(const ClanWarHistory& war);

 private:
  Ref<ClanWarsTeamPlayerScoreInfo> myTeamRanking, enemyTeamRanking;
};
