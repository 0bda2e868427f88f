/*
 * Follows gladiators through the city: healing, training, new levels, forgetting and hiring.
 * DoAction checks with CanDoAction, takes the money and starts a task for the gladiator. Healing
 * ends by itself, while training and new levels wait until the task's status is changed, as when
 * the player fetches somebody. Tests therefore move the clock first and then set the status by
 * hand.
 */
#include "rules/city/buildings/Infirmary.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/city/people/FighterCityController.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/levels/TrainingLossTimes.h"
#include "support/in_city.h"

namespace {
using Veltrin::TaskManaging::Status;

class GladiatorsAtHome : public InCity {
 protected:
  // A gladiator of the given class and level, added to the city under his name, which is also his
  // id. A meta level of 0 is the lowest.
  CityFighter& Hire(const std::string& name, FighterTypes type = FighterTypes::SWORD_SHIELD, int metaLevel = 0) {
    auto data = std::make_shared<FighterData>(FighterLevels::GetLevelDataFromMetaLevel(metaLevel));
    data->id = data->name = name;
    data->type = type;
    data->cityPrefab = "Normal_1_SS_City";
    return *city->gladiators.AddGladiator(data, true);
  }
  // Gives just the experience that the next level asks for. The level itself has to be earned in
  // the house.
  static void EarnLevel(CityFighter& fighter) {
    fighter.Data->totalExperience = FighterLevels::GetTotalExpToNextLevel(*fighter.Data);
  }
  template <class House>
  House& BuildHouse(const std::string& name, vec3 at = vec3(10, 0, 10)) {
    // Filled up before building. What the building costs is gone afterwards, so tests that need a
    // known sum set it again.
    Rich();
    return dynamic_cast<House&>(*Build(name, at));
  }
  CityFighter& PutToBed() {
    auto& infirmary = BuildHouse<Infirmary>("Infirmary");
    CityFighter& hurt = Hire("Hurt");
    hurt.Data->normalizedHealth = 0;
    // The infirmary has just been paid for, so the stores are filled again before the healing is.
    Rich();
    EXPECT_TRUE(infirmary.DoAction(hurt, ActionBuilding::INFIRMARY_BUILDING));
    return hurt;
  }
  FighterManager& rules = FighterManager::Instance();
};

TEST_F(GladiatorsAtHome, WoundsHealForMoneyAndTimeAndNobodyHasToFetchWhoIsWell) {
  auto& infirmary = BuildHouse<Infirmary>("Infirmary");
  CityFighter &hurt = Hire("Hurt"), &other = Hire("Other");
  hurt.Data->normalizedHealth = 0.25f;
  other.Data->normalizedHealth = 0.99f;
  // Asked for while she is still hurt, as the price depends on her wounds.
  int cost = infirmary.GetHealingCost(*hurt.Data).quantity;
  EXPECT_EQ(infirmary.GetHealingCost(*other.Data).quantity, 5) << "the least that is asked for";
  Give(R::GOLD, 100);
  EXPECT_TRUE(infirmary.DoAction(hurt, ActionBuilding::INFIRMARY_BUILDING));
  EXPECT_EQ(Held(R::GOLD), 100 - cost);
  EXPECT_FALSE(infirmary.DoAction(hurt, ActionBuilding::INFIRMARY_BUILDING)) << "she lies there already";
  // Begins at 1 because the first patient already has a bed. The loop fills the others, so that
  // the next one is refused for want of room.
  for (int bed = 1; bed < infirmary.GetMaxGladiatorsHealing(); ++bed) {
    CityFighter& neighbour = Hire("In bed " + std::to_string(bed));
    neighbour.Data->normalizedHealth = 0.5f;
    Rich();
    ASSERT_TRUE(infirmary.DoAction(neighbour, ActionBuilding::INFIRMARY_BUILDING));
  }
  EXPECT_EQ(infirmary.CanDoAction(other, "", false).errorKey, "_UPGRADE_INFIRMARY_TO_HEAL_MORE_GLADIATORS");
  // No status is set here: the patient gets up on her own when the time is over.
  Pass(infirmary.GetHealingTime(*hurt.Data) + 1);
  EXPECT_TRUE(hurt.IsHealed());
  EXPECT_TRUE(hurt.IsIdle());
  // One less than the least price of 5. Beds are free again, so money is the one thing missing.
  Give(R::GOLD, 4);
  EXPECT_FALSE(infirmary.DoAction(other, ActionBuilding::INFIRMARY_BUILDING));
  EXPECT_EQ(Held(R::GOLD), 4) << "who can't pay loses nothing";
}

TEST_F(GladiatorsAtHome, PatronsHealInHalfTheTimeButWhoLiesInBedAsLongAsBefore) {
  CityFighter& hurt = PutToBed();
  // Keeps the task itself, whose length was fixed when it began. Later bonuses count for whoever
  // comes next.
  auto healing = hurt.GetCurrentTask();
  double seconds = healing->lengthInSeconds;
  game->SetImVIP(true);
  EXPECT_EQ(healing->lengthInSeconds, seconds);
  auto* infirmary = dynamic_cast<Infirmary*>(city->entities.FindBuilding(UniqueBuildingTypes::INFIRMARY));
  // Her health has not changed yet, so the new time can be compared directly with the old one.
  EXPECT_FLOAT_EQ(infirmary->GetHealingTime(*hurt.Data), float(seconds) * GameData::VIP_HEALING_TIME_BONUS);
}

TEST_F(GladiatorsAtHome, AHouseTrainsItsOwnClassUpToItsLevel) {
  auto& house = BuildHouse<TrainingBuilding>("TrainingOneHand");
  int highest = house.GetMaxGladiatorLevel();
  // Meta levels count from 0, so highest - 1 is the last one accepted. The spearman is also too
  // good for the house, and the answer shows that the class is checked before the level.
  const struct {
    const char* what;
    FighterTypes type;
    int metaLevel;
    const char* refusal;
  } CASES[] = {
      {"one of ours", FighterTypes::SWORD_SHIELD, 0, ""},
      {"of the last level", FighterTypes::SWORD_SHIELD, highest - 1, ""},
      {"too good for us", FighterTypes::SWORD_SHIELD, highest, "UPGRADE_TRAINING_TO_TRAIN"},
      {"with a spear", FighterTypes::SPEAR, highest, "GLADIATOR_TYPE_TRAINING"},
  };
  for (auto& c : CASES)
    EXPECT_EQ(house.CanDoAction(Hire(c.what, c.type, c.metaLevel), "", false).errorKey, c.refusal) << c.what;
  // A house still under construction trains nobody, not even a beginner.
  house.BuildingData->level = 0;
  EXPECT_EQ(house.CanDoAction(Hire("too early"), "", false).errorKey, "UPGRADE_TRAINING_TO_TRAIN");
}

TEST_F(GladiatorsAtHome, WhoTrainsIsSeenBeforeTheHouse) {
  auto& house = BuildHouse<TrainingBuilding>("TrainingOneHand");
  auto& view = *house.Get<FighterCityController>();
  CityFighter& pupil = Hire("Pupil");
  pupil.Data->visualPrefab = "Normal_Visual_0";
  // The view follows the tasks on its next turn, not in the moment of the change. That is why a
  // Pass(0) comes before each look.
  Pass(0);
  EXPECT_FALSE(view.GetShown());
  Rich();
  ASSERT_TRUE(house.DoAction(pupil, ActionBuilding::TRAINING_BUILDING));
  Pass(0);
  EXPECT_EQ(view.GetShown(), pupil.Data);
  tasks.GetActiveTasksFromSource(&house, TaskTypes::TRAINING).front()->ChangeStatus(Status::CANCELLED, true);
  Pass(0);
  EXPECT_FALSE(view.GetShown());
}

TEST_F(GladiatorsAtHome, TrainingGivesAPointWhenTheGladiatorIsFetched) {
  auto& house = BuildHouse<TrainingBuilding>("TrainingOneHand");
  CityFighter& pupil = Hire("Pupil");
  ASSERT_TRUE(house.DoAction(pupil, ActionBuilding::TRAINING_BUILDING));
  // One pupil at a time: the house is taken until the first has been fetched.
  EXPECT_EQ(house.CanDoAction(Hire("Next"), "", false).errorKey, "WAIT_TO_TRAIN");
  Pass(house.GetTrainingTime(pupil) + 1);
  EXPECT_EQ(pupil.Data->training, 0) << "waits to be fetched";
  // The point is given with the change of status, and from then on the date for losing it again
  // runs.
  pupil.GetCurrentTask()->ChangeStatus(Status::COMPLETED, true);
  EXPECT_EQ(pupil.Data->training, 1);
  EXPECT_TRUE(pupil.IsIdle());
  EXPECT_TRUE(pupil.Data->HasTrainingLost()) << "and begins to forget";
}

TEST_F(GladiatorsAtHome, WhoRoseBesideAPupilTrainsWhenThatOneIsDone) {
  auto& house = BuildHouse<TrainingBuilding>("TrainingOneHand");
  CityFighter &pupil = Hire("Pupil"), &riser = Hire("Riser");
  ASSERT_TRUE(house.DoAction(pupil, ActionBuilding::TRAINING_BUILDING));
  EarnLevel(riser);
  Rich();
  ASSERT_TRUE(house.DoAction(riser, ActionBuilding::PROMOTE_WINDOW)) << "a new level waits for nobody";
  // Two are busy at the house, and the one who rises is shown before the one who trains.
  EXPECT_EQ(house.Get<FighterCityController>()->GetShown(), riser.Data);
  riser.GetCurrentTask()->ChangeStatus(Status::QUICK_COMPLETED, true);
  int gold = Held(R::GOLD);
  // The pupil still has the place for training, so this is refused, and nothing may be paid for
  // it.
  EXPECT_FALSE(house.DoAction(riser, ActionBuilding::TRAINING_BUILDING));
  EXPECT_EQ(Held(R::GOLD), gold);
  pupil.GetCurrentTask()->ChangeStatus(Status::QUICK_COMPLETED, true);
  EXPECT_TRUE(house.DoAction(riser, ActionBuilding::TRAINING_BUILDING));
}

TEST_F(GladiatorsAtHome, ANewLevelBreaksOffTrainingWhichThenGoesOn) {
  auto& house = BuildHouse<TrainingBuilding>("TrainingOneHand");
  CityFighter& pupil = Hire("Pupil");
  ASSERT_TRUE(house.DoAction(pupil, ActionBuilding::TRAINING_BUILDING));
  auto training = pupil.GetCurrentTask();
  Pass(training->lengthInSeconds / 2);
  EarnLevel(pupil);
  ASSERT_TRUE(house.DoAction(pupil, ActionBuilding::PROMOTE_WINDOW));
  // The training is put on hold and not cancelled, so the same task can go on later.
  EXPECT_EQ(training->status, Status::PAUSED);
  EXPECT_EQ(game->GetFighterCurrentTask(*pupil.Data), TaskTypes::LEVELING_UP) << "what his page says";
  auto lesson = tasks.GetFirstActiveTask(&pupil, TaskTypes::LEVELING_UP);
  ASSERT_TRUE(lesson);
  int gold = Held(R::GOLD);
  // The call may be refused or do nothing, but it must not take gold a second time.
  EXPECT_FALSE(house.DoAction(pupil, ActionBuilding::PROMOTE_WINDOW) && Held(R::GOLD) < gold) << "it is paid once";
  Pass(lesson->lengthInSeconds + 1);
  lesson->ChangeStatus(Status::COMPLETED, true);
  EXPECT_EQ(pupil.Data->lvlData.metaLvl, 1);
  EXPECT_EQ(training->status, Status::PROGRESS);
  // Half was done before the break. The time of the lesson does not count towards the training.
  EXPECT_NEAR(training->GetProgress(), 0.5f, 0.1f);
}

TEST_F(GladiatorsAtHome, WorkGoesOnWhileTheGameIsClosed) {
  auto& house = BuildHouse<TrainingBuilding>("TrainingOneHand");
  CityFighter& pupil = Hire("Pupil");
  ASSERT_TRUE(house.DoAction(pupil, ActionBuilding::TRAINING_BUILDING));
  double time = pupil.GetCurrentTask()->lengthInSeconds;
  Restart();
  // The gladiator is a new object after the restart, so he is looked up by name, together with his
  // task.
  CityFighter* again = city->gladiators.FindGladiator("Pupil");
  ASSERT_TRUE(again && again->GetCurrentTask());
  Pass(time + 1);
  again->GetCurrentTask()->ChangeStatus(Status::COMPLETED, true);
  EXPECT_EQ(again->Data->training, 1);
}

TEST_F(GladiatorsAtHome, TrainingIsForgottenPointByPoint) {
  CityFighter& idle = Hire("Idle");
  auto next = [&](int training) { return double(TrainingLossTimes::GetLossTime(0, training)); };
  idle.Data->training = 3;
  // The argument is how long the loss has been overdue. The first point goes at once, the second
  // after next(2), and the 100 seconds left over are taken off the wait for the last one.
  idle.DecreaseTraining(next(2) + 100);
  EXPECT_EQ(idle.Data->training, 1) << "two have fallen due";
  EXPECT_NEAR(idle.GetTrainingLostReaiminngSeconds(), next(1) - 100, 1);
  idle.DecreaseTraining(0);
  // With no points left there is nothing to forget, so the date goes as well.
  EXPECT_EQ(idle.Data->training, 0);
  EXPECT_FALSE(idle.Data->HasTrainingLost());

  idle.Data->training = 2;
  // Enough frames for the gladiator to look at his training. Without a date he must leave it
  // alone.
  for (int i = 0; i < 70; ++i) world.Frame(STAGE_STEP);
  EXPECT_FALSE(idle.Data->HasTrainingLost()) << "whoever has no date, as after a booster, keeps his training";
  idle.Initialize(idle.Data);
  EXPECT_TRUE(idle.Data->HasTrainingLost()) << "until he comes home again";

  // Two years overdue would cost both points. Such a date is replaced by a new one ahead, and
  // nothing is lost.
  idle.Data->SetTrainingLostDate(now.AddSeconds(-2 * CityFighter::SECONDS_IN_A_YEAR));
  for (int i = 0; i < 70; ++i) world.Frame(STAGE_STEP);
  EXPECT_EQ(idle.Data->training, 2) << "a date so far back is a mistake";
  EXPECT_GT(idle.GetTrainingLostReaiminngSeconds(), 0);
}

TEST_F(GladiatorsAtHome, BedsAreCountedWithoutHeroes) {
  // He is there from the start and takes no bed, so the first refusal asks for a residence and not
  // for a larger one.
  Hire("Hero", FighterTypes::HERO);
  EXPECT_EQ(city->gladiators.CanHireFighter(), "NEED_GLADIATOR_RESIDENCE_ERROR");
  BuildHouse<Building>("GladiatorResidence");
  // Hires until the city says no. The limit of 50 keeps the loop from running on if that never
  // happens.
  int hired = 0;
  while (city->gladiators.CanHireFighter().empty() && hired < 50) Hire("No " + std::to_string(++hired));
  EXPECT_EQ(city->gladiators.CanHireFighter(), "NEED_TO_UPGRADE_GLADIATOR_RESIDENCE_ERROR");
  EXPECT_EQ(int(city->gladiators.GetAllGladiators().size()), hired);
  city->gladiators.SellGladiator(*city->gladiators.FindGladiator("No 1"), true);
  EXPECT_EQ(city->gladiators.CanHireFighter(), "");
  // One was sold, but the hero is among the fighters as well, so the number is the same as that of
  // those hired.
  EXPECT_EQ(game->fighters.size(), size_t(hired));
}
}  // namespace
