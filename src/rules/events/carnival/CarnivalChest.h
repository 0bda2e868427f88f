#pragma once
#include "core/trade/Offer.h"
#include "rules/events/carnival/Carnival.h"
#include "rules/rewards/ChestRewardGenerator.h"

ENUM(CarnivalChestType, int, REGULAR, SPECIAL)

// One of the two chests of the carnival's merchant. They open with keys, which he also sells.
class CarnivalChest {
 public:
  using ChestType = CarnivalChestType;
  using Bundle = ChestRewardGenerator::Bundle;
  explicit CarnivalChest(ChestType type) : type_(type) {}

  const ChestRewardGenerator::Recipe& GetContent() const;
  const std::string& GetPath() const;  // of its model
  QevResourcesCollection GetPrice() const;
  QevResourcesCollection GetKeys() const;  // in a pack

  Offer GetOffer() const;
  Bundle Open() const;  // waits in the saved game from the same step on; none when nothing has changed

  // The ranks of the gladiators whose weapons can be in it: "2-3".
  static std::string GetRankText(int userMetalevel);

 private:
  bool IsSmall() const { return type_ == ChestType::REGULAR; }
  ChestType type_;
  Carnival carnival_ = Carnival::Get();
};
