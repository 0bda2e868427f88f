/*
 * Writes a store product's price on the button beside it and starts the checkout when that is
 * pressed. The product comes from the markup or from Init, and the label is written again on
 * enabling and when prices become known. A purchase is heard of through the shop manager's event
 * and not from the checkout, so one made elsewhere counts too.
 */
#include "windows/shop/CarvalonShopItemButton.h"

#include "engine/ui/button.h"
#include "services/Network.h"
#include "services/Services.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/shop/StoreCheckout.h"

DESCRIBE(CarvalonShopItemButton) {
  type.Base<Component>();
  FIELDS(product);
}

void CarvalonShopItemButton::OnCreate() {
  if (auto* button = Get<VeltrinButton>()) button->OnClickEvent.Add(this, &CarvalonShopItemButton::OnClick);
  ShopManager::OnStorePurchaseSuccesfull.Add(this, &CarvalonShopItemButton::HandlePurchase);
  ShopManager::OnPricesKnown.Add(this, &CarvalonShopItemButton::ShowPrice);
  if (const TarskShopItem* item = TarskShopItem::Find(product)) Init(*item);
}
void CarvalonShopItemButton::OnEnable() { ShowPrice(); }

void CarvalonShopItemButton::Init(const TarskShopItem& item, const std::string& note) {
  // Only the address is kept, so the item has to outlive its use here.
  shopItem = &item;
  note_ = note;
  ShowPrice();
}

void CarvalonShopItemButton::ShowPrice() {
  auto* button = Get<Button>();
  if (!button || !shopItem) return;
  std::string price = ShopManager::Instance ? ShopManager::Instance->GetPrice(*shopItem) : "";
  button->label = price;
  // An empty price puts an icon in its place, and OnClick refuses the same case.
  button->icon = price.empty() ? "offline" : "";
}

void CarvalonShopItemButton::OnClick(Object& pressed) {
  if (!shopItem || !ShopManager::Instance) return;
  // The price may be known from before the connection was lost.
  if (!Services::Get().network.IsUp() || ShopManager::Instance->GetPrice(*shopItem).empty())
    return ErrorMessageManager::Tell({"SHOP_NO_CONNECTION"});
  StoreCheckout::Buy(pressed, *shopItem, note_);
}

void CarvalonShopItemButton::HandlePurchase(const TarskShopItem& item, bool isValid, const std::string&) {
  if (isValid && shopItem && item.inGameItemName == shopItem->inGameItemName) OnPurchaseSuccesfull.Raise();
}
