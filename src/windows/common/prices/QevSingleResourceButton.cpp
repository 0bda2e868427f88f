#include "windows/common/prices/QevSingleResourceButton.h"

#include "core/tasks/TaskManager.h"
#include "windows/common/prices/HardCoinStore.h"
#include "windows/common/prices/QevBuyHardWindow.h"

DESCRIBE(QevSingleResourceButton) {
  type.Base<ResourceFollower>();
  FIELDS(canBuyColor, cantBuyColor, costLabel, resourceIcon);
}

void QevSingleResourceButton::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, &QevSingleResourceButton::OnPressed);
}

void QevSingleResourceButton::Initialize(Cost price, const std::string& whatFor, Callback whenPaid, bool buys) {
  cost = price;
  context = whatFor;
  callback = std::move(whenPaid);
  isBuying = buys;
  ShowPrice();
}
void QevSingleResourceButton::ShowPrice() {
  PriceLabel price = PriceOf(cost);
  costLabel->text = (isBuying ? "" : "+") + price.amount;
  costLabel->tone = !isBuying ? Tone::Gain : price.lacking ? Tone::Loss : Tone::Plain;
  resourceIcon->icon = Get<Button>()->icon = price.icon;
  Get<Button>()->fill = isBuying && price.lacking ? cantBuyColor : canBuyColor;
}

void QevSingleResourceButton::OnPressed(Object&) {
  if (isBuying) return Buy();
  QevResourcesManager::Instance->TryAdd(cost.type, cost.quantity, object, false, true, true);
  if (callback) callback(true, 0);
}

void QevSingleResourceButton::Buy() {
  using namespace Veltrin::TaskManaging;
  int left = QevResourcesManager::Instance->GetResourceDiff(cost.type, cost.quantity);
  if (left >= 0) {
    if (callback) callback(true, 0);
    return;
  }
  if (cost.type == ResourceTypes::HARD_COIN) return HardCoinStore::Open(context);
  auto tasks =
      TaskManager::Instance ? TaskManager::Instance->GetActiveTasks(TaskTypes::UPGRADE) : TaskManager::TaskList();
  auto& needed = QevBuyHardWindow::Instance();
  auto answer = [answer = callback](bool paid) {
    if (answer) answer(paid, QevBuyHardWindow::Instance().TotalHardCost());
  };
  needed.Open("BUY_RESOURCES_SIMPLE_MESSAGE", answer, std::move(tasks), {{cost.type, left}});
}
