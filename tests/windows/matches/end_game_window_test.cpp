/*
 * Opens the window at the end of a fight with results made by hand, and checks what is read, heard
 * and laid out. The window shows its figures little by little, so the tests either let time pass
 * or cut it short with a tap or Skip. Sound is checked through the sources in the world and the
 * mixer's volumes, since the music has to outlast the window. A last test, apart from the window,
 * checks how numbers, percentages and prices are written in several languages.
 */
#include <gtest/gtest.h>

#include "core/sound/SoundManager.h"
#include "core/texts/LocalizationManager.h"
#include "engine/base/figures.h"
#include "engine/input/input.h"
#include "engine/sound/mixer.h"
#include "engine/sound/source.h"
#include "engine/ui/check.h"
#include "engine/ui/reader.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "rules/rewards/RewardsRegistry.h"
#include "support/at_windows.h"
#include "windows/matches/EndGameWindow.h"
#include "windows/matches/finished_match.h"

namespace {
class EndGameWindowTest : public AtWindows {
 protected:
  bool Sees(const char* words) {
    auto seen = ScreenReader::Find(words);
    // Find may also hit something by its name, so the words themselves are searched again.
    return seen && seen->words.find(words) != std::string::npos;
  }
};

TEST_F(EndGameWindowTest, ATapShowsTheEndOfEverythingAndTheNextOneLeadsOn) {
  FinishedMatch match;
  auto& window = QevWindow::Of<EndGameWindow>();
  std::vector<std::string> risen;
  EndGameFighterInfo::OnLevelUp.Add(&window, [&](const std::string& id) { risen.push_back(id); });
  window.Open(match.result, false);
  Wait(0.3f);
  // Shows that the figures really come one after another; else the tap below would prove nothing.
  EXPECT_FALSE(Sees("31%"));
  Tap({640, 400});
  for (const char* words : {"Victory", "Varro", "+130", "64%", "Level up", "99%", "31%", "Next"})
    EXPECT_TRUE(Sees(words)) << words << "\n" << ScreenReader::Describe();
  // Compares the whole list, so a rise told twice, once by the running show and once by the tap,
  // would fail.
  EXPECT_EQ(risen, std::vector<std::string>{"Varro"});
  EXPECT_TRUE(window.IsOpened());
  Tap(ScreenReader::Find("skipBtn")->area.Middle());
  EXPECT_FALSE(window.IsOpened());
}

TEST_F(EndGameWindowTest, WhatWasWonIsSeenAsItLands) {
  FinishedMatch match;
  RewardsRegistry won;
  RewardCollection gold;
  gold.rewardType = AssetRef<RewardSO>(std::string("Gold Reward"));
  gold.quantity = 750;
  won.RegisterReward(gold);
  match.result->fixedRewardsRegistry = won.Save();
  QevWindow::Of<EndGameWindow>().Open(match.result, false);
  // Waits at most 60 times 0.1, so 6 seconds, and stops as soon as the gold is seen. What stands
  // there at that moment decides the check for "Skip".
  for (int i = 0; i < 60 && !Sees("750"); ++i) Wait(0.1f);
  EXPECT_TRUE(Sees("750"));
  EXPECT_FALSE(Sees("Skip")) << "the way on comes after it";
}

TEST_F(EndGameWindowTest, TheVictoryIsHeardThoughTheWinnerGoesOnAtOnce) {
  FinishedMatch match;
  auto& window = QevWindow::Of<EndGameWindow>();
  window.Open(match.result, false);
  window.Skip();
  window.Close(false);
  // The window is closed by now, so the music must not hang on it: five seconds later it still has
  // to play.
  Wait(5);
  auto sources = World::Get().FindAll<AudioSource>();
  EXPECT_TRUE(std::any_of(sources.begin(), sources.end(), [](AudioSource* source) {
    return source->IsPlaying() && source->clip.Path() == "sounds/music/victory";
  }));
}

TEST_F(EndGameWindowTest, ItsMusicIsHeardAboveThatOfTheFight) {
  SoundManager& sounds = *SoundManager::Instance();
  AudioSource* fight = sounds.PlayMusic(AssetRef<SoundClip>(std::string("sounds/music/fight")));
  sounds.SetMusicVolume(0.5f);
  for (bool won : {true, false}) {
    FinishedMatch match(won);
    auto& window = QevWindow::Of<EndGameWindow>();
    window.Open(match.result, false);
    // The fight's music is neither stopped nor turned down by its own setting, which stays at 0.5.
    // The jingle stands out through the mixer, where it is louder than the music.
    EXPECT_TRUE(fight->IsPlaying());
    EXPECT_EQ(sounds.GetMusicVolume(), 0.5f);
    EXPECT_GT(Mixer::Volume("JINGLE"), Mixer::Volume("MUSIC"));
    window.Close(false);
  }
}

TEST_F(EndGameWindowTest, AClansHealersAreSeen) {
  for (bool hasHealers : {false, true}) {
    FinishedMatch match;
    // The clan's level alone makes the difference: at 1 the arrow is seen, at 0 it is not.
    CurrentGame::Clan().clanLevel = hasHealers ? 1 : 0;
    auto& window = QevWindow::Of<EndGameWindow>();
    window.Open(match.result, false);
    Object& card = *window.object->GetInChildren<EndGameFighterInfo>()->object;  // the first gladiator's
    EXPECT_EQ(card.Find("hpBoosterArrow")->IsActive(), hasHealers);
    window.Close(false);
  }
}

// Filled with six gladiators, or with none won.
TEST_F(EndGameWindowTest, HoldsAtAllShapesAndLanguages) {
  for (const char* language : {"EN", "DE", "AR"})
    for (int more : {0, 3}) {
      // Each case gets a world of its own, and Reset lets go of the windows that belonged to the
      // one before.
      World world;
      QevWindow::Reset();
      LocalizationManager::getInstance().LoadLanguageV2(language);
      // With none added the fight is won by three gladiators; with three added it is lost by six,
      // whose long names try the width.
      FinishedMatch match(more == 0);
      for (int i = 0; i < more; ++i)
        match.Add(match.result->roundResults[0], false, "Maximiliana " + std::to_string(i), 50, 1, 1, 0.1f);
      auto& window = QevWindow::Of<EndGameWindow>();
      window.Open(match.result, false);
      window.Skip();
      for (glm::ivec2 screen : {glm::ivec2(1280, 720), {1024, 768}, {1680, 720}}) {
        Ui::Get().SetScreen(screen.x, screen.y);
        // 40 frames of a 60th are two thirds of a second, in which the layout settles after the
        // change of screen.
        for (int i = 0; i < 40; ++i) world.Frame(1 / 60.0);
        for (const std::string& fault : CheckLayout(*window.Get<Rect>()->GetCanvas()))
          ADD_FAILURE() << language << " " << 3 + more << " " << screen.x << "x" << screen.y << ": " << fault;
      }
    }
}

TEST(FiguresTest, FiguresReadAsPlayersExpect) {
  EXPECT_EQ(Grouped(1234567), "1,234,567");
  EXPECT_EQ(Grouped(-1000), "-1,000");
  // The minus is no digit: counted as one, it would bring a comma before the 100.
  EXPECT_EQ(Grouped(-100), "-100");
  // The 2 is the most decimals that are shown, not a fixed number: none here, and one for
  // 1234567.5.
  EXPECT_EQ(Decimal(25000, 2), "25,000");
  EXPECT_EQ(Decimal(-1234567.5, 2), "-1,234,567.5");
  EXPECT_EQ(Signed(0), "0");
  EXPECT_EQ(SignedPercent(-0.125f), "-12%") << "halves go to the even neighbour";
  // Half a percent goes to the even 0 but keeps its plus, as the sign comes from the value before
  // rounding. Signed(0) has none.
  EXPECT_EQ(SignedPercent(0.005f), "+0%");
  EXPECT_EQ(Money(4.9), "$4.90");
  LocalizationManager::getInstance().LoadLanguageV2("DE");
  // German swaps point and comma and puts the dollar sign last, after a space that does not break.
  EXPECT_EQ(Money(1234.05), "1.234,05\u00a0$");
  LocalizationManager::getInstance().LoadLanguageV2("TR");
  EXPECT_EQ(SignedPercent(-0.12), "-%12");
}
}  // namespace
