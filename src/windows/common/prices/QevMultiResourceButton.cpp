/*
 * Shows a list of costs and a waiting time on a button, and passes a press on to its owner. The
 * Initialize overloads store costs, time and callback, and ShowAs draws them; it runs again when
 * resources change. TryToBuy only reports whether the player can pay and takes nothing itself. An
 * owner that gives an Offer instead has the press led to Checkout.
 */
#include "windows/common/prices/QevMultiResourceButton.h"

#include "core/texts/VeltrinLocalization.h"
#include "online/PlayFabCore.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/Checkout.h"
#include "windows/common/prices/QevResourceIconPair.h"

DESCRIBE(QevMultiResourceButton) {
  type.Base<ResourceFollower>();
  FIELDS(showWithZeroQuantity, isCounted, normalColor, hardColor);
}

void QevMultiResourceButton::OnCreate() {
  // ShowAs paints over the fill, so the button's own colour is kept here to go back to.
  if (normalColor.empty()) normalColor = Get<Button>()->fill;
  Get<VeltrinButton>()->OnClickEvent.Add(this, &QevMultiResourceButton::TryToBuy);
}

void QevMultiResourceButton::Initialize(CostList newCosts, float waitSeconds, BuyCallback callback,
                                        const std::string& title, TaskList tasks) {
  Costs = std::move(newCosts);
  seconds = waitSeconds;
  buyCallback = std::move(callback);
  titleKey = title;
  ActiveTasks = std::move(tasks);
  ShowAs(false);
  Sells(titleKey, Costs);
}
void QevMultiResourceButton::Initialize(const Offer& offer, const std::string& title, std::function<void()> take,
                                        const std::string& missingMessage) {
  // The flag is ignored, since Checkout deals with what is missing itself.
  auto pressed = [offer, take = std::move(take), missingMessage](bool) {
    Checkout::Press(offer, take, missingMessage);
  };
  Initialize(offer.cost, offer.seconds, pressed, title);
}
void QevMultiResourceButton::InitializeAsFree(BuyCallback callback, const std::string& title) {
  Initialize({}, 0, std::move(callback), title);
  // Comes second, because Initialize draws the button with its price and sets isFree to false.
  ShowAs(true);
}
void QevMultiResourceButton::Toggle(bool toggle) { Get<VeltrinButton>()->SetInteractable(toggle); }

void QevMultiResourceButton::ShowAs(bool free) {
  isFree = free;
  Button& button = *Get<Button>();
  if (!titleKey.empty()) button.label = Words::Key(titleKey);
  button.prices.clear();
  if (free) button.prices.push_back({"gift", VeltrinLocalization::Get(QevResourceIconPair::FREE_LABEL)});
  button.time = free || seconds <= 0 ? "" : Veltrin::TaskManaging::Task::GetFormatedDate(seconds);
  // With gold 100 and wood 0 only the gold is listed, unless showWithZeroQuantity is set.
  if (!free)
    for (const Cost& cost : Costs)
      if (cost.quantity > 0 || showWithZeroQuantity) button.prices.push_back(PriceOf(cost));
  for (PriceLabel& price : button.prices) price.lowered = costIsLowered;
  button.timeLowered = timeIsLowered;
  // Hard coins beside another cost keep the normal colour, even if that other cost is 0 and not
  // shown.
  bool costsHardCoins = !free && Costs.size() == 1 && Costs[0].type == ResourceTypes::HARD_COIN;
  button.fill = costsHardCoins ? hardColor : normalColor;
}

void QevMultiResourceButton::TryToBuy(Object&) {
  // Free or without costs counts as affordable, and the resources are not looked up.
  bool affordable = isFree || Costs.empty() || QevResourcesManager::Instance->HasEnoughResources(Costs);
  if (QevWindow* window = QevWindow::GetCurrentOpenedWindow(); window && !Costs.empty())
    PlayFabCore::SendEvent("Multiresource Button Click", {{"title", titleKey}, {"window", window->GetType().name}});
  HasSold();
  if (buyCallback) buyCallback(affordable);
}
