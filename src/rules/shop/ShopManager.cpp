#include "rules/shop/ShopManager.h"

#include "core/scenes/ScreenLoan.h"
#include "core/texts/LocalizationManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/files/json.h"
#include "engine/world/scenes.h"
#include "rules/shop/DollarsExchangeRatio.h"
#include "rules/shop/server/Receipts.h"
#include "services/Backend.h"
#include "services/Network.h"
#include "services/Services.h"

DESCRIBE(ShopManager) { type.Base<Component>(); }

Ref<ShopManager> ShopManager::Instance;
Event<const TarskShopItem&, bool, const std::string&> ShopManager::OnStorePurchaseSuccesfull;
Event<> ShopManager::OnShopCloseEvent;
Event<> ShopManager::OnPricesKnown;
Event<ShopOpenModes, const std::string&, const std::string&> ShopManager::OnOpenAsked;

namespace {
constexpr int NOBODY_WAITS = 0;
constexpr size_t MOST_REMEMBERED = 100;  // the store has forgotten older ones
constexpr char END_OF_ORDER = '#';       // on the store's note, before the game's own

bool HasBeenGiven(const std::string& transaction) {
  return CurrentGame::gameData && std::ranges::count(CurrentGame::gameData->grantedTransactions, transaction);
}
int CountPayments() { return CurrentGame::gameData ? CurrentGame::gameData->numOfPayments : 0; }

// What was on sale when the player ordered it; offers change and end. Answers what the order is known by.
std::string KeepContents(const TarskShopItem& item) {
  std::string order = std::to_string(CurrentGame::ServerTime().ticks);
  if (!CurrentGame::gameData) return order;
  auto& orders = CurrentGame::gameData->orderedContents;
  if (orders.size() >= MOST_REMEMBERED) orders.erase(orders.begin());
  orders[order] = item;
  return order;
}

// What the game wrote on the order. Those made by older versions are known by their product.
std::pair<std::string, std::string> ReadNote(const Purchase& purchase) {
  size_t end = purchase.note.find(END_OF_ORDER);
  if (end == std::string::npos) return {purchase.product, purchase.note};
  return {purchase.note.substr(0, end), purchase.note.substr(end + 1)};
}
}  // namespace

void ShopManager::OpenShopWindows(ShopOpenModes mode, const std::string& source, const std::string& titleKey) {
  OnOpenAsked.Raise(mode, source, titleKey);
}

void ShopManager::OnCreate() {
  Instance = this;
  Scenes::Keep(*object);
  // The store writes prices in the player's language.
  LocalizationManager::getInstance().onLanguageChanged.Add(this, [this] { AskForPrices(); });
  if (!Services::Exist()) return;
  Services::Get().network.onChange.Add(this, [this](bool up) {
    if (up && CurrentGame::gameData) Init();
  });
}

void ShopManager::Init() {
  AskForPrices();
  ResumeUnconfirmed();
  ResumeOfOtherCities();
  RefreshSubscription();
}

void ShopManager::AskForPrices() {
  if (!Services::Exist()) return;
  std::vector<std::string> ids;
  for (const TarskShopItem& item : TarskShopItem::GetAll()) ids.push_back(item.inGameItemName);
  auto learn = [this](const std::vector<Product>& known) {
    for (const Product& product : known) products_[product.id] = product;
    if (!known.empty()) OnPricesKnown.Raise();
  };
  Services::Get().purchases.GetProducts(ids, {this, learn});
}

std::string ShopManager::GetPrice(const TarskShopItem& item) const {
  auto known = products_.find(item.inGameItemName);
  return known == products_.end() ? "" : known->second.price;
}
int ShopManager::GetDays(const TarskShopItem& item) const {
  auto known = products_.find(item.inGameItemName);
  return known == products_.end() ? 0 : known->second.days;
}

bool ShopManager::IsPaid(const TarskShopItem& item, const std::string& note) const {
  return std::ranges::any_of(paid_, [&](auto& p) { return p.second == std::pair(item.inGameItemName, note); });
}

void ShopManager::Buy(const TarskShopItem& item, Reply done, const std::string& note) {
  if (pending_) return done({});
  if (item.CountsOnce() && IsPaid(item, note)) return done({ShopResult::Outcome::Later});
  int number = ++lastNumber_;
  pending_ = {number, std::move(done)};
  After(LONGEST_PURCHASE, [this, number] {
    if (!pending_ || pending_->number != number) return;
    knowsAllPaid_ = false;  // it may have the money all the same
    ResumeSoon();
    Answer(number, {ShopResult::Outcome::Cancelled});  // nothing has failed: it may still stand open before him
  });
  if (knowsAllPaid_) return Order(item, note, number);
  // Told of a failure, or back after a sudden death, he may have paid for it already.
  auto isIt = [wanted = std::pair(item.inGameItemName, note), known = paid_](const Purchase& paid) {
    return std::pair(paid.product, ReadNote(paid).second) == wanted && !known.contains(paid.transaction) &&
           !HasBeenGiven(paid.transaction);
  };
  ResumeUnconfirmed(number, isIt, [=, this, had = CountPayments()] {
    if (!pending_ || pending_->number != number) return;  // he was told long ago that nothing came of it
    // It has come while the store was asked, and he hears of that.
    had == CountPayments() ? Order(item, note, number) : Answer(number, {ShopResult::Outcome::Cancelled});
  });
}

void ShopManager::Order(const TarskShopItem& item, const std::string& note, int number) {
  std::string order = KeepContents(item);
  auto answer = [this, number, order](const Purchase& purchase) {
    knowsAllPaid_ = purchase.outcome != Purchase::Outcome::Failed;
    if (purchase.IsBought()) return Check(purchase, number);
    if (purchase.outcome == Purchase::Outcome::Cancelled) {
      if (CurrentGame::gameData) CurrentGame::gameData->orderedContents.erase(order);
      return Answer(number, {ShopResult::Outcome::Cancelled});
    }
    // After a failure the store may have the money all the same. He is not to pay again before it was asked.
    ResumeSoon();
    auto isIt = [order](const Purchase& paid) { return ReadNote(paid).first == order; };
    ResumeUnconfirmed(number, isIt, [this, number] { Answer(number, {}); });
  };
  knowsAllPaid_ = false;
  SaveSoon();
  ScreenLoan::OnLent.Raise();
  Services::Get().purchases.Buy(item.inGameItemName, order + END_OF_ORDER + note, {this, answer});
}

void ShopManager::ResumeUnconfirmed(int number, const std::function<bool(const Purchase&)>& isAwaited,
                                    const std::function<void()>& otherwise) {
  auto resume = [=, this](bool works, const std::vector<Purchase>& paid) {
    if (!works) {
      ResumeSoon();
      return Answer(number, {});
    }
    bool isPaid = false;
    if (CurrentGame::gameData) {  // on a visit it stays with what is still to come
      knowsAllPaid_ = true;
      for (const Purchase& purchase : paid) {
        bool isIt = isAwaited && isAwaited(purchase);
        isPaid |= isIt;
        Check(purchase, isIt ? number : NOBODY_WAITS);
      }
    }
    if (!isPaid && otherwise) otherwise();
  };
  Services::Get().purchases.GetUnconfirmed({this, resume});
}

// The store has forgotten what he was given in a city that he then gave up for the one of his other device. A city that
// was begun anew is no such: whoever begins again and again would have it each time.
void ShopManager::ResumeOfOtherCities() {
  auto resume = [this](const BackendResult<GetReceipts::Answer>& result) {
    if (!result.IsSuccess() || CurrentGame::isSpectator) return ResumeSoon();
    if (!CurrentGame::gameData) return;
    GameData& game = *CurrentGame::gameData;
    if (!result.answer.created.IsSet() || result.answer.created != game.m_createUserDate) return;
    for (const ValidatePurchase& paid : result.answer.newest) {
      if (HasBeenGiven(paid.transaction)) continue;
      Purchase purchase{Purchase::Outcome::Bought, paid.product, paid.transaction, paid.note};
      if (ChestReward::ChestRewardInfo contents; !paid.contents.empty() && FromJson(paid.contents, contents))
        game.orderedContents[ReadNote(purchase).first] = contents;
      Check(purchase, NOBODY_WAITS);
    }
  };
  Services::Get().backend.Ask(GetReceipts{}, {this, resume});
}

void ShopManager::ResumeSoon() {
  retry_.Stop();
  retry_ = After(SECONDS_TO_RETRY, [this] {
    ResumeUnconfirmed();
    ResumeOfOtherCities();
  });
}

void ShopManager::Check(const Purchase& purchase, int number) {
  if (number) After(LONGEST_CHECK, [this, number] { Answer(number, {ShopResult::Outcome::Later}); });
  auto askAgain = [this, number] {
    ResumeSoon();
    Answer(number, {ShopResult::Outcome::Later});
  };
  // What he has already is listed until the store hears of it.
  if (!HasBeenGiven(purchase.transaction)) paid_[purchase.transaction] = {purchase.product, ReadNote(purchase).second};
  auto checked = [this, purchase, number, askAgain](const BackendResult<ValidatePurchase::Answer>& result) {
    if (result.IsSuccess() && (result.answer.isAnothers || !result.answer.isValid)) paid_.erase(purchase.transaction);
    if (result.IsSuccess() && result.answer.isAnothers) return Answer(number, {});
    if (result.IsSuccess() && !result.answer.isValid) {
      Log::Error("[ERROR] The store knows nothing of the purchase {0} of {1}", purchase.transaction, purchase.product);
      Services::Get().purchases.Confirm(purchase.transaction);
      return Answer(number, {});
    }
    if (result.IsSuccess() && CurrentGame::gameData && !CurrentGame::isSpectator)
      return Receive(purchase, result.answer.subscriptionEnd, result.answer.dollars, number);
    askAgain();
  };
  ValidatePurchase request{purchase.transaction, purchase.product, purchase.note, ""};
  if (const GameData* game = CurrentGame::gameData.get())
    if (auto ordered = game->orderedContents.find(ReadNote(purchase).first); ordered != game->orderedContents.end())
      request.contents = ToJson(ordered->second);
  Services::Get().backend.Ask(request, {this, checked});
}

// The store may have a price of its own for the player's country; the receipt has the usual one.
double ShopManager::GetDollars(const std::string& product, double usual) const {
  auto known = products_.find(product);
  if (known == products_.end()) return usual;
  return DollarsExchangeRatio::GetCurrencyInDollars(known->second.currency, known->second.amount).value_or(usual);
}

void ShopManager::Receive(const Purchase& purchase, DateTime subscriptionEnd, double dollars, int number) {
  paid_.erase(purchase.transaction);
  GameData& game = *CurrentGame::gameData;
  auto& granted = game.grantedTransactions;
  ShopResult result{ShopResult::Outcome::Granted};
  const TarskShopItem* known = TarskShopItem::Find(purchase.product);
  bool isNew = !HasBeenGiven(purchase.transaction);
  if (!known) {
    Log::Error("[ERROR] Nobody knows what {0} is, which was paid", purchase.product);
    return Answer(number, {});
  }
  TarskShopItem item = *known;
  const auto [order, note] = ReadNote(purchase);
  if (isNew) {
    if (auto ordered = game.orderedContents.find(order); ordered != game.orderedContents.end()) {
      static_cast<ChestReward::ChestRewardInfo&>(item) = ordered->second;
      game.orderedContents.erase(ordered);
    }
    if (granted.size() >= MOST_REMEMBERED) granted.erase(granted.begin());
    granted.push_back(purchase.transaction);
    game.RegisterPurchase(item.inGameItemName);
    game.totalSpentMoney += float(GetDollars(purchase.product, dollars));
    ++game.numOfPayments;
    game.lastPaymentDate = CurrentGame::ServerTime();
    result.rewards = Grant(item, note, subscriptionEnd);
    SaveSoon("purchase_complete");
    if (!pending_ || pending_->number != number) lateGoods.push_back(item.GetName());
  }
  WhenUploaded({this, [paid = purchase.transaction] { Services::Get().purchases.Confirm(paid); }});
  Answer(number, result);
  if (isNew) OnStorePurchaseSuccesfull.Raise(item, true, purchase.transaction);
}

void ShopManager::Answer(int number, const ShopResult& result) {
  if (!pending_ || pending_->number != number) return;
  Reply done = std::exchange(pending_, std::nullopt)->done;
  done(result);
}
