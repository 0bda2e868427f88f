/*
 * Plays the lessons found in assets/Tutorials by pressing where the arrow points. They have to
 * reach their end, also after the game died midway, and must not trap a player who has nothing.
 * SetUp looks up the lesson's moment, starts a city of that level, applies the past and marks the
 * other lessons, and only then switches tutorials on. The test goes to the lesson's scene and
 * loops in steps of half a second: it presses while a stage is active, and closes windows while
 * none is. Two more tests look at the first lesson of the league.
 */
#include <filesystem>

#include "data/storage/SaveSoon.h"
#include "engine/ui/tab.h"
#include "online/QevOnlineManager.h"
#include "rules/city/CityManager.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/rivals/GrownPlayer.h"
#include "taught_city.h"
#include "tutorials/TutorialSubjects.h"
#include "windows/common/prices/QevBuyHardWindow.h"

namespace {
// The season comes from the server's present time, whatever the date of upload. So
// PlaceDefence({}) gives a defence of the running season with an empty date.
void PlaceDefence(DateTime uploaded) {
  auto defence = std::make_shared<MultiplayerEventData>(GrownPlayer::DefenceOf(Player(), LeagueEvent::Get().GetName()));
  defence->uploadedDate = uploaded;
  defence->RefreshSeasonIndex(
      LeagueEvent::Get().GetCurrentSeasonConfigIndex(*CurrentGame::User(), CurrentGame::ServerTime()));
  Player().UpdateOrCreateMultiplayerEvent(defence);
}
// Only the event and the defender are set; the rest of the summary keeps its defaults.
void BeAttacked() {
  auto attack = std::make_shared<MatchResultSummary>();
  attack->eventId = LeagueEvent::Get().GetName();
  attack->defender.playerId = CurrentGame::UserId();
  MultiplayerEventsController::Instance->TryRegisterNewMatchResult(attack);
}

// What a grown player has to be or to have done, so that the moment of a lesson comes. To the others it comes as he is.
struct Moment {
  // Also the level for a lesson that has no entry in MOMENTS.
  int cityLevel = 8;
  // Runs when the city is reached, before the lessons are marked and tutorials switched on.
  std::function<void()> past;
  // SetUp leaves this one undone as well, so that it can run before the lesson itself.
  std::string after;                // the lesson that leads there
  std::function<bool()> goes = {};  // where the scene's name is not enough
};
// Looked up by the lesson's name, which is that of its file. A lesson that isn't here keeps the
// defaults of Moment.
const std::map<std::string, Moment> MOMENTS = {
    // The first evening.
    {"FirstCombatTapOrderTutorial", {1, {}, "", SceneOperations::GoToFirstCombat}},
    {"StatueTutorial", {1, [] { KeepGladiators(0); }}},
    {"StatueTutorialTestB",
     {1,
      [] {
        // On for the campaign with two statues, off for all others. The function is shared by the
        // whole process, so Lead remembers it and sets it again after a death.
        FighterSurroundings::isFeatureActive = [](CampaignTypes type) { return type == CampaignTypes::FtueTwoStatues; };
        KeepGladiators(1);
        WinNothing();
      }}},
    {"GoToMapTutorial", {1, WinNothing}},
    {"CustomizationTutorial", {1, WinNothing}},
    {"CityNameTutorial",
     {1,
      [] {
        WinNothing();
        WinMissions(1);
      }}},
    {"HeadquartersTutorial", {3, Headquarters(1)}},
    {"Headquarters3Tutorial", {3, Headquarters(2)}},
    {"Headquarters4Tutorial", {5, Headquarters(3)}},
    {"Headquarters5Tutorial", {7, Headquarters(4)}},
    {"MissionOneTutorial", {1, WinNothing}},
    {"SecondMissionTutorial", {3, WinNothing}},
    {"GoHomeTutorial", {1, [] { Raze("GladiatorResidence"); }}},
    {"GoHealTutorial",
     {3,
      [] {
        Raze("Infirmary");
        Hurt();
      }}},
    {"AfterDefeatTutorial",
     {3,
      [] {
        Hurt();
        Ended(MatchTypes::CAMPAIGN, false);
      }}},
    {"GoTrainTutorial", {3, [] { Raze("TrainingOneHand"); }}},
    {"GoLevelUpTutorial", {3, Learn, "LevelUpTutorial"}},
    {"StartingTutorial", {1, [] { Raze("GladiatorResidence"); }}},
    {"SilverStatueTutorial",
     {1,
      [] {
        KeepGladiators(1);
        Player().statuesOwned = {{"Fighter_Statue_Silver", 1}};
      }}},
    {"HireMoreGladiatorsTutorial",
     {1,
      [] {
        KeepGladiators(1);
        Player().statuesOwned = {{"Fighter_Statue_Wood", 1}};
        Ended(MatchTypes::CAMPAIGN, false);
      }}},
    {"BuildInfirmaryTutorial",
     {3,
      [] {
        Raze("Infirmary");
        Hurt();
      }}},
    {"FirstWoundsTutorial",
     {3,
      [] {
        Raze("Infirmary");
        KeepGladiators(1);
        Hurt();
      },
      "LevelUpTutorial"}},
    {"TrainingTutorial", {3, [] { Raze("TrainingOneHand"); }}},
    {"WorkDoneTutorial", {3, [] { Raze("TrainingOneHand"); }, "TrainingTutorial"}},
    {"HealGladiatorTutorial", {3, Hurt}},
    {"SymbolsTutorial", {3}},
    {"GearEquipTutorial", {3, Disarm}},
    {"LevelUpTutorial", {3, Learn}},
    {"LostTrainingTutorial",
     {3,
      [] {
        WinMissions(5);
        Player().fighters[0]->training = 1;
        FighterLevels::ResetTrainingLost(*Player().fighters[0]);
      }}},
    // In the arena.
    {"SelectCombatGladiatorTutorial", {8, {}, "", BeginMission}},
    {"AddHealthTutorial", {1, {}, "", SceneOperations::GoToFirstCombat}},
    {"StunJumpTutorial",
     {1, [] { FighterSurroundings::isFeatureActive = [](CampaignTypes) { return false; }; },  // without orders
      "", SceneOperations::GoToFirstCombat}},
    {"MultiplayerCombatTutorial", {8, {}, "MultiplayerCity1Tutorial", [] { return SceneOperations::GoToCityScene(); }}},
    // What comes later.
    {"SuppliesTutorial",
     {8,
      [] {
        // Three slots for the three potions that follow.
        Player().AddConsumableSlots(3);
        for (int i = 0; i < 3; ++i)
          Player().AddConsumableItem(
              std::make_shared<ConsumableItemData>("EquipableItems/Consumables/HEALING/Consumable Health Small"),
              false);
        Hurt();
      }}},
    {"ArmoryTutorial",
     {8,
      [] {
        Raze("Armory");
        // The weapons 0 to 3 stay: of seven, three go; of four or fewer, none. `weapons` is a copy
        // of the list, so the indices hold while the armory shrinks.
        constexpr size_t ONE_PLACE_LEFT = 4;
        auto weapons = Player().armory.GetAllItems();
        for (size_t i = ONE_PLACE_LEFT; i < weapons.size(); ++i) Player().armory.RemoveItem(weapons[i], false);
      }}},
    {"CaravanTutorial", {8, [] { Raze("Caravan"); }}},
    {"FirstHardChallengeTutorial", {8, [] { Player().progress.IncreseChallengesToGenerate(MatchDifficulties::HARD); }}},
    {"FirstEpicChallengeTutorial", {8, [] { Player().progress.IncreseChallengesToGenerate(MatchDifficulties::EPIC); }}},
    {"HeroesTutorialHeroToken",
     {8,
      [] {
        Do("Give", {"ASTORAN_HERO_TOKEN", "5"});
      }}},
    {"HeroesTutorialShowBuilding",
     {30,
      [] {
        Raze("HeroResidence");
        Do("Full stores");
      }}},
    {"SculptorTutorial", {11}},
    {"HeroesTutorialShowInstructions",
     {30,
      {},
      "",
      [] {
        // Added before the scene is entered, so that the level-up is raised as soon as the city is
        // initialized. In a scene without a CityManager nothing is raised. The residence has to
        // stand, as the result is dereferenced; that is why this moment doesn't raze it.
        SceneSignals::SceneInitialized.Add(GameFSM::Instance.Get(), [](const UserInfo&) {
          if (CityManager* city = CityManager::Instance)
            city->OnBuildingLevelUp.Raise(*TutorialSubjects::StandingBuilding("HeroResidence"));
        });
        return SceneOperations::GoToCityScene();
      }}},
    {"TreasuryTutorial",
     {3,
      [] {
        Raze("GoldWarehouse");
        Do("Give", {"GOLD", "100000"});
      }}},
    {"MerchantTutorial",
     {8,
      [] {
        Do("Give", {"TOKEN_CHALLENGE_WOOD", "5"});
      }}},
    {"TintBottleTutorial", {8, [] { Player().AddTintToInventory("BLACK_0", 1, TintType::Basic); }}},
    {"SculptorStatueTutorial",
     {8,
      [] {
        Player().AddBuilding("statue", std::make_shared<BuildingData>(0, 0, 0, 1, "SculptorStatue_Small_Green"));
      }}},
    // The league.
    {"MultiplayerCity2Tutorial", {8, [] { PlaceDefence(CurrentGame::ServerTime()); }}},
    {"MultiplayerCity3Tutorial", {8, [] { Ended(MatchTypes::MULTIPLAYER, false); }}},
    {"MultiplayerCity4Tutorial", {8, BeAttacked}},
    {"MultiplayerCity5Tutorial", {8, [] { PlaceDefence({}); }}},
};

// By pressing what the arrow points at.
class EveryLessonTest : public TaughtCity, public testing::WithParamInterface<std::string> {
 protected:
  void SetUp() override;
  void Lead(bool dies);
  // Nothing else takes a press, unless the lesson leaves him free.
  static void TryTheRest() {
    const Object* meant = Pointers::Get().onlyTarget;
    if (!meant) return;
    // What lies within the target or around it is left out, since it belongs to the same place on
    // the screen. Anything else may be seen, but has to be inert, disabled or covered.
    for (const Seen& seen : ScreenReader::Read())
      if (!seen.object->IsChildOf(*meant) && !meant->IsChildOf(*seen.object))
        EXPECT_FALSE(seen.reacts && seen.enabled && !seen.covered) << seen.name << " beside " << meant->name;
  }
  // Meanwhile the arrow stays on its side of what it points at.
  void ReadSlowly() {
    // Watches for up to ten looks, 0.3 seconds apart, and stops when the target changes, as the
    // arrow may then turn. Two different angles for one target fail. Without a target the set
    // stays empty and the check passes.
    const Object* target = TutorialHelper::Instance().Target();
    std::set<float> turns;
    Pass(0.5);
    for (int i = 0; i < 10 && target && target == TutorialHelper::Instance().Target(); ++i) {
      turns.insert(TutorialHelper::Instance().object->Find("arrow")->LocalEuler().z);
      Pass(0.3);
    }
    EXPECT_LE(turns.size(), 1u) << "the arrow hops around it";
  }
  // Nothing is kept but what was written until then.
  void Die() {
    namespace fs = std::filesystem;
    // Copied while the game still runs: ending it in order might write more than a sudden death
    // would leave. The copy then takes the folder's place before the next start.
    const std::string written = folder + "-as-it-was";
    fs::remove_all(written);
    fs::copy(folder, written, fs::copy_options::recursive);
    game.reset();
    fs::remove_all(folder);
    fs::rename(written, folder);
    ASSERT_TRUE(ComesToCity());
  }
  // The moment's own way goes first. Any scene but City and WorldMap leads to the clan wars, so a
  // lesson that plays elsewhere needs its own `goes`.
  bool Go() const {
    return moment.goes                   ? moment.goes()
           : lesson->scene == "City"     ? SceneOperations::GoToCityScene()
           : lesson->scene == "WorldMap" ? SceneOperations::GoToMapScene()
                                         : SceneOperations::GoToClanWarsScene();
  }
  TutorialConsumableStage* lesson = nullptr;
  Moment moment;
};

// The order matters: the past changes the player of the running game, so the city has to be there
// first. Saving follows the marks, because a death keeps only what is on disk.
void EveryLessonTest::SetUp() {
  auto all = TutorialConsumableStage::All();
  auto found = std::find_if(all.begin(), all.end(), [](auto* l) { return l->name == GetParam(); });
  ASSERT_NE(found, all.end());
  lesson = *found;
  auto known = MOMENTS.find(GetParam());
  if (known != MOMENTS.end()) moment = known->second;
  ASSERT_TRUE(ComesToCityOf({std::to_string(moment.cityLevel)}));
  if (moment.past) moment.past();
  // All lessons count as done but this one and the one that leads to it, so that no other steps
  // in.
  for (auto* other : all)
    Player().tutorialStages[other->name] = {other != lesson && other->name != moment.after, false};
  SaveSoon();
  GameFSM::Instance->enableTutorial = true;
}

// Plays the lesson to its end. With `dies`, the game is ended once in the middle and started again
// from what was written.
void EveryLessonTest::Lead(bool dies) {
  const auto trials = FighterSurroundings::isFeatureActive;
  ASSERT_TRUE(Go());

  // At least 120 seconds of play before it counts as stuck, and five without a stage before the
  // player is taken to have been sent away. Reading and pressing take time on top.
  constexpr int LONGEST = 240, SENT_AWAY = 10;  // halves of a second
  constexpr int PRESSES_BEFORE_DEATH = 2;
  bool hasBegun = false, hasDied = false;
  int presses = 0;
  for (int i = 0, silent = 0; i < LONGEST && !Tutorial::isTutorialDone(GetParam()); ++i) {
    Pass(0.5);
    ASSERT_TRUE(Tutorial::Instance->Freed().empty()) << "it gave up\n" << ScreenReader::Describe();
    auto* active = Tutorial::Instance->ActiveStage();
    const Object* shown = TutorialHelper::Instance().Target();
    const Tab* tab = shown ? shown->Get<Tab>() : nullptr;
    EXPECT_FALSE(tab && tab->chosen) << "it points at \"" << tab->label.Get() << "\", which is open already";
    // A lesson that began and ended within one step counts as begun too.
    hasBegun |= active == lesson || Tutorial::isTutorialDone(GetParam());
    silent = active ? 0 : silent + 1;
    // Dies at the step after the second counted press, if the lesson is still active. One that
    // needs fewer presses ends without a death.
    if (dies && !hasDied && active == lesson && presses >= PRESSES_BEFORE_DEATH) {
      hasDied = true;
      Die();
      // SetUp doesn't run again for the new game, so what it had switched is set once more.
      FighterSurroundings::isFeatureActive = trials;
      GameFSM::Instance->enableTutorial = true;
      continue;
    }
    // In the arena without a place to press, a gladiator has to be placed before the lesson goes
    // on.
    if (active && CombatManager::Instance && !TutorialHelper::Instance().WhereToPress())
      PlaceOne();
    else if (active) {
      TryTheRest();
      if (!dies) ReadSlowly();
      // Counted before the press, which may end the asking.
      presses += IsAsked();
      PressWhatIsAskedFor();
    } else {
      QevWindow::CloseAll();  // what greets the player first
    }
    // Waits until the lesson has begun and then been silent for ten steps. A lesson that pauses
    // for nine goes on undisturbed, as the next active stage sets the count to 0.
    if (silent < SENT_AWAY || !hasBegun) continue;
    if (!hasDied && CombatManager::Instance && CombatManager::Instance->IsInCombat()) {
      Do("Win");  // the lesson has led there
      silent = 0;
      continue;
    }
    // The fight is gone, or he had already done what he was to learn.
    if (hasDied && (lesson->scene == "Battle" || !TutorialConditions::AllHold(lesson->when))) {
      EXPECT_TRUE(ReachesCity()) << ScreenReader::Describe();
      return;
    }
    WinMissions(2);  // what he was sent out for
    ASSERT_TRUE(Go());
    silent = 0;
  }
  EXPECT_TRUE(hasBegun) << "its moment has not come";
  EXPECT_TRUE(Tutorial::isTutorialDone(GetParam())) << ScreenReader::Describe();
}

TEST_P(EveryLessonTest, LeadsToItsEnd) { Lead(false); }
TEST_P(EveryLessonTest, GoesOnWhenTheGameDiedInItsMiddle) { Lead(true); }

// He does as he is told, but pays no amethysts. Until it is clear that the lesson waits for what he lacks he has
// nothing at all, and then he loses it as soon as it begins.
TEST_P(EveryLessonTest, NeitherLocksInNorLeadsAstrayWhoHasNothing) {
  // Eight seconds without a stage, once the lesson has begun, count as free; after fifteen without
  // a beginning it is held to wait for resources.
  constexpr int LONGEST = 240, IS_FREE = 16, IS_NOT_DUE = 30;  // halves of a second
  // A copy, taken before all is lost, to be given back if the lesson doesn't come without it.
  const auto resources = Player().resources;
  LoseAll();
  ASSERT_TRUE(Go());
  bool hasBegun = false;
  int refused = 0, allowed = 0;
  for (int i = 0, free = 0; free < IS_FREE && !Tutorial::isTutorialDone(GetParam()); ++i) {
    ASSERT_LT(i, LONGEST) << "refused " << refused << " times\n" << ScreenReader::Describe();
    Pass(0.5);
    // Here the lesson waited for what he will be robbed of when it begins, so one offer to buy is
    // forgiven. A lesson that came to a player with nothing may make none.
    if (i == IS_NOT_DUE && !hasBegun) Player().resources = resources, allowed = 1;
    const bool isActive = Tutorial::Instance->ActiveStage();
    // True in the first active step only. Taking away is needed just where something was given
    // back; the wounds come in both cases.
    if (isActive && !std::exchange(hasBegun, true)) {
      if (allowed > 0) LoseAll();
      for (auto& gladiator : Player().fighters) gladiator->normalizedHealth = 0.1f;
    }
    // Steps before the beginning don't count, or waiting for the lesson would pass for freedom.
    free = isActive || !hasBegun ? 0 : free + 1;
    // The offer is closed, not paid. If the lesson keeps leading back to it, `refused` grows past
    // `allowed`, or the time runs out.
    if (QevWindow::Of<QevBuyHardWindow>().IsOpened()) {
      ++refused;
      Press("closeButton");
    } else if (isActive && CombatManager::Instance && !TutorialHelper::Instance().WhereToPress()) {
      PlaceOne();
    } else if (isActive) {
      PressWhatIsAskedFor();
    } else {
      QevWindow::CloseAll();  // what greets the player first
    }
  }
  EXPECT_LE(refused, allowed) << "he is led to what he can't pay";
}

TEST_F(TaughtCity, WhoseDefenceStandsHasHadTheFirstLessonOfTheLeague) {
  ASSERT_TRUE(ComesToCityOf({"8"}));
  PlaceDefence(CurrentGame::ServerTime());
  ASSERT_TRUE(ComesHomeTo("MultiplayerCity1Tutorial"));
  bool isLed = false;
  EXPECT_TRUE(PassUntil([&] {
    if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
    // Gathered over all frames, so that an arrow which shows only briefly is noticed as well.
    isLed |= IsAsked();
    return Tutorial::isTutorialDone("MultiplayerCity1Tutorial");
  })) << ScreenReader::Describe();
  EXPECT_FALSE(isLed);
}

TEST_F(TaughtCity, NobodySeesTheArenaForTheFirstTimeWithoutAConnection) {
  ASSERT_TRUE(ComesToCityOf({"8"}));
  KeepLesson("");
  ASSERT_TRUE(ComesHomeAgain());
  game->Outside().backend.fails = true;
  // Going offline is noticed with a delay, so the button is looked at only afterwards.
  ASSERT_TRUE(PassUntil([] { return !QevOnlineManager::IsOnline(); }));
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("arena")) << "who knows it is told why it is closed";
  // Now the lesson is still to come, so the arena has to vanish while offline and return with the
  // connection.
  KeepLesson("MultiplayerCity1Tutorial");
  Pass(1);
  EXPECT_FALSE(ScreenReader::Find("arena"));
  game->Outside().backend.fails = false;
  EXPECT_TRUE(PassUntil([] { return ScreenReader::Find("arena").has_value(); }));
}

// Called while the tests are registered, with a path relative to the working directory; a missing
// folder throws. Directories have no fixed order, so the names are sorted to keep the tests in
// place. A new json file adds its tests by itself.
std::vector<std::string> Lessons() {
  std::vector<std::string> names;
  for (auto& file : std::filesystem::directory_iterator("assets/Tutorials"))
    if (file.path().extension() == ".json") names.push_back(file.path().stem());
  std::sort(names.begin(), names.end());
  return names;
}
// The file's name becomes part of the test's name, where googletest takes only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(Shipped, EveryLessonTest, testing::ValuesIn(Lessons()),
                         [](auto& lesson) { return lesson.param; });
}  // namespace
