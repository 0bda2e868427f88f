#pragma once
#include "core/trade/Offer.h"
#include "data/gladiators/FighterData.h"
#include "data/tasks/Task.h"

// What hard coins stand in for, each part at its own price.
struct HardCost {
  using TaskList = std::vector<std::shared_ptr<Veltrin::TaskManaging::Task>>;
  int QuickCompleteCost = 0;  // a wait
  int NeededResourcesCost = 0;
  int FinishOtherTasksCost = 0;  // work that has to end first

  static int OfMissing(const Offer::Amounts& differences);                                // below 0: missing
  static std::shared_ptr<Veltrin::TaskManaging::Task> FirstToEnd(const TaskList& tasks);  // of those that run
  static int OfWork(const std::shared_ptr<Veltrin::TaskManaging::Task>& task);            // none: nothing
  Offer ToOffer() const;
};

// Whatever takes its time can be over at once, for hard coins.
struct QuickFinish {
  using Task = Veltrin::TaskManaging::Task;
  // Whose trial it is finishes short work for nothing.
  static bool IsFree(float wholeLength);
  static Offer OfferFinish(const Task& task);
  // In the city it is fetched as well; elsewhere it waits for the player as if its time was up, and so does a statue,
  // which needs a place. The name is that of the deed in the saves' statistics.
  static bool Finish(const std::shared_ptr<Task>& task, const std::string& deed);
  // What the player lacks for something else. He gets it whole, also where his stores are full, so that he can pay the
  // full price after it; whoever asked ends the work that was in the way.
  static Offer OfferMissing(const Offer::Amounts& differences, const HardCost::TaskList& inTheWay);
  static bool BuyMissing(const Offer& price, const Offer::Amounts& differences);
  // A fallen gladiator stands up wherever he is, if there is an infirmary at home, for the time that it would take.
  static Offer OfferHealing(const FighterData& fighter);
  static bool Heal(FighterData& fighter);
};
