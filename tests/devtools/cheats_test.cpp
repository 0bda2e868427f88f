/*
 * Runs the developers' cheats in a whole game, with city, arena and windows, and checks what they
 * change and what they answer. A test comes to the city, calls Do with the name of a cheat and its
 * words, and lets frames pass until the scene or fight it asked for is there. City, fight and
 * saves are reached through global instances, so a change of scene must be over before a test
 * touches them. Most refusals are checked word for word, since the answer is all that a script
 * gets to see.
 */
#include "devtools/Cheats.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/CityCheats.h"
#include "devtools/FighterDeveloperWindow.h"
#include "devtools/Panel.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/ui/follow.h"
#include "engine/world/scenes.h"
#include "engine/world/world.h"
#include "rules/achievements/AchievementsManager.h"
#include "rules/city/CityConstruction.h"
#include "rules/city/CityManager.h"
#include "rules/fight/QevGrid.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/definitions/FighterClassRestrictionsSV.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "support/grown_game.h"
#include "windows/common/QevWindow.h"

namespace {
class CheatsTest : public GrownGame {
 protected:
  // As a step of a script does.
  static std::string Do(const std::string& name, const std::vector<std::string>& words = {}) {
    // An empty answer means that the cheat was carried out. Any other text says why it was not.
    return DeveloperMode::DoCheat()(name, words);
  }
  static int HardCoins() { return QevResourcesManager::Instance->GetResource(ResourceTypes::HARD_COIN); }
};

TEST_F(CheatsTest, AGrownPlayerPlaysOnAfterTheNextStartAndWins) {
  ASSERT_TRUE(ComesToCity());
  std::string id = CurrentGame::UserId();
  ASSERT_EQ(Do("City", {"8"}), "");
  // First waits until the old city is left. Otherwise the city that is still standing could pass
  // for the new one.
  ASSERT_TRUE(PassUntil([] { return !IsInCity(); }) && ReachesCity());
  EXPECT_EQ(Do("Give", {"HardCoins", "500"}), "");
  Pass(2);
  EXPECT_EQ(Do("Chests", {"2"}), "");
  Pass(2);
  // Kept in locals, because the next start loads the game anew and the comparison needs the values
  // from before it.
  size_t chests = CurrentGame::gameData->pendingRewards.size();
  size_t buildings = CurrentGame::gameData->buildings.size();
  int coins = HardCoins();

  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(CurrentGame::UserId(), id) << "it is the same account";
  // GetLevel() counts from zero: a city of level 8 belongs to a player whose GetLevel() is 7.
  EXPECT_EQ(CurrentGame::User()->GetLevel() + 1, 8);
  EXPECT_GT(buildings, 15u);
  EXPECT_EQ(CurrentGame::gameData->buildings.size(), buildings);
  EXPECT_EQ(HardCoins(), coins);
  EXPECT_EQ(CurrentGame::gameData->pendingRewards.size(), chests);

  // Looks for a mission with room for exactly two fighters, so that sending the best has a known
  // result. At least one campaign mission must be like that, as the search result is used
  // unchecked.
  auto admitsTwo = [](auto& match) {
    return match->GetFighterClassRestriction(FighterTypes::ALL, true)->quantity == 2;
  };
  auto missions = CampaignMatch::All();
  const CampaignMatch& mission = **std::ranges::find_if(missions, admitsTwo);
  SceneOperations::GoToCombatScene(MatchsFactory::GenerateMatchSnapshot(mission, MatchDifficulties::EPIC, true));
  // The instance is tested first because it is null until the arena's scene is there. A fight can
  // be used only when its arena is set up and the transition has ended.
  ASSERT_TRUE(PassUntil([] {
    return CombatManager::Instance && CombatManager::Instance->Arena.Initialized &&
           !SceneOperations::IsTransitionAcitve();
  }));
  CombatManager& fight = *CombatManager::Instance;
  // A copy of the list but not of the fighters: the pointers are shared, so the health set here is
  // that of the player's own gladiators.
  const auto fighters = CurrentGame::gameData->fighters;
  const float health = fighters[0]->normalizedHealth;
  for (auto& fighter : fighters) fighter->normalizedHealth = 0;
  EXPECT_EQ(Do("Send the best"), "no gladiator stands in the arena") << "the dead fight for nobody";
  // All of them get the health the first one had, which is enough for the cheat to find living
  // fighters again.
  for (auto& fighter : fighters) fighter->normalizedHealth = health;
  EXPECT_EQ(Do("Send the best"), "");
  EXPECT_EQ(fight.GetFighters(true).size(), 2u);
  fight.ToggleAutoMode(true);
  EXPECT_EQ(Do("Win"), "");
  ASSERT_TRUE(PassUntil([&] { return bool(fight.MatchResults); }));
  EXPECT_TRUE(fight.MatchResults->IsWinner(CombatManager::localUserId));
  EXPECT_TRUE(fight.Stats.autoModeUsed);

  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(Do("Last fight again"), "");
  // The replay exists before the transition to it is over, so both are awaited before the next
  // cheat is tried.
  EXPECT_TRUE(PassUntil([] { return CombatManager::Instance && CombatManager::Instance->IsReplayAvailable(); }));
  EXPECT_TRUE(PassUntil([] { return !SceneOperations::IsTransitionAcitve(); }));
  EXPECT_EQ(Do("Fight again"), "a replay is not fought again");
}

TEST_F(CheatsTest, ACityGrowsToALevelByTheTablesOfItsBuildings) {
  ASSERT_TRUE(ComesToCity());
  // Pairs of a player's level and the headquarters it should lead to. Level 31 gives 13 and level
  // 32 gives 15, so the step is not one for one. Each round rebuilds the city that the round
  // before has left.
  for (auto [level, headquarters] : {std::pair(1, 1), std::pair(6, 3), std::pair(31, 13), std::pair(32, 15)}) {
    SCOPED_TRACE(level);
    ASSERT_EQ(Do("Only buildings", {std::to_string(level)}), "");
    ASSERT_TRUE(PassUntil([] { return !IsInCity(); }) && ReachesCity());
    const GameData& game = *CurrentGame::gameData;
    EXPECT_EQ(game.GetHqLevel(), headquarters);
    // The experience must be exactly what the buildings are worth, so that level and city agree.
    EXPECT_EQ(CurrentGame::User()->GetXp(), CityCheats::XpOfBuildings(game));
    size_t yards = size_t(CityConstruction::FindTemplate("Sawmill")->GetMaxBuildings(headquarters));
    EXPECT_EQ(game.GetBuildingLevels("Sawmill").size(), yards);
    // A set keeps equal places once. Two buildings on the same spot would make it smaller than the
    // number of buildings.
    std::set<std::pair<double, double>> places;
    for (auto& [id, building] : game.buildings) places.insert({building->positionX, building->positionZ});
    EXPECT_EQ(places.size(), game.buildings.size()) << "each has a place of its own";
  }
}

TEST_F(CheatsTest, LinesAreDrawnForOneTapAfterTheOther) {
  ASSERT_TRUE(ComesToCityGrown());
  EXPECT_EQ(Do("Development match"), "");
  ASSERT_TRUE(StandsInArena());
  BeginFight();
  CombatManager& fight = *CombatManager::Instance;
  const AbstractFighter& who = *fight.GetFighters(true).front();
  EXPECT_EQ(Do("Lines from", {who.GetFighterName()}), "");
  // Towards the middle, where nothing covers the arena.
  auto tap = [&](int distance) {
    HexCoord target;
    float nearest = std::numeric_limits<float>::max();
    // Among the cells at exactly this distance from the fighter, takes the one nearest to the
    // origin. The limit starts at the largest float, so the first fitting cell is accepted in any
    // case.
    for (const QevGridCell* cell : fight.Arena.Grid->Cells()) {
      float away = glm::length(cell->Position());
      if (HexCoord::Distance(cell->hexCoord, who.GetPoint()) == distance && away < nearest)
        nearest = away, target = cell->hexCoord;
    }
    // From the cell's place in the world to the canvas and then to a pixel. The cell must be
    // visible to the main camera, as the result is used unchecked.
    vec2 at = Ui::Get().ToPixel(*Follow::OnCanvas(*CameraView::Main(), QevGrid::GetPosition(target)));
    // Press and release need a frame between them to be seen as a tap. The frames afterwards let
    // the lines and their labels appear.
    Input::Get().Press(at);
    Pass(0.1);
    Input::Get().Release(at);
    Pass(0.3);
  };
  tap(4);
  EXPECT_TRUE(ScreenReader::Find("L2")) << ScreenReader::Describe();
  tap(2);
  EXPECT_TRUE(ScreenReader::Find("L1") && !ScreenReader::Find("L2")) << "also while the fight stands still";
}

TEST_F(CheatsTest, WhoDefendsACityFightsNobodyWhileHeIsPlaced) {
  ASSERT_TRUE(ComesToCityGrown());
  // Takes the first button of the first row, so the test depends on the order in that panel.
  Panel::Find("Event defences")->rows()[0].buttons[0].press();
  ASSERT_TRUE(StandsInArena());
  EXPECT_EQ(Do("Win"), "there is nobody to fight");
  EXPECT_FALSE(CombatManager::Instance->IsInCombat());
}

TEST_F(CheatsTest, AFightIsFoughtAsOftenAsSomebodyWantsToKnow) {
  ASSERT_TRUE(ComesToCity());
  EXPECT_EQ(Do("Development match"), "");
  ASSERT_TRUE(PassUntil([] {
    return CombatManager::Instance && CombatManager::Instance->Arena.Initialized &&
           !SceneOperations::IsTransitionAcitve();
  }));
  EXPECT_EQ(Do("Evaluate", {"2"}), "no gladiator stands in the arena");

  AbstractFighter& enemy = *CombatManager::Instance->GetFighters(false).front();
  // Raises the event with one success and returns what its listeners made of it. With nobody
  // listening in, the 1 comes back unchanged.
  auto attacks = [&] { return enemy.OnSuccesesCalculated.Raise(1, enemy); };
  EXPECT_EQ(Do("Successes", {enemy.GetFighterName(), "3", "-2"}), "");
  // The given numbers are repeated in turn, so the third attack gets the 3 again. The braces
  // evaluate the calls from left to right, which this comparison relies on.
  EXPECT_EQ((std::vector{attacks(), attacks(), attacks()}), (std::vector{3, -2, 3}));
  // Without numbers the cheat takes the earlier ones back.
  EXPECT_EQ(Do("Successes", {enemy.GetFighterName()}), "");
  EXPECT_EQ(attacks(), 1) << "the dice decide again";

  Scope scope;
  int fights = 0;
  CombatManager::OnCombatStarted.Add(&scope, [&](CombatManager&) { ++fights; });
  EXPECT_EQ(Do("Evaluate", {"2", "SPEAR", "2000"}), "");
  // The evaluator is an object in the world for as long as it works, so its absence means that it
  // has finished.
  ASSERT_TRUE(PassUntil([] { return !World::Get().FindByName("CombatEvaluatorInstance"); }));
  EXPECT_EQ(fights, 3) << "one more than that";
  EXPECT_TRUE(CombatManager::Instance->showingResultsState.HasWon());

  EXPECT_EQ(Do("Development match", {"Rounds"}), "");
  ASSERT_TRUE(StandsInArena());
  // A match of several rounds: the evaluator must stay until the last of them is decided.
  EXPECT_EQ(Do("Evaluate", {"1", "SPEAR", "5000"}), "");
  ASSERT_TRUE(PassUntil([] { return !World::Get().FindByName("CombatEvaluatorInstance"); })) << "all of its rounds";
  EXPECT_TRUE(CombatManager::Instance->showingResultsState.HasWon());

  EXPECT_EQ(Do("Development match", {"Rounds"}), "");
  ASSERT_TRUE(StandsInArena());
  EXPECT_EQ(Do("Evaluate", {"1", "SPEAR", "10"}), "");
  EXPECT_TRUE(PassUntil([] { return !World::Get().FindByName("CombatEvaluatorInstance"); })) << "others are at home";
}

TEST_F(CheatsTest, AFightThatBeganInTheirOwnSceneEndsThere) {
  ASSERT_TRUE(ComesToCity());
  auto isThere = [] { return Scenes::Active() == "DeveloperScene" && !SceneOperations::IsTransitionAcitve(); };
  EXPECT_EQ(Do("Developer scene"), "");
  ASSERT_TRUE(PassUntil(isThere));
  EXPECT_EQ(Do("Development match"), "");
  ASSERT_TRUE(StandsInArena());
  EXPECT_EQ(Do("Leave the fight"), "");
  EXPECT_TRUE(PassUntil(isThere));
  // The home scene is global and would otherwise send the fights of later tests back to the
  // developers' scene.
  DeveloperMode::HomeScene().clear();
}

TEST_F(CheatsTest, TheSpaceBarSlowsAFight) {
  ASSERT_TRUE(ComesToCityGrown());
  EXPECT_EQ(Do("Development match"), "");
  ASSERT_TRUE(StandsInArena());
  EXPECT_EQ(Do("Send the best"), "");
  ASSERT_TRUE(PassUntil([] { return CombatManager::Instance->CanStartCombat(); }));
  // A reference, so the checks below read the speed of the moment and not the one from here.
  const float& speed = World::Get().stageSpeed;
  Press(Key::Space);
  EXPECT_EQ(speed, 1) << "it has not begun";
  CombatManager::Instance->StartCombat();
  Press(Key::Space);
  EXPECT_FLOAT_EQ(speed, 0.1f);
  // The second press does not go back to full speed but to 0.9.
  Press(Key::Space);
  EXPECT_FLOAT_EQ(speed, 0.9f);
}

TEST_F(CheatsTest, TheyReachWhatStandsInEveryCityAndWhatWasDoneLongAgo) {
  ASSERT_TRUE(ComesToCity());
  for (const char* beside : {"Merchant", "Customization"}) EXPECT_EQ(Do("Choose building", {beside}), "");
  // Looks the achievement up at each call, so it also sees a quantity that was counted anew.
  auto counted = [] { return AchievementsManager::Get("GOLD_ACHIEVEMENT")->GetAccumulatedQuantity(); };
  const float before = counted();
  EXPECT_EQ(Do("Achievements again"), "");
  EXPECT_GT(counted(), before);
}

TEST_F(CheatsTest, WhoeverIsAddedOrRemovedComesToTheCityOrLeavesIt) {
  ASSERT_TRUE(ComesToCityGrown());
  auto atHome = [](const FighterData& who) { return CityManager::Instance->gladiators.FindGladiator(who.id); };
  // Finds a button by its name, not its label. FAIL leaves this lambda only; the test itself goes
  // on after it.
  auto press = [](const std::vector<Panel::Row>& rows, const std::string& name) {
    for (const Panel::Row& row : rows)
      for (const Panel::Button& button : row.buttons)
        if (button.name == name) return button.press();
    FAIL() << name;
  };
  auto& own = CurrentGame::gameData->fighters;
  // Holds the fighter himself, as he is to be looked for after the list has let go of him.
  auto first = own.front();
  ASSERT_TRUE(atHome(*first));
  press(std::make_shared<FighterDeveloperWindow>(first)->Rows(), "removeFighterButton");
  EXPECT_FALSE(atHome(*first));
  EXPECT_EQ(std::ranges::count(own, first), 0);
  // With saving switched off, a new gladiator must still come to the city at once.
  SaveGameManager::Instance->Deactivate();
  press(Panel::Find("New gladiator")->rows(), "AddFighter");
  EXPECT_TRUE(atHome(*own.back()));
  SaveGameManager::Instance->Activate();

  auto shown = std::make_shared<GameData>(*CurrentGame::gameData);  // as others see it
  // Copying the game copies pointers. Without fighters of its own the visited city would share
  // them with the player, and the check below could not tell the two apart.
  for (auto& fighter : shown->fighters) fighter = fighter->CreateCopy();
  SceneSignals::WantsVisit.Raise(shown, CurrentGame::userSaveGame->user);
  ASSERT_TRUE(PassUntil([] { return CurrentGame::isSpectator && !SceneOperations::IsTransitionAcitve(); }));
  // The list is still the player's own during a visit. Adding and removing change it, while the
  // city on show stays as it is.
  first = own.front();
  press(std::make_shared<FighterDeveloperWindow>(first)->Rows(), "removeFighterButton");
  EXPECT_EQ(std::ranges::count(own, first), 0);
  press(Panel::Find("New gladiator")->rows(), "AddFighter");
  EXPECT_FALSE(atHome(*own.back())) << "it is not his city";
}

TEST_F(CheatsTest, WhatCannotBeDoneIsExplainedAndChangesNothing) {
  ASSERT_TRUE(ComesToCity());
  // Compared at the end: neither the refused cheats nor the windows that were opened and closed
  // may have touched the coins.
  int coins = HardCoins();
  EXPECT_NE(Do("Fly").find("Won missions PATH COUNT"), std::string::npos) << "it lists what there is";
  EXPECT_EQ(Do("City"), "the level is missing");
  EXPECT_EQ(Do("City", {"eight"}), "the level must be a number from 1 to 60, not \"eight\"");
  EXPECT_TRUE(Do("Give", {"Diamonds", "5"}).starts_with("\"Diamonds\" is no resource, but: GOLD, "));
  EXPECT_EQ(Do("Win"), "nobody fights");
  EXPECT_EQ(Do("Window", {"QevForgeWindow"}), "no building here opens QevForgeWindow now");
  EXPECT_EQ(Do("Window", {"QevOptionWindow"}), "");
  EXPECT_EQ(Do("Window", {"WriteTextWindow"}), "");
  EXPECT_EQ(Do("Close windows"), "");
  EXPECT_EQ(QevWindow::GetUppermost(), nullptr);
  EXPECT_EQ(HardCoins(), coins);
}
}  // namespace
