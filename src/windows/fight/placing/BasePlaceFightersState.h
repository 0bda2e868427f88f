#pragma once
#include "data/player/RosterRecords.h"
#include "windows/fight/HudState.h"

class AbstractFighter;
class PlacementPanel;

namespace HudStates {

// The player chooses gladiators and puts them onto the arena.
class BasePlaceFightersState : public HudState {
 public:
  using Fighters = RosterRecords::Fighters;
  using IsReady = std::function<bool(const FighterData&)>;
  void Init() override;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;

  // The strongest first, and whoever can fight before those who can't.
  static Fighters GetOrderedFighters(Fighters fighters, const IsReady& isReady);

 protected:
  virtual void OnFighterAdded(AbstractFighter& fighter, bool isPlayer) {}
  virtual void OnFighterRemoved(AbstractFighter& fighter, bool isPlayer) {}
  PlacementPanel* panel = nullptr;

 private:
  static constexpr int fillWithEmptySlotsQuantity = 6;
  void CreateCards();
  Fighters GetFighters() const;
  bool IsReadyToFight(const FighterData& fighter) const;
  void AddRentHeroIfNeccessary(Fighters& fighters) const;
  void ShowStatBonuses();
  void ShowCounters();
  void Tap();
  void ShowHint();
  int CountWounded() const;  // of those who stand there, too badly to be of help
  bool IsChoosing() const;
  void PaintCells();
  bool firstTime = true;
};

}  // namespace HudStates
