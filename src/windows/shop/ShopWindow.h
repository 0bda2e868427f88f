#pragma once
#include "engine/ui/surface.h"
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "windows/common/QevTabWindow.h"
#include "windows/looks/TintOfferCard.h"
#include "windows/shop/GameOfferWindow.h"
#include "windows/shop/StoreGoodsCard.h"

class Chip;
class Sign;

// A class that can be had before its time.
class ClassForSaleCard : public Component {
 public:
  DESCRIBED_CLASS(ClassForSaleCard)
  void Show(const FighterTypeUnlockSO::Group& group);

 protected:
  void OnCreate() override;

 private:
  Ref<Thumbnail> fighterImage;
  Ref<Text> className;
  const FighterTypeUnlockSO::Group* group_ = nullptr;
};

// Hard coins for money.
class ShopPackCard : public Component {
 public:
  DESCRIBED_CLASS(ShopPackCard)
  void Show(const TarskShopItem& item);

 protected:
  void OnCreate() override;

 private:
  void SendStones();
  Ref<Image> picture;
  Ref<Sign> bonus;
  Ref<Text> amount;
  Ref<CarvalonShopItemButton> buy;
};

// The subscription: what it brings, its price, or how long it still runs.
class PatronPlate : public Component {
 public:
  DESCRIBED_CLASS(PatronPlate)

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void Show(bool isVip);
  void ShowDays();
  Ref<Text> days;
  Ref<Chip> vipLeft;
  Ref<CarvalonShopItemButton> subscribe;
};

// The shop: what can always be bought, and the subscription.
class ShopWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(ShopWindow)
  void Open(ShopOpenModes mode, const std::string& titleKey);
  void Open() override;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;

 private:
  void ShowOffer();
  Ref<Rect> offer;
  Ref<GameOfferCard> offerCard;
  RowList<ShopPackCard> packs;
  Ref<Rect> vip;
};

// The store of those players for whom the server has switched on the new one: the same goods and more, a page each.
class OffersShopWindow : public QevTabWindow {
 public:
  enum class Pages { Offers, HardCoins, Vip, NewFighter, Customization, Consumables };
  DESCRIBED_CLASS(OffersShopWindow)
  void Open(ShopOpenModes mode, const std::string& titleKey);
  using QevTabWindow::Open;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnTab(int index) override;

 private:
  void ShowOffers();
  void ShowClasses();
  void ShowTints();
  void ShowGoods();
  RowList<GameOfferCard> offers;
  RowList<ShopPackCard> packs;
  RowList<ClassForSaleCard> classes;
  RowList<TintOfferCard> tints;
  RowList<StoreGoodsCard> goods;
  Ref<Text> noOffers, noClasses;
};

// Opens the shop for whoever asks for it, in any scene.
class GladiatorShopWindows : public Component {
 public:
  static inline Ref<GladiatorShopWindows> Instance;
  DESCRIBED_CLASS(GladiatorShopWindows)
  void Init();
};

// The same for the new store.
class GladiatorOffersShopWindows : public Component {
 public:
  static inline Ref<GladiatorOffersShopWindows> Instance;
  DESCRIBED_CLASS(GladiatorOffersShopWindows)
  void Init();
  static bool IsOpenToPlayer();
};
