#pragma once
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/displays/UIClanBanner.h"

// Both scores in a line, the player's own where his language begins to read: 480 : 205.
std::string ScoreLine(int mine, int theirs);

// Who leads a war of clans, and by how much.
class ClanWarsScore : public Component {
 public:
  DESCRIBED_CLASS(ClanWarsScore)
  void InitializePastWarScore(ClanWarsData& war);
  void InitializePastWarScore(const ClanWarDetails::WarTeamData& mine, const ClanWarDetails::WarTeamData& enemy);
  // Opens the window of clans on that one, alone.
  static void OpenClanWindow(const std::string& teamId, Object& pressed);

 protected:
  using Team = ClanWarDetails::WarTeamData;
  void ShowTeams(const Team& mine, const Team& enemy);
  void RefreshScore(int mine, int theirs);

 private:
  Ref<Text> myTeamName, myTeamScore, enemyName, enemyScore;
  Ref<UIClanBanner> myTeamFlag, enemyFlag;
  Ref<Image> myTeamLaurel, enemyLaurel;
};

// Of the war that runs: also what each minute brings, and how long it lasts. A touched banner leads to its clan.
class ClanWarsRunningScore : public ClanWarsScore {
 public:
  DESCRIBED_CLASS(ClanWarsRunningScore)

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void ConfigureTimer();
  Ref<Text> myTeamCurrentScoreAdd, enemyCurrentScoreAdd, timeLeftTitle, timeLeft;
  Ref<VeltrinButton> myTeamGoToClanButton, enemyTeamGoToClanButton;
};
