#include "windows/looks/TintOfferCard.h"

#include "core/texts/VeltrinLocalization.h"
#include "rules/looks/LooksCost.h"
#include "rules/looks/TintOffer.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/looks/CustomizationWindow.h"

DESCRIBE(TintOfferCard) {
  type.Base<Component>();
  FIELDS(item, tintName, owned, buy);
}

namespace {
// What colours skin alone says so before it is paid.
std::string OfferedName(const TintReward& tint) {
  std::string name = tint.GetLocalizedName();
  return tint.m_tintType == TintType::Skin ? VeltrinLocalization::Get("SKIN_TINT", {name}) : name;
}
}  // namespace

void TintOfferCard::Show(const TintReward& tint, std::function<void()> bought) {
  item->Initialize(tint, 0, false);
  tintName->text = OfferedName(tint);
  owned->text = Words::Key("TINTS_OWNED", {std::to_string(LooksCost::Owned(tint))});
  auto pressed = [this, &tint, bought = std::move(bought)](bool canPay) {
    if (!canPay) return CustomizationWindow::OpenShopWindow();
    if (!TintOffer::Buy(tint)) return;
    SparkBurst::Over(*item->object);
    bought();
  };
  buy->Initialize(TintOffer::OfferUse(tint).cost, 0, pressed, "BUY");
  // The day's offer has changed before the player's eyes: he meant the tint that stood there.
  if (std::exchange(shown_, &tint) != &tint) buy->Get<VeltrinButton>()->Rest(VeltrinButton::FIRST_LOOK);
}
