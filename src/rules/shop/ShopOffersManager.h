#pragma once
#include "data/shop/GameOfferContent.h"
#include "data/shop/GameOfferProperties.h"
#include "engine/world/component.h"
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "rules/shop/TarskShopItem.h"

// Who is made which offer, and for how long.
struct ShopOfferRule {
  std::string id;
  std::vector<std::string> products;  // one to three, side by side
  bool isStarterPack = false;
  int hqLevel = 0;    // from which on
  int day = 0;        // since the player came
  std::string after;  // a product that was bought before
  bool onlyWhoNeverPaid = false;
  bool duringCarnival = false;
  int hours = 24;
  int pauseDays = 3;                    // before the next one
  std::string offer;                    // of the server's list: what the products hold here in place of their own
  std::vector<TarskShopItem> contents;  // as the server had that last
  bool isFromCampaign = false;          // not one of the game's own
  DESCRIBED(ShopOfferRule)

  static const std::vector<ShopOfferRule>& GetAll();
  static const ShopOfferRule* Find(const std::string& id);
  static void UseContents(const std::vector<ShopOfferRule>& offers);  // from now on
  bool IsFor(const struct GameData& game) const;
  bool IsComplete() const { return offer.empty() || !contents.empty(); }  // or the server has yet to say what is in it
  void SetContents(const GameOfferContent& content);
};

// The offers that the player is made: the starter pack, and one special offer at a time.
class ShopOffersManager : public Component {
 public:
  static inline Ref<ShopOffersManager> Instance;
  // The events plug in: until when the keys of the carnival that is on open its chests, also when one event follows the
  // other; unset without a carnival. And as whose keys those are known that are of use from today on.
  static inline std::function<DateTime()> carnivalEnd;
  static inline std::function<std::string()> carnivalOfToday;
  static Event<> OnOffersChanged;
  DESCRIBED_CLASS(ShopOffersManager)

  using Offer = std::shared_ptr<GameOfferProperties>;
  Offer m_currentSpecialOffer;
  void Initialize();  // makes the next offers when they are due
  // What can still be had; none otherwise. The special one goes first.
  static Offer GetOffer(bool starterPack);
  static Offer GetBestOffer();
  static std::vector<const TarskShopItem*> GetProducts(const GameOfferProperties& offer);
  static float GetSecondsLeft(const GameOfferProperties& offer);
  // Who pays when the carnival has changed since he ordered gets keys and tickets of the one that he can go to.
  static void ExchangeKeys(ChestReward::ChestRewardInfo& ordered);
  // Which class an offer of one opens: the server's choice, or one that stays the same while it is offered. None when
  // the player has them all.
  static const FighterTypeUnlockSO::Group* GetClass(const GameOfferProperties& offer);
  // What an advertisement has promised to whom it brought here, asked for once in a player's life. None of them
  // promises anything, so that the answer is there at once.
  static void DownloadAtributionGift(const std::function<void(bool)>& answer) { answer(true); }

 protected:
  void OnCreate() override;

 private:
  static Offer MakeNext(const Offer& last, bool starterPack);
  void HandlePurchase(const TarskShopItem& item, bool isValid, const std::string& transaction);
};
