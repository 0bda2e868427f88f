#include "windows/common/prices/QevBuyHardButton.h"

#include "core/tasks/TaskManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "engine/base/figures.h"
#include "engine/base/log.h"
#include "rules/city/QuickFinish.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/shop/ShopManager.h"
#include "windows/common/prices/QevBuySellWindow.h"

DESCRIBE(QevBuyHardButton) {
  type.Base<ResourceFollower>();
  FIELDS(buyHardTitleKey, buyHardMessageKey, launchConfirmationWindow, asksFrom, timeToHardcoinsEquationForChests);
}

namespace {
using namespace Veltrin::TaskManaging;
const ResourcesManager& Resources() { return *QevResourcesManager::Instance; }

int PriceOfMissing(const ResourceFollower::CostList& differences) {
  int64_t sum = 0;
  for (auto [type, difference] : differences) {
    if (type == ResourceTypes::HARD_COIN) {
      if (differences.size() > 1)
        Log::Error("[ERROR] UNSUPPORTED CONVERSION FOR HARD COINS WHEN WE HAVE MULTIPLE COSTS");
      // They can't be bought with themselves: the whole price, which the player lacks, leads to the store.
      if (difference < 0) sum += int64_t(Resources().GetResource(type)) - difference;
    } else if (difference != 0) {
      sum += Resources().ConvertToHardCoin(type, difference);
    }
  }
  return int(std::min<int64_t>(sum, INT32_MAX));
}

// Only the first one to end is waited for.
int PriceOfFirstToEnd(const QevBuyHardButton::TaskList& tasks) {
  std::optional<int> seconds;
  for (auto& task : tasks)
    if (task && task->status == Status::PROGRESS)
      seconds = std::min(seconds.value_or(INT32_MAX), task->GetRemainingSeconds());
  return seconds ? Resources().ConvertToHardCoin(float(*seconds)) : 0;
}
}  // namespace

void QevBuyHardButton::OnCreate() { Get<VeltrinButton>()->OnClickEvent.Add(this, &QevBuyHardButton::LaunchBuyWindow); }

void QevBuyHardButton::Set(float time, const std::string& target, const std::string& whatFor, Change change,
                           const TaskList& activeTasks, const CostList& costs) {
  targetKey = target;
  context = whatFor;
  change_ = std::move(change);
  operation = nullptr;
  fixedCost = 0;
  NeededResourcesCost = PriceOfMissing(costs);
  QuickCompleteCost = PriceOfTime(time);
  FinishOtherTasksCost = PriceOfFirstToEnd(activeTasks);
}
int QevBuyHardButton::PriceOfTime(float seconds) const {
  return timeToHardcoinsEquationForChests ? Resources().ConvertToHardCoinForChests(seconds)
                                          : Resources().ConvertToHardCoin(seconds);
}
void QevBuyHardButton::Show(const std::string& which) {
  ShowPrice();
  Sells(targetKey + context + which + std::to_string(fixedCost), TotalHardCost());
}

void QevBuyHardButton::Initialize(float time, const std::string& target, const std::string& whatFor, Change change,
                                  const TaskList& activeTasks, const CostList& costs) {
  Set(time, target, whatFor, std::move(change), activeTasks, costs);
  Show();
}
void QevBuyHardButton::Initialize(const std::string& target, const std::string& whatFor, Change change,
                                  int hardCoinsCost) {
  Set(0, target, whatFor, std::move(change));
  fixedCost = hardCoinsCost;
  Show();
}
void QevBuyHardButton::Initialize(std::shared_ptr<Task> task, const std::string& target, const std::string& whatFor,
                                  std::function<void()> finished) {
  bool isFree = QuickFinish::IsFree(float(task->lengthInSeconds));
  Set(isFree ? 0 : float(task->GetRemainingSeconds()), target, whatFor, nullptr);
  operation = [task, whatFor, finished = std::move(finished)] {
    if (QuickFinish::Finish(task, whatFor) && finished) finished();
  };
  Show(task->id);
}
void QevBuyHardButton::Initialize(const std::string& target, const Offer& offer, std::function<void()> take,
                                  const std::string& whatFor) {
  Initialize(target, whatFor.empty() ? target : whatFor, nullptr, offer.cost.empty() ? 0 : offer.cost.front().quantity);
  operation = std::move(take);
}
void QevBuyHardButton::RefreshTime(float newTime) {
  if (FighterSurroundings::IsAbFeatureActive(CampaignTypes::FreeButton)) return;
  QuickCompleteCost = PriceOfTime(newTime);
  ShowPrice();
}

void QevBuyHardButton::ShowPrice() {
  PriceLabel price = PriceOf({ResourceTypes::HARD_COIN, TotalHardCost()});
  if (TotalHardCost() == 0) price.amount = VeltrinLocalization::Get("_FREE");
  Get<Button>()->prices = {price};
}

Offer QevBuyHardButton::GetOffer() const {
  return {.cost = {{ResourceTypes::HARD_COIN, TotalHardCost()}}, .place = *object};
}

std::string QevBuyHardButton::WhatIsSold() const {
  std::string label = Get<Button>()->label.Get(), target = VeltrinLocalization::Get(targetKey);
  if (label.empty()) return target.empty() ? VeltrinLocalization::Get("FINISH_NOW") : target;
  bool isCalledByText = !target.empty() && target != targetKey && target != label;
  return isCalledByText ? target + "\n" + label : label;
}

void QevBuyHardButton::LaunchBuyWindow(Object&) {
  bool isLarge = asksFrom > 0 && TotalHardCost() >= asksFrom && GetOffer().IsAffordable();
  if (!launchConfirmationWindow && !isLarge) return Pay();
  std::string title = VeltrinLocalization::Get(buyHardTitleKey.empty() ? "ARE_YOU_SURE" : buyHardTitleKey);
  std::string message = buyHardMessageKey.empty()
                            ? WhatIsSold()
                            : VeltrinLocalization::Get(buyHardMessageKey,
                                                       {VeltrinLocalization::Get(targetKey), Grouped(TotalHardCost())});
  QevBuySellWindow::Instance().Open(title, message, GetOffer(), [self = Ref(this)] {
    if (self) self->Pay();
  });
}

void QevBuyHardButton::Pay() {
  auto change = change_;
  auto take = operation;
  if (take && GetOffer().IsAffordable()) return HasSold(), take();
  if (!take && GetOffer().Take(context, [&] {
        HasSold();
        if (change) change();
      }))
    return;
  ShopManager::OpenShopWindows(ShopOpenModes::GEMS, context, "SHOP_TOO_FEW");
  OnStoreOpened.Raise();
}
