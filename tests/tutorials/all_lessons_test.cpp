#include <filesystem>

#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "devtools/Cheats.h"
#include "engine/ui/tab.h"
#include "rules/city/CityManager.h"
#include "rules/city/grid/CityObstacle.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/gladiators/levels/FighterExperience.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/league/OnlineMatches.h"
#include "rules/map/MapManager.h"
#include "rules/map/MapPlan.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "support/taught_game.h"
#include "tutorials/TutorialConditions.h"
#include "tutorials/TutorialSubjects.h"
#include "windows/common/QevWindow.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/QevBuyHardWindow.h"
#include "windows/gladiators/roster/AvailableGladiatorInfo.h"
#include "windows/looks/CustomizationWindow.h"

namespace {
GameData& Player() { return *CurrentGame::gameData; }
void Do(const char* cheat, std::vector<std::string> words = {}) { ASSERT_EQ(Cheats::Do(cheat, words), "") << cheat; }

void Raze(const std::string& kind) {
  std::vector<std::string> ids;
  for (auto& [id, building] : Player().buildings)
    if (building->originalPrefab == kind) ids.push_back(id);
  for (auto& id : ids) Player().RemoveBuilding(id);
}
void WinNothing() { MapProgressRules::CampaignOf(Player().progress) = {}; }
void WinMissions(int count) {
  for (int i = 0; i < count; ++i) {
    CampaignMatch& mission = *CampaignMatch::All()[size_t(i)];
    MapProgressRules::CampaignOf(Player().progress).UnlockPathIfNeeded(mission.pathId);
    Player().progress.SetCampaignResultStars(mission.campaignId, mission.pathId, mission.name, 1);
  }
}
void KeepLesson(const std::string& name) {  // all others are behind him
  for (auto* lesson : TutorialConsumableStage::All())
    Player().tutorialStages[lesson->name] = {lesson->name != name, false};
}
void LoseAll() {
  for (const char* resource : {"GOLD", "WOOD", "HARD_COIN"}) Player().resources[resource] = 0;
}
void KeepGladiators(size_t count) { Player().fighters.resize(std::min(count, Player().fighters.size())); }
void Ended(MatchTypes type, bool isWon) {
  auto result = std::make_shared<MatchResult>();
  result->matchSnapshot = std::make_shared<MatchSnapshot>();
  result->matchSnapshot->type = type;
  (isWon ? result->winner : result->loser).emplace().id = CurrentGame::UserId();
  MatchResults::LastMatchResult = result;
}
void PlaceDefence(DateTime uploaded) {
  auto defence =
      std::make_shared<MultiplayerEventData>(OnlineMatches::DefenceOf(Player(), LeagueEvent::Get().GetName()));
  defence->uploadedDate = uploaded;
  defence->RefreshSeasonIndex(
      LeagueEvent::Get().GetCurrentSeasonConfigIndex(*CurrentGame::User(), CurrentGame::ServerTime()));
  Player().UpdateOrCreateMultiplayerEvent(defence);
}
void BeAttacked() {
  auto attack = std::make_shared<MatchResultSummary>();
  attack->eventId = LeagueEvent::Get().GetName();
  attack->defender.playerId = CurrentGame::UserId();
  MultiplayerEventsController::Instance->TryRegisterNewMatchResult(attack);
}
void Hurt() { Player().fighters[0]->normalizedHealth = 0.5f; }
void Learn() {
  FighterData& first = *Player().fighters[0];
  first.ModifyXp(FighterExperience::GetTotalExpToNextLevel(first));
}
void Disarm() {
  FighterData& first = *Player().fighters[0];
  Player().AddArmorySlots(10);
  for (auto& item : first.GetAllItems()) {
    first.RemoveItem(item);
    Player().AddArmoryItem(item, false);
  }
}
std::function<void()> Headquarters(int level) {
  return [level] {
    for (auto& [id, building] : Player().buildings)
      if (building->originalPrefab == "Headquarters") building->level = level;
    Do("Full stores");
  };
}
bool BeginMission() {
  return SceneOperations::GoToCombatScene(
      MatchsFactory::GenerateMatchSnapshot(*CampaignMatch::All().front(), MatchDifficulties::NORMAL, true));
}

// What a grown player has to be or to have done, so that the moment of a lesson comes. To the others it comes as he is.
struct Moment {
  int cityLevel = 8;
  std::function<void()> past;
  std::string after;                // the lesson that leads there
  std::function<bool()> goes = {};  // where the scene's name is not enough
};
const std::map<std::string, Moment> MOMENTS = {
    // The first evening.
    {"FirstCombatTapOrderTutorial", {1, {}, "", SceneOperations::GoToFirstCombat}},
    {"StatueTutorial", {1, [] { KeepGladiators(0); }}},
    {"StatueTutorialTestB",
     {1,
      [] {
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
        Ended(MatchTypes::CAMPAIGN, false);
      }}},
    {"BuildInfirmaryTutorial",
     {3,
      [] {
        Raze("Infirmary");
        Hurt();
      }}},
    {"TrainingTutorial", {3, [] { Raze("TrainingOneHand"); }}},
    {"WorkDoneTutorial", {3, [] { Raze("TrainingOneHand"); }, "TrainingTutorial"}},
    {"HealGladiatorTutorial", {3, Hurt}},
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
        Player().AddConsumableSlots(3);
        for (int i = 0; i < 3; ++i)
          Player().AddConsumableItem(
              std::make_shared<ConsumableItemData>("EquipableItems/Consumables/HEALING/Consumable Health Small"),
              false);
        Hurt();
      }}},
    {"ArmoryTutorial", {8, [] { Raze("Armory"); }}},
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
    {"HeroesTutorialShowInstructions", {30}},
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
class EveryLessonTest : public TaughtGame, public testing::WithParamInterface<std::string> {
 protected:
  void SetUp() override;
  void Lead(bool dies);
  // Nothing else takes a press, unless the lesson leaves him free.
  static void TryTheRest() {
    const Object* meant = Pointers::Get().onlyTarget;
    if (!meant) return;
    for (const Seen& seen : ScreenReader::Read())
      if (!seen.object->IsChildOf(*meant) && !meant->IsChildOf(*seen.object))
        EXPECT_FALSE(seen.reacts && seen.enabled && !seen.covered) << seen.name << " beside " << meant->name;
  }
  // Meanwhile the arrow stays on its side of what it points at.
  void ReadSlowly() {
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
    const std::string written = folder + "-as-it-was";
    fs::remove_all(written);
    fs::copy(folder, written, fs::copy_options::recursive);
    game.reset();
    fs::remove_all(folder);
    fs::rename(written, folder);
    ASSERT_TRUE(ComesToCity());
  }
  // Of his own choice, where a lesson waits for it.
  static void PlaceOne() {
    CombatManager& combat = *CombatManager::Instance;
    if (!combat.IsIn(combat.idleState)) return;
    size_t placed = combat.GetFighters(true).size();
    if (placed < Player().fighters.size())
      combat.AddPlayerFighterManually(*Player().fighters[placed], QevGrid::GetPosition({-3, int(placed)}),
                                      LookAlong({1, 0, 0}), true, nullptr, true);
  }
  bool Go() const {
    return moment.goes                   ? moment.goes()
           : lesson->scene == "City"     ? SceneOperations::GoToCityScene()
           : lesson->scene == "WorldMap" ? SceneOperations::GoToMapScene()
                                         : SceneOperations::GoToClanWarsScene();
  }
  TutorialConsumableStage* lesson = nullptr;
  Moment moment;
};

void EveryLessonTest::SetUp() {
  auto all = TutorialConsumableStage::All();
  auto found = std::find_if(all.begin(), all.end(), [](auto* l) { return l->name == GetParam(); });
  ASSERT_NE(found, all.end());
  lesson = *found;
  auto known = MOMENTS.find(GetParam());
  if (known != MOMENTS.end()) moment = known->second;
  ASSERT_TRUE(ComesToCity());
  Do("City", {std::to_string(moment.cityLevel)});
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  if (moment.past) moment.past();
  for (auto* other : all)
    Player().tutorialStages[other->name] = {other != lesson && other->name != moment.after, false};
  GameFSM::Instance->enableTutorial = true;
}

void EveryLessonTest::Lead(bool dies) {
  const auto trials = FighterSurroundings::isFeatureActive;
  ASSERT_TRUE(Go());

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
    hasBegun |= active == lesson || lesson->steps.empty();
    silent = active ? 0 : silent + 1;
    if (dies && !hasDied && active == lesson && presses >= PRESSES_BEFORE_DEATH) {
      hasDied = true;
      Die();
      FighterSurroundings::isFeatureActive = trials;
      GameFSM::Instance->enableTutorial = true;
      continue;
    }
    if (active && CombatManager::Instance && !TutorialHelper::Instance().WhereToPress())
      PlaceOne();
    else if (active) {
      TryTheRest();
      if (!dies) ReadSlowly();
      presses += IsAsked();
      PressWhatIsAskedFor();
    } else {
      QevWindow::CloseAll();  // what greets the player first
    }
    if (silent < SENT_AWAY || !hasBegun) continue;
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
  constexpr int LONGEST = 240, IS_FREE = 16, IS_NOT_DUE = 30;  // halves of a second
  const auto resources = Player().resources;
  LoseAll();
  ASSERT_TRUE(Go());
  bool hasBegun = false;
  int refused = 0, allowed = 0;
  for (int i = 0, free = 0; free < IS_FREE && !Tutorial::isTutorialDone(GetParam()); ++i) {
    ASSERT_LT(i, LONGEST) << "refused " << refused << " times\n" << ScreenReader::Describe();
    Pass(0.5);
    if (i == IS_NOT_DUE && !hasBegun) Player().resources = resources, allowed = 1;
    const bool isActive = Tutorial::Instance->ActiveStage();
    if (isActive && !std::exchange(hasBegun, true)) {
      if (allowed > 0) LoseAll();
      for (auto& gladiator : Player().fighters) gladiator->normalizedHealth = 0.1f;
    }
    free = isActive || !hasBegun ? 0 : free + 1;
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

// In the trial in which short work ends for nothing, these lessons lead on to that button.
struct ShortWork {
  const char* lesson;
  std::function<void()> past;
  const char* isDone;  // the work
};
const ShortWork SHORT_WORK[] = {
    {"HealGladiatorTutorial", Hurt, "not wounded"},
    {"BuildInfirmaryTutorial",
     [] {
       Raze("Infirmary");
       Hurt();
     },
     "built Infirmary"},
    {"TrainingTutorial",
     [] {
       WinMissions(2);
       Raze("TrainingOneHand");
     },
     "built TrainingOneHand and not trains"},
    {"LevelUpTutorial", Learn, "not ready"},
};
class FreeFinishTest : public TaughtGame, public testing::WithParamInterface<ShortWork> {};

TEST_P(FreeFinishTest, EndsTheWorkAtOnceAndForNothing) {
  auto& [name, past, isDone] = GetParam();
  ASSERT_TRUE(ComesToCity());
  Do("City", {"3"});
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  past();
  KeepLesson(name);
  FighterSurroundings::isFeatureActive = [](CampaignTypes type) { return type == CampaignTypes::FreeButton; };
  const int coins = Player().resources["HARD_COIN"];
  GameFSM::Instance->enableTutorial = true;
  ASSERT_TRUE(SceneOperations::GoToCityScene());
  EXPECT_TRUE(PassUntil([&, name = name] {
    if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
    Pass(0.5);
    PressWhatIsAskedFor();
    return Tutorial::isTutorialDone(name);
  })) << ScreenReader::Describe();
  Pass(1);
  EXPECT_TRUE(TutorialConditions::Holds(isDone)) << ScreenReader::Describe();
  EXPECT_EQ(Player().resources["HARD_COIN"], coins);
}
INSTANTIATE_TEST_SUITE_P(Shipped, FreeFinishTest, testing::ValuesIn(SHORT_WORK),
                         [](auto& work) { return work.param.lesson; });

TEST_F(TaughtGame, AListScrollsToWhomALessonMeans) {
  ASSERT_TRUE(ComesToCity());
  Do("City", {"14"});
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  WinMissions(5);
  Do("Full school");
  auto gladiators = Player().fighters;  // the weakest stand last
  std::ranges::stable_sort(gladiators, {}, [](auto& gladiator) { return -gladiator->power; });
  for (auto& gladiator : gladiators) gladiator->training = 0;
  for (size_t i = gladiators.size(); i-- > 0 && !TutorialSubjects::LosingTraining();) {
    gladiators[i]->training = 1;
    FighterLevels::ResetTrainingLost(*gladiators[i]);
  }
  ASSERT_TRUE(TutorialSubjects::LosingTraining());
  KeepLesson("LostTrainingTutorial");
  GameFSM::Instance->enableTutorial = true;
  ASSERT_TRUE(SceneOperations::GoToCityScene());
  const Object* card = nullptr;
  for (int i = 0; i < 60 && !(card && card->GetInParents<AvailableGladiatorInfo>()); ++i) {
    if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
    PressWhatIsAskedFor();
    Pass(0.5);
    card = TutorialHelper::Instance().Target();
  }
  ASSERT_TRUE(card) << ScreenReader::Describe();
  EXPECT_FLOAT_EQ(ScreenReader::Where(*card)->h, card->Get<Rect>()->OnCanvas().h);
}

TEST_F(TaughtGame, ALessonShowsTheNewLevelOfSomebodyWhomAYardCanTeach) {
  ASSERT_TRUE(ComesToCity());
  Do("City", {"3", "3"});
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  Do("Seasoned gladiators");
  auto& own = Player().fighters;
  auto heavy = std::ranges::find(own, FighterTypes::TWO_HANDED, &FighterData::type);
  ASSERT_NE(heavy, own.end());
  std::iter_swap(own.begin(), heavy);
  EXPECT_EQ(TutorialSubjects::ReadyForLevelUp(), own.front());
  Raze("TrainingTwoHands");
  ASSERT_TRUE(SceneOperations::GoToCityScene());
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  auto pupil = TutorialSubjects::ReadyForLevelUp();
  ASSERT_TRUE(pupil);
  EXPECT_EQ(pupil->type, FighterTypes::SWORD_SHIELD);
  ASSERT_TRUE(SceneOperations::GoToMapScene());
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && !CityManager::Instance; }));
  EXPECT_EQ(TutorialSubjects::ReadyForLevelUp(), pupil) << "nobody is sent home for a level that no yard teaches";
}

TEST_F(TaughtGame, TheFirstLookIsAGiftAndTheNextOneIsNot) {
  ASSERT_TRUE(ComesToCity());
  Do("City", {"1"});
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  WinNothing();
  KeepLesson("CustomizationTutorial");
  const auto resources = Player().resources;
  auto colour = [] { return Player().fighters[0]->savableSkinConfig->colorMask2; };
  const vec4 before = colour();
  GameFSM::Instance->enableTutorial = true;
  ASSERT_TRUE(SceneOperations::GoToCityScene());
  EXPECT_TRUE(PassUntil([&] {
    if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
    Pass(0.5);
    PressWhatIsAskedFor();
    return Tutorial::isTutorialDone("CustomizationTutorial");
  })) << ScreenReader::Describe();
  EXPECT_NE(colour(), before);
  EXPECT_EQ(Player().resources, resources);
  EXPECT_EQ(QevWindow::Of<CustomizationWindow>().Mode(), CustomizationWindow::UIMode::ShopMode);
}

TEST_F(TaughtGame, WhoeverIsQuickerThanTheArrowIsLedOn) {
  ASSERT_TRUE(ComesToCity());
  Do("City", {"1"});
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  Raze("GladiatorResidence");
  KeepLesson("StartingTutorial");
  GameFSM::Instance->enableTutorial = true;
  ASSERT_TRUE(SceneOperations::GoToCityScene());
  auto follow = [&](auto test) {
    return PassUntil([&] {
      if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
      PressWhatIsAskedFor();
      return test() || !Tutorial::Instance->Freed().empty();
    });
  };
  ASSERT_TRUE(follow([] { return ScreenReader::Find("okButton").has_value(); }));
  Object& ok = *ScreenReader::Find("okButton")->object;
  ok.Get<VeltrinButton>()->OnClickEvent.Raise(ok);  // while the lesson still looks for it
  EXPECT_TRUE(follow([] { return Tutorial::isTutorialDone("StartingTutorial"); }));
  EXPECT_TRUE(Tutorial::Instance->Freed().empty()) << "it gave up";
}

TEST_F(TaughtGame, WhoeverHasPickedHisGladiatorAlreadyIsOnlyAskedWhereHeShallStand) {
  ASSERT_TRUE(ComesToCity());
  Do("City", {"1"});
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  KeepGladiators(1);
  KeepLesson("SelectCombatGladiatorTutorial");
  GameFSM::Instance->enableTutorial = true;
  ASSERT_TRUE(BeginMission());
  ASSERT_TRUE(
      PassUntil([] { return !SceneOperations::IsTransitionAcitve() && ScreenReader::Find("CardButton(Clone)"); }));
  ASSERT_FALSE(Tutorial::Instance->ActiveStage());
  Press("CardButton(Clone)");
  int presses = 0;
  EXPECT_TRUE(PassUntil([&] {
    Pass(0.5);
    presses += IsAsked();
    PressWhatIsAskedFor();
    return Tutorial::isTutorialDone("SelectCombatGladiatorTutorial");
  })) << ScreenReader::Describe();
  EXPECT_EQ(presses, 2) << "the cell, and \"Fight\"";
}

// He was led to a closed door, four times, and could press nothing else.
TEST_F(TaughtGame, WhoHasLetTheHeadquartersGrowAlreadyIsNotAskedToWhileItWaitsForHisTouch) {
  ASSERT_TRUE(ComesToCity());
  Do("City", {"3"});
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  Headquarters(1)();
  ASSERT_TRUE(SceneOperations::GoToCityScene());
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  auto all = TutorialConsumableStage::All();
  auto lesson = std::ranges::find(all, "HeadquartersTutorial", &TutorialConsumableStage::name);
  Player().tutorialStages["LevelUpTutorial"] = {true, true};
  ASSERT_TRUE(TutorialConditions::AllHold((*lesson)->when));
  Building& headquarters = *TutorialSubjects::StandingBuilding("Headquarters");
  ASSERT_TRUE(headquarters.UpgradeBuilding(headquarters.GetLevel(), false));
  ASSERT_TRUE(PassUntil([] { return TutorialConditions::Holds("buildersFree"); }));
  EXPECT_EQ(headquarters.GetLevel(), 1);
  EXPECT_FALSE(TutorialConditions::AllHold((*lesson)->when));
}

// It pointed at the headquarters instead, and then nobody taught how to train.
TEST_F(TaughtGame, WhoLetsTheHeadquartersWaitForHisTouchIsStillLedToTheYardThatHeBuilds) {
  ASSERT_TRUE(ComesToCity());
  Do("City", {"3"});
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  Headquarters(1)();
  Raze("TrainingOneHand");
  ASSERT_TRUE(SceneOperations::GoToCityScene());
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  Building& headquarters = *TutorialSubjects::StandingBuilding("Headquarters");
  ASSERT_TRUE(headquarters.UpgradeBuilding(headquarters.GetLevel(), false));
  ASSERT_TRUE(PassUntil([] { return TutorialConditions::Holds("buildersFree"); }));
  KeepLesson("TrainingTutorial");
  GameFSM::Instance->enableTutorial = true;
  ASSERT_TRUE(SceneOperations::GoToCityScene());
  EXPECT_TRUE(PassUntil([&] {
    if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
    Pass(0.5);
    PressWhatIsAskedFor();
    return Tutorial::isTutorialDone("TrainingTutorial") || !Tutorial::Instance->Freed().empty();
  })) << ScreenReader::Describe();
  EXPECT_TRUE(Tutorial::Instance->Freed().empty()) << "it gave up";
}

// He was told to send somebody at each homecoming, and found nobody there.
TEST_F(TaughtGame, WhoHasNobodyToTrainIsNotToldTo) {
  ASSERT_TRUE(ComesToCity());
  Do("City", {"3"});
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  EXPECT_TRUE(TutorialConditions::Holds("trainable TrainingOneHand"));
  for (auto& fighter : CurrentGame::gameData->fighters)
    if (fighter->type == FighterTypes::SWORD_SHIELD) fighter->training = FighterSettings::Get().maxTraining;
  EXPECT_FALSE(TutorialConditions::Holds("trainable TrainingOneHand"));
}

// What the poor player answers each time, when he has done as he was told until then.
struct Refusal {
  const char* name;
  const char* when;
  std::vector<const char*> presses;
  bool spends = false;  // first, what he was lent
};
class RefusalTest : public TaughtGame, public testing::WithParamInterface<Refusal> {
 protected:
  void SetUp() override {
    ASSERT_TRUE(ComesToCity());
    Do("City", {"3"});
    Pass(1);
    ASSERT_TRUE(ReachesCity());
    Raze("Infirmary");
    Hurt();
    LoseAll();
    KeepLesson("BuildInfirmaryTutorial");
    GameFSM::Instance->enableTutorial = true;
    ASSERT_TRUE(SceneOperations::GoToCityScene());
    Pass(1);
    ASSERT_TRUE(ReachesCity());
  }
};

TEST_P(RefusalTest, SetsHimFreeSoonAndPaysNothing) {
  constexpr int LONGEST = 240, IS_FREE = 20;  // halves of a second
  auto& [name, when, presses, spends] = GetParam();
  int refused = 0;
  for (int i = 0, free = 0; free < IS_FREE || refused == 0; ++i) {
    ASSERT_LT(i, LONGEST) << "refused " << refused << " times\n" << ScreenReader::Describe();
    if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
    Pass(0.5);
    free = Tutorial::Instance->ActiveStage() ? 0 : free + 1;
    if (!TutorialConditions::Holds(when)) {
      PressWhatIsAskedFor();
      continue;
    }
    ++refused;
    if (spends) LoseAll();
    for (const char* button : presses) {
      Pass(1.5);
      ASSERT_NO_FATAL_FAILURE(Press(button));
    }
  }
  EXPECT_FALSE(ScreenReader::Find("missions")->covered);
  for (auto [type, quantity] : CityConstruction::FindTemplate("Infirmary")->GetLevelCosts(0))
    if (quantity > 0)
      EXPECT_EQ(QevResourcesManager::Instance->GetResource(type), spends ? 0 : quantity) << "one loan, however often";
  if (!spends) return;
  EXPECT_EQ(refused, 1) << "he was led to what he can't pay";
  Do("Full stores");
  EXPECT_TRUE(PassUntil([] { return Tutorial::Instance->ActiveStage(); })) << "now he can";
}
INSTANTIATE_TEST_SUITE_P(Infirmary, RefusalTest,
                         testing::Values(Refusal{"Cancels", "sees noButton", {"noButton"}},
                                         Refusal{"StopsTheWork",
                                                 "placed Infirmary",
                                                 {"nextButton", "Infirmary", "cancelButton", "yesButton"}},
                                         Refusal{"LacksThePrice", "sees noButton", {"okButton", "closeButton"}, true}),
                         [](auto& refusal) { return refusal.param.name; });

TEST_F(TaughtGame, OnlyWhoCanHireSomebodyIsToldTo) {
  ASSERT_TRUE(ComesToCity());
  Do("City", {"1"});
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  KeepGladiators(1);
  Ended(MatchTypes::CAMPAIGN, false);
  auto all = TutorialConsumableStage::All();
  auto lesson = std::ranges::find(all, "HireMoreGladiatorsTutorial", &TutorialConsumableStage::name);
  auto isDue = [&](int coins, int statues) {
    Player().resources["HARD_COIN"] = coins;
    Player().statuesOwned = {{"Fighter_Statue_Wood", statues}};
    return TutorialConditions::AllHold((*lesson)->when);
  };
  EXPECT_FALSE(isDue(12, 0));
  EXPECT_TRUE(isDue(12, 1));
  EXPECT_TRUE(isDue(1000, 0));
}

// He was on the map without a gladiator before anybody had greeted him.
TEST_F(TaughtGame, ANewcomerIsShownHisCityBeforeThereIsAnythingToPress) {
  ASSERT_TRUE(ComesToCity());
  Do("City", {"1"});
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  KeepGladiators(0);
  KeepLesson("StatueTutorial");
  GameFSM::Instance->enableTutorial = true;
  ASSERT_TRUE(SceneOperations::GoToCityScene());
  bool couldLeave = false;
  ASSERT_TRUE(PassUntil([&] {
    auto missions = ScreenReader::Find("missions");
    couldLeave |= GameFSM::Instance->IsQuiet() && missions && !missions->covered;
    return TutorialHelper::Instance().IsSpeaking();
  }));
  EXPECT_FALSE(couldLeave);
}

TEST_F(TaughtGame, WhatIsChosenInTheCityIsLetGoWhenALessonBegins) {
  ASSERT_TRUE(ComesToCity());
  Do("City", {"1"});
  Pass(1);
  ASSERT_TRUE(ReachesCity());
  KeepLesson("CustomizationTutorial");
  GameFSM::Instance->enableTutorial = true;
  ASSERT_TRUE(SceneOperations::GoToCityScene());
  ASSERT_TRUE(ReachesCity());
  CitySelection& selection = CityManager::Instance->selection;
  CityObstacle* tree = World::Get().Find<CityObstacle>();
  selection.cityCameraBehaviour->GoTo(tree->object->Position(), 0.3f, false, 0);
  selection.Fsm->ChangeState(&selection.selectingObstacleState, {.obstacle = tree});
  Pass(0.3);
  EXPECT_TRUE(ScreenReader::Find("removeButton")) << ScreenReader::Describe();
  ASSERT_TRUE(PassUntil([] { return TutorialHelper::Instance().IsSpeaking(); }));
  EXPECT_FALSE(ScreenReader::Find("removeButton")) << "it lies under his words";
}

std::vector<std::string> Lessons() {
  std::vector<std::string> names;
  for (auto& file : std::filesystem::directory_iterator("assets/Tutorials"))
    if (file.path().extension() == ".json") names.push_back(file.path().stem());
  std::sort(names.begin(), names.end());
  return names;
}
INSTANTIATE_TEST_SUITE_P(Shipped, EveryLessonTest, testing::ValuesIn(Lessons()),
                         [](auto& lesson) { return lesson.param; });
}  // namespace
