#pragma once
#include "data/gladiators/FighterData.h"
#include "data/resources/QevResourcesCollection.h"
#include "data/tasks/Task.h"

class Building;
class SculptorStatue;

// What the city asks of the windows above it; the HUD plugs itself in. Where there is none, the city is never covered,
// nobody reads its messages, and what is missing is not bought.
class CityScreen {
 public:
  using TaskList = std::vector<std::shared_ptr<Veltrin::TaskManaging::Task>>;
  // What the player lacks for a building, and the work that has to end first.
  struct Need {
    std::string message;
    TaskList blockingTasks;
    std::vector<QevResourcesCollection> differences;  // below 0: missing
    bool offersVip = false;                           // who could build more at once
  };
  using Answer = std::function<void(bool paid, int hardCoins)>;

  static inline CityScreen* current = nullptr;
  virtual bool IsCovered() const = 0;           // by a window, or by what blocks the city
  virtual bool IsInterfacePressed() const = 0;  // the last press went to a control
  virtual void IgnoreClicks() = 0;              // on floating widgets, for a moment
  virtual void ShowError(const std::string& text) = 0;
  // Exactly one answer, unless the window is closed with the scene.
  virtual void AskForMissing(const Need& need, Answer answer) = 0;
  // Under a new building; without a place for it there is only the way back.
  virtual void ShowPlaceButtons(Building& building, std::function<void()> ok, std::function<void()> no) = 0;
  virtual void ClosePlaceButtons() = 0;
  // What a statue that is chosen or moved adds to a building that it reaches; off without a building: all of them go.
  virtual void ToggleBonusLabels(const SculptorStatue*, Building*, bool) {}
  // The portrait of who trains there, where it isn't seen itself; none takes it away.
  virtual void ShowTrainee(Building&, const std::shared_ptr<FighterData>&) {}

 protected:
  CityScreen() = default;
  virtual ~CityScreen() {
    if (current == this) current = nullptr;
  }
};
