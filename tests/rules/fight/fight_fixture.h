/*
 * Steps a gladiator fight frame by frame in a world built in code, and keeps a diary of its ticks
 * and random draws that two runs can be compared by. Fighters are first written into the match
 * snapshot; Fight() then hands that snapshot to the combat manager, so placing and any change of
 * seed come before it. The world, the snapshot and the diary belong to one fixture, while the two
 * listeners are static.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "engine/world/world.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/FighterKinds.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/SoftOrderSystem.h"
#include "rules/fight/TurnsManager.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/matches/CombatManager.h"

// An arena without a window, and gladiators of the four classes as the game's assets make them.
class FightTest : public testing::Test {
 public:
  FightTest() {
    Object& arena = world.Create("Arena");
    arena.Add<QevGrid>();
    arena.Add<TurnsManager>().autoStepsIncrease = true;
    arena.Add<SoftOrderSystem>();
    Object& director = world.Create("Director");
    director.Add<CombatTimeController>();
    combat = &director.Add<CombatManager>();
    combat->autoMode = AUTO_MODE::FULL_AUTO;
    Random::General().Seed(5);
    match->playerInfo = std::make_shared<MatchPlayerInfo>();
    match->enemyInfo = std::make_shared<MatchPlayerInfo>();
    match->playerInfo->id = "me";
    match->enemyInfo->id = "AI";
    match->AddNewRoundSnapshot({}, true);
    match->AddNewRoundSnapshot({}, false);
    match->randomSeed = 4711;
  }
  ~FightTest() override {
    // Both lambdas capture this fixture, and the static listeners would otherwise outlive it and
    // write into a destroyed diary.
    CombatRandom::listener = nullptr;
    ReplayClock::listener = nullptr;
  }

  void Place(FighterTypes type, HexCoord cell, bool isPlayer) {
    auto fighter = gladiators.bots.GenerateAIFighterData(type, 0, {.value = 300}, nullptr, !isPlayer);
    // The counter is shared by both sides, so PlaceTeams() on a fresh fixture gives mine0 to
    // mine3, then theirs4 to theirs7.
    fighter->id = (isPlayer ? "mine" : "theirs") + std::to_string(placed++);
    vec3 position = QevGrid::GetPosition(cell);
    match->AddFighter(*fighter, position, LookAlong(isPlayer ? vec3(1, 0, 0) : vec3(-1, 0, 0)), 1, 0, isPlayer);
  }

  // Until one side has fallen; the diary holds every tick and every draw.
  bool Fight() {
    diary.clear();
    ReplayClock::Reset();
    ReplayClock::listener = [this](int tick, std::string_view why) {
      diary.push_back(std::to_string(tick) + " " + std::string(why));
    };
    CombatRandom::listener = [this](const std::string& id, int drawn, std::string_view) {
      diary.push_back(id + " " + std::to_string(drawn));
    };
    combat->Initialize(match);
    // Allows at most 60 frames, one second of pictures, to reach the idle state; a miss is
    // recorded as a failure, but the fight is still started.
    for (int i = 0; i < 60 && !combat->IsIn(combat->idleState); ++i) world.Frame(1.0 / 60);
    EXPECT_TRUE(combat->IsIn(combat->idleState));
    combat->StartCombat();
    // The loop below also stops once stage time reaches 1200, and the return value then tells a
    // timeout from a finished fight.
    world.stageSpeed = speed;
    while (world.stage.time < 20 * 60 && !combat->IsIn(combat->showingResultsState)) world.Frame(pictureSeconds);
    return combat->IsIn(combat->showingResultsState);
  }

  World world;
  FighterManager& gladiators = FighterManager::Instance();
  CombatManager* combat;
  std::shared_ptr<MatchSnapshot> match = std::make_shared<MatchSnapshot>();
  std::vector<std::string> diary;
  int placed = 0;
  // Frame length for the fight loop only; the lead-in to the idle state keeps 1/60.
  double pictureSeconds = 1.0 / 60;
  float speed = 1;

  void PlaceTeams() {
    constexpr std::pair<FighterTypes, HexCoord> team[] = {{FighterTypes::SWORD_SHIELD, {-3, 0}},
                                                          {FighterTypes::SPEAR, {-4, 2}},
                                                          {FighterTypes::DUAL_WEAPON, {-3, -2}},
                                                          {FighterTypes::TWO_HANDED, {-2, -1}}};
    // The enemy gets the same classes on cells subtracted from the default one: with that at zero,
    // {-4, 2} becomes {4, -2}.
    for (bool isPlayer : {true, false})
      for (auto [type, cell] : team) Place(type, isPlayer ? cell : HexCoord() - cell, isPlayer);
  }
};
