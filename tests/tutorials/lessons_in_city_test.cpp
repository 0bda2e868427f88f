/*
 * Checks the lessons of the city, the map and the league by bringing a prepared player home and
 * following, hindering or ignoring what he is asked. A test usually arrives in a city, alters the
 * player's data so that one lesson is due, comes home again so that the game looks at the data
 * afresh, and then presses along. TutorialSubjects says whom or what a lesson means,
 * TutorialConditions answers named conditions, and TutorialHelper holds the speaker and the
 * present target. Many loops close all windows while no lesson stage is active, since a greeting
 * would otherwise keep the lesson from starting.
 */
#include "data/resources/QevResourcesManager.h"
#include "engine/render/collider.h"
#include "engine/render/model_view.h"
#include "rules/achievements/AchievementsManager.h"
#include "rules/city/CityManager.h"
#include "rules/city/grid/CityObstacle.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "rules/gladiators/heroes/HeroFigtherSO.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/map/MapManager.h"
#include "taught_city.h"
#include "tutorials/TutorialSubjects.h"
#include "windows/common/VeltrinButton.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/roster/AvailableGladiatorInfo.h"
#include "windows/league/MultiplayerEventsWindow.h"
#include "windows/looks/CustomizationWindow.h"

namespace {
// In the trial in which short work ends for nothing, these lessons lead on to that button.
struct ShortWork {
  const char* lesson;
  // Runs between the arrival and the next homecoming, so that the lesson is due when he comes
  // home.
  std::function<void()> past;
  // A condition in the words that TutorialConditions::Holds understands.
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
     "built TrainingOneHand"},
    {"LevelUpTutorial", Learn, "not ready"},
};
class FreeFinishTest : public TaughtCity, public testing::WithParamInterface<ShortWork> {};

TEST_P(FreeFinishTest, EndsTheWorkAtOnceAndForNothing) {
  auto& [lesson, past, isDone] = GetParam();
  ASSERT_TRUE(ComesToCityOf({"3"}));
  past();
  // Switched on after the past is prepared; it answers yes for this one trial and no for the
  // others.
  FighterSurroundings::isFeatureActive = [](CampaignTypes type) { return type == CampaignTypes::FreeButton; };
  // Counted after past() has run, so that whatever happened there can't be mistaken for the price
  // of the work.
  const int coins = Player().resources["HARD_COIN"];
  ASSERT_TRUE(ComesHomeTo(lesson));
  EXPECT_TRUE(FollowsToTheEndOf(lesson)) << ScreenReader::Describe();
  Pass(1);
  EXPECT_TRUE(TutorialConditions::Holds(isDone)) << ScreenReader::Describe();
  EXPECT_EQ(Player().resources["HARD_COIN"], coins);
}
// The lesson doubles as the name of the case, so it must be unique in the table and made of
// letters, digits or underscores.
INSTANTIATE_TEST_SUITE_P(Shipped, FreeFinishTest, testing::ValuesIn(SHORT_WORK),
                         [](auto& work) { return work.param.lesson; });

TEST_F(TaughtCity, AListScrollsToWhomALessonMeans) {
  ASSERT_TRUE(ComesToCityOf({"14"}));
  WinMissions(5);
  Do("Full school");
  // A copy of the list but not of the gladiators: sorting it leaves the player's own order alone,
  // while changes made through its pointers reach his gladiators.
  auto gladiators = Player().fighters;  // the weakest stand last
  // Sorting by the negated power puts the strongest first: 5, 9, 7 becomes 9, 7, 5. Equals keep
  // their order.
  std::ranges::stable_sort(gladiators, {}, [](auto& gladiator) { return -gladiator->power; });
  for (auto& gladiator : gladiators) gladiator->training = 0;
  // Counts down from the weakest and stops at the first who makes the lesson possible. With three
  // gladiators i takes the values 2, 1 and 0; the comparison comes before the decrement, so an
  // unsigned index is never used below zero.
  for (size_t i = gladiators.size(); i-- > 0 && !TutorialSubjects::LosingTraining();) {
    gladiators[i]->training = 1;
    FighterLevels::ResetTrainingLost(*gladiators[i]);
  }
  ASSERT_TRUE(TutorialSubjects::LosingTraining());
  ASSERT_TRUE(ComesHomeTo("LostTrainingTutorial"));
  auto isCard = [](const Object* shown) { return shown && shown->GetInParents<AvailableGladiatorInfo>(); };
  ASSERT_TRUE(PassUntil([&] {
    // Asked before pressing, or the card would be pressed and gone before it could be measured.
    if (isCard(TutorialHelper::Instance().Target())) return true;
    if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
    PressWhatIsAskedFor();
    Pass(0.5);
    return false;
  })) << ScreenReader::Describe();
  const Object* card = TutorialHelper::Instance().Target();
  // Compares the height shown on the screen with that of the whole card: a card 200 high of which
  // only 120 showed would fail.
  EXPECT_FLOAT_EQ(ScreenReader::Where(*card)->h, card->Get<Rect>()->OnCanvas().h);
}

TEST_F(TaughtCity, WhoeverIsTaughtAsHeComesHomeHearsWhatWaitsThereTheNextTime) {
  ASSERT_TRUE(ComesToCityOf({"8", "3"}));
  WinMissions(5);
  // Filed under the gladiator's id before the homecoming; this is the news that must give way to
  // the lesson and come the next time.
  Player().GetAllPendingSkills()[Player().fighters.front()->id] = {"JumpPushSkill", "TeleportSkill"};
  ASSERT_TRUE(ComesHomeTo("CityLevelTutorial"));
  ASSERT_TRUE(FollowsToTheEndOf("CityLevelTutorial")) << ScreenReader::Describe();
  Pass(5);
  EXPECT_EQ(QevWindow::GetOpenedWindows(), 0) << ScreenReader::Describe();
  ASSERT_TRUE(ComesHomeAgain());
  EXPECT_TRUE(PassUntil([&] {
    // Looked for before the windows are closed, because the next line would close this one as
    // well.
    if (QevWindow::Of<FighterWindow>().IsOpened()) return true;
    QevWindow::CloseAll();
    Pass(0.5);
    return false;
  })) << ScreenReader::Describe();
}

TEST_F(TaughtCity, ALessonShowsTheNewLevelOfSomebodyWhomAYardCanTeach) {
  ASSERT_TRUE(ComesToCityOf({"3", "3"}));
  Do("Seasoned gladiators");
  // A reference, so the swap below changes the player's real order, not that of a copy.
  auto& own = Player().fighters;
  auto heavy = std::ranges::find(own, FighterTypes::TWO_HANDED, &FighterData::type);
  ASSERT_NE(heavy, own.end());
  // With the two-handed fighter in front he is the one chosen, which shows that he is fit for the
  // lesson as long as his yard stands.
  std::iter_swap(own.begin(), heavy);
  EXPECT_EQ(TutorialSubjects::ReadyForLevelUp(), own.front());
  // Takes away the yard of the first in line, so the choice has to pass on to somebody whose yard
  // is still there.
  Raze("TrainingTwoHands");
  ASSERT_TRUE(ComesHomeAgain());
  auto pupil = TutorialSubjects::ReadyForLevelUp();
  ASSERT_TRUE(pupil);
  EXPECT_EQ(pupil->type, FighterTypes::SWORD_SHIELD);
  ASSERT_TRUE(SceneOperations::GoToMapScene());
  // Waits until the city is gone as well, so that the answer below can't come from buildings still
  // standing in the scene.
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && !CityManager::Instance; }));
  EXPECT_EQ(TutorialSubjects::ReadyForLevelUp(), pupil) << "nobody is sent home for a level that no yard teaches";
}

TEST_F(TaughtCity, TheBossOfARoadIsSilentWhileALessonWaits) {
  ASSERT_TRUE(ComesToCityOf({"1"}));
  WinNothing();
  // Emptied so that the check at the end can tell whether the boss has used up his speech.
  Player().currentBossLevel.clear();
  KeepLesson("MissionOneTutorial");
  ASSERT_TRUE(SceneOperations::GoToMapScene());
  // The trainer must already be talking; a silent boss would prove nothing before that.
  ASSERT_TRUE(PassUntil([] { return TutorialHelper::Instance().IsSpeaking(); }));
  ASSERT_TRUE(MapManager::Instance->Boss());
  EXPECT_FALSE(MapManager::Instance->Boss()->IsSpeaking());
  EXPECT_EQ(Player().currentBossLevel, "") << "he speaks the next time";
}

TEST_F(TaughtCity, WhoeverLeavesTheMapBeforeItsLessonBeginsIsLetGo) {
  ASSERT_TRUE(ComesToCityOf({"1"}));
  WinNothing();
  KeepLesson("MissionOneTutorial");
  ASSERT_TRUE(SceneOperations::GoToMapScene());
  // The gap that matters here: the map shows its news and the transition is over, but the lesson
  // has not begun.
  ASSERT_TRUE(PassUntil([] { return MapManager::ShowsNews() && !SceneOperations::IsTransitionAcitve(); }));
  Press(Key::Back);
  EXPECT_TRUE(PassUntil([] { return CityManager::Instance && !MapManager::Instance; }));
}

TEST_F(TaughtCity, TheFirstLookIsAGiftAndTheNextOneIsNot) {
  ASSERT_TRUE(ComesToCityOf({"1"}));
  WinNothing();
  // A copy of the whole purse, so that a charge in any resource would show.
  const auto resources = Player().resources;
  // Reads the colour anew at each call, so one lambda serves for before and after.
  auto colour = [] { return Player().fighters[0]->savableSkinConfig->colorMask2; };
  const vec4 before = colour();
  ASSERT_TRUE(ComesHomeTo("CustomizationTutorial"));
  EXPECT_TRUE(FollowsToTheEndOf("CustomizationTutorial")) << ScreenReader::Describe();
  EXPECT_NE(colour(), before);
  EXPECT_EQ(Player().resources, resources);
  EXPECT_EQ(QevWindow::Of<CustomizationWindow>().Mode(), CustomizationWindow::UIMode::ShopMode);
}

TEST_F(TaughtCity, WhoeverIsQuickerThanTheArrowOrSlowerThanTheBuildersIsLedOn) {
  ASSERT_TRUE(ComesToCityOf({"1"}));
  Raze("GladiatorResidence");
  ASSERT_TRUE(ComesHomeTo("StartingTutorial"));
  ASSERT_TRUE(PassUntil([&] {
    if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
    PressWhatIsAskedFor();
    return ScreenReader::Find("okButton").has_value();
  })) << ScreenReader::Describe();
  Object& ok = *ScreenReader::Find("okButton")->object;
  // Raises the button's own event instead of pressing on the screen, which gets ahead of the arrow
  // that has yet to arrive.
  ok.Get<VeltrinButton>()->OnClickEvent.Raise(ok);  // while the lesson still looks for it
  Pass(2);
  Press("gladiators");
  Pass(70);
  // Clears what was opened in the meantime; the lesson has to find its way on from the bare city.
  QevWindow::CloseAll();
  EXPECT_TRUE(FollowsToTheEndOf("StartingTutorial")) << ScreenReader::Describe();
}

// The button comes along with the land, so that the finger lets it go where it lies by then.
TEST_F(TaughtCity, WhoeverPullsTheLandByAButtonIsStillShownIt) {
  ASSERT_TRUE(ComesToCityOf({"1"}));
  Raze("GladiatorResidence");
  ASSERT_TRUE(ComesHomeTo("StartingTutorial"));
  auto asksForOk = [] {
    const Object* target = TutorialHelper::Instance().Target();
    return target && target->name == "okButton";
  };
  ASSERT_TRUE(PassUntil([&] {
    if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
    // Returns before pressing, so the button is still there, and still wanted, when the drag
    // begins.
    if (asksForOk()) return true;
    PressWhatIsAskedFor();
    return false;
  })) << ScreenReader::Describe();
  Pass(1);
  // The place is given on the canvas while input is in pixels, hence the conversion; the check
  // further down converts the other way.
  const vec2 from = Ui::Get().ToPixel(*TutorialHelper::Instance().WhereToPress());
  constexpr int PICTURES = 20;
  Input::Get().Press(from);
  Pass(0.1);
  for (int i = 1; i <= PICTURES; ++i) {
    // Measured from the start and not from the last place: the first step lies at -6 and the
    // twentieth at -120, reached after 0.4 seconds.
    Input::Get().Move(from + vec2(-6 * i, 0));
    Pass(0.02);
  }
  Pass(0.5);
  const vec2 to = from + vec2(-6 * PICTURES, 0);
  // The precondition of the whole test: the finger must be let go over the button, or the release
  // would say nothing about pressing it by accident.
  ASSERT_TRUE(ScreenReader::Find("okButton")->area.Contains(Ui::Get().ToCanvas(to)));
  Input::Get().Release(to);
  Pass(1);
  EXPECT_TRUE(asksForOk()) << ScreenReader::Describe();
  EXPECT_TRUE(FollowsToTheEndOf("StartingTutorial")) << ScreenReader::Describe();
}

// Until then the way to the first fight is shown again.
TEST_F(TaughtCity, WhoeverHasPickedHisGladiatorAlreadyIsOnlyAskedWhereHeShallStandAndHasLearntItWithTheResult) {
  ASSERT_TRUE(ComesToCityOf({"1"}));
  KeepGladiators(1);
  WinNothing();
  // Starts the achievement from nothing, so that a quantity above zero at the end can only come
  // from this fight.
  Player().achievementsData.achievements["CARAVAN_1"] = {};
  KeepLesson("SelectCombatGladiatorTutorial");
  ASSERT_TRUE(BeginMission());
  // A card pressed during the transition might go unheard, so the test waits for both the end of
  // it and the card.
  ASSERT_TRUE(
      PassUntil([] { return !SceneOperations::IsTransitionAcitve() && ScreenReader::Find("CardButton(Clone)"); }));
  // He must pick his gladiator by himself before the lesson speaks, or the case would not arise.
  ASSERT_FALSE(Tutorial::Instance->ActiveStage());
  Press("CardButton(Clone)");
  int presses = 0;
  EXPECT_TRUE(PassUntil([&] {
    Pass(0.5);
    // Adds one only when something is asked for at that moment, so idle rounds of the loop don't
    // count.
    presses += IsAsked();
    PressWhatIsAskedFor();
    return CombatManager::Instance->IsInCombat();
  })) << ScreenReader::Describe();
  EXPECT_EQ(presses, 2) << "the cell, and \"Fight\"";
  Pass(5);
  // Entering the fight is not enough; the lesson is done only once there is a result, which the
  // win below supplies.
  EXPECT_FALSE(Tutorial::isTutorialDone("SelectCombatGladiatorTutorial"));
  EXPECT_FALSE(AchievementsManager::GetToggleAchievementsSystem()) << "he is still being taught";
  Do("Win");
  EXPECT_TRUE(PassUntil([] { return Tutorial::isTutorialDone("SelectCombatGladiatorTutorial"); }));
  EXPECT_GT(AchievementsManager::Get("CARAVAN_1")->GetAccumulatedQuantity(), 0) << "the stars are his all the same";
}

TEST_F(TaughtCity, WhoeverGivesUpHisFirstFightIsNotLedToItAgain) {
  ASSERT_TRUE(ComesToCityOf({"1"}));
  KeepLesson("SelectCombatGladiatorTutorial");
  // Makes the lessons on the way count as unlearnt, so that their state afterwards shows whether
  // giving up the fight settles them too.
  for (const char* road : {"GoToMapTutorial", "MissionOneTutorial"}) Player().tutorialStages[road] = {};
  ASSERT_TRUE(BeginMission());
  ASSERT_TRUE(PassUntil([&] {
    Pass(0.5);
    PressWhatIsAskedFor();
    // The manager is asked for first because this loop begins before there is a fight.
    return CombatManager::Instance && CombatManager::Instance->IsInCombat();
  })) << ScreenReader::Describe();
  EXPECT_FALSE(Tutorial::isTutorialDone("GoToMapTutorial"));
  CombatManager::Instance->Surrender();
  EXPECT_TRUE(PassUntil([] { return Tutorial::isTutorialDone("SelectCombatGladiatorTutorial"); }));
  EXPECT_TRUE(Tutorial::isTutorialDone("GoToMapTutorial"));
  EXPECT_TRUE(Tutorial::isTutorialDone("MissionOneTutorial"));
}

TEST_F(TaughtCity, TheDefenceIsTaughtUntilOneIsKept) {
  ASSERT_TRUE(ComesToCityOf({"8"}));
  KeepLesson("MultiplayerCombatTutorial");
  int refused = 0;
  const auto keep = std::exchange(CombatManager::KeepDefence, [&](MatchSnapshot&, std::function<void(bool)> answer) {
    ++refused;
    answer(false);
  });
  MultiplayerEventsWindow::ConfigureCombat(LeagueEvent::Get());
  ASSERT_TRUE(PassUntil([] { return IsAsked(); }));
  PressWhatIsAskedFor();
  PlaceOne();
  Pass(100);
  EXPECT_FALSE(ScreenReader::Find("saveConfigButton")->enabled) << "also for whoever takes his time";
  // The outcome is stored and not asserted here: a failing ASSERT would leave the test before the
  // real function is put back.
  const bool wasRefused = PassUntil([&] {
    Pass(0.5);
    if (IsAsked())
      PressWhatIsAskedFor();
    else if (CombatManager::Instance && Tutorial::Instance->ActiveStage())
      PlaceOne();
    return refused > 0;
  });
  CombatManager::KeepDefence = keep;
  ASSERT_TRUE(wasRefused) << ScreenReader::Describe();
  // Time for the lesson to end wrongly after the refusal, if it were going to.
  Pass(3);
  EXPECT_FALSE(Tutorial::isTutorialDone("MultiplayerCombatTutorial"));
  // The same button again, now with the real keeping in place, so the lesson may end.
  Press("saveConfigButton");
  EXPECT_TRUE(PassUntil([] { return Tutorial::isTutorialDone("MultiplayerCombatTutorial"); }));
}

TEST_F(TaughtCity, WhoeverOwnsMostlyHeroesKeepsADefenceWithOneOfThem) {
  ASSERT_TRUE(ComesToCityOf({"8"}));
  KeepLesson("MultiplayerCombatTutorial");
  // One gladiator and two heroes: enough for a defence only if a second, smaller one is accepted.
  KeepGladiators(1);
  for (size_t i : {0, 1}) Player().AddFighter(HeroFightersUnlocks::Get().heroes[i]->GetFighterData());
  MultiplayerEventsWindow::ConfigureCombat(LeagueEvent::Get());
  ASSERT_TRUE(PassUntil([] { return IsAsked(); }));
  PressWhatIsAskedFor();
  for (size_t placed : {1, 2}) {
    // Checked before each placing: closed with nobody there and with one, open after the second.
    EXPECT_FALSE(ScreenReader::Find("saveConfigButton")->enabled);
    PlaceOne();
    // The fighter may appear a little after the press, so the count is awaited before the button
    // is looked at again.
    ASSERT_TRUE(PassUntil([placed] { return CombatManager::Instance->GetFighters(true).size() == placed; }));
    Pass(3);
  }
  EXPECT_TRUE(ScreenReader::Find("saveConfigButton")->enabled) << "no other hero may join";
}

// What is done waits behind a closed door.
TEST_F(TaughtCity, WhoHasLetTheHeadquartersGrowAlreadyIsNotAskedToWhileItWaitsForHisTouch) {
  ASSERT_TRUE(ComesToCityOf({"3"}));
  Headquarters(1)();
  ASSERT_TRUE(ComesHomeAgain());
  // Marks the earlier lesson as learnt so that the one about the headquarters can be due; the next
  // line makes sure that it is.
  Player().tutorialStages["LevelUpTutorial"] = {true, true};
  ASSERT_TRUE(IsDue("HeadquartersTutorial"));
  Building& headquarters = *TutorialSubjects::StandingBuilding("Headquarters");
  ASSERT_TRUE(headquarters.UpgradeBuilding(headquarters.GetLevel(), false));
  ASSERT_TRUE(PassUntil([] { return TutorialConditions::Holds("buildersFree"); }));
  // The builders have finished, yet the level still reads 1 until he touches the building. The
  // level alone therefore can't tell that the work is done.
  EXPECT_EQ(headquarters.GetLevel(), 1);
  EXPECT_FALSE(IsDue("HeadquartersTutorial"));
}

TEST_F(TaughtCity, WhoLetsTheHeadquartersWaitForHisTouchIsStillLedToTheYardThatHeBuilds) {
  ASSERT_TRUE(ComesToCityOf({"3"}));
  Headquarters(1)();
  // Two things at once: a headquarters finished but untouched, and a yard still to be built. The
  // lesson must lead to the second.
  Raze("TrainingOneHand");
  ASSERT_TRUE(ComesHomeAgain());
  Building& headquarters = *TutorialSubjects::StandingBuilding("Headquarters");
  ASSERT_TRUE(headquarters.UpgradeBuilding(headquarters.GetLevel(), false));
  ASSERT_TRUE(PassUntil([] { return TutorialConditions::Holds("buildersFree"); }));
  ASSERT_TRUE(ComesHomeTo("TrainingTutorial"));
  EXPECT_TRUE(FollowsToTheEndOf("TrainingTutorial")) << ScreenReader::Describe();
}

TEST_F(TaughtCity, TheFirstToBeTrainedIsASoundOne) {
  ASSERT_TRUE(ComesToCityOf({"3"}));
  auto& all = Player().fighters;
  // Whoever is chosen while no other difference has been made; he serves as the wounded one below.
  TutorialSubjects::Gladiator hurt = TutorialSubjects::Trainee();
  ASSERT_TRUE(hurt);
  // Equal to the first in everything but his id, so that only health can decide between them.
  auto sound = std::make_shared<FighterData>(*hurt);
  sound->id = "sound";
  // Put last on purpose: choosing him shows that health counts for more than the place in the
  // list.
  all.push_back(sound);
  for (auto& gladiator : all) gladiator->normalizedHealth = gladiator == sound ? 1 : 0.5f;
  EXPECT_EQ(TutorialSubjects::Trainee(), sound);
  // With both equally wounded the choice falls back to the earlier one.
  sound->normalizedHealth = 0.5f;
  EXPECT_EQ(TutorialSubjects::Trainee(), hurt);
}

TEST_F(TaughtCity, WhoHasNobodyToTrainIsNotToldTo) {
  ASSERT_TRUE(ComesToCityOf({"3"}));
  // Shows that the condition can hold at all, so that its failing below is due to the full
  // training.
  EXPECT_TRUE(TutorialConditions::Holds("trainable TrainingOneHand"));
  for (auto& fighter : Player().fighters)
    if (fighter->type == FighterTypes::SWORD_SHIELD) fighter->training = FighterSettings::Get().maxTraining;
  EXPECT_FALSE(TutorialConditions::Holds("trainable TrainingOneHand"));
}

TEST_F(TaughtCity, WhoeverIsShownHisEquipmentWearsAWeaponAfterwards) {
  ASSERT_TRUE(ComesToCityOf({"3"}));
  Disarm();
  ASSERT_TRUE(ComesHomeTo("GearEquipTutorial"));
  // Asked before the lesson is followed, because afterwards he wears the weapon and the answer may
  // be another.
  const TutorialSubjects::Fitting shown = TutorialSubjects::FirstToWear();
  EXPECT_TRUE(FollowsToTheEndOf("GearEquipTutorial")) << ScreenReader::Describe();
  const auto worn = shown.who->GetAllItems();
  EXPECT_TRUE(std::ranges::any_of(worn, [&](auto& item) { return item->id == shown.weapon; })) << shown.weapon;
}

TEST_F(TaughtCity, TheMerchantsStallIsBoardedUpUntilItsLessonOpensItForGood) {
  // Reports whether the boards are visible and checks on the way that the collider is switched the
  // opposite way, so that looks and touch can't drift apart.
  auto isShut = [] {
    const Building& stall = *TutorialSubjects::StandingBuilding("Merchant");
    const bool hasBoards = stall.MeshTransform()->Get<ModelView>()->GetPart("Boards").visible;
    EXPECT_EQ(stall.Get<BoxCollider>()->IsEnabled(), !hasBoards) << "nobody chooses what is shut";
    return hasBoards;
  };
  ASSERT_TRUE(ComesToCityOf({"8"}));
  // Without tokens the lesson has no occasion to begin, and the stall must stay shut; one token
  // given later brings it on.
  for (const char* token : {"TOKEN_CHALLENGE_WOOD", "TOKEN_MULTIPLAYER_WOOD"}) Player().resources[token] = 0;
  KeepLesson("MerchantTutorial");
  ASSERT_TRUE(ComesHomeAgain());
  Pass(5);
  EXPECT_TRUE(isShut());
  Do("Give", {"TOKEN_CHALLENGE_WOOD", "1"});
  EXPECT_TRUE(FollowsToTheEndOf("MerchantTutorial")) << ScreenReader::Describe();
  EXPECT_FALSE(isShut());
  // A second homecoming builds the city again, which shows that the opening was kept and not just
  // shown.
  ASSERT_TRUE(ComesHomeAgain());
  EXPECT_FALSE(isShut());
}

TEST_F(TaughtCity, WhoeverPressesTheTrainerOpensNothingBehindHim) {
  ASSERT_TRUE(ComesToCityOf({"3"}));
  TutorialHelper& trainer = TutorialHelper::Instance();
  for (const char* pressed : {"buildButton", "nameOfSpeaker"}) {
    // Spoken anew for both presses, as the first press has ended the words.
    trainer.ShowTutorialText("TUTORIAL_HOLD");
    Pass(0.5);
    // Thirty canvas units off the middle of the thing, with the trainer's words in between: the
    // press must end them and reach neither the button nor the land.
    const vec2 at = Ui::Get().ToPixel(ScreenReader::Find(pressed)->area.Middle() + vec2(0, 30));
    Input::Get().Press(at);
    Pass(0.1);
    Input::Get().Release(at);
    Pass(0.5);
    EXPECT_FALSE(trainer.IsSpeaking()) << pressed;
    EXPECT_EQ(QevWindow::GetOpenedWindows(), 0) << pressed;
    EXPECT_TRUE(CityManager::Instance->selection.IsIdle()) << pressed;
  }
}

// Brings the player to the last words of the lesson about symbols, where nothing more is asked of
// him; the tests then differ only in whether he stays or leaves.
class ToldOfSymbols : public TaughtCity {
 protected:
  void ComeHomeUntilToldHowThingsExplainThemselves() {
    ASSERT_TRUE(ComesToCityOf({"3"}));
    KeepLesson("SymbolsTutorial");
    ASSERT_TRUE(ComesHomeAgain());
    ASSERT_TRUE(PassUntil([&] {
      if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
      Pass(0.5);
      // Both are needed: the words are on the screen and no press is wanted any more.
      return ScreenReader::Find("Hold your finger on") && !IsAsked();  // so that he can do it at once
    })) << ScreenReader::Describe();
  }
  static bool IsDone() { return Tutorial::isTutorialDone("SymbolsTutorial"); }
};

TEST_F(ToldOfSymbols, TheLessonEndsWhenTheWordsAreRead) {
  ASSERT_NO_FATAL_FAILURE(ComeHomeUntilToldHowThingsExplainThemselves());
  // Guards the starting point: the words have begun but the lesson isn't over yet.
  EXPECT_FALSE(IsDone());
  EXPECT_TRUE(PassUntil(IsDone));
}

TEST_F(ToldOfSymbols, WhoeverLeavesDuringTheLastWordsHasHadTheLesson) {
  ASSERT_NO_FATAL_FAILURE(ComeHomeUntilToldHowThingsExplainThemselves());
  SceneSignals::SceneExit.Raise();
  // Checked with no time passing in between, so leaving itself must settle the lesson.
  EXPECT_TRUE(IsDone());
}

// What the poor player answers each time, when he has done as he was told until then.
struct Refusal {
  const char* name;
  // The condition under which he refuses; until it holds he does as he is asked.
  const char* when;
  // Pressed in this order, with a pause before each so that the window belonging to it can appear.
  std::vector<const char*> presses;
  bool spends = false;  // first, what he was lent
};
// Runs the same lesson once for each way of refusing and checks that it lets him go and leaves no
// more in his purse than a single loan.
class RefusalTest : public TaughtCity, public testing::WithParamInterface<Refusal> {};

TEST_P(RefusalTest, SetsHimFreeSoonAndPaysNothing) {
  ASSERT_TRUE(ComesToCityOf({"3"}));
  Raze("Infirmary");
  Hurt();
  // Leaves him unable to pay, so whatever he owns later was lent to him by the lesson.
  LoseAll();
  KeepLesson("BuildInfirmaryTutorial");
  ASSERT_TRUE(ComesHomeAgain());

  // So 240 rounds are two minutes at most, and 20 rounds are ten seconds without any lesson.
  constexpr int LONGEST = 240, IS_FREE = 20;  // halves of a second
  auto& [name, when, presses, spends] = GetParam();
  int refused = 0;
  // Goes on until he has refused at least once and has then been left alone for the full stretch.
  // The first part matters because the time before the lesson begins is free as well.
  for (int i = 0, free = 0; free < IS_FREE || refused == 0; ++i) {
    ASSERT_LT(i, LONGEST) << "refused " << refused << " times\n" << ScreenReader::Describe();
    if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
    Pass(0.5);
    // Any active stage sets the count back to zero, so the free rounds must follow one another
    // without a break.
    free = Tutorial::Instance->ActiveStage() ? 0 : free + 1;
    if (!TutorialConditions::Holds(when)) {
      PressWhatIsAskedFor();
      continue;
    }
    ++refused;
    // Spent before the button is pressed, so that the game finds the price missing at that moment.
    if (spends) LoseAll();
    for (const char* button : presses) {
      Pass(1.5);
      ASSERT_NO_FATAL_FAILURE(Press(button));
    }
  }
  EXPECT_FALSE(ScreenReader::Find("missions")->covered);
  // If the price is 100 and he cancels three times, he must own 100 and not 300; if he has spent
  // the loan, nothing may be lent again.
  for (auto [type, quantity] : CityConstruction::FindTemplate("Infirmary")->GetLevelCosts(0))
    if (quantity > 0)
      EXPECT_EQ(QevResourcesManager::Instance->GetResource(type), spends ? 0 : quantity) << "one loan, however often";
  if (!spends) return;
  // Having once spent the loan he must not be led back, for he would fail at the same window
  // again.
  EXPECT_EQ(refused, 1) << "he was led to what he can't pay";
  Do("Full stores");
  EXPECT_TRUE(PassUntil([] { return Tutorial::Instance->ActiveStage(); })) << "now he can";
}
INSTANTIATE_TEST_SUITE_P(Infirmary, RefusalTest,
                         testing::Values(Refusal{"Cancels", "sees noButton", {"noButton"}},
                                         Refusal{"LacksThePrice", "sees noButton", {"okButton", "closeButton"}, true}),
                         [](auto& refusal) { return refusal.param.name; });

TEST_F(TaughtCity, NobodySendsTheBuildersOfTheInfirmaryAwayDuringItsLesson) {
  ASSERT_TRUE(ComesToCityOf({"3"}));
  Raze("Infirmary");
  Hurt();
  ASSERT_TRUE(ComesHomeTo("BuildInfirmaryTutorial"));
  // Follows the lesson up to a named condition and looks at it before every press, so it stops
  // with that state still untouched.
  auto followsUntil = [this](const char* condition) {
    return PassUntil([this, condition] {
      if (TutorialConditions::Holds(condition)) return true;
      if (!Tutorial::Instance->ActiveStage()) QevWindow::CloseAll();  // what greets the player first
      Pass(0.5);
      PressWhatIsAskedFor();
      return false;
    });
  };
  ASSERT_TRUE(followsUntil("sees okButton")) << ScreenReader::Describe();
  Pass(1);
  // While the place is being confirmed he may still change his mind, but not wander off to the
  // missions.
  EXPECT_TRUE(ScreenReader::Find("noButton")->enabled);
  EXPECT_FALSE(ScreenReader::Find("missions")->enabled);
  ASSERT_TRUE(followsUntil("placed Infirmary")) << ScreenReader::Describe();
  Pass(1);
  // Only something that reacts, is enabled and lies uncovered could be pressed; after the placing
  // nothing on the screen may be all three.
  for (const Seen& seen : ScreenReader::Read()) EXPECT_FALSE(seen.reacts && seen.enabled && !seen.covered) << seen.name;
  EXPECT_TRUE(FollowsToTheEndOf("BuildInfirmaryTutorial")) << ScreenReader::Describe();
}

TEST_F(TaughtCity, OnlyWhoCanHireSomebodyIsToldTo) {
  ASSERT_TRUE(ComesToCityOf({"1"}));
  WinNothing();
  KeepGladiators(1);
  Ended(MatchTypes::CAMPAIGN, false);
  // Sets the whole purse that matters, coins and statues, so the calls don't depend on one
  // another.
  auto isDue = [&](int coins, int statues) {
    Player().resources["HARD_COIN"] = coins;
    Player().statuesOwned = {{"Fighter_Statue_Wood", statues}};
    return IsDue("HireMoreGladiatorsTutorial");
  };
  // Twelve coins alone are too few, twelve with a statue will do, and a thousand coins do without
  // a statue.
  EXPECT_FALSE(isDue(12, 0));
  EXPECT_TRUE(isDue(12, 1));
  EXPECT_TRUE(isDue(1000, 0));
}

TEST_F(TaughtCity, TheMapSendsTheWoundedHomeOnlyWhereTheInfirmaryIsTaught) {
  ASSERT_TRUE(ComesToCityOf({"3"}));
  Raze("Infirmary");
  ASSERT_TRUE(ComesHomeAgain());
  KeepGladiators(2);
  Hurt();
  // Sets the second gladiator's health and the knowledge of levels, then checks that the map's
  // lesson is due exactly when one of the two in the city is.
  auto isDue = [](float healthOfTheOther, bool knowsLevels) {
    Player().fighters[1]->normalizedHealth = healthOfTheOther;
    Player().tutorialStages["LevelUpTutorial"] = {knowsLevels, false};
    EXPECT_EQ(IsDue("GoHealTutorial"), IsDue("BuildInfirmaryTutorial") || IsDue("FirstWoundsTutorial"));
    return IsDue("GoHealTutorial");
  };
  // One wounded gladiator beside a sound one isn't reason enough; either a second wounded one or
  // the lesson about levels tips the balance.
  EXPECT_FALSE(isDue(1, false));
  EXPECT_TRUE(isDue(0.5f, false));
  EXPECT_TRUE(isDue(1, true));
}

TEST_F(TaughtCity, ANewcomerIsShownHisCityBeforeThereIsAnythingToPress) {
  ASSERT_TRUE(ComesToCityOf({"1"}));
  KeepGladiators(0);
  ASSERT_TRUE(ComesHomeTo("StatueTutorial"));
  bool couldLeave = false;
  ASSERT_TRUE(PassUntil([&] {
    auto missions = ScreenReader::Find("missions");
    // Gathers over all rounds: a single moment in which the button lay open while the game was
    // quiet is enough to fail.
    couldLeave |= GameFSM::Instance->IsQuiet() && missions && !missions->covered;
    return TutorialHelper::Instance().IsSpeaking();
  }));
  EXPECT_FALSE(couldLeave);
}

TEST_F(TaughtCity, WhoeverClosesAWindowIsLedBackToItWithoutHearingTheStoryAgain) {
  ASSERT_TRUE(ComesToCityOf({"1"}));
  KeepGladiators(1);
  Player().statuesOwned = {{"Fighter_Statue_Wood", 1}};
  ASSERT_TRUE(ComesHomeTo("SilverStatueTutorial"));
  auto pointsAt = [](const char* name) {
    const Object* target = TutorialHelper::Instance().Target();
    // Compares only the beginning, so a name with something appended still matches.
    return target && target->name.starts_with(name);
  };
  ASSERT_TRUE(PassUntil([&] {
    if (pointsAt("openButton")) return true;
    PressWhatIsAskedFor();
    Pass(0.5);
    return false;
  })) << ScreenReader::Describe();
  QevWindow::CloseAll();
  // Straight back to the building: this loop presses nothing, so a story waiting to be pressed
  // away would hold it up.
  EXPECT_TRUE(PassUntil([&] { return pointsAt("GladiatorResidence"); })) << ScreenReader::Describe();
  EXPECT_TRUE(FollowsToTheEndOf("SilverStatueTutorial")) << ScreenReader::Describe();
}

TEST_F(TaughtCity, APressBesideABuildingButInsideItsFrameChoosesIt) {
  ASSERT_TRUE(ComesToCityOf({"1"}));
  KeepGladiators(1);
  Player().statuesOwned = {{"Fighter_Statue_Wood", 1}};
  ASSERT_TRUE(ComesHomeTo("SilverStatueTutorial"));
  const Object* target = nullptr;
  ASSERT_TRUE(PassUntil([&] {
    target = TutorialHelper::Instance().Target();
    // Stops as soon as the target is a building and leaves it unpressed, since the press below has
    // to choose it.
    if (target && target->Get<Building>()) return true;
    PressWhatIsAskedFor();
    return false;
  })) << ScreenReader::Describe();
  Pass(1);
  // The frame is drawn in by 8 on its sides, so its corner is still inside but as far from the
  // middle of the building as possible.
  const Area frame = TutorialHelper::Instance().object->Find("gate")->Get<Rect>()->OnCanvas().Inset(8);
  const vec2 corner = Ui::Get().ToPixel({frame.x, frame.y});
  Input::Get().Press(corner);
  Pass(0.1);
  Input::Get().Release(corner);
  Pass(0.1);
  const CitySelection& selection = CityManager::Instance->selection;
  ASSERT_FALSE(selection.IsIdle());
  // Something being chosen isn't enough; it must be the building that the lesson points at and not
  // a neighbour.
  EXPECT_EQ(selection.selectBuildingState.SelectedBuilding, target->Get<Building>());
  EXPECT_TRUE(FollowsToTheEndOf("SilverStatueTutorial")) << ScreenReader::Describe();
}

TEST_F(TaughtCity, WhatIsChosenInTheCityIsLetGoWhenALessonBegins) {
  ASSERT_TRUE(ComesToCityOf({"1"}));
  ASSERT_TRUE(ComesHomeTo("CustomizationTutorial"));
  // The city must be reached before the tree is chosen, while the trainer hasn't spoken yet.
  ASSERT_TRUE(ReachesCity());
  CitySelection& selection = CityManager::Instance->selection;
  CityObstacle* tree = World::Get().Find<CityObstacle>();
  selection.cityCameraBehaviour->GoTo(tree->object->Position(), 0.3f, false, 0);
  // Enters the state directly instead of pressing the tree, so the test doesn't depend on where it
  // stands on the screen.
  selection.Fsm->ChangeState(&selection.selectingObstacleState, {.obstacle = tree});
  Pass(0.3);
  // Makes sure that the button was there, or its absence below would prove nothing.
  EXPECT_TRUE(ScreenReader::Find("removeButton")) << ScreenReader::Describe();
  ASSERT_TRUE(PassUntil([] { return TutorialHelper::Instance().IsSpeaking(); }));
  EXPECT_FALSE(ScreenReader::Find("removeButton")) << "it lies under his words";
}
}  // namespace
