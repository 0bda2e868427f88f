/*
 * Draws the one amount of an offer, as a price or with a "+" as a gain, and leads a press to
 * Checkout. Initialize stores offer and operation, and ShowPrice draws them again when resources
 * change.
 */
#include "windows/common/prices/QevSingleResourceButton.h"

#include "windows/common/prices/Checkout.h"

DESCRIBE(QevSingleResourceButton) {
  type.Base<ResourceFollower>();
  FIELDS(canBuyColor, cantBuyColor, costLabel, resourceIcon);
}

void QevSingleResourceButton::OnCreate() {
  // Added once: offer and take are read at the press, so a later Initialize needs no new handler.
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    HasSold();
    Checkout::Press(offer, take);
  });
}

void QevSingleResourceButton::Initialize(const Offer& shown, std::function<void()> takes) {
  offer = shown;
  take = std::move(takes);
  ShowPrice();
  Sells("", offer.cost);
}
void QevSingleResourceButton::ShowPrice() {
  bool isBuying = offer.gain.empty();
  const Offer::Amounts& amounts = isBuying ? offer.cost : offer.gain;
  if (amounts.empty()) return;
  PriceLabel price = PriceOf(amounts.front());
  costLabel->text = (isBuying ? "" : "+") + price.amount;
  costLabel->tone = !isBuying ? Tone::Gain : price.lacking ? Tone::Loss : Tone::Plain;
  resourceIcon->icon = Get<Button>()->icon = price.icon;
  Get<Button>()->fill = isBuying && price.lacking ? cantBuyColor : canBuyColor;
}
