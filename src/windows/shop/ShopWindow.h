#pragma once
#include "engine/ui/surface.h"
#include "windows/shop/GameOfferWindow.h"

class Chip;
class Sign;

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
  void ShowSubscription(bool isVip);
  void ShowOffer();
  Ref<Rect> offer;
  Ref<GameOfferCard> offerCard;
  RowList<ShopPackCard> packs;
  Ref<Rect> vip;
  Ref<Chip> vipLeft;
  Ref<CarvalonShopItemButton> subscribe;
};

// Opens the shop for whoever asks for it, in any scene.
class GladiatorShopWindows : public Component {
 public:
  static inline Ref<GladiatorShopWindows> Instance;
  DESCRIBED_CLASS(GladiatorShopWindows)
  void Init();
};
