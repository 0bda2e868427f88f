#pragma once
#include "core/trade/Refusal.h"
#include "data/items/OrbCollection.h"
#include "data/resources/QevResourcesCollection.h"
#include "engine/world/object.h"

// What the player can have now: its price, what it pays out, how long it takes, or why it can't be had. The rules make
// it anew whenever someone asks; buttons show it, tests read it, and whoever wants it takes it.
struct Offer {
  using Amounts = QevResourcesCollection::List;
  Amounts cost;
  std::vector<OrbCollection> orbs;  // asked for besides; hard coins don't stand in for them
  Amounts gain;                     // resources in return, at once and whole: of a sale or an exchange
  float seconds = 0;                // that the work takes
  Refusal refusal;
  Ref<Object> place;  // where the payment is seen, if anywhere

  // What stands against it that hard coins can't mend: its refusal, missing orbs, or stores without room for what it
  // pays out.
  Refusal WhyNot() const;
  bool IsAffordable() const;
  Amounts GetDifferences() const;  // held less asked; below 0: missing
  bool CanBeTaken() const { return !WhyNot() && IsAffordable(); }

  // Pays, lets the change happen, pays out and saves: in one step that the saved game has whole or not at all. False
  // when it can't be taken: nothing has happened then. The change can't fail: whatever could be against it is a
  // refusal. The name is that of the deed in the saves' statistics ("Upgrade Building").
  bool Take(const std::string& name, const std::function<void()>& change) const;
  // Pays alone. Whatever is saved next has it: a game that is killed before that has its price still.
  bool Pay() const;
  // Hands the price to the player, whole, also where the stores are full by now: to return it, or because hard coins
  // have stood in for it. Saved with the deed that it belongs to.
  void PayOut() const;
};
