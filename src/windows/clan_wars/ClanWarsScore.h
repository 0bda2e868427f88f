#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/displays/UIClanBanner.h"

// Who leads a war of clans, by how much, and how long it lasts. A touched banner leads to its clan. What a screen has
// no room for may be missing.
class ClanWarsScore : public Component {
 public:
  DESCRIBED_CLASS(ClanWarsScore)
  void Initialize();  // the war that runs, and goes on with it
  void InitializePastWarScore(const ClanWarsData& war);
  // Opens the window of clans on that one, alone.
  static void OpenClanWindow(const std::string& teamId);

 protected:
  void OnCreate() override;

 private:
  using Team = ClanWarDetails::WarTeamData;
  void ShowTeams(const Team& mine, const Team& enemy);
  void RefreshScore(int mine, int theirs);
  void ConfigureTimer();
  Ref<Text> myTeamName, myTeamScore, myTeamCurrentScoreAdd, enemyName, enemyScore, enemyCurrentScoreAdd;
  Ref<UIClanBanner> myTeamFlag, enemyFlag;
  Ref<Image> myTeamLaurel, enemyLaurel;
  Ref<Text> timeLeftTitle, timeLeft;
  Ref<VeltrinButton> myTeamGoToClanButton, enemyTeamGoToClanButton;
  std::string mine_, enemy_;
  RoutineHandle ticks_;
};
