/*
 * Asks the player to agree to a price and passes his decision to a callback. Open keeps the
 * callback in answer_; the button settles it with yes, while closing, destruction or a newer
 * question settle it with no.
 */
#include "windows/shop/StorePaymentWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/ui/text.h"
#include "rules/shop/TarskShopItem.h"

DESCRIBE(StorePaymentWindow) {
  type.Base<QevWindow>();
  FIELDS(what, price, pay);
}

StorePaymentWindow::StorePaymentWindow() {
  popUpWindow = true;
  closeIfBackgroundIsClicked = false;
  m_lowFrameRate = false;
}

void StorePaymentWindow::OnCreate() {
  QevWindow::OnCreate();
  pay->OnClickEvent.Add(this, [this](Object&) { Decide(true); });
}

// The scene has changed under the question.
void StorePaymentWindow::OnDestroy() {
  if (Answer answer = std::exchange(answer_, nullptr)) answer(false);
}

void StorePaymentWindow::Open(const Product& product, Answer answer) {
  Decide(false);  // whoever asked before
  const TarskShopItem* item = TarskShopItem::Find(product.id);
  what->text = item ? item->GetName() : product.id;
  price->text = product.price;
  answer_ = std::move(answer);
  QevWindow::Open();
}

void StorePaymentWindow::Decide(bool agrees) {
  // Taking the answer out before calling it lets each question be answered once, even if the
  // callback opens the window again.
  if (Answer answer = std::exchange(answer_, nullptr)) {
    QevWindow::Close(true);
    answer(agrees);
  }
}
void StorePaymentWindow::Close(bool withAnimation) {
  Decide(false);
  // If a question was pending, Decide has already closed the window.
  if (IsOpened()) QevWindow::Close(withAnimation);
}
