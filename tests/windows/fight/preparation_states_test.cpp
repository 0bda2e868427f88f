/*
 * Drives the HUD through the states that come before a fight and checks what the player can see
 * and press in each. A test first shapes the match snapshot, then enters a state with GoTo, lets
 * frames pass and acts through Do, whose empty answer means that the step went well. Two tests
 * change the costs or the team's health after a state was entered, and they go through EmptyState
 * and in again so that the entry runs with the new values.
 */
#include "core/InternetConnectionChecker.h"
#include "core/texts/LocalizationManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/ui/check.h"
#include "engine/ui/scroll_view.h"
#include "rules/league/LeagueEvent.h"
#include "rules/matches/CombatManager.h"
#include "support/in_arena.h"
#include "windows/fight/MatchStates.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/placing/DifficultyBar.h"
#include "windows/fight/placing/ExploringState.h"
#include "windows/fight/placing/MultiplayerEventConfigState.h"
#include "windows/fight/placing/MultiplayerState.h"
#include "windows/fight/placing/OpponentPanel.h"
#include "windows/fight/placing/PlacementPanel.h"
#include "windows/fight/playing/FighterNameInfo.h"
#include "windows/fight/playing/LifeBar.h"

namespace {
using HudStates::EmptyState, HudStates::ExploringState, HudStates::MultiplayerEventConfigState,
    HudStates::MultiplayerState, HudStates::NextRoundState, HudStates::PlaceFightersState;

class PreparationStatesTest : public InArena {
 protected:
  NewCombatHud& Hud() { return *NewCombatHud::Instance; }
  // Loads each available language in turn and gives the texts 0.2 s to settle before the whole
  // canvas is checked. Faults are added as failures that don't stop the loop, so one run names the
  // trouble of all languages. It ends on English because the steps that follow look for English
  // texts.
  void ExpectGoodLayout() {
    auto& texts = LocalizationManager::getInstance();
    for (const std::string& language : LocalizationManager::GetAllAvailableLanguages()) {
      texts.LoadLanguageV2(LocalizationManager::GetLanguageCode(language));
      Pass(0.2f);
      for (auto& fault : CheckLayout(*Hud().Get<Rect>()->GetCanvas())) ADD_FAILURE() << language << ": " << fault;
    }
    texts.LoadLanguageV2("EN");
  }
};

TEST_F(PreparationStatesTest, WhoeverLooksAroundPaysBeforeStaying) {
  Combat().ExploreMode = true;
  // A billion in gold stands for a price beyond the player's means, so the press below must leave
  // him in ExploringState.
  Combat().Arena.MatchSnapshot->costs = {{ResourceTypes::GOLD, 1'000'000'000}};
  Hud().GoTo<ExploringState>();
  ExpectGoodLayout();
  EXPECT_EQ(Do("press " + PlaceOf(Combat().GetFighters(false).at(0)->GetPoint())), "");
  EXPECT_EQ(Do("see rankAndLevel"), "") << "he may first see whom he would fight";
  EXPECT_EQ(Do("press toCombatButtonWithCosts"), "");
  EXPECT_TRUE(Hud().IsIn<ExploringState>());
  Combat().Arena.MatchSnapshot->costs.clear();
  // GoTo passes through EmptyState so that ExploringState is entered anew with no costs. The same
  // button then leads on to placing and also ends ExploreMode.
  Hud().GoTo<EmptyState>();
  Hud().GoTo<ExploringState>();
  Pass(0.2f);
  EXPECT_EQ(Do("press toCombatButtonWithCosts"), "");
  EXPECT_TRUE(Hud().IsIn<PlaceFightersState>());
  EXPECT_FALSE(Combat().ExploreMode);
}

TEST_F(PreparationStatesTest, NobodyFightsForAPriceThatHeCannotPay) {
  Combat().Arena.MatchSnapshot->isPaid = false;
  Combat().Arena.MatchSnapshot->costs = {{ResourceTypes::GOLD, 1'000'000'000}};
  Hud().GoTo<PlaceFightersState>();
  Place("Nero", {-2, 0});
  // Seconds between asking for the fight and looking whether it runs. Both halves wait equally
  // long, so the refusal in the first can't be mistaken for a fight that had not begun yet.
  constexpr float FANFARE = 4;
  GoToFight();
  Pass(FANFARE);
  EXPECT_FALSE(Combat().IsInCombat());
  // The press must succeed, which proves that the refusal opened a window, and it clears the
  // screen for the second attempt.
  EXPECT_EQ(Do("press closeButton"), "") << "of what he may pay instead";
  Combat().Arena.MatchSnapshot->costs.clear();
  GoToFight();
  Pass(FANFARE);
  EXPECT_TRUE(Combat().IsInCombat());
}

TEST_F(PreparationStatesTest, ADefenceIsKeptOnceSomebodyStandsInIt) {
  Combat().Arena.MatchSnapshot->type = MatchTypes::MULTIPLAYER_EVENT_CONFIG;
  Combat().Arena.MatchSnapshot->TrapPreset = nullptr;
  int active = 0;
  // The listener is added before the state is entered, so a signal raised during the entry would
  // be counted too. The zero checked below therefore means that an empty defence raises none.
  Hud().State<MultiplayerEventConfigState>().OnSaveButtonActive.Add(&Hud(), [&] { ++active; });
  Hud().GoTo<MultiplayerEventConfigState>();
  ExpectGoodLayout();
  EXPECT_EQ(active, 0);
  Place("Nero", {-2, 0});
  // One placing may raise the signal more than once, so only the lower bound is checked.
  EXPECT_GE(active, 1);
  EXPECT_EQ(Do("see saveConfigButton"), "");
  EXPECT_EQ(Do("gone toCombatButton"), "");
}

TEST_F(PreparationStatesTest, WhoPreparesForALaterRoundReadsWhichOneItIs) {
  Combat().Arena.MatchSnapshot->mode = MatchMode::ROUNDS;
  Combat().Arena.MatchSnapshot->maxRounds = 3;
  Place("Nero", {-2, 0});
  // The index counts from zero and the screen from one: index 1 of 3 rounds is read as "2/3".
  Combat().Arena.RoundIndex = 1;
  Hud().GoTo<NextRoundState>();
  Hud().GoTo<PlaceFightersState>();
  Pass(4);
  ExpectGoodLayout();
  EXPECT_EQ(Do("see 2/3"), "");
}

TEST_F(PreparationStatesTest, WhoCanStillFightIsInSightWhenAllBeforeHimHaveFallen) {
  auto& team = CurrentGame::gameData->fighters;
  // Three copies make the row longer than its scroll view, which the first check of isInSight
  // confirms. Each gets an id of its own, as a copy would otherwise share that of the first
  // gladiator.
  for (const char* id : {"another", "one more", "and one more"}) {
    team.push_back(team[0]->CreateCopy());
    team.back()->id = id;
  }
  Hud().GoTo<MultiplayerState>();
  Pass(0.2f);
  auto& row = Hud().placing->Get<PlacementPanel>()->fighters;
  CombatFighterInfo& last = row[row.Count() - 1];
  auto isInSight = [&] {
    // Compares the right edges of the last entry and of the scroll view around it, both on the
    // canvas, and allows one unit for rounding.
    return last.Get<Rect>()->OnCanvas().Right() <= last.object->GetInParents<ScrollView>()->OnCanvas().Right() + 1;
  };
  EXPECT_FALSE(isInSight()) << "the row is too short for this test";
  // The comparison gives a bool that is stored as health: 1 for the last gladiator of the row and
  // 0 for everybody before him.
  for (auto& fighter : team) fighter->normalizedHealth = fighter == last.GetFighter();
  Hud().GoTo<EmptyState>();
  Hud().GoTo<MultiplayerState>();
  Pass(0.2f);
  EXPECT_TRUE(isInSight());
}

TEST_F(PreparationStatesTest, WhoeverMustLeaveHisOpponentForWantOfAConnectionReadsWhy) {
  Combat().Arena.MatchSnapshot->type = MatchTypes::MULTIPLAYER;
  bool left = false;
  // Only CONNECTION_LOST sets the flag, so leaving for another reason would not satisfy the test.
  Combat().OnExit.Add(&Combat(), [&](EXIT_REASON reason) { left = reason == EXIT_REASON::CONNECTION_LOST; });
  Do("offline");
  InternetConnectionChecker::Instance->ForceCheck();
  // The notice has to stand for a while before the match is left: after 3 s it is read and nobody
  // has left, and after 7 s in all the exit has come.
  Pass(3);
  EXPECT_FALSE(left);
  EXPECT_EQ(Do("see \"This needs the internet\""), "");
  Pass(4);
  EXPECT_TRUE(left);
}

TEST_F(PreparationStatesTest, TheOpponentIsIntroduced) {
  Combat().Arena.MatchSnapshot->enemyInfo->name = "Maximiliana Ravennas";
  Combat().Arena.MatchSnapshot->missionNameKey = LeagueEvent::Get().eventNameKey;
  Hud().GoTo<MultiplayerState>();
  ExpectGoodLayout();
  EXPECT_EQ(Do("see \"Maximiliana\""), "");
  Area limits = Hud().placing->Get<PlacementPanel>()->limitsAndBonuses->OnCanvas();
  // The panel with the limits must end at or before the left edge of the opponent's first part, so
  // that a long name doesn't run into it.
  EXPECT_LE(limits.Right(), Hud().multiplayerParent->TakenParts()[0]->Get<Rect>()->OnCanvas().x);
  // The type changes while the state is open. The difficulty bar stays hidden even then, until a
  // gladiator is placed.
  Combat().Arena.MatchSnapshot->type = MatchTypes::MULTIPLAYER;
  auto showsXp = [this] { return Hud().placing->Get<PlacementPanel>()->difficultybar->object->IsActive(); };
  EXPECT_FALSE(showsXp());
  Place("Nero", {-2, 0});
  ExpectGoodLayout();
  EXPECT_TRUE(showsXp());
}

TEST_F(PreparationStatesTest, WhoeverJoinsTheFirstRoundOnceItWasLostBearsHisName) {
  // Set before Nero is placed, so that his figure joins the arena with the retry already known.
  Combat().IsRoundRetry = true;
  Place("Nero", {-2, 0});
  // Generic, because the same question is put to name tags and life bars: he must have the first
  // and not the second.
  auto isMine = [](auto* over) { return over->Fighter->IsPlayer(); };
  EXPECT_TRUE(std::ranges::any_of(World::Get().FindAll<FighterNameInfo>(), isMine));
  EXPECT_FALSE(std::ranges::any_of(World::Get().FindAll<LifeBar>(), isMine));
}
}  // namespace
