#pragma once
#include "core/trade/Offer.h"
#include "data/tasks/Task.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/ResourceFollower.h"

// Stands beside a button that costs resources, and time. A press lets the owner take the offer, once whatever is
// missing was had for hard coins.
class QevMultiResourceButton : public ResourceFollower {
 public:
  using BuyCallback = std::function<void(bool affordable)>;
  using TaskList = std::vector<std::shared_ptr<Veltrin::TaskManaging::Task>>;
  bool showWithZeroQuantity = false;
  bool isCounted = true;    // what the player holds of it stands over the window; no: it is told beside the button
  std::string normalColor;  // its fill; none: the button's own
  std::string hardColor = "purple";                   // when hard coins are all that it costs
  bool costIsLowered = false, timeIsLowered = false;  // by a bonus, which their colour tells
  CostList Costs;
  TaskList ActiveTasks;  // that its owner hands on to QevBuyHardWindow
  DESCRIBED_CLASS(QevMultiResourceButton)

  // The title takes the place of the button's label; none leaves it. The last is the message for what is missing, as
  // Checkout takes it.
  void Initialize(const Offer& offer, const std::string& title, std::function<void()> take,
                  const std::string& missingMessage = "BUY_RESOURCES_SIMPLE_MESSAGE");
  // Whose owner hears whether the player can pay, and does all the rest.
  void Initialize(CostList newCosts, float waitSeconds, BuyCallback callback, const std::string& title,
                  TaskList tasks = {});
  void InitializeAsFree(BuyCallback callback, const std::string& title);
  void Refresh() { ShowAs(false); }  // with its price
  void Toggle(bool toggle);

 protected:
  void OnCreate() override;
  void OnResources(ResourceTypes) override { ShowAs(isFree); }
  std::vector<ResourceTypes> Currencies() const override {
    return isFree || !isCounted ? std::vector<ResourceTypes>() : TypesOf(Costs);
  }

 private:
  void ShowAs(bool free);
  void TryToBuy(Object&);
  BuyCallback buyCallback;
  std::string titleKey;
  float seconds = 0;
  bool isFree = false;
};
