#pragma once
#include "rules/shop/ShopManager.h"
#include "windows/common/VeltrinButton.h"

// Stands beside a button that sells a product for real money, and writes its price on it:
//
//   <PrimaryButton name="buy"><CarvalonShopItemButton product="seasonPass1"/></PrimaryButton>
class CarvalonShopItemButton : public Component, public PressesAtOnce {
 public:
  std::string product;           // as the store knows it; or given by Init
  Event<> OnPurchaseSuccesfull;  // of this product, wherever it was bought
  DESCRIBED_CLASS(CarvalonShopItemButton)

  void Init(const TarskShopItem& item, const std::string& note = "");
  const TarskShopItem* shopItem = nullptr;

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void ShowPrice();
  void OnClick(Object&);
  void HandlePurchase(const TarskShopItem& item, bool isValid, const std::string& transaction);
  std::string note_;
};
