/*
 * Works out what a training house or an infirmary can do for a gladiator, and in which order a
 * house lists its gladiators. A house that isn't a TrainingBuilding is treated as an infirmary
 * throughout. Of first gathers power, task and the house's answer, then settles on one state,
 * where a task running here outranks everything else. Order asks the same house again for each
 * gladiator it compares.
 */
#include "windows/gladiators/houses/HouseWork.h"

#include "core/tasks/TaskManager.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/city/gladiators/CityFighter.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/gladiators/stats/FighterStatsSetUp.h"
#include "rules/gladiators/stats/GladiatorStats.h"

namespace {
const char* ContextOf(const ActionBuilding& house) {
  return dynamic_cast<const TrainingBuilding*>(&house) ? ActionBuilding::TRAINING_BUILDING
                                                       : ActionBuilding::INFIRMARY_BUILDING;
}
// The power the fighter would have with the given training, whatever he really has. The bonus is
// read from the stats before they are set up anew with it.
int PowerWith(const FighterData& fighter, int training) {
  auto stats = GladiatorStats::Of(fighter);
  FighterStatsSetUp::StatBonus bonus = FighterStatsSetUp::GetGlobalBonus(*stats);
  // Both sides are turned into float first: 4 of 10 is 0.4, where whole numbers would give 0.
  float progress = float(training) / float(FighterSettings::Get().maxTraining);
  FighterStatsSetUp::InitializeFighterStats(*stats, fighter, fighter.GetMetaLevel(false), fighter.heroAscensionLevel,
                                            &bonus, progress);
  return stats->GetPower(false);
}
}  // namespace

HouseWork HouseWork::Of(const ActionBuilding& house, const CityFighter& gladiator) {
  using Veltrin::TaskManaging::TaskManager;
  const FighterData& fighter = *gladiator.Data;
  bool trains = dynamic_cast<const TrainingBuilding*>(&house);
  int most = FighterSettings::Get().maxTraining;
  HouseWork work;
  if (trains) work.power = PowerWith(fighter, fighter.training);
  // The gain of one more point is the difference of two full calculations: 1230 with it and 1200
  // without make 30. At the maximum it stays 0, and an infirmary leaves both numbers at 0.
  if (trains && fighter.training < most) work.extraPower = PowerWith(fighter, fighter.training + 1) - work.power;

  work.task = TaskManager::Instance->GetFirstActiveTask(&gladiator, trains ? TaskTypes::TRAINING : TaskTypes::HEALING);
  // Training waits while he learns his next level.
  if (work.task && work.task->status == Veltrin::TaskManaging::Status::PAUSED) work.task = nullptr;
  auto answer = house.CanDoAction(gladiator, ContextOf(house), false);
  // A fully trained gladiator is Done only if the house would take him; otherwise he ends up
  // Refused with its reason. In an infirmary, good health alone decides.
  bool isDone = trains ? answer.canDoAction && fighter.training >= most : fighter.IsHealed();
  // The task may belong to another house. It then stays in work.task without making the state
  // Running, so callers should use the task only together with that state.
  if (work.task && work.task->sourceId == house.GetId()) {
    work.state = State::Running;
  } else if (isDone) {
    work.state = State::Done;
  } else if (answer.canDoAction) {
    work.state = State::Ready;
    auto action = house.GetAction(gladiator, ContextOf(house));
    work.cost = action.cost;
    work.seconds = action.seconds;
  } else {
    work.refusal = answer.errorMsg;
  }
  return work;
}

std::vector<CityFighter*> HouseWork::Order(const ActionBuilding& house, std::vector<CityFighter*> gladiators) {
  auto* school = dynamic_cast<const TrainingBuilding*>(&house);
  if (!school) {
    // The lowest health comes first; equals keep their order.
    std::ranges::stable_sort(gladiators, {}, &CityFighter::GetHealthProgress);
    return gladiators;
  }
  auto canRise = [](const CityFighter& one) { return FighterLevels::HasEnoughExperience(*one.Data); };
  auto canTrain = [&](const CityFighter& one) {
    return house.CanDoAction(one, ActionBuilding::TRAINING_BUILDING, false).canDoAction;
  };
  // Those who can rise go first, then those who can train. Let A be able to rise but not to train,
  // and B to train but not to rise: A goes before B by the first rule, and B before A by the
  // second.
  auto goesBefore = [&](const CityFighter& one, const CityFighter& other) {
    return canRise(one) ? !canRise(other) : canTrain(one) && !canTrain(other);
  };
  // Of two, each may go before the other: no sort takes that. The one who stood behind then goes first.
  auto begin = gladiators.begin();
  // Only gladiators of the school's own type are sorted. The others follow behind, and partition
  // doesn't promise to keep the order within either part.
  auto others = std::partition(begin, gladiators.end(), [&](auto* one) { return one->Data->type == school->type; });
  // Each one in turn is carried forward past neighbours he goes before. With A and B from above
  // standing as A, B, the pass compares B with A, swaps them and leaves B, A. The loops have fixed
  // ends, so they finish even though the rule contradicts itself.
  for (auto next = begin; next != others; ++next)
    for (auto at = next; at != begin; --at)
      if (goesBefore(**at, **(at - 1))) std::iter_swap(at, at - 1);
  return gladiators;
}
