#pragma once
#include "core/trade/Offer.h"
#include "data/tasks/Task.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/ResourceFollower.h"

// Stands beside a button that finishes something at once for hard coins: a wait, what resources are missing, and the
// work that has to end first. It leads to the store when they are too few.
class QevBuyHardButton : public ResourceFollower {
 public:
  using Change = std::function<void()>;  // what is paid for: it can't fail, and is saved in one step with the payment
  using TaskList = std::vector<std::shared_ptr<Veltrin::TaskManaging::Task>>;
  // Of the question, where it needs words of its own; [VALUE] is what is bought, [VALUE1] the price.
  std::string buyHardTitleKey, buyHardMessageKey;
  bool launchConfirmationWindow = false;
  int asksFrom = 250;  // hard coins: nobody spends so many by a slip of the finger; 0: never
  bool timeToHardcoinsEquationForChests = false;
  Event<> OnStoreOpened;  // instead of a payment
  DESCRIBED_CLASS(QevBuyHardButton)

  // CostList are differences: what is missing stands below 0.
  void Initialize(float time, const std::string& target, const std::string& whatFor, Change change,
                  const TaskList& activeTasks = {}, const CostList& costs = {});
  // A fixed price.
  void Initialize(const std::string& target, const std::string& whatFor, Change change, int hardCoinsCost);
  // Finishes the task, and then tells its owner.
  void Initialize(std::shared_ptr<Veltrin::TaskManaging::Task> task, const std::string& target,
                  const std::string& whatFor, std::function<void()> finished = nullptr);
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
  void Set(float time, const std::string& target, const std::string& whatFor, Change change,
           const TaskList& activeTasks = {}, const CostList& costs = {});
  int PriceOfTime(float seconds) const;
  void Show(const std::string& which = "");  // of several that are called the same
  void ShowPrice();
  Offer GetOffer() const;
  std::string WhatIsSold() const;
  void LaunchBuyWindow(Object&);
  void Pay();
  Change change_;
  std::function<void()> operation;
  std::string targetKey, context;
  int fixedCost = 0;
};
