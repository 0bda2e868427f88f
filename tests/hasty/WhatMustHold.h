#pragma once
#include <set>

#include "Fate.h"
#include "Hands.h"
#include "engine/base/log.h"

struct GameData;

// What must be true after every step, whatever a player does. Each check tells what is wrong, or nothing.
class WhatMustHold {
 public:
  WhatMustHold(Game& game, const Fate& fate) : game_(game), fate_(fate) {}

  void BeforeStep();
  std::string AfterStep(Hands& hands);
  std::string AfterLeaving();                                        // the device holds what the game holds
  static std::vector<std::string> Belongings(const GameData& game);  // what a player would miss, a line each
  static std::string WhatIsHeld(bool ends);  // what the next life has to begin with; `ends`: the game is closed
  std::string AfterStart() const;
  void Forget() { coins_.reset(), waits_.clear(); }  // prices and waiting of a long way that nobody watched

  // Where the player is, for the checks and for whoever reads of a fault.
  static bool Plays();  // no start-up and no way between scenes goes on
  static bool IsHome();
  static bool IsInFight();
  static bool IsTaught();
  static std::string Where();

 private:
  std::string InLog();
  std::string InRecords() const;
  std::string InPrices(const Hands& hands);
  std::string InWindows() const;
  std::string InWaiting();
  static std::string InWords();

  Game& game_;
  const Fate& fate_;
  Log::Capture log_;
  std::optional<int> coins_;  // hard ones, before the step
  std::set<int> readBefore_;  // a button acts a moment after its press
  std::map<std::string, double> waits_;
};
