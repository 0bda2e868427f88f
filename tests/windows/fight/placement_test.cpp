/*
 * Plays the screen where a team is put on the field before a fight, mostly through text commands
 * to Do, which gives back an empty string when a step worked. Taps, drags and clicks change the
 * cards and the fighters in the arena, and the tests then read both sides to see that they agree.
 * Much of it takes effect only as time runs, so Pass stands between an action and its check.
 * Events, saved data and the match snapshot are set by hand where a test needs a special case. The
 * last two tests do without the arena and build what they need themselves.
 */
#include "core/texts/LocalizationManager.h"
#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/check.h"
#include "engine/ui/display.h"
#include "engine/ui/reader.h"
#include "engine/ui/text.h"
#include "rules/fight/SoftOrderSystem.h"
#include "rules/league/LeagueEvent.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/OnGoingMatchController.h"
#include "rules/matches/ShownPower.h"
#include "support/in_arena.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/fight/MatchStates.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/SurrenderButton.h"
#include "windows/fight/placing/PlaceFightersState.h"
#include "windows/fight/placing/PlacementPanel.h"
#include "windows/fight/placing/SelectFighterButton.h"

namespace {
class PlacementTest : public InArena {
 protected:
  // Looks the panel up anew on each call, so a test may change the state of the screen and still
  // reach the cards of the present panel.
  RowList<CombatFighterInfo>& Cards() { return NewCombatHud::Instance->placing->Get<PlacementPanel>()->fighters; }
  // Cuts the name at its first space, so "Nero the Great" would give "Nero". Without a space, find
  // gives npos and substr returns the whole name.
  std::string NameOf(int card) {
    const std::string& name = Cards()[card].GetFighter()->name;
    return name.substr(0, name.find(' '));
  }
  // True asks for the player's side and false for the opponents, here and in the tests below.
  int Placed() { return int(Combat().GetFighters(true).size()); }
};

TEST_F(PlacementTest, GladiatorsComeByTapOrByDragAndGoAgainByTheirCards) {
  using STATE = CombatFighterInfo::STATE;
  ASSERT_TRUE(NewCombatHud::Instance->IsIn<HudStates::PlaceFightersState>());
  EXPECT_NE(Do("press toCombatButton"), "") << "a fight without anybody";
  // The command above is refused, so the event is raised directly: the handler too has to keep an
  // empty team out of the fight.
  auto& fight = *NewCombatHud::Instance->placing->Get<PlacementPanel>()->toCombatButton;
  fight.OnClickEvent.Raise(*fight.object);
  EXPECT_TRUE(NewCombatHud::Instance->IsIn<HudStates::PlaceFightersState>()) << "the last one was just taken back";
  EXPECT_EQ(Do("press \"" + NameOf(0) + "\""), "");
  // A tap on a card only chooses it; the tap on a place that follows puts the fighter there. A
  // drag does both at once.
  EXPECT_EQ(Cards()[0].GetState(), STATE::WAITING_TO_BE_PLACED);
  EXPECT_EQ(Do("press " + PlaceOf({-2, 0})), "");
  EXPECT_EQ(Do("drag \"" + NameOf(1) + "\" to " + PlaceOf({-3, 2})), "");
  Pass(3);
  EXPECT_EQ(Placed(), 2);
  EXPECT_EQ(Cards()[1].GetState(), STATE::ALREADY_PLACED);
  // The card of a placed fighter works the other way round: a press takes him off the field, from
  // two to one, and frees his card for the next drag.
  EXPECT_EQ(Do("press \"" + NameOf(0) + "\""), "");
  EXPECT_EQ(Placed(), 1);
  EXPECT_EQ(Cards()[0].GetState(), STATE::NON_PLACED);
  EXPECT_EQ(Do("drag \"" + NameOf(0) + "\" to " + PlaceOf({1, -1})), "") << "a flat way";
  Pass(3);
  EXPECT_EQ(Placed(), 2);
}

TEST_F(PlacementTest, TheFightBeginsOnceAfterItsFlourishWithTheOrdersDrawnBefore) {
  Place(NameOf(0), {-2, 0});
  // A drag from the own fighter to an opponent's place draws an order while the fight has not
  // begun. The last check of this test needs it to outlive the start.
  EXPECT_EQ(Do("drag " + PlaceOf({-2, 0}) + " to " + PlaceOf(Combat().GetFighters(false).at(0)->GetPoint())), "");
  int begun = 0;
  CombatManager::OnCombatStarted.Add(&Combat(), [&](CombatManager&) { ++begun; });
  GoToFight();
  // Asks for the start a second time while the first is still under way. The count must be 0 right
  // now and exactly 1 after the flourish, not 2.
  NewCombatHud::Instance->StartCombat();
  EXPECT_EQ(begun, 0);
  Pass(2.5f);
  EXPECT_EQ(begun, 1);
  EXPECT_TRUE(Combat().IsInCombat());
  EXPECT_TRUE(Combat().Arena.SoftOrderSystem->HasOrder(*Combat().GetFighters(true).at(0)));
}

TEST_F(PlacementTest, WhoeverFellStandsUpForHardCoinsAndIsSaved) {
  // The search has no other end than a dead fighter, so the arena's team must hold one.
  int fallen = 0;
  while (!Cards()[fallen].GetFighter()->IsDead()) ++fallen;
  // Read before the press, since only a drop is checked and not a fixed price.
  int coins = QevResourcesManager::Instance->GetResource(ResourceTypes::HARD_COIN);
  EXPECT_EQ(Cards()[fallen].GetState(), CombatFighterInfo::STATE::DEAD);
  EXPECT_EQ(Do("press hardButton"), "");
  EXPECT_LT(QevResourcesManager::Instance->GetResource(ResourceTypes::HARD_COIN), coins);
  EXPECT_EQ(Cards()[fallen].GetFighter()->normalizedHealth, 1);
  EXPECT_EQ(Cards()[fallen].GetState(), CombatFighterInfo::STATE::NON_PLACED);
}

// Whoever was replaced is as his round has left him; his own record hears of it after the match.
TEST_F(PlacementTest, ACardTellsHowHurtItsGladiatorWouldComeIntoALaterRound) {
  // Builds the result of an earlier round by hand, with a quarter of the health left to the first
  // card's fighter. His own data stay as they were, so 0.25 can come only from this result.
  MatchResult::RoundResult round;
  round.winner = MatchResult::UserInfo(*Combat().Arena.MatchSnapshot->playerInfo);
  FighterResult hurt(Cards()[0].GetFighter()->id);
  hurt.originalNormalizedHealth = 0.25f;
  round.AddFighterResults(hurt, true);
  Combat().RoundResults.push_back(round);
  Combat().Arena.RoundIndex = 1;
  // The cards were filled before the result existed. Leaving the state and entering it again makes
  // them read it.
  NewCombatHud::Instance->GoTo<HudStates::EmptyState>();
  NewCombatHud::Instance->GoTo<HudStates::PlaceFightersState>();
  EXPECT_EQ(Cards()[0].object->GetInChildren<Bar>()->value, 0.25f);
  Place(NameOf(0), {-2, 0});
  // The fighter on the field must start as hurt as his card showed. His percentage is worked out
  // from life points, hence the small tolerance.
  EXPECT_NEAR(Combat().GetFighters(true).at(0)->MyLifeModule->GetPercentage(), 0.25f, 0.01f);
}

TEST_F(PlacementTest, TheBalanceCountsWhatWoundsLeaveOfAPower) {
  // Looks for the fighter of the arena's team with exactly this health; the same literal makes the
  // comparison of floats exact. Without him the loop would run past the cards.
  int hurt = 0;
  while (Cards()[hurt].GetFighter()->normalizedHealth != 0.55f) ++hurt;
  Place(NameOf(hurt), {-2, 0});
  int whole = ShownPower::OfTeam(Combat(), true), left = ShownPower::OfTeamAsItIs(Combat(), true);
  // With 55% of the health, 74% of the power is left: a whole power of 100 would be shown as about
  // 74. The casts matter, as dividing the integers would give 0.
  EXPECT_NEAR(float(left) / float(whole), 0.74f, 0.01f);
  EXPECT_EQ(Do("see \"You " + std::to_string(left) + "\""), "");
  EXPECT_EQ(ShownPower::OfTeamAsItIs(Combat(), false), ShownPower::OfTeam(Combat(), false)) << "they are sound";
}

TEST_F(PlacementTest, AFullTeamLocksTheOthersUntilSomebodyLeaves) {
  using STATE = CombatFighterInfo::STATE;
  constexpr HexCoord PLACES[] = {{-2, 0}, {-3, 2}, {-3, 0}};
  for (int i = 0; i < 3; ++i) Place(NameOf(i), PLACES[i]);
  ASSERT_EQ(Placed(), 3);
  // Three fighters fill the team, so the fourth card changes its state without having been
  // touched.
  EXPECT_EQ(Cards()[3].GetState(), STATE::MAXIMUM_REACHED);
  Do("press \"" + NameOf(3) + "\"");
  EXPECT_EQ(Do("see \"No more room in the team\""), "");
  // Works on a copy, so that the fighter whom the card held before does not become a hero himself.
  // The card is then filled with the copy and clicked through its event.
  auto hero = std::make_shared<FighterData>(*Cards()[4].GetFighter());
  hero->type = FighterTypes::HERO;
  Cards()[4].Initialize(hero);
  Cards()[4].Get<VeltrinButton>()->OnClickEvent.Raise(*Cards()[4].object);
  EXPECT_EQ(Do("see \"No more room in the team: Hero\""), "") << "none is among them";
  Do("press " + PlaceOf(PLACES[1], 1.5f));  // the gladiator itself
  // A press on the fighter takes him away just as his card would. The team falls from three to
  // two, and the locked card opens again.
  EXPECT_EQ(Placed(), 2);
  EXPECT_EQ(Cards()[3].GetState(), STATE::NON_PLACED);
}

TEST_F(PlacementTest, AnEmptyPlaceHoldsNobodyBack) {
  // One fighter of three possible is enough to begin; only an empty team is held back.
  Place(NameOf(0), {-2, 0});
  EXPECT_EQ(Do("press toCombatButton"), "");
  Pass(2.5f);
  EXPECT_TRUE(Combat().IsInCombat());
}

// Rounds go on, and their fallen are taken away: whoever leaves then has them to heal all the same.
TEST_F(PlacementTest, AMatchThatIsLeftRemembersWhoHasFallenBefore) {
  Place(NameOf(0), {-2, 0});
  // Kept in a variable because the field is emptied before his id is compared.
  auto fallen = Cards()[0].GetFighter();
  CurrentGame::gameData = std::make_shared<GameData>();
  CurrentGame::gameData->AddFighter(fallen);
  auto& guard = *Combat().Get<OnGoingMatchController>();
  // Must come before the fighters are cleared, while he still stands on the field. When OnQuit
  // runs nobody is left there, so his id has to come from what was noted earlier.
  guard.InitializeOnGoingMatch(Combat());
  Combat().Arena.ClearAllFighters();
  guard.OnQuit();
  EXPECT_TRUE(MultiplayerRecords::GetFighterIdsForPenalty().contains(fallen->id));
  // Ends the match that was noted, which the last check confirms, so that it does not stay open
  // behind this test.
  guard.EndOnGoingMatch();
  EXPECT_FALSE(MultiplayerRecords::ThereIsAnOnGoingMatch());
}

// Else a fight that goes badly could be left and tried again.
TEST_F(PlacementTest, AFightThatIsLeftIsOneOfThoseThatItsEventAllows) {
  CurrentGame::gameData = std::make_shared<GameData>();
  CurrentGame::gameData->AddFighter(Cards()[0].GetFighter());
  // Carries the same name as the event below, which is how the penalty finds the record it has to
  // count in.
  auto record = CurrentGame::Multiplayer().FindOrMakeMultiplayerEvent("Duels");
  ScoredEvent duels;
  duels.name = "Duels";
  duels.combatsLimit = 10;
  // The event lives on this test's stack, so it replaces the match only while the ongoing match is
  // noted. The old pointer goes back right after, before the event is gone.
  BaseMatch* mission = std::exchange(Combat().Match, &duels);
  Combat().Get<OnGoingMatchController>()->InitializeOnGoingMatch(Combat());
  Combat().Match = mission;
  // Nothing is passed for fighters or amount, yet the fight left behind must still count as one.
  OnGoingMatchPenalty::Apply({}, 0);
  EXPECT_EQ(record->GetTotalCombats(), 1);
}

// A press of half a second opens the explanation at its card.
TEST_F(PlacementTest, ASlowFingerDoesWhatAQuickOneDoes) {
  using STATE = CombatFighterInfo::STATE;
  // Holds for 0.6 seconds, past the half second that opens the tooltip, and lets go at the same
  // point. The release must still act as a tap, although the tooltip has opened.
  auto pressSlowly = [&](int card) {
    vec2 at = Ui::Get().ToPixel(Cards()[card].Get<Rect>()->OnCanvas().Middle());
    Input::Get().Press(at);
    Pass(0.6f);
    EXPECT_TRUE(QevTooltip::Opened());
    Input::Get().Release(at);
    Pass(0.5f);
  };
  pressSlowly(0);
  EXPECT_EQ(Cards()[0].GetState(), STATE::WAITING_TO_BE_PLACED);
  pressSlowly(0);
  EXPECT_EQ(Cards()[0].GetState(), STATE::NON_PLACED);
  // Chooses the first card again, so that the slow press on the second has a choice to take over.
  // Only one card waits at a time.
  pressSlowly(0);
  pressSlowly(1);
  EXPECT_EQ(Cards()[0].GetState(), STATE::NON_PLACED);
  EXPECT_EQ(Cards()[1].GetState(), STATE::WAITING_TO_BE_PLACED);
  // The second card is the one waiting now, so this place goes to its fighter, and the next slow
  // press takes him back.
  EXPECT_EQ(Do("press " + PlaceOf({1, -1})), "");
  Pass(3);
  ASSERT_EQ(Placed(), 1);
  pressSlowly(1);
  EXPECT_EQ(Cards()[1].GetState(), STATE::NON_PLACED);
}

// His gladiators lie below the sand by then.
TEST_F(PlacementTest, WhoeverGivesUpAfterALostRoundSeesHisTeamKneel) {
  // Two rounds are needed, so that losing the first leads back to placing instead of ending the
  // match.
  Combat().Arena.MatchSnapshot->mode = MatchMode::ROUNDS;
  Combat().Arena.MatchSnapshot->maxRounds = 2;
  Place(NameOf(0), {-2, 0});
  GoToFight();
  Pass(2.5f);
  // He is the only one of his team, so his death loses the round. The ten seconds after it cover
  // the end of the round and the way back to placing.
  Combat().GetFighters(true).at(0)->MyLifeModule->SetLife(0);
  Pass(10);
  ASSERT_TRUE(NewCombatHud::Instance->IsIn<HudStates::PlaceFightersState>());
  ASSERT_EQ(Placed(), 0);
  // The first press only asks and the second confirms. The 0.2 seconds between them are short
  // enough for the first to be remembered.
  for (int twice = 0; twice < 2; ++twice) {
    EXPECT_EQ(Do("press surrenderButton"), "");
    Pass(0.2f);
  }
  Pass(4);
  // Searches the whole world because the combat lists nobody for the player at this point. Exactly
  // one fighter, the fallen one, must be showing the result.
  auto seen = World::Get().FindAll<AbstractFighter>();
  EXPECT_EQ(std::ranges::count_if(seen, [](auto* f) { return f->IsIn(f->showingResultsState); }), 1);
}

TEST_F(PlacementTest, LeavingTakesTwoPresses) {
  int left = 0;
  // Adds one for this reason alone, so leaving for another reason would keep the count at 0.
  Combat().OnExit.Add(&Combat(), [&](EXIT_REASON reason) { left += reason == EXIT_REASON::SURRENDER_BEFORE_BATTLE; });
  EXPECT_EQ(Do("press surrenderButton"), "");
  Pass(2);
  // Two seconds have passed, so this counts as a first press again and nobody leaves.
  EXPECT_EQ(Do("press Leave"), "") << "it has forgotten the first";
  Pass(2.5f);
  auto& leave = *World::Get().Find<SurrenderButton>();
  // Both calls come without a frame between them, so the question was never drawn and the second
  // cannot count as its answer.
  for (int twice = 0; twice < 2; ++twice) leave.OnClickFromBackButton();
  Pass(2.5f);
  EXPECT_EQ(left, 0) << "no picture has asked him yet";
  EXPECT_EQ(Do("press surrenderButton"), "");
  Pass(0.2f);
  EXPECT_EQ(Do("press surrenderButton"), "");
  Pass(0.5f);
  EXPECT_EQ(left, 1);
}

TEST_F(PlacementTest, TheTacticalViewIsToldBelowTheRounds) {
  Combat().Arena.MatchSnapshot->mode = MatchMode::ROUNDS;
  NewCombatHud::Instance->GoTo<HudStates::IntroState>();
  Pass(3);
  EXPECT_EQ(Do("hold 640,300"), "");
  Pass(1);
  auto rounds = ScreenReader::Find("matchModeLabel"), view = ScreenReader::Find("Tactical view");
  // Stops here if either label is absent, since both are dereferenced below.
  ASSERT_TRUE(rounds && view) << ScreenReader::Describe();
  // Heights grow downwards: the view's upper edge must lie at or below the lower edge of the
  // rounds.
  EXPECT_GE(view->area.y, rounds->area.Bottom());
}

// All of it, in all languages and on the three common shapes of screens.
TEST_F(PlacementTest, TheScreenHoldsInAllShapesAndLanguages) {
  // Leaves a card chosen, so the layout is checked with what the screen shows while a place is
  // awaited.
  Do("press \"" + NameOf(0) + "\"");
  for (const std::string& language : LocalizationManager::GetAllAvailableLanguages()) {
    LocalizationManager::getInstance().LoadLanguageV2(LocalizationManager::GetLanguageCode(language));
    // Wide, nearly square and very wide: 16:9, 4:3 and 7:3. Each pairing gets 0.7 seconds to
    // settle, and faults are added without stopping, so one run lists them all.
    for (glm::ivec2 screen : {glm::ivec2(1280, 720), {1024, 768}, {1680, 720}}) {
      Ui::Get().SetScreen(screen.x, screen.y);
      Pass(0.7f);
      for (const std::string& fault : CheckLayout(*NewCombatHud::Instance->Get<Rect>()->GetCanvas()))
        ADD_FAILURE() << language << " " << screen.x << "x" << screen.y << ": " << fault;
    }
  }
}

TEST(SelectFighterButtonTest, GivesAsManyFightersAsItSays) {
  World world;
  Object& o = world.Create("button", Canvas::Make("hud").object);
  o.Add<Button>();
  auto& press = o.Add<VeltrinButton>();
  auto& fighters = o.Add<SelectFighterButton>();
  fighters.fighterQuantity = world.Create("quantity", &o).Add<Text>();
  fighters.currentFighterQuantity = 2;
  // The quantity was set directly on the field; the text follows with the first frame.
  world.Frame(1 / 60.0);
  EXPECT_EQ(fighters.fighterQuantity->text, "x2");
  fighters.FighterInstantiated();
  // One of two is left, so the button still works. The next one brings the count to 0 and locks
  // it.
  EXPECT_TRUE(fighters.AreEnoughFighters() && press.IsInteractable());
  fighters.FighterInstantiated();
  EXPECT_EQ(fighters.fighterQuantity->text, "x0");
  EXPECT_FALSE(fighters.AreEnoughFighters() || press.IsInteractable());
}

TEST(PlaceFightersStateTest, WhoeverCanFightStandsBeforeWhoeverCannot) {
  HudStates::BasePlaceFightersState::Fighters team;
  for (auto& [name, power] : std::vector<std::pair<std::string, int>>{{"A", 40}, {"C", 20}, {"B", 30}, {"D", 10}}) {
    team.push_back(std::make_shared<FighterData>());
    team.back()->name = name;
    team.back()->power = power;
  }
  std::string order;
  auto isReady = [](const FighterData& f) { return f.name == "C" || f.name == "D"; };
  for (auto& f : HudStates::BasePlaceFightersState::GetOrderedFighters(team, isReady)) order += f->name;
  // Those who are ready come first, the stronger before the weaker: C with 20, D with 10. The
  // others follow the other way round, B with 30 before A with 40.
  EXPECT_EQ(order, "CDBA");
}
}  // namespace
