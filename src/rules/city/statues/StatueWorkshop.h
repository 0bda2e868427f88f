#pragma once
#include "core/trade/Offer.h"
#include "data/city/BonusData.h"
#include "data/tasks/Task.h"

class Sculptor;
class SculptorStatue;

// What the sculptor works on: one statue at a time. When it is done it waits to be placed or given away for an orb.
// The saved game keeps it.
class StatueWorkshop {
 public:
  using Task = Veltrin::TaskManaging::Task;
  static Event<const SculptorStatue&> OnBegun;  // it is paid for

  static SculptorStatue* GetSculptorStatue();  // its template; none while the workshop is empty
  static std::shared_ptr<Task> GetTask();
  static bool IsStatueReady();

  static Offer OfferStatue(Sculptor& sculptor, const SculptorStatue& statue);  // the orbs that it costs apart
  static bool Build(Sculptor& sculptor, SculptorStatue& statue);               // takes it, for its orbs
  static std::shared_ptr<BonusData> GetBonus();  // drawn once the statue is ready; none before
  static std::string WhyNotPlace();              // a key, or nothing
  static void Cancel();                          // the price is given back
  static void ForgetLost();                      // cancels the work on a statue that nobody knows any more
  static void ClaimStatueWorkshop();
  static void Leave();  // it stands in the city now

 private:
  static void Empty(Veltrin::TaskManaging::Status end);
};
