/*
 * Checks the part of the stage window that tells how many rounds a fight has and which classes of
 * fighters may take part. Each test fills a CampaignMatch by hand, gives it to Initialize and
 * reads the texts and visible rows that come of it. One module serves for several matches in a
 * row, so whatever an earlier match left behind has to be replaced.
 */
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/ui/text.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "support/at_windows.h"
#include "windows/common/tooltips/QevTooltipButton.h"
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
  CampaignMatch match;
  match.combatModeSO = &rounds;
  const struct {
    MatchMode mode;
    size_t count;
    const char* shown;  // none: nothing
  } CASES[] = {{MatchMode::ROUNDS, 3, "3 rounds"},
               {MatchMode::ROUNDS, 1, "1 round"},
               {MatchMode::ROUNDS_SURVIVAL, 3, "3 rounds"},
               {MatchMode::ROUNDS_HORDE, 3, "∞"},
               {MatchMode::RANDOM, 3, nullptr}};
  for (auto [mode, count, shown] : CASES) {
    // Three rounds are given to RANDOM too, so its counter must stay hidden because of the mode
    // and not because the list is empty.
    rounds.rounds.resize(count);
    match.mode = mode;
    counters.Initialize(match);
    EXPECT_EQ(counters.object->Find("roundsNumberGameObject")->IsActiveSelf(), shown != nullptr) << EnumName(mode);
    // The text is read in any case but compared only when something should be shown, as a hidden
    // counter may hold any words.
    std::string text = counters.object->Find("roundsText")->Get<Text>()->text.Get();
    if (shown) EXPECT_EQ(text, shown) << EnumName(mode);
  }
}

TEST_F(CountersTest, WhoIsBarredStandsLastAndTheOthersTellTheirNumber) {
  CampaignMatch match;
  auto shown = [&] {
    counters.Initialize(match);
    std::vector<std::string> all;
    for (Object* row : counters.object->Find("fighterCounters")->Children()) {
      // Hidden rows are passed over, and a row whose number is hidden gives its title alone:
      // "SPEAR x3", but "HERO".
      if (!row->IsActiveSelf()) continue;
      Object* number = row->Find("quantityText");
      all.push_back(row->GetInChildren<GeneralTitleAndDescriptionTooltipButton>(true)->titleKey +
                    (number->IsActiveSelf() ? " " + number->Get<Text>()->text.Get() : ""));
    }
    return all;
  };
  using Rows = std::vector<std::string>;
  EXPECT_EQ(shown(), (Rows{"HERO", "TWO_HANDED", "SPEAR", "DUAL_WEAPON", "SWORD_SHIELD"}));
  // Barring DUAL_WEAPON with 0 moves it behind the three classes that now show x3. HERO goes from
  // the first place to the last and has no number either.
  match.fighterClassRestrictions = {FighterClassRestrictionsSV::CreateRestriction(FighterTypes::DUAL_WEAPON, 0)};
  EXPECT_EQ(shown(), (Rows{"TWO_HANDED x3", "SPEAR x3", "SWORD_SHIELD x3", "DUAL_WEAPON", "HERO"}));
}
}  // namespace
