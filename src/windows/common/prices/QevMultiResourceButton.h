#pragma once
#include "data/tasks/Task.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/ResourceFollower.h"

// Stands beside a button that costs resources, and time. It tells its owner whether the player can pay: the owner then
// takes the resources, or opens QevBuyHardWindow for what is missing.
class QevMultiResourceButton : public ResourceFollower {
 public:
  using BuyCallback = std::function<void(bool affordable)>;
  using TaskList = std::vector<std::shared_ptr<Veltrin::TaskManaging::Task>>;
  bool showWithZeroQuantity = false;
  std::string normalColor;           // its fill; none: the button's own
  std::string hardColor = "purple";  // when hard coins are all that it costs
  CostList Costs;
  TaskList ActiveTasks;  // that its owner hands on to QevBuyHardWindow
  DESCRIBED_CLASS(QevMultiResourceButton)

  void Initialize(CostList newCosts, float waitSeconds, BuyCallback callback, const std::string& title,
                  TaskList tasks = {});
  void InitializeAsFree(BuyCallback callback, const std::string& title);
  void Refresh() { ShowAs(false); }  // with its price
  void Toggle(bool toggle);

 protected:
  void OnCreate() override;
  void OnResources(ResourceTypes) override { ShowAs(isFree); }

 private:
  void ShowAs(bool free);
  void TryToBuy(Object&);
  BuyCallback buyCallback;
  std::string titleKey;
  float seconds = 0;
  bool isFree = false;
};
