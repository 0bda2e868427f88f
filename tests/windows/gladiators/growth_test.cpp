/*
 * Checks how gladiators and heroes advance: which step is offered next, what it costs, how windows
 * announce and celebrate it, and how a skill can be seen before it is there. Rules such as
 * GrowthOffer and HeroGrowth are asked directly, while windows are driven by presses and passing
 * game time. StartLevelingUp takes the price and begins the work; the new level arrives later,
 * through FinishWork or by the clock while the fighter's own window is open. Experience has to be
 * in place before a level can start, so fighters are made ready first.
 */
#include "at_gladiators.h"
#include "engine/sound/source.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/fighter/GladiatorPage.h"
#include "windows/gladiators/growth/EvolutionTrack.h"
#include "windows/gladiators/growth/GrowthStep.h"
#include "windows/gladiators/heroes/HeroesResidenceWindow.h"
#include "windows/gladiators/skills/SkillsRevealController.h"

namespace {
using Action = GrowthOffer::Action;

class GrowthTest : public AtGladiators {
 protected:
  // The level has to be set before the experience, because GetTotalExpToNextLevel reads it from
  // the hero. He therefore arrives with his next level already earned, and tests need not call
  // ReadyForNextLevel for him.
  static Gladiator Hero(int metaLevel) {
    auto hero = HeroFightersUnlocks::Get().heroes.front()->GetFighterData();
    hero->lvlData = FighterLevels::GetLevelDataFromMetaLevel(metaLevel);
    hero->totalExperience = FighterLevels::GetTotalExpToNextLevel(*hero);
    Data().AddFighter(hero);
    return hero;
  }
};

TEST_F(GrowthTest, OffersTheStepThatIsDue) {
  // Levels count from 0 with ten to a rank, so going from 19 to 20 enters a new rank and is titled
  // a promotion, while 3 to 4 is a plain level. 48 still leads to 49, the last one, where even
  // enough experience offers nothing.
  const struct {
    const char* what;
    int metaLevel;
    bool isReady;
    Action action;
    const char* title;
  } CASES[] = {
      {"still learning", 3, false, Action::Nothing, ""}, {"a level", 3, true, Action::LevelUp, "LEVEL_UP"},
      {"a rank", 19, true, Action::LevelUp, "_PROMOTE"}, {"the last level", 48, true, Action::LevelUp, "LEVEL_UP"},
      {"at the top", 49, true, Action::Nothing, ""},
  };
  for (auto& c : CASES) {
    auto fighter = Own(FighterTypes::SPEAR, c.what, c.metaLevel);
    if (c.isReady) ReadyForNextLevel(*fighter);
    GrowthOffer offer = GrowthOffer::Of(*fighter);
    EXPECT_EQ(offer.action, c.action) << c.what;
    EXPECT_EQ(offer.titleKey, c.title) << c.what;
  }
}

TEST_F(GrowthTest, AHeroLearnsInPackagesAndAscendsAtTheTop) {
  BuildHouse("HeroResidence", 5);
  auto hero = Hero(0);
  int all = HeroFightersUnlocks::Get().GetCurrentLevelTotalPackages(0);
  int price = HeroFightersUnlocks::Get().GetCurrentPackageCost(0).front().quantity;
  ASSERT_GT(all, 1);
  // One coin short of the whole level. With a price of 10 and 5 packages he gets 49, four packages
  // take 40, and the 9 left are the price - 1 expected below.
  Give(ResourceTypes::GOLD, price * all - 1);
  // Counting from 1 buys all but one package, since the last is paid for by StartLevelingUp.
  for (int i = 1; i < all; ++i) EXPECT_TRUE(HeroGrowth::BuyPackage(*hero));
  EXPECT_EQ(GrowthOffer::Of(*hero).action, Action::LevelUp) << "the last one is the level itself";
  EXPECT_FALSE(HeroGrowth::BuyPackage(*hero));
  EXPECT_FALSE(GladiatorCity::Get().StartLevelingUp(hero)) << "a coin is missing";
  EXPECT_EQ(Held(ResourceTypes::GOLD), price - 1) << "and nothing was taken";
  Give(ResourceTypes::GOLD, price);
  EXPECT_TRUE(GladiatorCity::Get().StartLevelingUp(hero));
  FinishWork(*hero);
  EXPECT_EQ(hero->lvlData.metaLvl, 1);
  // The count of packages starts again with the new level.
  EXPECT_EQ(GrowthOffer::Of(*hero).packages, 0);

  auto champion = Hero(49);
  GrowthOffer offer = GrowthOffer::Of(*champion);
  ASSERT_EQ(offer.action, Action::Ascend);
  // Exactly one ascension is paid for, so the second attempt below must fail for want of tokens.
  Give(offer.cost.front().type, offer.cost.front().quantity);
  EXPECT_TRUE(HeroGrowth::Ascend(*champion));
  EXPECT_EQ(champion->heroAscensionLevel, 1);
  EXPECT_FALSE(HeroGrowth::Ascend(*champion)) << "the tokens are spent";
  // Set directly to reach the end of the ascensions, where nothing is offered any more.
  champion->heroAscensionLevel = 49;
  EXPECT_EQ(GrowthOffer::Of(*champion).action, Action::Nothing);
}

TEST_F(GrowthTest, WhoHasEarnedALevelIsToldAndHeroesAloneLeadToTheirHall) {
  BuildHouse("HeroResidence", 5);
  BuildHouse("GladiatorResidence", 5);
  Hero(0);
  auto gladiator = Own(FighterTypes::SPEAR, "Varro", 3);
  // In the first round the hero alone has earned a level, so the button leads to his hall. The end
  // of that round readies the gladiator too, which raises the count to 2 and leads to the general
  // list instead.
  for (auto [told, window] : {std::pair("Level 1", "HeroesResidenceWindow"), {"Level 2", "QevUserFightersWindow"}}) {
    Pass(1);
    EXPECT_TRUE(Sees(told));
    EXPECT_EQ(Do("press levels"), "");
    ASSERT_TRUE(QevWindow::GetCurrentOpenedWindow()) << window;
    EXPECT_EQ(QevWindow::GetCurrentOpenedWindow()->GetType().name, window);
    QevWindow::CloseAll();
    ReadyForNextLevel(*gladiator);
  }
}

TEST_F(GrowthTest, TheHallMarksHeroesWhoHaveEarnedALevelUntilTheyLearnIt) {
  BuildHouse("HeroResidence", 5);
  Give(ResourceTypes::GOLD, 1'000'000);
  auto hero = Hero(0);
  // Opens the hall anew for each question, so that the badge shows the hero's present state and
  // not that of an earlier opening.
  auto isMarked = [] {
    auto& hall = QevWindow::Of<HeroesResidenceWindow>();
    hall.Open();
    return hall.object->GetInChildren<HeroesResidenceTemplate>()->object->Find("levelUpBadge")->IsActiveSelf();
  };
  EXPECT_TRUE(isMarked());
  // Buys until it is refused, which happens with the last package still open, as that one is the
  // level itself.
  while (HeroGrowth::BuyPackage(*hero)) {
  }
  ASSERT_TRUE(GladiatorCity::Get().StartLevelingUp(hero));
  EXPECT_FALSE(isMarked());
  FinishWork(*hero);
  // At the top level the next step is an ascension, which must not light the badge.
  hero->lvlData = FighterLevels::GetLevelDataFromMetaLevel(49);
  EXPECT_FALSE(isMarked()) << "he ascends whenever he can pay for it";
}

// Heroes begin at the school's rank, and their way ends before that of the gladiators.
TEST_F(GrowthTest, AlsoAHeroWhoHasLearntAllBeforeHeCameHasACareer) {
  // His level is the first of rank 4 and his initial rank is 4 as well, so he has gained no rank
  // since he came and has none ahead. The career page must still open and show his name.
  auto hero = Hero(4 * FighterData::LEVELS_PER_RANK);
  hero->initialRank = 4;
  QevWindow::Of<FighterWindow>().OpenWithOwnedFighter(hero);
  Pass(1);
  EXPECT_EQ(Do("press \"All stats\""), "");
  Pass(1);
  EXPECT_EQ(Do("press \"Career\""), "");
  Pass(1);
  EXPECT_TRUE(Sees(GladiatorWords::GetGladiatorName(*hero)));
}

// Whether the player watches the clock run out, taps the bubble over the house or pays on its bar.
TEST_F(GrowthTest, AFinishedLevelIsCelebratedAndCostsNothingMore) {
  BuildHouse("TrainingOneHand", 5);
  // Never meant to be spent: the same 100 must be left after both rounds, which shows that
  // finishing a level takes no hard coins.
  Give(ResourceTypes::HARD_COIN, 100);
  auto& window = QevWindow::Of<FighterWindow>();
  // With the window open, the clock alone brings the level in and celebrates it. Elsewhere the
  // finished work waits at level 1 until FinishWork collects it.
  for (bool watches : {true, false}) {
    SCOPED_TRACE(watches ? "watched" : "elsewhere");
    auto varro = Own(FighterTypes::SWORD_SHIELD, "Varro", 1);
    ReadyForNextLevel(*varro);
    Give(ResourceTypes::GOLD, 100'000);
    ASSERT_TRUE(GladiatorCity::Get().StartLevelingUp(varro));
    if (watches) {
      window.OpenPromoteFighter(varro, false, true);
      Pass(1);
    }
    EXPECT_EQ(Do("clock +24h"), "");
    if (!watches) {
      Pass(2);
      EXPECT_EQ(varro->lvlData.metaLvl, 1) << "waits for the tap";
      FinishWork(*varro);
    }
    EXPECT_TRUE(PassUntil([] { return Sees("levelUptext"); }));
    EXPECT_EQ(varro->lvlData.metaLvl, 2);
    // The celebration is given time and then closed, so that the second round cannot mistake the
    // first one's text for its own.
    Pass(5);
    QevWindow::CloseAll();
    Pass(1);
  }
  EXPECT_EQ(Held(ResourceTypes::HARD_COIN), 100);
}

TEST_F(GrowthTest, ANewGladiatorIsCelebratedAndNamedOnce) {
  auto varro = Own(FighterTypes::SWORD_SHIELD, "Varro", 1);
  QevWindow::Of<FighterWindow>().OpenPromoteFighterWithNewFighter(varro);
  // Both conditions are needed, as a source can hold this clip without playing it, or play
  // another.
  auto shouts = [](AudioSource* source) { return source->IsPlaying() && source->clip.Path() == "sounds/skill-shout"; };
  EXPECT_TRUE(PassUntil([&] { return std::ranges::any_of(World::Get().FindAll<AudioSource>(), shouts); }));
  ASSERT_TRUE(PassUntil([] { return Sees("okButton"); }));
  EXPECT_EQ(Do("type \"Varronus\""), "");
  Press("okButton");
  EXPECT_EQ(varro->name, "Varronus");
  // Long enough for a second request for a name to show up, if there were one.
  Pass(6);
  EXPECT_FALSE(Sees("okButton"));
}

TEST_F(GrowthTest, TheWayUpNamesEachGainOnceInOrder) {
  // The fighter stands in the middle of his first rank, at level 5, 25 or 45. From there 4, 2 and
  // 0 ranks remain to be listed, which is the 4 - initialRank checked at the end.
  for (int initialRank : {0, 2, 4}) {
    FighterData fighter(FighterLevels::GetLevelDataFromMetaLevel(initialRank * 10 + 5));
    fighter.initialRank = initialRank;
    EvolutionTrack track = EvolutionTrack::Of(fighter);
    ASSERT_FALSE(track.items.empty());
    int ranks = 0, current = 0;
    for (size_t i = 0; i < track.items.size(); ++i) {
      auto& item = track.items[i];
      bool isRank = item.entry.unlockType == UnlockTypes::RankUp;
      ranks += isRank;
      current += item.isCurrent;
      EXPECT_GE(item.metaLevel, initialRank * 10);
      EXPECT_EQ(item.isReached, item.metaLevel <= fighter.lvlData.metaLvl);
      if (i > 0) EXPECT_GE(item.metaLevel, track.items[i - 1].metaLevel);
      // Other gains may share a level with the one before them, but a rank must lie strictly
      // higher. Otherwise something of the same level would stand in front of it.
      if (i > 0 && isRank)
        EXPECT_GT(item.metaLevel, track.items[i - 1].metaLevel) << "a rank stands first at its level";
    }
    EXPECT_EQ(ranks, 4 - initialRank);
    EXPECT_LE(current, 1);
  }
}

TEST_F(GrowthTest, TheSecondSkillCanBeSeenBeforehandOnce) {
  auto varro = Own(FighterTypes::SWORD_SHIELD, "Varro", 2);
  // Clears what Own may have given him: nothing is revealed yet, and the loop below removes skills
  // from the end until one at most is left, so that the second pair is due.
  varro->skillRevealIndex = 0;
  varro->someSkillHasBeenRevealed = false;
  while (varro->activeSkills.size() > 1) varro->activeSkills.erase(std::prev(varro->activeSkills.end())->first);
  using Reveals = SkillsRevealController;
  EXPECT_EQ(Reveals::GetNextRevealIndex(FighterData()), 1) << "a beginner pays once for both pairs";
  // One level below the limit and then the limit itself, to show that the limit is included.
  RaiseHeadquarters(Reveals::MIN_HQ_LEVEL_TO_REVEAL_SKILLS - 1);
  EXPECT_FALSE(Reveals::SkillRevealFeatureAvailable(*varro));
  RaiseHeadquarters(Reveals::MIN_HQ_LEVEL_TO_REVEAL_SKILLS);
  EXPECT_TRUE(Reveals::SkillRevealFeatureAvailable(*varro));
  Data().imVIP = true;
  EXPECT_EQ(Reveals::GetRevealCost(1), 0);
  // Taken back before the purchase, which has to cost the full 200.
  Data().imVIP = false;
  Give(ResourceTypes::HARD_COIN, 200);
  Press("gladiators");
  Press("Varro");
  Press("m_revealHardButton");
  EXPECT_EQ(Held(ResourceTypes::HARD_COIN), 200) << "all that he has is not spent by a slip of the finger";
  Press("resourcesButton");
  EXPECT_EQ(Held(ResourceTypes::HARD_COIN), 0);
  EXPECT_EQ(varro->skillRevealIndex, 1);
  EXPECT_FALSE(Reveals::GetNextRevealIndex(*varro));
  Press("close");
  // Read before the unlock, so that the pair shown in advance can be compared with the choice that
  // is offered afterwards.
  auto pair = Reveals::GetPair(*varro, 1);
  varro->AddOrUpgradeUnlock(UnlockTypes::ActiveSkill2, 0);
  auto choice = GladiatorSkillChoice::Find(*varro);
  ASSERT_TRUE(choice);
  EXPECT_EQ(choice->skills, pair) << "what was shown is what is offered";
}

TEST_F(GrowthTest, ASkillCanBeSeenBeforehandUntilItIsThere) {
  using Reveals = SkillsRevealController;
  auto varro = Own(FighterTypes::SWORD_SHIELD, "Varro");
  varro->skillRevealIndex = 0;
  varro->AddOrUpgradeUnlock(UnlockTypes::ActiveSkill1, 0);
  const int opening = Reveals::GetOpening(*varro, UnlockTypes::ActiveSkill2).metaLevel;
  // Keeps opening - 1, used below, at level 1 or higher.
  ASSERT_GT(opening, 1);
  RaiseHeadquarters(Reveals::MIN_HQ_LEVEL_TO_REVEAL_SKILLS);
  Press("gladiators");
  // He stands one level before the skill opens, first with just the experience of that level, then
  // with the next one earned but not yet learnt. The reveal must be on sale in both cases.
  for (bool hasEarnedNext : {false, true}) {
    varro->lvlData = FighterLevels::GetLevelDataFromMetaLevel(opening - 1);
    varro->totalExperience = FighterLevels::GetAccumulatedExpInSpecificLevel(*varro, opening - 1);
    if (hasEarnedNext) ReadyForNextLevel(*varro);
    Press("Varro");
    EXPECT_TRUE(CanPress("m_revealHardButton")) << hasEarnedNext;
    Press("close");
  }
  varro->AddOrUpgradeUnlock(UnlockTypes::ActiveSkill2, 0);
  EXPECT_EQ(Reveals::GetNextRevealIndex(*varro), 1) << "it is still to be chosen";
}
}  // namespace
