#pragma once
#include "core/trade/Offer.h"
#include "data/tasks/Task.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/ResourceFollower.h"

// Stands beside a button that sells something for hard coins alone. It shows the price, and leads to the store when
// the player has too few.
class QevBuyHardButton : public ResourceFollower {
 public:
  using Task = Veltrin::TaskManaging::Task;
  bool launchConfirmationWindow = false;           // asks before it is paid, in the words of these two
  std::string buyHardTitleKey, buyHardMessageKey;  // [VALUE] is what is bought, [VALUE1] the price
  Event<> OnStoreOpened;                           // instead of a payment
  DESCRIBED_CLASS(QevBuyHardButton)

  // The rules are asked for their offer all the while that it is seen, and again when it is pressed: what they take
  // then is never more than what it shows. The last names the place for the store's statistics.
  using Ask = std::function<Offer()>;
  void Initialize(const std::string& target, Ask offer, std::function<void()> take, const std::string& whatFor = "");
  // Finishes work that runs, and then tells its owner. What is left of it costs less every second.
  void Initialize(std::shared_ptr<Task> task, const std::string& target, const std::string& whatFor,
                  std::function<void()> finished = nullptr);
  void Toggle(bool toggle) { Get<VeltrinButton>()->SetInteractable(toggle); }
  int TotalHardCost() const { return price_; }

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnResources(ResourceTypes) override { ShowPrice(); }
  std::vector<ResourceTypes> Currencies() const override { return {ResourceTypes::HARD_COIN}; }

 private:
  void Show(Ask offer, const std::string& target, const std::string& whatFor, std::function<void()> take,
            const std::string& id = "");
  void AskForPrice();
  void SetPrice(const Offer& offer);
  void ShowPrice();
  Offer GetOffer() const { return {.cost = {{ResourceTypes::HARD_COIN, price_}}}; }
  void LaunchBuyWindow(Object&);
  void Take();
  Ask offer_;
  std::function<void()> take_;
  std::shared_ptr<Task> work_;
  std::string targetKey, context, sold;
  int price_ = 0;
};
