/*
 * Keeps a price in hard coins up to date and has it paid when the button is pressed. Both
 * Initialize overloads end in Show, which stores the offer function, the names and the operation;
 * OnFrame then asks that function again. A press goes to LaunchBuyWindow, which puts a question
 * first or goes straight to Take. Take asks for the price once more, and then runs the operation,
 * opens the shop or tells that the offer is gone.
 */
#include "windows/common/prices/QevBuyHardButton.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/figures.h"
#include "rules/city/QuickFinish.h"
#include "rules/shop/ShopManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/prices/QevBuySellWindow.h"

DESCRIBE(QevBuyHardButton) {
  type.Base<ResourceFollower>();
  FIELDS(buyHardTitleKey, buyHardMessageKey, launchConfirmationWindow);
}

namespace {
int HardCoinsOf(const Offer& offer) { return offer.cost.empty() ? 0 : offer.cost.front().quantity; }
}  // namespace

void QevBuyHardButton::OnCreate() { Get<VeltrinButton>()->OnClickEvent.Add(this, &QevBuyHardButton::LaunchBuyWindow); }
void QevBuyHardButton::OnFrame() { AskForPrice(); }

void QevBuyHardButton::Show(Ask offer, const std::string& target, const std::string& whatFor,
                            std::function<void()> take, const std::string& id) {
  const Offer now = offer();
  offer_ = std::move(offer);
  targetKey = target;
  context = whatFor;
  take_ = std::move(take);
  // Sells takes a changed name for a new sale. Without an id the price is part of the name, so 20
  // after 25 is new; a task gives its id instead, and its falling price leaves the name alone.
  sold = target + whatFor + (id.empty() ? std::to_string(HardCoinsOf(now)) : id);
  SetPrice(now);
}
void QevBuyHardButton::SetPrice(const Offer& offer) {
  price_ = HardCoinsOf(offer);
  ShowPrice();
  Sells(sold, price_);
}
// The end of a patronage, for one, makes it dearer. What is over keeps its last price.
void QevBuyHardButton::AskForPrice() {
  if (!offer_) return;
  if (const Offer now = offer_(); !now.refusal) SetPrice(now);
}
void QevBuyHardButton::Initialize(const std::string& target, Ask offer, std::function<void()> take,
                                  const std::string& whatFor) {
  // The question in LaunchBuyWindow compares work_, so a task from an earlier use must not stay
  // behind.
  work_ = nullptr;
  Show(std::move(offer), target, whatFor.empty() ? target : whatFor, std::move(take));
}
void QevBuyHardButton::Initialize(std::shared_ptr<Task> task, const std::string& target, const std::string& whatFor,
                                  std::function<void()> finished) {
  work_ = task;
  auto finish = [task, whatFor, finished = std::move(finished)] {
    // The owner hears of it only when Finish reports success.
    if (QuickFinish::Finish(task, whatFor) && finished) finished();
  };
  Show([task] { return QuickFinish::OfferFinish(*task); }, target, whatFor, finish, task->id);
}

void QevBuyHardButton::ShowPrice() {
  PriceLabel price = PriceOf({ResourceTypes::HARD_COIN, price_});
  if (price_ == 0) price.amount = VeltrinLocalization::Get("_FREE");
  Get<Button>()->prices = {price};
}

void QevBuyHardButton::LaunchBuyWindow(Object&) {
  if (!launchConfirmationWindow) return Take();
  std::string title = VeltrinLocalization::Get(buyHardTitleKey);
  std::string message =
      VeltrinLocalization::Get(buyHardMessageKey, {VeltrinLocalization::Get(targetKey), Grouped(price_)});
  // The page may turn under the question, and the button then sells something else.
  auto isAsked = [target = targetKey, whatFor = context, work = work_, price = price_](const QevBuyHardButton& now) {
    // A price that fell in the meantime still counts as agreed: asked at 20, 18 passes and 21 does
    // not.
    return now.targetKey == target && now.context == whatFor && now.work_ == work && now.price_ <= price;
  };
  QevBuySellWindow::Instance().Open(title, message, GetOffer(), [self = Ref(this), isAsked] {
    if (self) isAsked(*self) ? self->Take() : ErrorMessageManager::Tell({"NO_LONGER_AVAILABLE"});
  });
}

void QevBuyHardButton::Take() {
  // Kept before AskForPrice writes over price_. If 12 was shown and the rules now want 15, nothing
  // is taken; the button shows 15 from then on, and another press agrees to that.
  const int shown = price_;
  AskForPrice();
  if (price_ > shown) return ErrorMessageManager::Tell({"NO_LONGER_AVAILABLE"});
  if (GetOffer().IsAffordable()) {
    HasSold();
    auto take = take_;  // it may sell something else by the time this is done
    return take();
  }
  ShopManager::OpenShopWindows(ShopOpenModes::GEMS, context, "SHOP_TOO_FEW");
  OnStoreOpened.Raise();
}
