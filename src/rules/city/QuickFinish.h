#pragma once
#include "core/trade/Offer.h"
#include "data/tasks/Task.h"

// Work that takes its time can be over at once, for hard coins.
struct QuickFinish {
  using Task = Veltrin::TaskManaging::Task;
  // Whose trial it is finishes short work for nothing.
  static bool IsFree(float wholeLength);
  static Offer OfferFinish(const Task& task);
  // In the city it is fetched as well; elsewhere it waits for the player as if its time was up. The name is that of the
  // deed in the saves' statistics.
  static bool Finish(const std::shared_ptr<Task>& task, const std::string& deed);
};
