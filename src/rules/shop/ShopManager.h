#pragma once
#include "data/player/PlayersOwn.h"
#include "engine/base/date.h"
#include "engine/world/component.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/shop/TarskShopItem.h"
#include "services/Purchases.h"

ENUM(ShopOpenModes, int, REGULAR = 1, VIP = 2, OFFER = 3, GEMS = 4)

// What came of a purchase.
struct ShopResult {
  // Later: it is paid, and the player has it as soon as the server has seen the receipt.
  enum class Outcome { Granted, Cancelled, Failed, Later };
  Outcome outcome = Outcome::Failed;
  std::shared_ptr<RewardsRegistry> rewards;  // that wait to be shown and claimed; none: all was given at once
  bool IsGranted() const { return outcome == Outcome::Granted; }
};

// The way of a purchase: the store takes the money, the server looks at the receipt, the player gets the goods, the
// server has the city with them, and only then the store forgets it. Broken off anywhere, it goes on from there at the
// next start: paid goods are given once, and nothing is given that was not paid.
class ShopManager : public Component {
 public:
  static constexpr float LONGEST_CHECK = 15;      // seconds that the player waits for the server
  static constexpr float SECONDS_TO_RETRY = 30;   // for what the server has not seen yet
  static constexpr float LONGEST_PURCHASE = 600;  // the store has forgotten to answer
  using Reply = ::Reply<const ShopResult&>;
  static Ref<ShopManager> Instance;

  // The goods are the player's: what, whether the purchase is valid, and the store's number of it.
  static Event<const TarskShopItem&, bool, const std::string&> OnStorePurchaseSuccesfull;
  static Event<> OnShopCloseEvent;
  static Event<> OnPricesKnown;
  // What opens the store's windows listens: the page, what the player was doing, and the title's key, if any.
  static Event<ShopOpenModes, const std::string&, const std::string&> OnOpenAsked;
  static void OpenShopWindows(ShopOpenModes mode, const std::string& source, const std::string& titleKey = "");
  // What came when nobody waited for it any more, by name: the player hears of it at home.
  static inline PlayersOwn<std::vector<std::string>> lateGoods;
  DESCRIBED_CLASS(ShopManager)

  // With the player's game: asks for prices, and gives what was paid and never given.
  void Init();
  // One at a time, and what counts once not again while it is paid and still to come. The note comes back with the
  // goods: which class to unlock.
  void Buy(const TarskShopItem& item, Reply done, const std::string& note = "");
  bool PendingTransactions() const { return pending_.has_value(); }
  bool IsPaid(const TarskShopItem& item, const std::string& note = "") const;  // and still to come
  // As the store writes it; empty while it is not known.
  std::string GetPrice(const TarskShopItem& item) const;
  int GetDays(const TarskShopItem& item) const;  // that a subscription lasts, as the store knows; 0 likewise

 protected:
  void OnCreate() override;
  // Gives the goods, within a step that is saved whole. The bundle is what the player opens himself.
  virtual std::shared_ptr<RewardsRegistry> Grant(const TarskShopItem& item, const std::string& note,
                                                 DateTime subscriptionEnd) = 0;
  virtual void RefreshSubscription() = 0;

 private:
  struct Pending {
    int number;
    Reply done;
  };
  void AskForPrices();
  void Order(const TarskShopItem& item, const std::string& note, int number);
  // Who waits for one of them hears of it. `otherwise`: it is not among them.
  void ResumeUnconfirmed(int number = 0, const std::function<bool(const Purchase&)>& isAwaited = nullptr,
                         const std::function<void()>& otherwise = nullptr);
  void ResumeSoon();
  void ResumeOfOtherCities();
  void Check(const Purchase& purchase, int number);
  void Receive(const Purchase& purchase, DateTime subscriptionEnd, double dollars, int number);
  double GetDollars(const std::string& product, double usual) const;
  void Answer(int number, const ShopResult& result);
  std::optional<Pending> pending_;
  std::map<std::string, std::pair<std::string, std::string>> paid_;  // and still to come: product and note
  PlayersOwn<bool> knowsAllPaid_;                                    // the store has said so since the last doubt
  int lastNumber_ = 0;
  std::map<std::string, Product> products_;
  RoutineHandle retry_;
};
