/*
 * Puts the city's houses to work and compares what the open windows show with what HouseWork, the
 * city and the fighters' own data say. The fixture builds a house, hires fighters, pays for them
 * and starts training or a level; a test then ends that work by changing the task's status or by
 * moving the clock. Time has to pass in between, because windows and the signs above a house take
 * up a change only as the game runs. Several tests differ just in what is open when the work ends,
 * for that decides whether the result is fetched at once, celebrated later or left waiting.
 */
#include "at_gladiators.h"
#include "core/tasks/TaskManager.h"
#include "rules/city/buildings/Infirmary.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/gladiators/stats/GladiatorStats.h"
#include "windows/city/BuildingActions.h"
#include "windows/city/HarvestIcon.h"
#include "windows/common/floats/QevProgressBar.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/fighter/GladiatorPage.h"
#include "windows/gladiators/houses/HouseWork.h"

namespace {
using Work = HouseWork::State;

class HousesTest : public AtGladiators {
 protected:
  // Works just for fighters whom the city already has, because the pointer from Find is
  // dereferenced unchecked.
  static CityFighter& AtHome(const Gladiator& fighter) { return *GladiatorCity::Get().Find(*fighter); }
  // Both learn the third level, in one house.
  void TwoLearn() {
    // The house, both fighters and the gold have to be there before the first level starts. A
    // failed ASSERT in here leaves this helper alone, not the test that called it.
    Building& house = BuildHouse("TrainingOneHand", 5);
    varro = Own(FighterTypes::SWORD_SHIELD, "Varro", 1), titus = Own(FighterTypes::SWORD_SHIELD, "Titus", 1);
    Give(ResourceTypes::GOLD, 100'000);
    for (auto& fighter : {varro, titus}) {
      ReadyForNextLevel(*fighter);
      ASSERT_TRUE(GladiatorCity::Get().StartLevelingUp(fighter));
    }
    // OpenTraining answers with the reason for its refusal, and an empty text would mean that the
    // window has opened.
    EXPECT_NE(GladiatorCity::Get().OpenTraining(varro), "") << "he is busy";
    OpenSpecialBuildingWindow(house);
  }
  // Nobody has fetched him yet.
  Building& VarroHasTrained() {
    // This returns a reference, and ASSERT works just in functions that return void, hence EXPECT
    // throughout. Training must start before the clock moves, so that the 24 hours count towards
    // it.
    auto& house = dynamic_cast<TrainingBuilding&>(BuildHouse("TrainingOneHand", 5));
    varro = Own(FighterTypes::SWORD_SHIELD, "Varro", 1), titus = Own(FighterTypes::SWORD_SHIELD, "Titus", 1);
    Give(ResourceTypes::GOLD, 100'000);
    EXPECT_TRUE(house.DoAction(AtHome(varro), ActionBuilding::TRAINING_BUILDING));
    EXPECT_EQ(Do("clock +24h"), "");
    EXPECT_TRUE(ReachesCity());
    // The callers measure and press what hangs above the house, so the camera is brought there and
    // given a second to arrive.
    CameraBehaviour::Instance->GoTo(house.object->Position(), 0.5f, false, 0);
    Pass(1);
    return house;
  }
  // The second at the end lets the signs above the house follow the new task before a test looks
  // at them.
  void Learns(const Gladiator& pupil) {
    ReadyForNextLevel(*pupil);
    EXPECT_TRUE(GladiatorCity::Get().StartLevelingUp(pupil));
    Pass(1);
  }
  // The sum tells how many of the two levels have been granted, whoever was first: it starts at 1
  // + 1 = 2, is 3 after one celebration and 4 after both.
  int Levels() const { return varro->lvlData.metaLvl + titus->lvlData.metaLvl; }
  Gladiator varro, titus;
};

TEST_F(HousesTest, ThePlayerHealsInTheInfirmary) {
  auto& infirmary = dynamic_cast<Infirmary&>(BuildHouse("Infirmary"));
  auto hurt = Own(FighterTypes::SPEAR, "Livia"), well = Own(FighterTypes::SPEAR, "Marcus");
  // Full health is 1, so half of it makes her a patient, while the other fighter, left as he came,
  // counts as done.
  hurt->normalizedHealth = 0.5f;
  Give(ResourceTypes::GOLD, 100);
  EXPECT_EQ(HouseWork::Of(infirmary, AtHome(hurt)).state, Work::Ready);
  EXPECT_EQ(HouseWork::Of(infirmary, AtHome(well)).state, Work::Done);
  EXPECT_EQ(GladiatorCity::Get().OpenInfirmary(hurt), "");
  Pass(0.6);
  EXPECT_TRUE(Sees("Beds taken: 0/2"));
  // Health changes here behind the open window, without any event from the test. The button has to
  // follow within a tenth of a second, first to refuse and then, hurt again, to allow the press.
  hurt->normalizedHealth = 1;
  Pass(0.1);
  EXPECT_FALSE(CanPress("Heal")) << "a potion has healed him meanwhile";
  hurt->normalizedHealth = 0.5f;
  Pass(0.1);
  Press("Heal");
  EXPECT_TRUE(Sees("Beds taken: 1/2"));
  // The price itself is left open: it is enough that some of the 100 gold is gone.
  EXPECT_LT(Held(ResourceTypes::GOLD), 100);
  // Asked for again after the press, because the answer from before it was Ready and came before
  // the healing had begun.
  auto work = HouseWork::Of(infirmary, AtHome(hurt));
  ASSERT_EQ(work.state, Work::Running);
  // Ends the healing at once instead of waiting for it. Health and the free bed must both follow
  // from the task's end.
  work.task->ChangeStatus(Veltrin::TaskManaging::Status::QUICK_COMPLETED, true);
  Pass(0.2);
  EXPECT_EQ(hurt->normalizedHealth, 1);
  EXPECT_TRUE(Sees("Beds taken: 0/2"));
}

// What he has learnt fades meanwhile, but that is no reason.
TEST_F(HousesTest, WhoCantTrainNowIsToldWhy) {
  BuildHouse("TrainingOneHand");
  Give(ResourceTypes::GOLD, 100'000);
  auto busy = Own(FighterTypes::SWORD_SHIELD, "Varro", 1), strong = Own(FighterTypes::SWORD_SHIELD, "Titus", 25);
  for (auto& fighter : {busy, strong}) {
    ReadyForNextLevel(*fighter);
    // Both have trained and are losing it again, which could give the page another thing to say.
    // The reason that keeps them from training must win.
    fighter->training = 5;
    FighterLevels::SetTrainingLost(*fighter, 5000.0f);
  }
  ASSERT_TRUE(GladiatorCity::Get().StartLevelingUp(busy));
  // Just the beginning is compared, so the text may go on with details after the reason.
  for (auto& [fighter, reason] : {std::pair{busy, "This gladiator is busy."}, {strong, "Upgrade the Shield Yard"}}) {
    auto stats = GladiatorStats::Of(*fighter);
    EXPECT_TRUE(GladiatorPage::Of(*fighter, *stats).noTraining.starts_with(reason)) << fighter->name;
  }
}

TEST_F(HousesTest, WhoComesFromAGladiatorsPageMeetsHimFirst) {
  auto& infirmary = dynamic_cast<Infirmary&>(BuildHouse("Infirmary"));
  Gladiator hurt;
  // Health runs from 0.1 to 0.8 and the one we come for is the fifth, at 0.5. He is neither first
  // nor last by health or by arrival, so no plain order would put him in front by chance.
  for (int i = 1; i < 9; ++i) {
    auto fighter = Own(FighterTypes::SPEAR, "Livia " + std::to_string(i));
    fighter->normalizedHealth = 0.1f * float(i);
    AtHome(fighter);
    if (i == 5) hurt = fighter;
  }
  Give(ResourceTypes::GOLD, 1000);
  EXPECT_EQ(GladiatorCity::Get().OpenInfirmary(hurt), "");
  Pass(0.6);
  // The press names a button and no fighter. It reaches the right one just because the window puts
  // him where the press lands.
  Press("Heal");
  EXPECT_EQ(HouseWork::Of(infirmary, AtHome(hurt)).state, Work::Running);
}

TEST_F(HousesTest, WhoLooksAtTheListOfGladiatorsSeesThatOneIsHealed) {
  BuildHouse("Infirmary");
  auto hurt = Own(FighterTypes::SPEAR, "Livia");
  hurt->normalizedHealth = 0.5f;
  Give(ResourceTypes::GOLD, 100);
  AtHome(hurt);
  EXPECT_EQ(GladiatorCity::Get().OpenInfirmary(hurt), "");
  Pass(0.6);
  Press("Heal");
  // The infirmary's window has to go first, so that the word looked for next comes from the list
  // of gladiators.
  Press("close");
  Press("gladiators");
  EXPECT_TRUE(Sees("Healing"));
  FinishWork(*hurt);
  Pass(0.2);
  EXPECT_FALSE(Sees("Healing"));
}

TEST_F(HousesTest, WhoJoinsBehindAnotherWindowIsListedWhenThePlayerIsBack) {
  BuildHouse("Infirmary");
  auto livia = Own(FighterTypes::SPEAR, "Livia");
  EXPECT_EQ(GladiatorCity::Get().OpenInfirmary(livia), "");
  Pass(0.6);
  auto& page = QevWindow::Of<FighterWindow>();
  page.OpenWithOwnedFighter(livia);
  Pass(1);
  // Marcus arrives while the page covers the infirmary, which was filled before he existed. Once
  // the page is closed, the list has to take him in without being opened anew.
  AtHome(Own(FighterTypes::SPEAR, "Marcus"));
  page.Close(true);
  EXPECT_TRUE(PassUntil([] { return Sees("Marcus"); }));
}

TEST_F(HousesTest, AHouseTellsHowMuchFasterItWorks) {
  BuildHouse("Infirmary");
  EXPECT_EQ(GladiatorCity::Get().OpenInfirmary(Own(FighterTypes::SPEAR, "Livia")), "");
  Pass(0.6);
  // Checked before the change as well, since otherwise a bonus that is always shown would pass.
  // The window stays open throughout and has to notice the new status by itself.
  EXPECT_FALSE(Sees("+50% bonus"));
  Data().SetImVIP(true);  // a slow store
  Pass(0.1);
  EXPECT_TRUE(Sees("+50% bonus"));
}

TEST_F(HousesTest, AHouseListsItsOwnClassFirstAndThoseWhoCanRise) {
  auto& house = dynamic_cast<TrainingBuilding&>(BuildHouse("TrainingOneHand"));
  auto other = Own(FighterTypes::SPEAR, "Other"), plain = Own(FighterTypes::SWORD_SHIELD, "Plain"),
       ready = Own(FighterTypes::SWORD_SHIELD, "Ready");
  ReadyForNextLevel(*ready);
  // They go in exactly the wrong way round: a spear fighter, then one of the house's own class,
  // then one of that class who can rise. The expected order is the reverse, so a sort that does
  // nothing fails.
  auto order = HouseWork::Order(house, {&AtHome(other), &AtHome(plain), &AtHome(ready)});
  EXPECT_EQ(order, (std::vector<CityFighter*>{&AtHome(ready), &AtHome(plain), &AtHome(other)}));
  EXPECT_FALSE(HouseWork::Of(house, AtHome(other)).refusal.empty());
  EXPECT_GT(HouseWork::Of(house, AtHome(plain)).extraPower, 0);
}

TEST_F(HousesTest, WhoHasTrainedWaitsToBeFetchedAndFreesThePlace) {
  using Veltrin::TaskManaging::Status;
  auto& house = dynamic_cast<TrainingBuilding&>(BuildHouse("TrainingOneHand"));
  auto first = Own(FighterTypes::SWORD_SHIELD, "First"), second = Own(FighterTypes::SWORD_SHIELD, "Second");
  Give(ResourceTypes::GOLD, 100000);
  ASSERT_TRUE(house.DoAction(AtHome(first), ActionBuilding::TRAINING_BUILDING));
  // Training is over in this status, but not yet credited: the fighter's count stays at 0 and his
  // place stays taken until somebody fetches him. That is why the second fighter is refused below.
  AtHome(first).GetCurrentTask()->ChangeStatus(Status::WAITING_MANUAL_COMPLETE, true);
  QevWindow::Of<FighterWindow>().OpenWithOwnedFighter(first);
  Pass(1.5);
  EXPECT_TRUE(Sees("Done: waiting at the building"));
  QevWindow::CloseAll();
  OpenSpecialBuildingWindow(house);
  Pass(0.3);
  EXPECT_EQ(first->training, 0);
  EXPECT_EQ(HouseWork::Of(house, AtHome(second)).state, Work::Refused);
  // Fetching does two things at once: it credits the training and frees the place for the next.
  Press("hardButton");
  EXPECT_EQ(first->training, 1) << "he is fetched for nothing";
  ASSERT_EQ(HouseWork::Of(house, AtHome(second)).state, Work::Ready);

  ASSERT_TRUE(house.DoAction(AtHome(second), ActionBuilding::TRAINING_BUILDING));
  QevWindow::CloseAll();
  // The window must be open before the clock moves. Whoever finishes in front of it is fetched
  // without a press, unlike the first fighter, who ended while it was closed.
  OpenSpecialBuildingWindow(house);
  DeviceClock::Advance(TimeSpan::Hours(24));
  Pass(2);
  EXPECT_EQ(second->training, 1) << "whose time ends before the player's eyes is fetched by that";
}

TEST_F(HousesTest, EachLevelThatEndedBehindAGladiatorsPageIsCelebrated) {
  TwoLearn();
  auto& page = QevWindow::Of<FighterWindow>();
  // The page covers the house while both levels end, so no celebration can be seen yet.
  page.OpenWithOwnedFighter(varro);
  EXPECT_EQ(Do("clock +24h"), "");
  Pass(1);
  // Closing the page brings up one celebration, and closing it again brings up the next. The sum
  // of levels goes from 2 to 3 to 4, so the second level isn't granted before its own celebration.
  for (int levels : {3, 4}) {
    page.Close(true);
    EXPECT_TRUE(PassUntil([] { return Sees("levelUptext"); }));
    EXPECT_EQ(Levels(), levels) << "one after the other";
  }
}

TEST_F(HousesTest, LevelsThatEndTogetherBeforeThePlayersEyesAreCelebratedOneByOne) {
  TwoLearn();
  // Here the house's window is in front when the time runs out, so the first celebration comes
  // unasked. Closing therefore stands at the end of the loop and not at its start.
  Pass(1);
  EXPECT_EQ(Do("clock +24h"), "");
  for (int levels : {3, 4}) {
    EXPECT_TRUE(PassUntil([] { return Sees("levelUptext"); }));
    EXPECT_EQ(Levels(), levels);
    QevWindow::Of<FighterWindow>().Close(true);
  }
}

TEST_F(HousesTest, AHouseShowsTheLevelForWhichTrainingWaitsAndThenTheTraining) {
  using Veltrin::TaskManaging::Status;
  auto& house = dynamic_cast<TrainingBuilding&>(BuildHouse("TrainingOneHand", 5));
  auto pupil = Own(FighterTypes::SWORD_SHIELD, "Varro", 1);
  Give(ResourceTypes::GOLD, 100'000);
  // Training starts first and the level is laid on top of it for the same fighter, which makes the
  // training rest until the level is done.
  ASSERT_TRUE(house.DoAction(AtHome(pupil), ActionBuilding::TRAINING_BUILDING));
  ReadyForNextLevel(*pupil);
  ASSERT_TRUE(GladiatorCity::Get().StartLevelingUp(pupil));
  // Looks the bar up afresh at each call, since its task changes between the two. Without a bar,
  // or with one that has nothing to show, it gives NONE, which matches neither expectation.
  auto shown = [&] {
    auto* bar = QevProgressBar::EntityHasAProgressBar(house);
    return bar && bar->HasAnActiveTask() ? bar->GetSelectedTask()->type : TaskTypes::NONE;
  };
  EXPECT_EQ(shown(), TaskTypes::LEVELING_UP);
  EXPECT_EQ(HouseWork::Of(house, AtHome(pupil)).state, Work::Refused) << "a clock that stands still";
  // With the level gone the training is taken up again by itself; nothing here restarts it.
  GladiatorTasks::Find(*pupil, TaskTypes::LEVELING_UP)->ChangeStatus(Status::QUICK_COMPLETED, true);
  EXPECT_EQ(shown(), TaskTypes::TRAINING);
  EXPECT_EQ(HouseWork::Of(house, AtHome(pupil)).state, Work::Running);
}

TEST_F(HousesTest, WhoHasTrainedIsFetchedAboveTheBarOfWhoLearns) {
  Building& house = VarroHasTrained();
  Learns(titus);
  auto* bar = QevProgressBar::EntityHasAProgressBar(house);
  ASSERT_TRUE(bar && bar->object->IsActive());
  auto* done = ManualTaskIcon::GetManualTaskIcon(house);
  // On the canvas y grows downwards, so a bottom edge smaller than the bar's y means that the icon
  // lies wholly above the bar and neither hides the other.
  EXPECT_LT(done->Get<Rect>()->OnCanvas().Bottom(), bar->Get<Rect>()->OnCanvas().y);
  Press(done->object->name);
  EXPECT_EQ(varro->training, 1);
}

TEST_F(HousesTest, TrainingThatRestsForALevelAsksForNoTap) {
  Building& house = VarroHasTrained();
  auto* done = ManualTaskIcon::GetManualTaskIcon(house);
  EXPECT_TRUE(done->object->IsActive());
  // The level goes to the very fighter whose training waits to be fetched, not to another as in
  // the test before. His icon must then disappear, as there is nothing to tap for.
  Learns(varro);
  EXPECT_FALSE(done->object->IsActive());
}

TEST_F(HousesTest, AVisitorSeesThatHisHostsGladiatorsAreAtWork) {
  auto host = std::make_shared<GameData>();
  auto pupil = std::make_shared<FighterData>();
  auto lesson = std::make_shared<Veltrin::TaskManaging::Task>();
  lesson->type = TaskTypes::LEVELING_UP;
  lesson->targetId = pupil->id;
  // The task is put into the host's game alone. The player's own game knows nothing of it, so the
  // same fighter rests until the player becomes a visitor.
  host->taskSaveGame.activeTasks["lesson"] = lesson;
  EXPECT_EQ(GladiatorStatus::Of(*pupil).key, "STATUS_RESTING");
  CurrentGame::isSpectator = true;
  CurrentGame::hostGame = host;
  std::string seen = GladiatorStatus::Of(*pupil).key;
  // Both values are static and would reach into later tests. The answer is kept in a variable so
  // that they are put back before it is checked.
  CurrentGame::isSpectator = false;
  CurrentGame::hostGame = nullptr;
  EXPECT_NE(seen, "STATUS_RESTING");
}

TEST_F(HousesTest, BedsComeFromTheResidence) {
  GladiatorCity& city = GladiatorCity::Get();
  // The answer is the key of an error text, and an empty one means that hiring is allowed.
  EXPECT_EQ(city.CanHireFighter(), "NEED_GLADIATOR_RESIDENCE_ERROR");
  BuildHouse("GladiatorResidence");
  EXPECT_EQ(city.CanHireFighter(), "");
  // The first level already gives all the beds allowed now, and higher levels must still have more
  // to offer.
  EXPECT_GT(city.GetMaxCapacity(), city.GetMaxGladiatorsAllowed());
  EXPECT_EQ(city.GetMinLevelForCapacity(city.GetMaxGladiatorsAllowed()), 1);
}
}  // namespace
