#pragma once
#include "rules/city/buildings/Forge.h"

ENUM(ItemForgeStatus, int, CAN_BE_FORGED, ITEM_MAX_LEVEL, NOT_ENOUGH_FORGE_LEVEL, LOCKED, DISCARD, WILDCARD)

// What lies on the anvil: one item that becomes better, and up to four that are melted for it.
class ForgeChoice {
 public:
  using Item = Forge::Item;
  using Items = Forge::Items;
  static constexpr size_t MOST_MELTED = 4;
  struct Candidate {
    Item item;
    ItemForgeStatus status = ItemForgeStatus::CAN_BE_FORGED;
    std::string owner;  // the gladiator who wears it
    bool canBeChosen = false;
  };
  ForgeChoice() = default;
  explicit ForgeChoice(Forge& forge) : forge_(forge) {}

  const Item& Main() const { return main_; }
  const Items& Melted() const { return melted_; }
  bool IsMelted(const Item& item) const;
  bool IsMainFinished() const;  // it can't become better
  // The best first; what can't be chosen comes last.
  std::vector<Candidate> GetMainItems() const;
  std::vector<Candidate> GetSecondaryItems() const;

  void SetMain(const Item& item);        // what is to be melted stays
  void LeaveOutKeptSafe();               // since they were chosen
  std::string Toggle(const Item& item);  // the key of what stands against it, or nothing

  Offer GetOffer() const;
  int GetNextLevel() const;
  bool ForgeNow();  // takes the offer; false when nothing has changed

 private:
  Candidate Judge(const Item& item, const std::string& owner) const;
  static std::vector<Candidate> InOrder(std::vector<Candidate> all);
  Ref<Forge> forge_;
  Item main_;
  Items melted_;
};
