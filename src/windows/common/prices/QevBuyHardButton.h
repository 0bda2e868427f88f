#pragma once
#include "core/trade/Offer.h"
#include "data/tasks/Task.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/ResourceFollower.h"

// Stands beside a button that finishes something at once for hard coins: a wait, what resources are missing, and the
// work that has to end first. It takes the hard coins itself, with the owner's answer and the save in one step, and
// leads to the store when they are too few.
class QevBuyHardButton : public ResourceFollower {
 public:
  using BuyCallback = std::function<void(bool paid)>;
  using TaskList = std::vector<std::shared_ptr<Veltrin::TaskManaging::Task>>;
  // Of the question, where it needs words of its own; [VALUE] is what is bought, [VALUE1] the price.
  std::string buyHardTitleKey, buyHardMessageKey;
  bool launchConfirmationWindow = false;
  int asksFrom = 250;  // hard coins: nobody spends so many by a slip of the finger; 0: never
  bool timeToHardcoinsEquationForChests = false;
  Event<> OnStoreOpened;  // instead of a payment
  DESCRIBED_CLASS(QevBuyHardButton)

  // CostList are differences: what is missing stands below 0.
  void Initialize(float time, const std::string& target, const std::string& whatFor, BuyCallback actionWhenBuy,
                  const TaskList& activeTasks = {}, const CostList& costs = {});
  void Initialize(const std::string& target, const std::string& whatFor, BuyCallback actionWhenBuy,
                  const CostList& costs) {
    Initialize(0, target, whatFor, std::move(actionWhenBuy), {}, costs);
  }
  // A fixed price.
  void Initialize(const std::string& target, const std::string& whatFor, BuyCallback actionWhenBuy, int hardCoinsCost);
  // For what is left of a task, or for nothing: see IsFree.
  void Initialize(Veltrin::TaskManaging::Task& task, const std::string& target, const std::string& whatFor,
                  BuyCallback actionWhenBuy);
  // Whose trial it is finishes short work for nothing.
  static bool IsFree(float wholeLength);
  // What the rules sell for hard coins alone: the operation takes the offer, and its price with it.
  void Initialize(const std::string& target, const Offer& offer, std::function<void()> take,
                  const std::string& whatFor = "");
  void RefreshTime(float newTime);
  void Toggle(bool toggle) { Get<VeltrinButton>()->SetInteractable(toggle); }

  int TotalHardCost() const { return QuickCompleteCost + NeededResourcesCost + FinishOtherTasksCost + fixedCost; }
  int QuickCompleteCost = 0, NeededResourcesCost = 0, FinishOtherTasksCost = 0;

 protected:
  void OnCreate() override;
  void OnResources(ResourceTypes) override { ShowPrice(); }
  std::vector<ResourceTypes> Currencies() const override { return {ResourceTypes::HARD_COIN}; }

 private:
  void Set(float time, const std::string& target, const std::string& whatFor, BuyCallback actionWhenBuy,
           const TaskList& activeTasks = {}, const CostList& costs = {});
  int PriceOfTime(float seconds) const;
  void Show(const std::string& which = "");  // of several that are called the same
  void ShowPrice();
  Offer GetOffer() const;
  std::string WhatIsSold() const;
  void LaunchBuyWindow(Object&);
  void Pay();
  BuyCallback buyCallback;
  std::function<void()> operation;
  std::string targetKey, context;
  int fixedCost = 0;
};
