#pragma once
#include "rules/items/consumables/ConsumableItemPrefab.h"
#include "rules/shop/ShopOffersManager.h"
#include "windows/common/QevWindow.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/rewards/GuaranteeRewardsModule.h"
#include "windows/shop/CarvalonShopItemButton.h"

class Chip;
class Sign;

// What an offer holds, as a row of pictures with numbers.
class GameOfferWindowContentWithScroll : public GuaranteeRewardsModule {
 public:
  DESCRIBED_CLASS(GameOfferWindowContentWithScroll)
  GameOfferWindowContentWithScroll() { groupedByRarity = false, spread_ = Spread::Middle; }
  // Things whose path is among the exceptions are shown elsewhere.
  void Initialize(ChestReward::ChestRewardInfo content, const std::vector<std::string>& exceptions = {});
};

// What an offer holds, heaped up: the more of it, the higher. For products without a picture of their own.
class OfferPile : public Rect {
 public:
  DESCRIBED_CLASS(OfferPile)
  void Show(const std::vector<GuaranteeRewardsModule::Kind>& kinds);

 protected:
  void Draw(DrawContext& on) override;

 private:
  std::vector<GuaranteeRewardsModule::Kind> things_;  // from the front to the back
};

// A product that is offered for a while: its picture, what is in it, and its price.
class GameOfferCard : public Component {
 public:
  static constexpr const char* PRESENT = "gift";  // the picture of products that have none of their own
  DESCRIBED_CLASS(GameOfferCard)
  void Show(const GameOfferProperties& offer, const TarskShopItem& item);
  void ShowName(bool on) { offerName->object->SetActive(on); }

 protected:
  void OnCreate() override;

 private:
  void ShowLarge(const TarskShopItem& item);
  Ref<Thumbnail> model;
  Ref<Image> poster, picture, beside;
  Ref<OfferPile> pile;
  Ref<Sign> saved;
  Ref<Chip> timeLeft;
  Ref<Text> offerName;
  Ref<GameOfferWindowContentWithScroll> content;
  Ref<CarvalonShopItemButton> buy;
  Ref<VeltrinButton> info;
  const ConsumableItemPrefab* told_ = nullptr;         // of its supplies, the one that needs words
  const FighterTypeUnlockSO::Group* class_ = nullptr;  // that it opens
  RoutineHandle ticking_;
};

// What is offered to this player just now.
class GameOfferWindow : public QevWindow {
 public:
  Event<> OnCloseWindow;
  DESCRIBED_CLASS(GameOfferWindow)
  void Open(const GameOfferProperties& offer, const std::string& title = "");  // none: the product's name
  void OpenOwn(const GameOfferProperties& offer);
  void Open() override;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void CloseWhenOver(bool isBought);
  RowList<GameOfferCard> offers;
  std::optional<GameOfferProperties> offer_;
  bool isCurrent_ = false;  // the player's own: it ends with the offer
};

// Leads to the offer, with the time that is left; it shows itself while there is one. A second one beside it leads to
// the starter pack while a special offer goes before that.
class GameOffersButton : public Component {
 public:
  bool isSecond = false;
  static Event<> OnOpenStore;
  DESCRIBED_CLASS(GameOffersButton)
  void Initialize();

 protected:
  void OnCreate() override;
  void OnEnable() override { Initialize(); }

 private:
  ShopOffersManager::Offer Current() const;
  RoutineHandle ticking_;
};
