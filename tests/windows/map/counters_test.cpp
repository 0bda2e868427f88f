#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/HeroRentController.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "support/at_windows.h"
#include "windows/events/StageInfoWindow.h"

namespace {
class CountersTest : public AtWindows {
 protected:
  CounterCombatWindowModule& counters =
      *QevWindow::Of<StageInfoWindow>().object->GetInChildren<CounterCombatWindowModule>(true);
};

TEST_F(CountersTest, WhoeverFightsInRoundsReadsHowManyThereAre) {
  CurrentGame::gameData = nullptr;  // else the headquarters may hold some back
  RoundsCombatMode rounds;
  rounds.rounds.resize(3);
  CampaignMatch match;
  match.combatModeSO = &rounds;
  const struct {
    MatchMode mode;
    const char* shown;  // none: nothing
  } CASES[] = {{MatchMode::ROUNDS, "3"},
               {MatchMode::ROUNDS_SURVIVAL, "3"},
               {MatchMode::ROUNDS_HORDE, "∞"},
               {MatchMode::RANDOM, nullptr}};
  for (auto [mode, shown] : CASES) {
    match.mode = mode;
    counters.Initialize(match);
    EXPECT_EQ(counters.object->Find("roundsNumberGameObject")->IsActiveSelf(), shown != nullptr) << EnumName(mode);
    std::string text = counters.object->Find("roundsText")->Get<Text>()->text.Get();
    if (shown) EXPECT_NE(text.find(shown), std::string::npos) << EnumName(mode) << ": " << text;
  }
}

TEST_F(CountersTest, WhetherHeroesMayFightIsToldAlsoToWhoeverHasOneAsAGuest) {
  CurrentGame::gameData = std::make_shared<GameData>();
  CampaignMatch match;
  auto countClasses = [&] {
    counters.Initialize(match);
    return counters.object->Find("fighterCounters")->Get<Rows>()->Count();
  };
  int before = countClasses();
  world.Create("Guests").Add<HeroRentController>().Initialized(true);
  Wait(0.1f);
  EXPECT_EQ(countClasses(), before + 1);
  CurrentGame::gameData = nullptr;
}
}  // namespace
